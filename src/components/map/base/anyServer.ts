import { addProtocol } from 'maplibre-gl'
import { fetchTile } from './fetchTile'

const SCHEME = 'any-server'

/** The form of a tile address in which the renderer asks servers that answer no pages, too. */
export const anyServer = (template: string): string => `${SCHEME}://${template}`

addProtocol(SCHEME, async ({ url }) => {
  const { status, data } = await fetchTile(url.slice(SCHEME.length + 3))
  if (status !== 200) throw Object.assign(new Error('no tile'), { status })
  return { data }
})
