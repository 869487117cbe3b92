import { rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { PNG } from 'pngjs'
import type { ItineraryPngPayload } from '@/types/itineraryDocuments'
import { dataUrlBytes } from '../files/dataUrl'

/** Measures of the last sheet, for whoever looks into one that came out wrong. Nothing depends on them. */
async function noteMeasures(measures: object): Promise<void> {
  const path = join(tmpdir(), 'vl-png-export.json')
  const text = JSON.stringify({ at: new Date().toISOString(), ...measures }, null, 2)
  try {
    // Others may write in this folder too: what lies there is replaced, never written into.
    await rm(path, { force: true })
    await writeFile(path, text, { flag: 'wx', mode: 0o600 })
  } catch {}
}

/** Lays the pictures of the pane below each other on one white sheet. */
export async function joinSlices(pane: ItineraryPngPayload): Promise<Uint8Array> {
  const { slices, cssWidth, cssHeight, fullHeight } = pane
  const pictures = slices.map(({ dataUrl, offset }) => {
    const picture = PNG.sync.read(dataUrlBytes(dataUrl))
    return { picture, offset }
  })
  const { width } = pictures[0]!.picture
  const scale = cssWidth > 0 ? width / cssWidth : 1
  const measured = pictures.map(({ picture, offset }) => ({
    offset,
    px: `${picture.width}x${picture.height}`,
  }))
  await noteMeasures({ cssWidth, cssHeight, fullHeight, scale, slices: measured })

  const sheet = new PNG({ width, height: Math.round((fullHeight ?? cssHeight) * scale) })
  sheet.data.fill(0xff)
  for (const { picture, offset } of pictures) {
    const top = Math.round(offset * scale)
    const height = Math.min(picture.height, sheet.height - top)
    if (height > 0) PNG.bitblt(picture, sheet, 0, 0, Math.min(width, picture.width), height, 0, top)
  }
  return PNG.sync.write(sheet)
}
