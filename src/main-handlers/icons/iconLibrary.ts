/*
 * Answers the pages' requests about the user's icons and serves their pictures. Lists go out with
 * short addresses in place of the picture data; a page then loads each address, and the returned
 * function finds the icon by the id in it. Changes run through the one `IconFile`, and every page
 * is told once the file is written.
 */
import { join } from 'node:path'
import { ICON_CHANNELS, ICON_SYNC_CHANNELS } from '@/api/channels'
import type { IconRequests, SyncIconRequests } from '@/api/platformAPI'
import type { IconRecord } from '@/model/icons/iconRecord'
import { rearrangeIcon, removeIcon, withIcons } from '@/model/icons/myIcons'
import type { Runtime } from '@/runtime/runtime'
import { pictureSource } from '@/utils/pictures/gate'
import { sanitizeSvg, svgDocument } from '@/utils/pictures/sanitizeSvg'
import { answerBlocking, handleRequests } from '../bridge/requests'
import { dataUrlBytes } from '../files/dataUrl'
import { sendToEveryPage } from '../windows/currentWindow'
import { IconFile } from './iconFile'

/** Where a page finds the pictures of the user's icons: each is loaded when it is seen. */
const PICTURES = '/my-icons/'

/**
 * Icons under `/icons/` keep their own address. An id may hold any characters, so it is encoded:
 * "a/b" becomes `/my-icons/a%2Fb`, and is decoded again when the picture is asked for.
 */
const withoutPicture = (icon: IconRecord): IconRecord =>
  icon.src.startsWith('/icons/') ? icon : { ...icon, src: PICTURES + encodeURIComponent(icon.id) }

function pictureAnswer(icon: IconRecord | undefined): Response {
  // A picture never changes under its id.
  const headers = (type: string) => ({ 'Content-Type': type, 'Cache-Control': 'max-age=31536000, immutable' })
  try {
    const source = pictureSource(icon?.src)
    if (source?.kind === 'svg')
      return new Response(svgDocument(sanitizeSvg(source.text)), { headers: headers('image/svg+xml') })
    if (source?.kind === 'raster') {
      // Takes the type up to the first semicolon: `data:image/png;base64,…` gives `image/png`.
      const [, type = ''] = /^data:([\w/+-]+)/.exec(source.url) ?? []
      return new Response(dataUrlBytes(source.url), { headers: headers(type) })
    }
  } catch {
    // A picture that cannot be shown is none.
  }
  // Reached by a source that is neither svg nor raster, and by a picture that failed above.
  return new Response('Not found', { status: 404 })
}

/**
 * Keeps the user's icons for all windows and tells them of every change. The result answers for the
 * pictures' addresses.
 */
export function registerIconLibrary(runtime: Runtime) {
  const { app, ipcMain } = runtime
  const file = new IconFile(join(app.getPath('userData'), 'icons.json'))
  // Reads through the file's queue, so it sees the changes that were asked for before it.
  const find = async (id: string) => (await file.read()).icons.find((icon) => icon.id === id)
  const change = async (edit: (icons: readonly IconRecord[]) => readonly IconRecord[]) => {
    // An edit that returns the very list it was given writes nothing, and no page is told.
    if (await file.change(edit)) sendToEveryPage(runtime, 'icons-changed')
  }

  handleRequests<IconRequests>(ipcMain, ICON_CHANNELS, {
    async list() {
      const { icons, isDamaged } = await file.read()
      return { icons: icons.map(withoutPicture), isDamaged }
    },
    async add(_, added) {
      let given: IconRecord[] = []
      // The edit runs only when its turn in the queue comes, on the list as it is then. `given` is
      // therefore filled by the time `change` is over, and not before.
      await change((icons) => {
        const result = withIcons(icons, added)
        given = result.given
        return result.icons
      })
      return given
    },
    // Adds the icons as they come, without `withIcons`, and answers with no list.
    append: (_, added) => change((icons) => [...icons, ...added]),
    remove: (_, id, folder) => change((icons) => removeIcon(icons, id, folder)),
    rearrange: (_, id, droppedOnId, folder) =>
      change((icons) => rearrangeIcon(icons, id, droppedOnId, folder)),
  })
  answerBlocking<SyncIconRequests>(ipcMain, ICON_SYNC_CHANNELS, {
    // Gives the stored source itself, not the address that `list` puts in its place; null for an
    // unknown id.
    pictureSync: async (_, id) => (await find(id))?.src ?? null,
  })
  return async (path: string): Promise<Response | null> =>
    path.startsWith(PICTURES)
      ? pictureAnswer(await find(decodeURIComponent(path.slice(PICTURES.length))))
      : null
}
