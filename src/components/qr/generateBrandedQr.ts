import QRCode from 'qrcode'
import LOGO_SRC from '../../../resources/pictures/compass-badge.svg'

interface QrOptions {
  /** Pixels. */
  size?: number
  /** Quiet zone around the code, in modules. */
  margin?: number
}

/** The badge hides what smaller codes cannot do without. */
const SMALLEST_VERSION = 4

let badge: Promise<HTMLImageElement> | undefined

/** The badge picture, loaded once a page. Where it is missing, codes come without. */
export function loadLogo(): Promise<HTMLImageElement> {
  badge ??= (async () => {
    const image = new Image()
    image.src = LOGO_SRC
    await image.decode()
    return image
  })()
  return badge
}

/** A QR code of the text as a PNG data URL, with the program's badge in its middle. */
export async function generateBrandedQr(
  text: string,
  { size = 512, margin = 2 }: QrOptions = {},
): Promise<string> {
  const content = text || ' '
  const errorCorrectionLevel = 'H'
  const { version } = QRCode.create(content, { errorCorrectionLevel })
  const surface = document.createElement('canvas')
  await QRCode.toCanvas(surface, content, {
    errorCorrectionLevel,
    version: Math.max(SMALLEST_VERSION, version),
    margin,
    width: size,
    color: { dark: '#000000', light: '#ffffff' },
  })
  const ctx = surface.getContext('2d')
  if (ctx) await drawBadge(ctx, surface.width).catch(() => {})
  return surface.toDataURL('image/png')
}

async function drawBadge(ctx: CanvasRenderingContext2D, width: number): Promise<void> {
  const logo = await loadLogo()
  const side = Math.round(0.32 * width)
  const frame = Math.round(1.12 * side)
  const radius = Math.round(0.16 * side)
  const square = (length: number, corner: number) => {
    const edge = (width - length) / 2
    ctx.beginPath()
    ctx.roundRect(edge, edge, length, length, corner)
  }
  ctx.fillStyle = '#ffffff'
  square(frame, radius + 3)
  ctx.fill()
  ctx.save()
  square(side, radius)
  ctx.clip()
  ctx.drawImage(logo, (width - side) / 2, (width - side) / 2, side, side)
  ctx.restore()
}
