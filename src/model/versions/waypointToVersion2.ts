/*
 * Builds a version 2 waypoint out of a version 1 one. takeOverDrawings supplies the tulip, the
 * notes and the marker, and small helpers derive the sign, the gravel line and the signal display,
 * which then complete the notes and the waypoint.
 */
import type { NotesSign } from '@/model/elements'
import { newWaypointUuid } from '@/model/emptyWaypoint'
import type { IconLibrary } from '@/model/icons/iconLibrary'
import type { Format, GravelLine } from '@/model/types'
import { takeOverDrawings } from './oldDrawings'
import type { Waypoint1, Waypoint2 } from './older'

function signOf({ streetSignIcons }: Waypoint1, icons: IconLibrary): NotesSign | undefined {
  // Only the first sign is taken over.
  const sign = streetSignIcons?.[0]
  if (!sign) return undefined
  // An unknown one keeps its number: a placeholder's picture would cover the text.
  const icon = icons.resolveSupercededBy(icons.iconsByLegacyId.get(sign.index!)) ?? { legacy_id: sign.index }
  return { icon, text: sign.contentText ?? '', strikethrough: sign.typeSt }
}

function gravelOf({ gravelLine }: Waypoint1): GravelLine | undefined {
  const top = gravelLine?.top === true
  const bottom = gravelLine?.bottom === true
  // A line on one side gives 1 and 0; with neither side the field stays undefined.
  return top || bottom ? { top: top ? 1 : 0, bottom: bottom ? 1 : 0 } : undefined
}

function signalOf({ cellPhoneStage: stage }: Waypoint1): Partial<Waypoint2> {
  if (stage === undefined) return {}
  const bars = stage < 0 ? {} : { signalStrength: stage, showSignalStrength: true }
  // A stage of -2 hides the coordinates and sets no bars, -1 shows the coordinates alone, and 3
  // shows them with a signal strength of 3. Zero still counts as a strength to show.
  return { showCoordinates: stage > -2, ...bars }
}

/** A waypoint whose icons are records of the catalogue instead of numbers. */
export function waypointToVersion2(old: Waypoint1, format: Format, icons: IconLibrary): Waypoint2 {
  const { tulip, notes, waypointIcon } = takeOverDrawings(old, format, icons)
  const background = old.backgroundimage?.url
  return {
    t_uuid: newWaypointUuid(),
    ...signalOf(old),
    showStickMarkOnTulip: false,
    lat: old.lat,
    lon: old.lon,
    ele: old.ele,
    show: old.show,
    waypointIcon,
    gravelLine: gravelOf(old),
    tulip,
    notes: {
      ...notes,
      sign: signOf(old, icons),
      backgroundImageUrl: background && !background.startsWith('data:') ? background : undefined,
    },
  }
}
