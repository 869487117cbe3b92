import { platform } from '@/api/platformAPI'
import { normalizeBearing } from '../bearings'
import { readJunction } from '../junction/junction'
import type { RouteAround } from '../junction/routeAround'
import type { CropRequest } from '../messages'
import { queryRoadsAtPointViaMvtApi } from '../roads/mapboxVectorTileService'
import { queryRoadsWithGeometry } from '../roads/overpassService'
import { roadSources } from '../roadSources'
import { draftRoads, type DraftedRoads } from './draftRoads'

export interface FoundRoads extends DraftedRoads {
  /** A source could not be asked: there may be more roads. */
  isPartial: boolean
}

/** Collects what the sources answer. One that fails leaves the others their say. */
class Answers {
  readonly failures: unknown[] = []
  private given = 0

  async of<T>(isNamed: boolean, ask: () => Promise<T>): Promise<T | undefined> {
    if (!isNamed) return undefined
    try {
      const answer = await ask()
      this.given++
      return answer
    } catch (error) {
      this.failures.push(error)
      return undefined
    }
  }

  /** Throws where nobody has answered: that is not "no roads". */
  check(): void {
    if (!this.given) throw this.failures[0] ?? new Error('The installation names no source of road data')
  }
}

/** Finds the roads around a waypoint of the route and settles which ones its tulip shows. */
export async function findRoads(
  { t_uuid, lat, lon }: CropRequest,
  route: RouteAround,
  paveLean: boolean,
): Promise<FoundRoads> {
  const answers = new Answers()
  const position = { lat, lon }
  const [ways, tileRoads] = await Promise.all([
    answers.of(roadSources.overpass(), () => queryRoadsWithGeometry(position)),
    answers.of(roadSources.vectorTiles(), () => queryRoadsAtPointViaMvtApi(position)),
  ])
  const mapData = { ways: ways ?? [], tileRoads: tileRoads ?? [] }
  const junction = await readJunction(mapData, position, route, paveLean, queryRoadsWithGeometry)
  const { roadIn, roadOut } = junction
  // A picture shows a roundabout as one road that winds; the map tells its exits.
  const hasPictures = roadSources.pictures() && !junction.isRoundabout
  const detected = await answers.of(hasPictures, () =>
    platform.ipc.invoke('auto-tulip:detect-nogo', {
      waypoint: { t_uuid, lat, lon },
      entryBearing: roadIn ? normalizeBearing(roadIn.startBearing + 180) : route.entryBearing,
      exitBearing: roadOut?.startBearing ?? route.exitBearing,
    }),
  )
  answers.check()
  return { ...draftRoads(junction, detected, paveLean), isPartial: answers.failures.length > 0 }
}
