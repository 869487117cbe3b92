import type { Map as MapLibreMap, RasterTileSource, StyleSpecification, VectorTileSource } from 'maplibre-gl'
import { onScopeDispose, watch } from 'vue'
import { t } from '@/configs/i18nPage'
import { standIns, tileAddress, tileServices, type TileService } from '@/configs/tileServices'
import type { ViewState } from '@/stores/view/types'
import { closeToast, toast } from '@/toasts'
import type { BuiltinTileLayer, CustomTileLayer } from '@/types/map'
import { reasonOf } from '@/utils/data/reasonOf'
import { sleep } from '@/utils/data/sleep'
import type { MapContext } from '../context'
import type { MapFault } from '../errors'
import { anyServer } from './anyServer'
import { hasTiles, tilesOf } from './hasTiles'
import { hostedStyle, isHostedStyleSetUp } from './hosted'
import { groundColour, plainStyle } from './plainStyle'

type TileLayer = CustomTileLayer | BuiltinTileLayer

/** The sources that stand for a hosted style, with their names in the menu. */
const HOSTED_SOURCES: Partial<Record<string, string>> = {
  'map-src-google-sat': 'Google Satellite',
  'map-src-mapbox-sat': 'Mapbox Satellite',
  'map-src-mapbox-streets': 'Mapbox Streets',
}

/** How long a service may keep silent before the next one is asked as well. */
const HEAD_START_MS = 1500
/** What comes sooner needs no notice. */
const QUICK_MS = 1500
const LOADING_NOTICE_MS = 20_000
/** A server that no longer answers is asked again after this time. */
const SILENCE_MS = 20_000

/** In the place of a base map when the map is closed. */
const OVER = 'none'

export function activeTileLayer(view: ViewState): TileLayer | undefined {
  const { activeBuiltinTileLayer, activeCustomTileLayerId, customTileLayers } = view
  return activeBuiltinTileLayer ?? customTileLayers.find(({ id }) => id === activeCustomTileLayerId)
}

/** Two equal keys mean the same base map. */
function baseKey(view: ViewState): string {
  const isHosted = view.preferredMapSource in HOSTED_SOURCES
  const tiles = activeTileLayer(view)
  return JSON.stringify([
    isHosted && [
      view.preferredMapSource,
      view.mapSatellite,
      view.mapSatelliteGoogle,
      view.showDigitalRoads,
      view.showDigitalRoadsOnFullZoom,
      view.mapAndRoadBookLanguage,
    ],
    tiles && [tiles.url, tiles.tms],
  ])
}

/** Of a hosted style. */
function groundOf({ sources }: StyleSpecification): string | undefined {
  const ids = Object.keys(sources)
  return ids.find((id) => sources[id]!.type === 'raster') ?? ids[0]
}

/** What the makers of the tiles want to be named; the user's own are named as the user calls them. */
const attributionOf = ({ url, name }: TileLayer): string =>
  tileServices.find((service) => tileAddress(service) === url)?.attribution ?? name.replace(/[<>&"']/g, '')

const layerOf = (service: TileService): BuiltinTileLayer => ({
  name: service.name,
  url: tileAddress(service),
  tms: false,
  maxzoom: service.maxzoom,
})

/** The first service to answer, in their order, but without waiting for a silent one. */
async function firstToAnswer(map: MapLibreMap): Promise<BuiltinTileLayer | undefined> {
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

/**
 * The base map beneath the route. The map starts on a plain one and never waits for a service: the
 * chosen base takes its place when it has come, and where it does not come, the first public service
 * that answers stands in for it. The user's choice stays as it is.
 */
export function baseMap(context: MapContext): void {
  const { map, store, fields, root } = context
  const { view } = store.state
  let hasPlainStyle = true
  let tiles: TileLayer | undefined
  /** The source of what covers the ground: imagery, where there is any. */
  let ground: string | undefined
  /** The name of the base that is shown, once it has come. */
  let shown = ''
  /** Of the base map that is shown or on its way; empty after a failure, which may be tried again. */
  let wanted = ''

  function addTiles(): void {
    if (!tiles) return
    const { url, tms } = tiles
    const maxzoom = 'maxzoom' in tiles && typeof tiles.maxzoom === 'number' ? tiles.maxzoom : undefined
    context.addSource('custom-tile-source', {
      type: 'raster',
      tiles: [anyServer(url)],
      tileSize: 256,
      scheme: tms ? 'tms' : 'xyz',
      attribution: attributionOf(tiles),
      ...(maxzoom !== undefined && { maxzoom }),
    })
    context.addLayer({ id: 'custom-tile-layer', type: 'raster', source: 'custom-tile-source' })
  }
  context.onStyle(addTiles)

  /** Pictures for print are light, as paper is. */
  const isDark = () => view.shouldUseDarkColors && !fields.isCapturing

  /** Swaps what differs: between two tile services the layers of the route stay where they are. */
  function put(style: StyleSpecification | undefined, layer?: TileLayer): void {
    tiles = layer
    ground = layer ? 'custom-tile-source' : style && groundOf(style)
    shown = ''
    if (style || !hasPlainStyle) {
      hasPlainStyle = !style
      map.setStyle(style ?? plainStyle(isDark()), { diff: false })
      return
    }
    if (!context.hasStyle) return
    if (map.getLayer('custom-tile-layer')) map.removeLayer('custom-tile-layer')
    if (map.getSource('custom-tile-source')) map.removeSource('custom-tile-source')
    addTiles()
  }

  /** A base that nobody could have chosen is never named. */
  async function standIn(missing: string, isChoice: boolean, isWanted: () => boolean): Promise<void> {
    put(undefined)
    if (isChoice)
      fields.baseNote = () => t('{{missing}} is not available. Looking for another map…', { missing })
    const layer = await firstToAnswer(map)
    if (!isWanted()) return
    if (layer) put(undefined, layer)
    const name = layer?.name ?? ''
    shown = name
    if (!isChoice) fields.baseNote = layer ? undefined : () => t('No map is available.')
    else if (layer)
      fields.baseNote = () =>
        t('{{missing}} is not available. The map shows {{shown}} instead.', { missing, shown: name })
    else fields.baseNote = () => t('{{missing}} is not available, nor is any other map.', { missing })
  }

  let loadingNotice = 0
  const endLoadingNotice = () => closeToast(loadingNotice)
  /** Tells of a base that takes long to come, until it is there. */
  function tellLoading(): void {
    if (wanted === OVER) return
    endLoadingNotice()
    loadingNotice = toast.info(t('Loading Map, Please Wait…'), { stays: LOADING_NOTICE_MS })
    map.once('idle', endLoadingNotice)
  }

  async function show(isWanted: () => boolean): Promise<void> {
    const layer = activeTileLayer(view)
    const source = HOSTED_SOURCES[view.preferredMapSource]
    fields.baseNote = undefined
    try {
      if (source) {
        const late = setTimeout(tellLoading, QUICK_MS)
        const style = await hostedStyle(view).finally(() => clearTimeout(late))
        if (!isWanted()) return
        put(style, layer)
        shown = source
        return
      }
      put(undefined, layer)
      if (!layer) throw new Error('no tiles are chosen')
      tellLoading()
      if (!(await hasTiles(map, layer))) throw new Error('no tiles come from the server')
      if (isWanted()) shown = layer.name
    } catch (error) {
      if (!isWanted()) return
      const missing = source ?? layer?.name ?? t('Map')
      console.warn(`[map] ${missing} does not come:`, reasonOf(error))
      await standIn(missing, !source || isHostedStyleSetUp(view), isWanted)
      if (isWanted()) wanted = ''
    }
  }

  /** Says why tiles are missing that no longer come, and has them come once their server answers again. */
  async function noticeSilence(source: RasterTileSource | VectorTileSource): Promise<void> {
    const missing = shown
    shown = ''
    const isShown = () => wanted !== OVER && map.getSource(source.id) === source
    const answers = () => hasTiles(map, tilesOf(source))
    if (!(await answers()) && isShown()) {
      wanted = ''
      fields.baseNote = () => t('{{missing}} is not available.', { missing })
      do await sleep(SILENCE_MS)
      while (isShown() && !(await answers()))
      if (!isShown()) return
      fields.baseNote = undefined
      source.setTiles(source.tiles)
    }
    if (isShown()) shown = missing
  }
  map.on('error', (event) => {
    const { sourceId } = event as MapFault
    const source = sourceId === ground && map.getSource<RasterTileSource>(ground ?? '')
    if (shown && source) void noticeSilence(source)
  })

  /** The newest choice counts: what comes for an earlier one is dropped. */
  function restyleKeepingCamera(): void {
    const key = baseKey(view)
    if (key === wanted) return
    wanted = key
    void show(() => wanted === key)
  }

  watch(() => baseKey(view), restyleKeepingCamera, { immediate: true })
  watch(
    isDark,
    (dark) => hasPlainStyle && map.setPaintProperty('ground', 'background-color', groundColour(dark)),
  )
  root.addEventListener('reload-map-style', restyleKeepingCamera)
  addEventListener('online', restyleKeepingCamera)
  onScopeDispose(() => {
    wanted = OVER
    endLoadingNotice()
    removeEventListener('online', restyleKeepingCamera)
  })
}
