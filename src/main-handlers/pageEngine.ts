import type { App } from '@/runtime/runtime'

/** The page engine's switches: a debugging port on request, and graphics that hold on Linux. */
export function configurePageEngine({ commandLine }: App): void {
  const debuggingPort = process.env.VL_DIAG_PORT
  if (debuggingPort) commandLine.appendSwitch('remote-debugging-port', debuggingPort)

  if (process.platform !== 'linux') return
  console.log('Applying Linux/NVIDIA GPU workarounds for better performance and stability')
  commandLine.appendSwitch('use-gl', 'angle')
  // Software rendering is asked for with this switch.
  if (!commandLine.hasSwitch('use-angle')) commandLine.appendSwitch('use-angle', 'vulkan')
  commandLine.appendSwitch('disable-gpu-sandbox')
  commandLine.appendSwitch('ignore-gpu-blocklist')
}
