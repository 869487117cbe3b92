export const fillTile = (template: string, z: number, x: number, y: number): string =>
  template.replace('{z}', String(z)).replace('{x}', String(x)).replace('{y}', String(y))

/** The address of the tile that holds a place. With `tms`, rows count from the south. */
export function tileAt(
  template: string,
  { lng, lat }: { lng: number; lat: number },
  zoom: number,
  tms = false,
): string {
  const tiles = 2 ** zoom
  const within = (part: number) => Math.min(tiles - 1, Math.max(0, Math.floor(part * tiles)))
  const column = within(lng / 360 + 0.5)
  const row = within(0.5 - Math.asinh(Math.tan((lat * Math.PI) / 180)) / (2 * Math.PI))
  return fillTile(template, zoom, column, tms ? tiles - 1 - row : row)
}

/** How a server counts its rows, told by which of a few tiles it has; nothing when it has none of them. */
export async function tileScheme(
  template: string,
  has: (address: string) => Promise<boolean>,
): Promise<'xyz' | 'tms' | undefined> {
  if (await has(fillTile(template, 5, 16, 11))) return 'xyz'
  if (await has(fillTile(template, 0, 0, 0))) return 'xyz'
  return (await has(fillTile(template, 5, 16, 20))) ? 'tms' : undefined
}
