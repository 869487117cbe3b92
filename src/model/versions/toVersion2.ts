/*
 * Builds a version 2 route from a version 1 record by flattening its data and filling in defaults
 * for settings that are absent. toVersion2 first gathers the section headers by entry number, then
 * hands each waypoint to waypointToVersion2 and gives the shown ones their header by counting
 * them.
 */
import type { IconLibrary } from '@/model/icons/iconLibrary'
import type { Format, SectionHeader } from '@/model/types'
import type { OldPlace, Route1, Route2 } from './older'
import { waypointToVersion2 } from './waypointToVersion2'

function addressOf(place: OldPlace = {}): string {
  const { addressoption, addresslong, addresscustom } = place
  // Any other option, or a chosen address that is absent, gives an empty string.
  return (addressoption === 1 ? addresslong : addressoption === 2 ? addresscustom : undefined) ?? ''
}

/** The section headers by the number of the roadbook entry that carries them. */
function sectionHeaders(data: Route1['data']): Map<number | undefined, SectionHeader> {
  const headers = new Map<number | undefined, SectionHeader>()
  if (data.tcstartnumber)
    headers.set(1, {
      routeRevised: '',
      section: data.section,
      day: data.day,
      sSName: '',
      time: data.timeallowed,
      tcStartNumber: data.tcstartnumber,
      tcEndNumber: data.tcendnumber,
      // The first header had no name for its start.
      tcStart: data.tcend,
      tcEnd: data.tcend,
    } as SectionHeader)
  // These come second, so one with a start of 1 replaces the header set above. One without a start
  // is stored under undefined, which the count of entries never asks for.
  for (const { start, ...header } of data.ssheaderinfo ?? []) headers.set(start, header as SectionHeader)
  return headers
}

/** Lifts the roadbook out of the record of the online service that version 1 was. */
export function toVersion2(route: Route1, icons: IconLibrary): Route2 {
  const { data } = route
  const { settings = {}, summary = {} } = data
  const format = (route.current_style ?? '') as Format
  const headers = sectionHeaders(data)
  // Counts only waypoints whose show is true, starting at 1: with shown, hidden, shown, the third
  // waypoint looks up header 2 and the hidden one gets none.
  let ordinal = 0
  return {
    version: 2,
    name: route.name,
    description: (format === 'cross_country' ? data.descriptionCc : undefined) ?? route.description,
    startlocation: addressOf(summary.startlocation),
    endlocation: addressOf(summary.endlocation),
    current_style: format,
    waypoints: data.waypoints.map((waypoint, index) => ({
      ...waypointToVersion2(waypoint, format, icons),
      waypointid: index,
      sectionHeader: waypoint.show === true ? headers.get(++ordinal) : undefined,
    })),
    settings: {
      units: route.units === 'miles' ? 'statute' : 'metric',
      showHighlight: true,
      showDistanceTickMark: settings.showStickMarkOnTulips ?? true,
      showCoordinates: settings.showcoordinates ?? false,
      showHeadings: settings.showheadings ?? false,
      showAlternateDistance: settings.showAlternateDistance ?? false,
      showControlPointDetails: false,
      hundredthsStyle: data.fadeHundredthDigit === true ? 'outline' : 'on',
    },
  }
}
