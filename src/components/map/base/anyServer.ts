import { addProtocol } from 'maplibre-gl'
import { fetchTile } from './fetchTile'

const SCHEME = 'any-server'

/** The form of a tile address in which the renderer asks servers that answer no pages, too. */
export const anyServer = (template: string): string => `${SCHEME}://${template}`

/** The address in such a form, or any other. */
export const plainTemplate = (template: string): string => template.replace(`${SCHEME}://`, '')

addProtocol(SCHEME, async ({ url }, { signal }) => {
  const { status, data } = await fetchTile(plainTemplate(url), signal)
  // An empty answer says that there is no such tile.
  if (status !== 200) throw Object.assign(new Error('no tile'), { status: status === 204 ? 404 : status })
  return { data }
})
