import { FEET_PER_METER } from '@/constants'
import type { EtMarker, IconElement } from '@/model/elements'
import type { CellContext } from './cellContext'

/** What stands under an icon that comes with a caption; undefined for all others. */
export function iconCaption(icon: IconElement, { settings, waypoint }: CellContext): string | undefined {
  switch (icon.name) {
    case 'QR GPS':
      return 'GPS'
    case 'QR URL':
      return 'URL'
    case 'Elevation':
      return elevationText(waypoint.ele ?? 0, settings.units === 'metric')
    default:
      return undefined
  }
}

export function elevationText(metres: number, metric: boolean): string {
  return metric ? `${Math.round(metres)}m` : `${Math.round(metres * FEET_PER_METER)}ft`
}

/** A distance marker drawn as one: its distance, and the heading for the CAP types. */
export interface MarkerLabels {
  distance: string
  heading?: string
  /** Length of the heading's small letter. */
  suffix: number
}

export function markerLabels(icon: IconElement, marker: EtMarker | undefined): MarkerLabels {
  const cap = icon.etType === 'cap' || icon.etType === 'capA' || icon.etType === 'capC'
  const distance = `${cap ? 'ET ' : '@ '}${marker?.distance ?? '---'}`
  if (!cap) return { distance, suffix: 0 }
  const suffix = icon.etCapSuffix ?? ''
  return { distance, heading: `${marker?.heading?.toFixed(0) ?? '---'}${suffix}`, suffix: suffix.length }
}
