import type { Waypoint } from '@/model/types'
import { producesItineraryRow } from './waypointActions'

/** Whether the organiser has drawn notes of their own at this waypoint. */
export function hasOrganizerNotes({ organizerNotes }: Pick<Waypoint, 'organizerNotes'>): boolean {
  // Old files hold drawings without a list.
  const elements: unknown = organizerNotes?.elements
  return Array.isArray(elements) && elements.length > 0
}

/** Whether the waypoint belongs in the organiser's book, which leaves out what only the crews need. */
export function showsInNotesOnly(waypoint: Waypoint): boolean {
  return hasOrganizerNotes(waypoint) || producesItineraryRow(waypoint)
}
