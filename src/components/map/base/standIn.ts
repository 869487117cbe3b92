import type { Map as MapLibreMap } from 'maplibre-gl'
import { standIns, tileAddress, type TileService } from '@/configs/tileServices'
import type { BuiltinTileLayer } from '@/types/map'
import { sleep } from '@/utils/data/sleep'
import { hasTiles } from './hasTiles'

/** How long a service may keep silent before the next one is asked as well. */
const HEAD_START_MS = 1500

const layerOf = (service: TileService): BuiltinTileLayer => ({
  name: service.name,
  url: tileAddress(service),
  tms: false,
  maxzoom: service.maxzoom,
})

/** The first public service to answer, in their order, but without waiting for a silent one. */
export async function findStandIn(map: MapLibreMap): Promise<BuiltinTileLayer | undefined> {
  const asked: Promise<BuiltinTileLayer>[] = []
  const first = () => Promise.any(asked).catch(() => undefined)
  for (const layer of standIns().map(layerOf)) {
    asked.push(
      hasTiles(map, layer).then((hasAnswered) => (hasAnswered ? layer : Promise.reject(new Error()))),
    )
    const found = await Promise.race([first(), sleep(HEAD_START_MS)])
    if (found) return found
  }
  return first()
}
