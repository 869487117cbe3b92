/*
 * Turns the markers of the notes into cards that stand above the measured points on the map. A
 * change of the route revision works the list out anew; `wish` describes a card for each result,
 * and `followMarkers` builds, moves or removes the elements.
 */
import { etMarkersOnMap, etMarkerTexts, type EtMarkerOnMap } from '@/utils/map/etMarkersOnMap'
import { etMarkerIcon } from '@/utils/drawing/etMarkers/etMarkers'
import { pictureSource } from '@/utils/pictures/gate'
import { placeOf } from '@/utils/map/place'
import type { MapContext } from '../context'
import { followMarkers, type MarkerWish } from './markers'

const part = (className: string, text: string): HTMLElement => {
  const element = document.createElement('span')
  element.className = className
  element.textContent = text
  return element
}

function wish(drawn: EtMarkerOnMap): MarkerWish {
  const { label, cap } = etMarkerTexts(drawn.marker)
  const icon = etMarkerIcon(drawn.owner, drawn.marker)
  // A picture that the gate refuses counts as none, in the key as well as in the card.
  const src = pictureSource(icon?.src) ? icon?.src : undefined
  // The key holds what the card displays but not its place: a new label builds a new card, while a
  // moved point only shifts the old one.
  return {
    key: [drawn.owner.t_uuid, drawn.marker.index, label, cap, src].join(),
    place: placeOf(drawn.point),
    options: { anchor: 'bottom', offset: [0, -12] },
    element() {
      const card = document.createElement('div')
      card.className = 'et-map-marker'
      // By it, whoever drags the measured point finds the card and changes its texts.
      card.dataset.marker = `${drawn.owner.t_uuid}_${drawn.marker.index}`
      card.append(part('et-map-label', label))
      // Only undefined leaves the cap out; an empty text would still get its element.
      if (cap !== undefined) card.append(part('et-map-cap', cap))
      if (src) {
        const picture = document.createElement('img')
        picture.className = 'et-map-icon'
        picture.alt = ''
        picture.src = src
        card.append(picture)
      }
      return card
    },
  }
}

/** The distances to track points that the notes print, at those points. */
export function etMarkers(context: MapContext): void {
  const { roadbook } = context.store.state
  const { revisions } = roadbook
  followMarkers(context, () => {
    void revisions.route
    const { waypoints } = roadbook.roadbook
    return etMarkersOnMap(waypoints, revisions.shown, (uuid) => revisions.indexOf(uuid)).map(wish)
  })
}
