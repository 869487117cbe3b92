import type { RasterTileSource, VectorTileSource } from 'maplibre-gl'
import { onScopeDispose, watch } from 'vue'
import { t } from '@/configs/i18nPage'
import { closeToast, toast } from '@/toasts'
import { reasonOf } from '@/utils/data/reasonOf'
import { sleep } from '@/utils/data/sleep'
import type { MapContext } from '../context'
import type { MapFault } from '../errors'
import { BaseLayers } from './baseLayers'
import { activeTileLayer, baseKey, hostedName } from './chosenBase'
import { hasTiles, tilesOf } from './hasTiles'
import { hostedStyle, isHostedStyleSetUp } from './hosted'
import { findStandIn } from './standIn'

/** What comes sooner needs no notice. */
const QUICK_MS = 1500
const LOADING_NOTICE_MS = 20_000
/** A server that no longer answers is asked again after this time. */
const SILENCE_MS = 20_000

/** A base map that was chosen, and how far it has come. */
interface Choice {
  /** As `baseKey` gives it. */
  readonly key: string
  state:
    | 'coming'
    | 'shown'
    /** It did not come, and another stands in for it, if any does. */
    | 'replaced'
    /** A tile is missing: its server is asked whether there are others. */
    | 'doubted'
    /** The server no longer answers. */
    | 'silent'
  /** What is shown for it, once that has come. */
  name?: string
}

/**
 * The base map beneath the route. The map starts on a plain one and never waits for a service: the
 * chosen base takes its place when it has come, and where it does not come, the first public service
 * that answers stands in for it. The user's choice stays as it is.
 */
class BaseMap {
  /** The newest one: what comes for an earlier one is dropped. None once the map is closed. */
  private choice: Choice | undefined
  private loadingNotice = 0
  private readonly layers: BaseLayers

  constructor(private readonly context: MapContext) {
    this.layers = new BaseLayers(context)
    context.map.on('error', (event) => {
      const source = this.layers.groundWith((event as MapFault).sourceId)
      const { choice } = this
      if (source && choice?.name && (choice.state === 'shown' || choice.state === 'replaced'))
        void this.noticeSilence(choice, source)
    })
  }

  private get view() {
    return this.context.store.state.view
  }

  /** Pictures for print are light, as paper is. */
  get isDark(): boolean {
    return this.view.shouldUseDarkColors && !this.context.fields.isCapturing
  }

  darken(isDark: boolean): void {
    this.layers.darken(isDark)
  }

  /** Shows what is chosen now. What did not come, or comes no more, is tried again. */
  readonly restyle = (): void => {
    const key = baseKey(this.view)
    const { state } = this.choice ?? {}
    if (key === this.choice?.key && state !== 'replaced' && state !== 'silent') return
    this.choice = { key, state: 'coming' }
    void this.show(this.choice)
  }

  close(): void {
    this.choice = undefined
    this.endLoadingNotice()
  }

  private async show(choice: Choice): Promise<void> {
    const { view, context } = this
    const layer = activeTileLayer(view)
    const hosted = hostedName(view)
    context.fields.baseNote = undefined
    try {
      if (hosted) {
        const late = setTimeout(() => this.tellLoading(choice), QUICK_MS)
        const style = await hostedStyle(view).finally(() => clearTimeout(late))
        if (choice === this.choice) this.layers.put(style, layer, this.isDark)
      } else {
        this.layers.put(undefined, layer, this.isDark)
        if (!layer) throw new Error('no tiles are chosen')
        this.tellLoading(choice)
        if (!(await hasTiles(context.map, layer))) throw new Error('no tiles come from the server')
      }
      Object.assign(choice, { state: 'shown', name: hosted ?? layer?.name })
    } catch (error) {
      if (choice !== this.choice) return
      const missing = hosted ?? layer?.name ?? t('Map')
      console.warn(`[map] ${missing} does not come:`, reasonOf(error))
      await this.replace(choice, missing, !hosted || isHostedStyleSetUp(view))
    }
  }

  /** A base that nobody could have chosen is never named. */
  private async replace(choice: Choice, missing: string, isNamed: boolean): Promise<void> {
    const { fields, map } = this.context
    this.layers.put(undefined, undefined, this.isDark)
    if (isNamed)
      fields.baseNote = () => t('{{missing}} is not available. Looking for another map…', { missing })
    const layer = await findStandIn(map)
    if (choice !== this.choice) return
    if (layer) this.layers.put(undefined, layer, this.isDark)
    Object.assign(choice, { state: 'replaced', name: layer?.name })
    if (!isNamed) fields.baseNote = layer ? undefined : () => t('No map is available.')
    else if (layer)
      fields.baseNote = () =>
        t('{{missing}} is not available. The map shows {{shown}} instead.', { missing, shown: layer.name })
    else fields.baseNote = () => t('{{missing}} is not available, nor is any other map.', { missing })
  }

  /** Says why tiles are missing that no longer come, and has them come once their server answers again. */
  private async noticeSilence(choice: Choice, source: RasterTileSource | VectorTileSource): Promise<void> {
    const { map, fields } = this.context
    const { state, name: missing = '' } = choice
    const isShown = () => choice === this.choice && map.getSource(source.id) === source
    const answers = () => hasTiles(map, tilesOf(source))
    choice.state = 'doubted'
    if (!(await answers()) && isShown()) {
      choice.state = 'silent'
      fields.baseNote = () => t('{{missing}} is not available.', { missing })
      do await sleep(SILENCE_MS)
      while (isShown() && !(await answers()))
      if (!isShown()) return
      fields.baseNote = undefined
      source.setTiles(source.tiles)
    }
    choice.state = state
  }

  /** Tells of a base that takes long to come, until it is there. */
  private tellLoading(choice: Choice): void {
    if (choice !== this.choice) return
    this.endLoadingNotice()
    this.loadingNotice = toast.info(t('Loading Map, Please Wait…'), { stays: LOADING_NOTICE_MS })
    this.context.map.once('idle', () => this.endLoadingNotice())
  }

  private endLoadingNotice(): void {
    closeToast(this.loadingNotice)
  }
}

/** Keeps the chosen base map beneath the route. */
export function baseMap(context: MapContext): void {
  const { store, root } = context
  const base = new BaseMap(context)
  watch(() => baseKey(store.state.view), base.restyle, { immediate: true })
  watch(
    () => base.isDark,
    (isDark) => base.darken(isDark),
  )
  root.addEventListener('reload-map-style', base.restyle)
  addEventListener('online', base.restyle)
  onScopeDispose(() => {
    base.close()
    removeEventListener('online', base.restyle)
  })
}
