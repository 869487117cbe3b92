/*
 * Puts the scale and the attribution on the map and keeps them in step with the roadbook's units,
 * the page's language and the pixel ratio. It also publishes the widths of both as CSS variables
 * on the root element, and hands clicks on links over to the system's browser.
 */
import './controls.css'
import { AttributionControl, ScaleControl } from 'maplibre-gl'
import { onScopeDispose, watch, watchEffect } from 'vue'
import { platform } from '@/api/platformAPI'
import { pixelRatio } from '@/components/basic/pixelRatio'
import { t } from '@/configs/i18nPage'
import type { MapContext } from '../context'

/** The scale, and the makers of what is shown. */
export function standardControls({ map, store, root }: MapContext): void {
  const { roadbook } = store.state
  const unit = () => {
    // Read just to make the watch below depend on the revision of the settings.
    void roadbook.revisions.settings
    return roadbook.roadbook.settings.units === 'statute' ? 'imperial' : 'metric'
  }
  const scale = new ScaleControl({ maxWidth: 150, unit: unit() })
  map.addControl(scale, 'bottom-left')
  map.addControl(new AttributionControl({ compact: true }), 'bottom-right')
  watch(unit, (now) => scale.setUnit(now))
  // Can be found only now, since the control builds its button when it is added to the map.
  const credits = root.querySelector<HTMLElement>('.maplibregl-ctrl-attrib-button')!
  // The renderer speaks English.
  watchEffect(() => {
    map.getCanvas().ariaLabel = t('Map')
    credits.title = credits.ariaLabel = t('Map Credits')
  })
  watch(pixelRatio, () => map.resize())
  // What shares the map's lower edge takes the room that the others leave.
  const edge = {
    '--scale-width': root.querySelector<HTMLElement>('.maplibregl-ctrl-scale')!,
    '--credits-width': credits.parentElement!,
  }
  // An observer also reports once when it starts to observe, so the variables are set without
  // waiting for a first resize.
  const sizes = new ResizeObserver(() => {
    for (const [name, { offsetWidth }] of Object.entries(edge))
      root.style.setProperty(name, `${offsetWidth}px`)
  })
  for (const element of Object.values(edge)) sizes.observe(element)
  onScopeDispose(() => sizes.disconnect())

  // A page never leaves for another address.
  root.addEventListener('click', (event) => {
    // The click may land on an element inside the link, so the nearest link around it is taken.
    const link = event.target instanceof Element && event.target.closest<HTMLAnchorElement>('a[href]')
    if (!link) return
    event.preventDefault()
    platform.ipc.send('open-in-browser', link.href)
  })
}
