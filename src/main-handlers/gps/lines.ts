import type { OpenPort } from './serialPorts'

/** No sentence is nearly as long: what comes without an end is noise. */
const LONGEST_LINE = 1024

/** Cuts what a port receives into lines. */
export function onLine(port: OpenPort, handler: (line: string) => void): void {
  let rest = ''
  port.on('data', (bytes) => {
    // One character a byte, whatever the noise.
    const lines = (rest + Buffer.from(bytes).toString('latin1')).split(/\r?\n/)
    rest = lines.pop()!.slice(-LONGEST_LINE)
    lines.forEach(handler)
  })
}
