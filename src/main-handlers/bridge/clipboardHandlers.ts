/*
 * Gives pages the clipboard as text, RTF, HTML, pictures or a format of their own, by passing each
 * request on to the runtime's clipboard.
 */
import { CLIPBOARD_CHANNELS } from '@/api/channels'
import { exactBytes, isByteSource } from '@/api/plainValue'
import type { ClipboardRequests } from '@/api/platformAPI'
import type { Runtime } from '@/runtime/runtime'
import { handleRequests } from './requests'

export function registerClipboardHandlers({ clipboard, ipcMain }: Runtime): void {
  handleRequests<ClipboardRequests>(ipcMain, CLIPBOARD_CHANNELS, {
    readText: () => clipboard.readText(),
    writeText: (_, text) => clipboard.write({ text }),
    readRTF: () => clipboard.readRTF(),
    writeRTF: (_, rtf) => clipboard.write({ rtf }),
    readHTML: () => clipboard.readHTML(),
    writeHTML: (_, html) => clipboard.write({ html }),
    readImage: () => clipboard.readImage(),
    async writeImage(_, image) {
      // Without a picture nothing is written, and the clipboard keeps what it has.
      if (image) await clipboard.write({ image })
    },
    availableFormats: () => clipboard.availableFormats(),
    async write(_, content) {
      const { image, ...texts } = content ?? {}
      // Anything but a non-empty text is left out as image, while the other formats are still
      // written.
      await clipboard.write(typeof image === 'string' && image ? { ...texts, image } : texts)
    },
    async readCustom(_, format) {
      return new TextDecoder().decode(await clipboard.readBuffer(format))
    },
    // Text is stored as UTF-8, which readCustom decodes again.
    writeCustom: (_, format, data) =>
      clipboard.writeBuffer(format, isByteSource(data) ? exactBytes(data) : new TextEncoder().encode(data)),
    clear: () => clipboard.clear(),
  })
}
