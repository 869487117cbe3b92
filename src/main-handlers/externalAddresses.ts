import type { Shell } from '@/runtime/runtime'

/**
 * Hands an address to the system's own program for it when its scheme is one of the given ones,
 * such as "https:"; any other is logged and left alone, since it may start a program.
 */
export async function openExternalAddress(shell: Shell, address: unknown, schemes: string[]): Promise<void> {
  let url: URL
  try {
    url = new URL(String(address))
  } catch {
    return console.warn('[external] refused a text that is no address')
  }
  if (!schemes.includes(url.protocol)) return console.warn('[external] refused scheme:', url.protocol)
  await shell.openExternal(url.href)
}

export const openInBrowser = (shell: Shell, address: unknown): Promise<void> =>
  openExternalAddress(shell, address, ['http:', 'https:'])
