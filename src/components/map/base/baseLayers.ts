import type { RasterTileSource, StyleSpecification, VectorTileSource } from 'maplibre-gl'
import { tileAddress, tileServices } from '@/configs/tileServices'
import type { MapContext } from '../context'
import { anyServer } from './anyServer'
import type { TileLayer } from './chosenBase'
import { groundColour, plainStyle } from './plainStyle'

const TILES = 'custom-tile-source'
const TILE_LAYER = 'custom-tile-layer'

/** What the makers of the tiles want to be named; the user's own are named as the user calls them. */
const attributionOf = ({ url, name }: TileLayer): string =>
  tileServices.find((service) => tileAddress(service) === url)?.attribution ?? name.replace(/[<>&"']/g, '')

/** Of a hosted style, the source of what covers the ground: imagery, where there is any. */
function groundOf({ sources }: StyleSpecification): string | undefined {
  const ids = Object.keys(sources)
  return ids.find((id) => sources[id]!.type === 'raster') ?? ids[0]
}

/** What is drawn beneath the route: a hosted style or the plain one, and tiles over it. */
export class BaseLayers {
  private hasPlainStyle = true
  private tiles: TileLayer | undefined
  private groundSource: string | undefined

  constructor(private readonly context: MapContext) {
    context.onStyle(() => this.addTiles())
  }

  /** Swaps what differs: between two tile services the layers of the route stay where they are. */
  put(style: StyleSpecification | undefined, tiles: TileLayer | undefined, isDark: boolean): void {
    const { map, hasStyle } = this.context
    this.tiles = tiles
    this.groundSource = tiles ? TILES : style && groundOf(style)
    if (style || !this.hasPlainStyle) {
      this.hasPlainStyle = !style
      map.setStyle(style ?? plainStyle(isDark), { diff: false })
      return
    }
    if (!hasStyle) return
    if (map.getLayer(TILE_LAYER)) map.removeLayer(TILE_LAYER)
    if (map.getSource(TILES)) map.removeSource(TILES)
    this.addTiles()
  }

  /** Colours the plain style. */
  darken(isDark: boolean): void {
    if (this.hasPlainStyle)
      this.context.map.setPaintProperty('ground', 'background-color', groundColour(isDark))
  }

  /** The source of what covers the ground, if it has this id. */
  groundWith(id: string | undefined): RasterTileSource | VectorTileSource | undefined {
    return id !== undefined && id === this.groundSource
      ? this.context.map.getSource<RasterTileSource>(id)
      : undefined
  }

  private addTiles(): void {
    if (!this.tiles) return
    const { url, tms } = this.tiles
    const maxzoom = 'maxzoom' in this.tiles ? this.tiles.maxzoom : undefined
    this.context.addSource(TILES, {
      type: 'raster',
      tiles: [anyServer(url)],
      tileSize: 256,
      scheme: tms ? 'tms' : 'xyz',
      attribution: attributionOf(this.tiles),
      ...(typeof maxzoom === 'number' && { maxzoom }),
    })
    this.context.addLayer({ id: TILE_LAYER, type: 'raster', source: TILES })
  }
}
