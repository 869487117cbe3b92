/*
 * Builds the list of XML elements that describe one waypoint to a rally device. The route style
 * decides what goes in: a road rally adds stage distances and, where a section opens, its header,
 * while the Dakar style leaves out heading and coordinates. Everything is gathered in one array
 * whose order is the order of output, and the helpers below turn missing numbers into fixed texts.
 */
import { controlNumbersOf, sectionMinutes, stageNumberOf } from '@/model/sections'
import type { Route, SectionHeader, Waypoint } from '@/model/types'
import type { XmlElement } from '@/serializers/xml/writeXml'
import { controlOptions, controlZoneMarkers } from '@/utils/controls/controlZones'
import { printedAhead, printedPartial } from '@/utils/route/printedPartial'
import type { DeviceProfile } from './deviceProfiles'
import { iconTags } from './iconTags'

/** Two decimals; a bare "0" for none. */
const distance = (value: number | undefined) => (value ? value.toFixed(2) : '0')
/**
 * Unlike the helper above, a zero prints as "0.00" here; only a missing value gives way to `none`.
 */
const fixed = (value: number | undefined, none = '') => value?.toFixed(2) ?? none

/** What a rally device learns about one waypoint; the pictures are filled in by the caller. */
export function waypointExtensions(
  route: Route,
  waypoint: Waypoint,
  profile: DeviceProfile,
  pictures: XmlElement[],
): XmlElement[] {
  const { current_style, settings } = route
  const elements: XmlElement[] = [{ name: 'distance', text: distance(waypoint.t_distance) }]
  const add = (...more: XmlElement[]) => elements.push(...more)

  if (current_style === 'road_rally') {
    add(...stageDistances(waypoint))
    if (waypoint.sectionHeader) add(sectionHeader(waypoint.sectionHeader, waypoint))
  }
  if (current_style !== 'cross_country_dakar') {
    const { t_cap = -1 } = waypoint
    // The default of -1 stands for no heading, so a heading of 0 still passes. The waypoint's own
    // flag wins over the route's setting, even when it is false.
    if (t_cap >= 0 && (waypoint.showHeading ?? settings.showHeadings))
      add({ name: 'cap', text: String(Math.round(t_cap)) })
    if (profile.coordinates && (waypoint.showCoordinates ?? settings.showCoordinates))
      add({ name: 'show_coordinates' })
  }
  if (waypoint.modType) add({ name: waypoint.modType })
  if (current_style === 'road_rally' && waypoint.showSignalStrength)
    add({
      name: 'signal_strength',
      attributes: { alt: Math.round(waypoint.ele ?? 0) },
      text: String(Math.round(waypoint.signalStrength ?? 3)),
    })
  add(...pictures)
  add(...controlZoneMarkers(controlOptions(waypoint.notes?.elements).zones).map((name) => ({ name })))
  // Has to come last, because it is handed the elements gathered so far.
  add(...iconTags(waypoint, elements))
  return elements
}

function stageDistances(waypoint: Waypoint): XmlElement[] {
  const { top = 0, bottom = 0 } = waypoint.gravelLine ?? {}
  const partial = printedPartial(waypoint.t_distance, waypoint.t_partialDistance)
  const elements: XmlElement[] = [
    { name: 'distance_partial', text: fixed(partial, '0') },
    {
      name: 'distance_regress',
      text: fixed(printedAhead(waypoint, waypoint.t_ssDistanceToNextSSCountdown), '0'),
    },
    { name: 'gravel_line', attributes: { top, bottom } },
  ]
  // Only an explicit true counts: a waypoint with the flag unset gets neither element.
  if (waypoint.t_ss === true)
    elements.push(
      { name: 'in_ss' },
      {
        name: 'ss_distance_regress',
        text: fixed(printedAhead(waypoint, waypoint.t_ssDistanceCountdown), '0'),
      },
    )
  return elements
}

/** As the roadbook prints it. */
function sectionHeader(header: SectionHeader, opening: Waypoint): XmlElement {
  // A numeric ordinal is rounded and kept even when it is 0. A text is kept as it is, and an empty
  // or missing one gives way to the stage number worked out from the header.
  const { sSOrdinal } = header
  const { from, to } = controlNumbersOf(header)
  // A header that doesn't say whether it is a transit counts as one. Missing distances become
  // empty attributes, not zeros.
  return {
    name: 'section_header',
    attributes: {
      transit: String(header.transit !== false),
      name: header.sSName ?? '',
      ssNum: typeof sSOrdinal === 'number' ? Math.round(sSOrdinal) : sSOrdinal || stageNumberOf(header),
      ssDist: fixed(printedAhead(opening, header.t_ss_distance)),
      average: fixed(header.t_average),
      distance: fixed(printedAhead(opening, header.t_distance)),
      time: sectionMinutes(header.time),
      day: header.day ?? '',
      section: header.section ?? '',
      tcFrom: `${from} ${header.tcStart ?? ''}`,
      tcTo: `${to} ${header.tcEnd ?? ''}`,
    },
  }
}
