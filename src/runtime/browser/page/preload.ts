import { createBridgeAPI } from '@/api/bridge'
import type { PlatformAPI } from '@/api/platformAPI'
import { answerDesktop, isDesktopChannel } from '../wire/desktop'
import { Desktop } from './desktop'
import { guardPage } from './guard'
import { connect, CorePort } from './link'

/** Runs in every document of a window before the page's own scripts. */
interface Introduction {
  key: string
  osPlatform: string
  isDevelopment: boolean
}

const shared = self as { velmoraPage?: Introduction }
const { key, osPlatform, isDevelopment } = shared.velmoraPage ?? {
  key: '',
  osPlatform: '',
  isDevelopment: false,
}
delete shared.velmoraPage

const connection = connect(
  key,
  {
    message: (channel, args) => port.hear(channel, args),
    request(channel, args) {
      if (!isDesktopChannel(channel)) throw new Error(`No such channel: ${channel}`)
      return answerDesktop(desktop, channel, args)
    },
  },
  () => desktop.dismissDialogs(),
)
const port = new CorePort(key, osPlatform, connection)
const isMac = osPlatform === 'darwin'
const desktop = new Desktop(connection, isMac)

guardPage({
  isMac,
  isDevelopment,
  openExternal: (address) => void globalThis.platformAPI?.window.openExternal(address),
})

// Built when the page's own scripts first use it: what it then learns of the core cannot be out of date.
let api: PlatformAPI | undefined
if (!location.pathname.startsWith('/desktop/'))
  Object.defineProperty(globalThis, 'platformAPI', { get: () => (api ??= createBridgeAPI(port)) })
