/*
 * Draws small pictures on offscreen canvases and gives them as PNG bytes. An SVG becomes a square
 * picture, several pictures become a row, and a marker becomes a card with its label. Each result
 * comes out of `paint`, so the PNG of one step can be the input of the next.
 */
import type { EtCard } from '@/serializers/kmz/etIconMarkers'

/** PNGs for programs that show a roadbook on a map. Sizes are pixels. */
type Png = Uint8Array<ArrayBuffer>

const CELL = 64

const card = { font: 'bold 32px Arial', text: 32, margin: 6, gap: 8, icon: 44, radius: 5 }
const headingBox = { height: 40, padding: 16 }

async function paint(
  width: number,
  height: number,
  draw: (context: OffscreenCanvasRenderingContext2D) => void,
) {
  const canvas = new OffscreenCanvas(width, height)
  draw(canvas.getContext('2d')!)
  const picture = await canvas.convertToBlob({ type: 'image/png' })
  return new Uint8Array(await picture.arrayBuffer())
}

export async function svgToPng(svg: string, size = CELL): Promise<Png> {
  const image = new Image(size, size)
  // Escaping keeps a `#`, as in a colour, from ending the address early.
  image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`
  await image.decode()
  return paint(size, size, (context) => context.drawImage(image, 0, 0, size, size))
}

const decode = (picture: Png) => createImageBitmap(new Blob([picture], { type: 'image/png' }))

/** The pictures in a row, each as large as the others. */
export async function sideBySide(pictures: readonly Png[]): Promise<Png> {
  const images = await Promise.all(pictures.map(decode))
  return paint(CELL * images.length, CELL, (context) =>
    images.forEach((image, i) => context.drawImage(image, CELL * i, 0, CELL, CELL)),
  )
}

/**
 * Kept between calls: a card's width must be known before its canvas can be made, so texts are
 * measured on another one.
 */
let ruler: OffscreenCanvasRenderingContext2D | undefined

function widthOf(text: string): number {
  ruler ??= new OffscreenCanvas(1, 1).getContext('2d')!
  ruler.font = card.font
  return Math.ceil(ruler.measureText(text).width)
}

/** A distance marker as a card: its distance, then its icon or its heading. */
export async function etMarkerCard(marker: EtCard, icon: Png | null): Promise<Png> {
  // Without a picture an icon marker shows its label alone.
  const image = marker.variant === 'icon' && icon ? await decode(icon) : undefined
  const heading = marker.variant === 'cap' ? marker.capText || '---' : undefined
  const labelWidth = widthOf(marker.labelText)
  const beside = image
    ? { width: card.icon, height: card.icon }
    : heading
      ? { width: widthOf(heading) + headingBox.padding, height: headingBox.height }
      : undefined
  // With a label 50 wide, an icon makes the card 12 + 50 + 8 + 44 = 114 wide and 12 + 44 = 56
  // high.
  const width = 2 * card.margin + labelWidth + (beside ? card.gap + beside.width : 0)
  const height = 2 * card.margin + Math.max(card.text, beside?.height ?? 0)

  return paint(width, height, (context) => {
    context.fillStyle = '#ffffff'
    context.roundRect(0.5, 0.5, width - 1, height - 1, card.radius)
    context.fill()
    context.font = card.font
    context.textBaseline = 'middle'
    context.fillStyle = '#44B973'
    context.fillText(marker.labelText, card.margin, height / 2)
    if (!beside) return
    const left = card.margin + labelWidth + card.gap
    const top = (height - beside.height) / 2
    if (image) return context.drawImage(image, left, top, beside.width, beside.height)
    context.fillStyle = '#fdef48'
    context.fillRect(left, top, beside.width, beside.height)
    // Set only after the label, which is drawn from its left edge.
    context.textAlign = 'center'
    context.fillStyle = '#000000'
    context.fillText(heading!, left + beside.width / 2, height / 2)
  })
}
