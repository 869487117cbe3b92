import { readdir } from 'node:fs/promises'
import type { SystemPort } from '@/utils/gps/portNames'

/** An open serial port, or one that is opening. */
export interface OpenPort {
  readonly isOpen: boolean
  on(event: 'open' | 'close', handler: () => void): unknown
  on(event: 'data', handler: (bytes: Uint8Array) => void): unknown
  on(event: 'error', handler: (error: Error) => void): unknown
  off(event: 'data', handler: (bytes: Uint8Array) => void): unknown
  write(bytes: Uint8Array): unknown
  close(done: () => void): void
}

export interface SerialPorts {
  list(): Promise<SystemPort[]>
  /** Begins to open; the port reports whether it did. */
  open(path: string, baudRate: number): OpenPort
}

/** The names alone, where Linux runs without the service that the library asks for more. */
async function listDevices(error: NodeJS.ErrnoException): Promise<SystemPort[]> {
  if (process.platform !== 'linux' || error.code !== 'ENOENT') throw error
  const names = await readdir('/dev')
  return names
    .filter((name) => /^(ttyUSB|ttyACM|rfcomm)\d+$/.test(name))
    .map((name) => ({ path: `/dev/${name}` }))
}

/** The system's serial ports. The library behind them is loaded when somebody first uses a receiver. */
export async function loadSerialPorts(): Promise<SerialPorts> {
  const { SerialPort } = await import('serialport').catch((error: Error) => {
    throw new Error(`The library "serialport" cannot be loaded; run "npm install": ${error.message}`)
  })
  return {
    list: () => SerialPort.list().catch(listDevices),
    open: (path, baudRate) =>
      new SerialPort({
        path: process.platform === 'darwin' ? path.replace(/^\/dev\/tty\./, '/dev/cu.') : path,
        baudRate,
        dataBits: 8,
        stopBits: 1,
        parity: 'none',
      }),
  }
}

const CLOSE_TIMEOUT_MS = 3000

/** Over when the port is closed, or will be: a port that is still opening is closed as soon as it is open. */
export function closeQuietly(port: OpenPort, hasOpened: boolean): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, CLOSE_TIMEOUT_MS)
    const done = () => {
      clearTimeout(timer)
      resolve()
    }
    const close = () => {
      try {
        port.close(done)
      } catch {
        done()
      }
    }
    if (port.isOpen) close()
    else if (hasOpened) done()
    else port.on('open', close)
  })
}

export const isPortBusyError = (text: string): boolean =>
  /\b(ebusy|eacces|eaccess|eperm)\b|busy|access denied|permission denied|already open|resource temporarily unavailable/i.test(
    text,
  )
