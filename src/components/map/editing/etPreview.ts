/*
 * Keeps the distance markers that refer to one track point up to date during its drag. The markers
 * and their cards are collected once at the start; each move measures anew, sends the texts out as
 * an event and moves a copy of each card. Nothing is written to the route, so ending the preview
 * just has to show the stored markers again.
 */
import { Marker, type LngLat } from 'maplibre-gl'
import { emitter } from '@/emitter'
import type { EtMarker } from '@/model/elements'
import { computeEtDistanceForPosition } from '@/utils/drawing/etMarkers/etDistances'
import { getEtMarkers } from '@/utils/drawing/etMarkers/etMarkers'
import { etMarkerTexts } from '@/utils/map/etMarkersOnMap'
import type { MapContext } from '../context'

export interface EtPreview {
  /** How far its cards reach above the point, in pixels. */
  height: number | undefined
  move(place: LngLat): void
  /** Shows the distances that hold now. */
  end(): void
}

const CARD_REACH = 40

/** Has the distances to a track point follow it while it is dragged, in the notes and on the map. */
export function etPreview({ map, store }: MapContext, trackPointUuid: string): EtPreview {
  const { roadbook: state } = store.state
  // Each shown entry may own several markers; those without a type or for another track point are
  // left out.
  const owners = state.revisions.shown.flatMap((index) => {
    const waypoint = state.roadbook.waypoints[index]!
    return getEtMarkers(waypoint).flatMap((marker) =>
      marker.type && marker.trackPointId === trackPointUuid
        ? [{ t_uuid: waypoint.t_uuid, marker: marker.index }]
        : [],
    )
  })
  const targets = owners.map((owner) => {
    // The id becomes part of a quoted selector, so it is escaped. Without a card on the map, a
    // marker still gets its texts through the event.
    const key = CSS.escape(`${owner.t_uuid}_${owner.marker}`)
    const card = map.getContainer().querySelector<HTMLElement>(`[data-marker="${key}"]`)
    return { ...owner, card, moving: undefined as Marker | undefined }
  })

  /** Answers what stands on the marker's card. */
  function show(t_uuid: string, marker: EtMarker): ReturnType<typeof etMarkerTexts> {
    const texts = etMarkerTexts(marker)
    const { label: labelText, cap: capText = '' } = texts
    emitter.emit('live-et-rerender', { t_uuid, etIndex: marker.index, labelText, capText })
    return texts
  }
  // Looked up at each use, since the entry or its marker may be gone by then; the result is
  // undefined in that case.
  const markerOf = (t_uuid: string, index: number) =>
    getEtMarkers(state.roadbook.waypoints[state.revisions.indexOf(t_uuid)]).find(
      (marker) => marker.index === index,
    )

  return {
    height: targets.some(({ card }) => card) ? CARD_REACH : undefined,
    move(place) {
      const { waypoints, settings } = state.roadbook
      // Measuring takes the wrapped longitude, while the card keeps the place as given: dragged to
      // 181, the point is measured at -179 but its card stays under the pointer.
      const { lat, lng } = place.wrap()
      for (const target of targets) {
        const marker = markerOf(target.t_uuid, target.marker)
        if (!marker) continue
        const measured = computeEtDistanceForPosition(
          waypoints,
          state.revisions.indexOf(target.t_uuid),
          trackPointUuid,
          { lat, lon: lng },
          {
            unit: settings.units === 'statute' ? 'miles' : 'kilometers',
            distanceCalibration: settings.distanceCalibration,
            isCap: marker.type === 'cap',
          },
        )
        // The measured values go into a copy, which leaves the stored marker as it was.
        const { label, cap = '' } = show(target.t_uuid, { ...marker, ...measured })
        if (!target.card) continue
        // The copy is made on the first move, so a press without a drag leaves the original card
        // in view. The original is hidden meanwhile, or the distance would stand on the map twice.
        if (!target.moving) {
          const element = target.card.cloneNode(true) as HTMLElement
          target.card.style.visibility = 'hidden'
          target.moving = new Marker({ element, anchor: 'bottom', offset: [0, -12] })
          target.moving.setLngLat(place).addTo(map)
        }
        const element = target.moving.setLngLat(place).getElement()
        element.querySelector('.et-map-label')!.textContent = label
        element.querySelector('.et-map-cap')?.replaceChildren(cap)
      }
    },
    end() {
      for (const { t_uuid, marker: index, card, moving } of targets) {
        // Also holds after no move at all, when there is no copy to remove.
        moving?.remove()
        if (card) card.style.visibility = ''
        const marker = markerOf(t_uuid, index)
        if (marker) show(t_uuid, marker)
      }
    },
  }
}
