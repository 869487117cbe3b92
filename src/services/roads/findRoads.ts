import { platform } from '@/api/platformAPI'
import { normalizeBearing } from '@/utils/autoTulip/bearings'
import { draftRoads, type DraftedRoads } from '@/utils/autoTulip/draft/draftRoads'
import { readJunction } from '@/utils/autoTulip/junction/junction'
import type { RouteAround } from '@/utils/autoTulip/junction/routeAround'
import type { CropRequest } from '@/utils/autoTulip/messages'
import { roadSources } from '@/utils/autoTulip/roadSources'
import type { Position } from '@/utils/route/track/greatCircle'
import { queryRoadsAtPointViaMvtApi } from './mapboxVectorTileService'
import { queryRoadsWithGeometry } from './overpassService'

export interface FoundRoads extends DraftedRoads {
  /** A source could not be asked: there may be more roads, or with another surface. */
  isPartial: boolean
}

type Source = keyof typeof roadSources

/**
 * After so many failures in a row a source is left alone: a refused key stays refused, and a silent server
 * takes half a minute each time.
 */
export const GIVE_UP_AFTER = 6

/** Finds the roads around the waypoints of one run. */
export class RoadSearch {
  private readonly failuresInARow: Record<Source, number> = { overpass: 0, vectorTiles: 0, pictures: 0 }

  /** `paveLean`: road rally keeps to tarmac. */
  constructor(private readonly paveLean: boolean) {}

  /** Settles which roads a waypoint's tulip shows. Throws where no source can tell. */
  async findRoads({ t_uuid, lat, lon }: CropRequest, route: RouteAround): Promise<FoundRoads> {
    const failures: unknown[] = []
    let answers = 0
    /** A source that fails leaves the others their say. */
    const ask = async <T>(source: Source, question: () => Promise<T>): Promise<T | undefined> => {
      if (!roadSources[source]()) return undefined
      try {
        if (this.failuresInARow[source] >= GIVE_UP_AFTER) throw new Error(`${source}: out of reach`)
        const answer = await question()
        this.failuresInARow[source] = 0
        answers++
        return answer
      } catch (error) {
        this.failuresInARow[source]++
        failures.push(error)
        return undefined
      }
    }

    const position = { lat, lon }
    const [ways = [], tileRoads = []] = await Promise.all([
      ask('overpass', () => queryRoadsWithGeometry(position)),
      ask('vectorTiles', () => queryRoadsAtPointViaMvtApi(position)),
    ])
    const askAround = async (center: Position, radiusMeters: number) =>
      ways.length
        ? { ways: await queryRoadsWithGeometry(center, radiusMeters), tileRoads: [] }
        : { ways: [], tileRoads: await queryRoadsAtPointViaMvtApi(center, radiusMeters) }
    const junction = await readJunction({ ways, tileRoads }, position, route, this.paveLean, askAround)
    const { roadIn, roadOut, isRoundabout } = junction
    const request = {
      waypoint: { t_uuid, lat, lon },
      entryBearing: roadIn ? normalizeBearing(roadIn.startBearing + 180) : route.entryBearing,
      exitBearing: roadOut?.startBearing ?? route.exitBearing,
    }
    // A picture shows a roundabout as one road that winds; the map tells its exits.
    const detected = isRoundabout
      ? undefined
      : await ask('pictures', () => platform.ipc.invoke('auto-tulip:detect-nogo', request))
    if (!answers) throw failures[0] ?? new Error('The installation names no source of road data')
    return {
      ...draftRoads(junction, detected, this.paveLean),
      isPartial: failures.length > 0 || !!detected?.isPartial,
    }
  }
}
