/*
 * Lists what is still open in a safety plan. `safetyPlanChecklist` takes the printed posts in
 * order, tests each against `POST_FIELDS` and each of its spectator areas with `openAreaPoints`,
 * then adds the posts that won't print and one line for the items of the stage. Printed posts and
 * areas with nothing missing get no line, so an empty list means that none of these checks found
 * anything. The area functions also serve the printed page.
 */
import { phrase, type Translate } from '@/configs/i18n'
import { allSafetyItems } from '@/model/safety/items'
import type { GeoSafetyItem, SafetyAreaItem, WaypointSafetyData } from '@/model/safety/types'
import { SPECTATOR_AREA_REQUIRED, zoneKindSpec } from '@/model/safety/vocabularies'
import type { Route } from '@/model/types'
import { isValidFrame } from './frames'
import { collectSafetyWaypoints, effectiveMarshals, isFilled, unprintedPosts, type SafetyPost } from './posts'
import {
  areaMarshalCount,
  areaMarshalCountIsTyped,
  isSpectatorArea,
  missingSpectatorAreaFields,
} from './spectatorAreas'

export interface MissingField {
  key: string
  label: string
}

/** One line of what is still to be done. */
export interface SafetyChecklistEntry {
  /** Position of the post; -1 for the stage. */
  index: number
  postNumber: string
  postName: string
  missing: MissingField[]
  /** Of a spectator area. */
  itemId?: string
  itemName?: string
  /** How many items no post holds. */
  stageItems?: number
}

/**
 * The test gets the items too, because marshals can be counted from what is placed and not just
 * from the record.
 */
interface PostField extends MissingField {
  isStated(record: WaypointSafetyData, items: readonly GeoSafetyItem[]): boolean
}

/** What a post needs before its page is complete. */
const POST_FIELDS: readonly PostField[] = [
  { key: 'postName', label: phrase('post name'), isStated: ({ postName }) => isFilled(postName) },
  { key: 'approachSpeed', label: phrase('approach speed'), isStated: ({ approachSpeed }) => !!approachSpeed },
  {
    key: 'spectatorsExpected',
    label: phrase('spectators expected'),
    // An empty text or the number 0 is unstated, whereas the text "0" counts as stated.
    isStated: ({ spectatorsExpected }) => !!spectatorsExpected,
  },
  {
    key: 'predictedMarshals',
    label: phrase('no marshals'),
    isStated: (record, items) => effectiveMarshals(record, items) > 0,
  },
  { key: 'radioType', label: phrase('radio'), isStated: ({ radioType }) => !!radioType },
  {
    key: 'signalStrength',
    label: phrase('signal'),
    // A missing value becomes NaN, which isn't above 0, so it is reported just like "0" or an
    // empty text.
    isStated: ({ signalStrength }) => Number(signalStrength) > 0,
  },
  { key: 'dataType', label: phrase('data'), isStated: ({ dataType }) => !!dataType },
  { key: 'printFrame', label: phrase('post area'), isStated: ({ printFrame }) => isValidFrame(printFrame) },
]

const NOT_PRINTED = { key: 'show', label: phrase('not a waypoint of the roadbook, so it does not print') }
const NO_MARSHALS = { key: 'predictedMarshalCount', label: phrase('no marshals inside') }

const inEnglish: Translate = (text) => text

/** "Spectator Area – Hairpin". */
export const spectatorAreaName = ({ name, kind }: SafetyAreaItem, translate = inEnglish): string =>
  [translate(zoneKindSpec(kind).name), name?.trim()].filter(Boolean).join(' – ')

/** What is missing from a spectator area before it can be published. */
export function openAreaPoints(area: SafetyAreaItem, everywhere: readonly GeoSafetyItem[]): MissingField[] {
  if (!isSpectatorArea(area)) return []
  // A typed count settles the matter. Without one, the area is empty when no marshal is found in
  // it among the items of the whole roadbook.
  const isEmpty = !areaMarshalCountIsTyped(area) && !areaMarshalCount(area, everywhere)
  const unstated = missingSpectatorAreaFields(area)
  // Follows the order of the required list and passes over unstated fields that aren't on it.
  const required = SPECTATOR_AREA_REQUIRED.filter(({ key }) => unstated.includes(key))
  return [...(isEmpty ? [NO_MARSHALS] : []), ...required.map(({ key, label }) => ({ key, label }))]
}

/** What still needs the organiser's attention, post by post. */
export function safetyPlanChecklist(route: Route, translate?: Translate): SafetyChecklistEntry[] {
  // Gathered once for the whole route, since a marshal inside an area may belong to another post.
  const everywhere = allSafetyItems(route)
  const placeOf = ({ index, number, waypoint }: SafetyPost) => ({
    index,
    postNumber: number,
    postName: waypoint.safetyData?.postName?.trim() ?? '',
  })
  const lines: SafetyChecklistEntry[] = collectSafetyWaypoints(route).flatMap((printed) => {
    const { waypoint, items } = printed
    // A post without a record is tested as an empty one; its placed marshals still count.
    const record = waypoint.safetyData ?? {}
    const post = placeOf(printed)
    const ofPost = POST_FIELDS.filter((field) => !field.isStated(record, items))
    // Each area gets a line of its own, with the place of its post copied in.
    const ofAreas = items.filter(isSpectatorArea).map((area) => ({
      ...post,
      itemId: area.eId,
      itemName: spectatorAreaName(area, translate),
      missing: openAreaPoints(area, everywhere),
    }))
    // The post comes before its areas. A complete post with one open area leaves just the line of
    // that area.
    return [{ ...post, missing: ofPost.map(({ key, label }) => ({ key, label })) }, ...ofAreas].filter(
      ({ missing }) => missing.length,
    )
  })
  lines.push(...unprintedPosts(route).map((post) => ({ ...placeOf(post), missing: [NOT_PRINTED] })))
  const stageItems = route.stageGeoSafetyItems?.length
  // Absent and 0 both give no line. Seven such items give one line with `stageItems` 7, not seven
  // lines.
  if (stageItems)
    lines.push({
      index: -1,
      postNumber: '',
      postName: 'Stage',
      stageItems,
      missing: [
        {
          key: 'stage-items',
          label: phrase('items attached to no post: select a post and place them again'),
        },
      ],
    })
  return lines
}
