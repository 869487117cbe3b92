import type { MutationTree } from '@/stores/store'
import { writeAsStep } from '../asSteps'
import type { RoadbookState, RouteFieldMutations } from '../types'

type Fields = Record<string, unknown>

/** Writes at a path, in copies of the records on the way. */
function writeAt(record: Fields, [key, ...rest]: string[], value: unknown): void {
  if (key === undefined) return
  if (rest.length === 0) {
    record[key] = value
    return
  }
  const inner = record[key]
  const copy = (Array.isArray(inner) ? [...inner] : { ...(inner as Fields | undefined) }) as Fields
  writeAt(copy, rest, value)
  record[key] = copy
}

/** @public What `updateField` writes: `getField(state)('roadbook.startlocation')`. */
export const getField =
  (state: RoadbookState) =>
  (path: string): unknown =>
    path.split('.').reduce<unknown>((record, key) => (record as Fields | undefined)?.[key], state)

/** Writes in the route's own fields. What is typed into one of them is a step of the history. */
export const routeFieldMutations: MutationTree<RoadbookState, RouteFieldMutations> = {
  addIconAsset({ roadbook }, { hash, src }) {
    if (!hash || !src || roadbook.iconAssets?.[hash]) return
    roadbook.iconAssets = { ...roadbook.iconAssets, [hash]: src }
    roadbook.t_addedAssets = [...(roadbook.t_addedAssets ?? []), hash]
  },
  updateRoadbookMetadata({ roadbook }, fields) {
    Object.assign(roadbook, fields)
  },
  updateField(state, { path, value }) {
    const [first, ...rest] = path.split('.')
    if (first === 'roadbook' && rest.length > 0)
      writeAsStep(state, ({ roadbook }) => writeAt(roadbook as unknown as Fields, rest, value))
    else writeAt(state as unknown as Fields, path.split('.'), value)
  },
}
