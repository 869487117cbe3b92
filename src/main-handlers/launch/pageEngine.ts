import { existsSync } from 'node:fs'
import type { App } from '@/runtime/runtime'

const GRAPHICS_CARDS = ['/dev/dri', '/dev/nvidia0']
const VULKAN_DRIVERS = ['/etc/vulkan/icd.d', '/usr/share/vulkan/icd.d', '/usr/local/share/vulkan/icd.d']

const hasVulkan = () => GRAPHICS_CARDS.some(existsSync) && VULKAN_DRIVERS.some(existsSync)

/** The page engine's switches: a debugging port on request, and graphics that the map can rely on. */
export function configurePageEngine({ commandLine }: App): void {
  const debuggingPort = process.env.VL_DIAG_PORT
  if (debuggingPort) commandLine.appendSwitch('remote-debugging-port', debuggingPort)

  // Without a graphics card the processor draws the map.
  commandLine.appendSwitch('enable-unsafe-swiftshader')
  if (process.platform !== 'linux') return
  console.log('Applying Linux/NVIDIA GPU workarounds for better performance and stability')
  commandLine.appendSwitch('disable-gpu-sandbox')
  commandLine.appendSwitch('ignore-gpu-blocklist')
  // A back end that the machine lacks would leave no graphics at all, not even the processor's.
  const backEnd = commandLine.getSwitchValue('use-angle') || (hasVulkan() ? 'vulkan' : '')
  if (!backEnd) return
  commandLine.appendSwitch('use-gl', 'angle')
  commandLine.appendSwitch('use-angle', backEnd)
}
