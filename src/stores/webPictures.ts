import { shallowReactive } from 'vue'
import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import type { Waypoint } from '@/model/types'
import { toast } from '@/toasts'
import { isWebAddress } from '@/utils/pictures/gate'
import { ask } from './questions'

/** What the reader of a roadbook has agreed to load from the web, while the window is open. */
export const agreedPictures: Set<string> = shallowReactive(new Set())

/** What he has left out of the open roadbook: copying its rows asks no question twice. */
const leftOut = new Set<string>()

const waits = (address = '') => isWebAddress(address) && !agreedPictures.has(address)

/** False for a picture on the web that the reader has not agreed to. */
export const mayLoad = (address: string) => !waits(address)

/** So many are named, of as many as a file may hold. */
const NAMED_HOSTS = 3

function hostsOf(addresses: readonly string[]): string {
  const hosts = new Set(addresses.map((address) => new URL(address).host))
  return [...[...hosts].slice(0, NAMED_HOSTS), ...(hosts.size > NAMED_HOSTS ? ['…'] : [])].join(', ')
}

/** Asks before backgrounds of these waypoints are loaded from the web: that tells others who reads the roadbook. */
export async function askForPictures(waypoints: readonly Waypoint[]): Promise<void> {
  const addresses = waypoints
    .map(({ notes }) => notes.backgroundImageUrl ?? '')
    .filter((address) => waits(address) && !leftOut.has(address) && URL.canParse(address))
  if (!addresses.length) return
  const what = t('{{count}} background(s) of the notes are left out: they lie on the web, at {{hosts}}.', {
    count: addresses.length,
    hosts: hostsOf(addresses),
  })
  if (platform.app.unattended) return void toast.warning(what)
  const { confirmed } = await ask({
    title: t('Load pictures from the web?'),
    text: [what, t('Loading them tells that address that you have opened this roadbook.')],
    confirm: t('Load'),
    cancel: t('Leave Out'),
  })
  for (const address of addresses) (confirmed ? agreedPictures : leftOut).add(address)
}

/** The same for a roadbook that has just been opened, whatever was answered before. */
export function askForPicturesAnew(waypoints: readonly Waypoint[]): Promise<void> {
  leftOut.clear()
  return askForPictures(waypoints)
}
