/** A receiver to choose from. */
export interface GpsPort {
  /** As the system names it. */
  path: string
  label: string
  transport: 'usb' | 'bluetooth' | 'unknown'
}

/** Ports of the system itself that no receiver is behind. */
const NEVER_GPS_RE = /debug-console|wlan-debug|bluetooth-incoming-port|\.(soc|mals|gaga)$/i
const TRANSPORT_RANK = { usb: 0, bluetooth: 1, unknown: 2 }

const BLUETOOTH_RE = /bluetooth|rfcomm|garmin|xgps|bad ?elf|spp|\bbt[_\-. ]/
const USB_RE = /usbserial|usbmodem|pl2303|cp210|ftdi|ch340|prolific|ttyusb|ttyacm|\bcom\d/

export const isSelectableGpsPort = (path: string): boolean => !NEVER_GPS_RE.test(path)

export function guessTransport(path: string, description = ''): GpsPort['transport'] {
  const text = `${path} ${description}`.toLowerCase()
  if (BLUETOOTH_RE.test(text)) return 'bluetooth'
  return USB_RE.test(text) ? 'usb' : 'unknown'
}

const shortPortName = (path: string): string => path.replace(/^\/dev\/(tty|cu)\./, '')

/** Only Windows has names that a driver knows from elsewhere. */
const portHint = (path: string): string => (/^com\d+$/i.test(path) ? path.toUpperCase() : '')

function friendlyPortName(path: string, description: string): string {
  const text = `${path} ${description}`.toLowerCase()
  if (/\bglo\b/.test(text)) return 'Garmin GLO'
  if (text.includes('garmin')) return 'Garmin GPS'
  if (/xgps|\bdual\b/.test(text)) return 'Dual XGPS'
  if (/bad ?elf/.test(text)) return 'Bad Elf GPS'
  const hint = portHint(path)
  const transport = guessTransport(path, description)
  if (transport === 'bluetooth') return 'Bluetooth GPS'
  const kind = transport === 'usb' ? 'USB GPS' : 'GPS'
  if (hint) return `${kind} (${hint})`
  return transport === 'usb' ? kind : shortPortName(path)
}

/** What a system tells of a serial port. */
export interface SystemPort {
  path: string
  manufacturer?: string
  friendlyName?: string
  pnpId?: string
}

/** The ports that a receiver may be behind, the likeliest first, each with a name of its own. */
export function receiverPorts(ports: readonly SystemPort[]): GpsPort[] {
  const found = ports
    .filter(({ path }) => isSelectableGpsPort(path))
    .map(({ path, manufacturer = '', friendlyName = '', pnpId = '' }): GpsPort => {
      const description = `${manufacturer} ${friendlyName} ${pnpId}`
      return {
        path,
        label: friendlyPortName(path, description),
        transport: guessTransport(path, description),
      }
    })
    .filter(({ transport }) => transport !== 'bluetooth')
  const isShared = ({ label }: GpsPort) => found.filter((other) => other.label === label).length > 1
  return found
    .map((port) =>
      isShared(port) ? { ...port, label: `${port.label} (${shortPortName(port.path)})` } : port,
    )
    .sort((a, b) => TRANSPORT_RANK[a.transport] - TRANSPORT_RANK[b.transport] || a.path.localeCompare(b.path))
}
