import { t } from '@/configs/i18nPage'
import { pictureSource } from '@/utils/pictures/gate'
import { isIcon } from '@/model/elements'
import type { Route, Waypoint } from '@/model/types'
import type { RowIcon } from '@/utils/controls/waypointIcons'
import { placeOf } from '@/utils/map/place'
import type { MapContext } from '../context'
import { followMarkers, type MarkerWish } from './markers'

/** Pixels from one icon of a waypoint to the next. */
const STEP = 45
/** Pixels below the point. */
const BELOW = 35

/** The icons of a waypoint that are marked for the map: its own, then those of its drawings. */
export function iconsForMap({ waypointIcon, tulip, notes }: Waypoint): RowIcon[] {
  const drawn = [...(tulip?.elements ?? []), ...(notes?.elements ?? [])].filter(isIcon)
  return [...(waypointIcon ? [waypointIcon] : []), ...drawn].filter((icon) => icon.show_on_map === true)
}

function wish(waypoint: Waypoint, icon: RowIcon, position: number, { iconAssets }: Route): MarkerWish {
  const { eId, id = '', name = '' } = icon
  const assetHash = 'assetHash' in icon ? icon.assetHash : undefined
  const src = icon.src || iconAssets?.[assetHash ?? ''] || ''
  return {
    // Copied waypoints may have icons of the same id.
    key: [waypoint.t_uuid, eId, id, position, src.length].join(),
    place: placeOf(waypoint),
    options: { anchor: 'top', offset: [(position - 1) * STEP, BELOW] },
    element() {
      const block = document.createElement('div')
      block.className = 'waypoint-control-icons'
      block.dataset.element = eId
      block.dataset.icon = id
      const picture = document.createElement('img')
      picture.alt = t(name)
      // A damaged or foreign icon: its row says that there is one.
      picture.onerror = () => (block.hidden = true)
      block.hidden = !pictureSource(src)
      if (!block.hidden) picture.src = src
      block.append(picture)
      return block
    },
  }
}

/** Controls and whatever else a roadbook shows on the map, below its waypoints. */
export function controlIcons(context: MapContext): void {
  const { roadbook } = context.store.state
  const { revisions } = roadbook
  followMarkers(context, () => {
    void revisions.route
    const route = roadbook.roadbook
    return revisions.shown.flatMap((index) => {
      const waypoint = route.waypoints[index]!
      return iconsForMap(waypoint).map((icon, position) => wish(waypoint, icon, position, route))
    })
  })
}
