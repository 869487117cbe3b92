/*
 * Checks the way from waypoints to a finished SVG: columns of distance and elevation, the figures,
 * thinning and smoothing of the line, and both pictures. Routes run due north with one kilometre
 * between points, so a point's index is also its distance in kilometres. That keeps inputs small
 * enough to work out the expected figures and coordinates by hand. The last cases check which icon
 * tags make a control marker.
 */
import { describe, expect, it } from 'vitest'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import type { Waypoint, WaypointIcon } from '@/model/types'
import { getControlMarkers } from './controlMarkers'
import { calculateElevationStats, extractElevationData } from './elevationData'
import { generateElevationProfileSVG } from './gpxProfile'
import { generateSVG, type ElevationProfile, type PrintedProfileOptions } from './printedProfile'
import { filterOutliers, getProcessedPoints } from './processedPoints'
import { profileYAtX, smoothPoints } from './profileLine'

/**
 * Degrees of latitude to a kilometre, so that index * KM puts point 5 five kilometres from point
 * 0.
 */
const KM = 1 / 111.19508
/** A route to the north with a point every kilometre. */
const route = (...elevations: (number | null)[]): Waypoint[] =>
  elevations.map((ele, index) => ({ ...getEmptyWaypoint(), lat: index * KM, ele }))
const data = (...elevations: (number | null)[]) => extractElevationData(route(...elevations))
const statsOf = (...elevations: (number | null)[]) => calculateElevationStats(data(...elevations))

describe('figures', () => {
  it('count climb and descent in steps of three metres', () => {
    const stats = statsOf(100, 101, 102, 103, 99, 95)
    // 100 becomes the reference; 101 and 102 are too near to it, 103 adds 3 to the climb and
    // becomes the next reference. 99 and 95 then each take 4 down. The mean is 600 / 6.
    expect(stats).toMatchObject({
      totalClimb: 3,
      totalDescent: 8,
      accumulatedElevation: 3,
      min: 95,
      max: 103,
      avgElevation: 100,
      startElevation: 100,
      finishElevation: 95,
    })
    expect([stats!.minDistance, stats!.maxDistance, stats!.totalDistance]).toEqual([
      expect.closeTo(5, 4),
      expect.closeTo(3, 4),
      expect.closeTo(5, 4),
    ])
    // 2.9 m is below the threshold, so the reference stays at 100 and the way back is a step of 0.
    expect(statsOf(100, 102.9, 100)).toMatchObject({ totalClimb: 0, totalDescent: 0 })
  })

  it('leave out points without an elevation and those at exactly 0 m', () => {
    expect(statsOf(0, null, 0)).toBeNull()
    // Points left out still count for distance: 60 stands at 3 km, and the 0 behind it does not
    // lengthen the profile.
    expect(statsOf(null, 0, 50, 60, 0)).toMatchObject({
      min: 50,
      startElevation: 50,
      finishElevation: 60,
      totalDistance: expect.closeTo(3, 4),
    })
  })

  it('skip a second point at the same place for climb and descent only', () => {
    const there = route(100, 200, 100)
    // Puts the second point onto the first, so both lie at 0 km. The 200 m still reach max, but
    // the climb goes from 100 straight to the last 100.
    there[1]!.lat = 0
    expect(calculateElevationStats(extractElevationData(there))).toMatchObject({ max: 200, totalClimb: 0 })
  })
})

describe('the drawn line', () => {
  it('keeps ends, summit and valley of a long track', () => {
    const heights = Array.from({ length: 5000 }, (_, i) => 500 + Math.sin(i / 700) * 100)
    heights[1234] = 2500
    heights[4321] = 12
    const points = getProcessedPoints(data(...heights))
    expect(points.length).toBeLessThanOrEqual(150)
    expect(points.map(({ waypointIndex }) => waypointIndex)).toEqual(
      expect.arrayContaining([0, 1234, 4321, 4999]),
    )
    // Both extremes lie more than 200 m off their neighbours; the summit keeps its height only
    // because getProcessedPoints passes it to filterOutliers as kept.
    expect(points.find(({ waypointIndex }) => waypointIndex === 1234)!.elevation).toBe(2500)
  })

  it('brings a spike of more than 200 m down to its neighbours', () => {
    const heights = (...elevations: number[]) =>
      filterOutliers(elevations.map((elevation, i) => ({ distance: i, elevation, waypointIndex: i }))).map(
        ({ elevation }) => elevation,
      )
    // The neighbours' mean is 110: 400 is 290 away and is replaced by it, while 300 is 190 away
    // and stays.
    expect(heights(100, 400, 120)).toEqual([100, 110, 120])
    expect(heights(100, 300, 120)).toEqual([100, 300, 120])
  })

  it('is smoothed over its own points and can be read at any place', () => {
    const points = [0, 3, 6, 3, 0].map((y, x) => ({ x, y }))
    // The ends have no full window and stay; the middle becomes (3 + 6 + 3) / 3 = 4.
    expect(smoothPoints(points, 3).map(({ y }) => y)).toEqual([0, 3, 4, 3, 0])
    // Left of the first point and right of the last, the height of that end applies.
    expect([-1, 0.5, 9].map((x) => profileYAtX(x, points))).toEqual([0, 1.5, 0])
    expect(profileYAtX(1, [])).toBeNull()
  })
})

describe('the picture in GPX files', () => {
  it('is drawn as worked out by hand', () => {
    // The graph is 100 wide and 75 high. Padding of 5 m at both ends makes the range 95 to 205 m,
    // so 100 m lies at 12 + 105 * 75 / 110 = 83.59. Three points are too few for smoothing or a
    // curve.
    expect(generateElevationProfileSVG(route(100, 200, 150), 112, 99)!.split('\n')).toEqual([
      '<svg xmlns="http://www.w3.org/2000/svg" width="112" height="99" viewBox="0 0 112 99">',
      '<rect x="0" y="0" width="112" height="99" fill="#ffffff"/>',
      ...[30.75, 49.5, 68.25].map(
        (y) => `<line x1="6" y1="${y}" x2="106" y2="${y}" stroke="#dddddd" stroke-width="0.5"/>`,
      ),
      '<line x1="56" y1="12" x2="56" y2="87" stroke="#dc3545" stroke-width="1.5" stroke-dasharray="4,3"/>',
      '<polygon points="56,87 51,92 61,92" fill="#dc3545"/>',
      '<line x1="6" y1="12" x2="6" y2="87" stroke="#28a745" stroke-width="1.5" stroke-dasharray="4,3"/>',
      '<polygon points="6,12 1,7 11,7" fill="#28a745"/>',
      '<polyline points="6.00,83.59 56.00,15.41 106.00,49.50" fill="none" stroke="#000000" stroke-width="1"/>',
      '<rect x="0" y="0" width="112" height="99" fill="none" stroke="#000000" stroke-width="0.5"/>',
      '</svg>',
    ])
  })

  it('is a curve from four points on, flat along the top where the ground is', () => {
    // Without a height range the scale is 1 and all points lie at the top, y = 12. Points stand 30
    // apart; the second control point is 36 - 60 / 2 = 6, just within its segment.
    const curve = 'd="M 6.00 12.00 C 21.00 12.00, 6.00 12.00, 36.00 12.00 C'
    const svg = generateElevationProfileSVG(route(70, 70, 70, 70), 102, 100)
    expect(svg).toContain(curve)
  })

  // The first three have no usable elevation; the last has figures, but a single point makes no
  // line.
  it.each([[[]], [[null, null]], [[0, 0, 0]], [[500]]])('does not exist for %j', (elevations) =>
    expect(generateElevationProfileSVG(route(...elevations))).toBeNull(),
  )
})

describe('the printed profile', () => {
  const print = (elevations: number[], options: Partial<PrintedProfileOptions> = {}) => {
    const waypoints = route(...elevations)
    // A segment takes the colour of the point it leads to, so the first waypoint's colour does not
    // show.
    waypoints.slice(1).forEach((waypoint) => (waypoint.t_baseColor = 'red'))
    waypoints.at(-1)!.t_baseColor = 'blue'
    const shown = [0, 1]
    const icon = { src: '/icons/fuel.svg', gpx_tags: "<openrally:fuel value='1'/>" } as WaypointIcon
    waypoints[1]!.waypointIcon = icon
    const profile: ElevationProfile = {
      waypoints,
      data: extractElevationData(waypoints),
      stats: calculateElevationStats(extractElevationData(waypoints))!,
      markers: getControlMarkers(waypoints, shown),
    }
    return generateSVG(profile, {
      width: 402,
      height: 95,
      units: 'metric',
      iconDataUri: () => 'data:image/png;base64,AA==',
      ...options,
    })!
  }

  it('has its title, its figures and the colours of the stages', () => {
    const svg = print([1000, 1100, 1050])
    expect(svg).toContain('text-anchor="middle">ELEVATION PROFILE</text>')
    expect(svg).toContain(
      '<text x="4" y="79" font-family="Helvetica, sans-serif" font-size="7" fill="#666666">',
    )
    expect(svg).toContain('text-anchor="middle">1,100m</text>')
    expect(svg.match(/stroke="#(ec2227|3b82f6)"/g)).toEqual(['stroke="#ec2227"', 'stroke="#3b82f6"'])
    expect(print([1000, 1100], { units: 'statute' })).toContain('>3,281ft</text>')
  })

  it('stands an icon above the ground where a stage has a control', () => {
    const svg = print([1000, 1100, 1050])
    // Waypoint 1 is halfway, at 6 + 390 / 2 = 201. The line starts below the icon at 16 + 16 + 1 =
    // 33; the summit is higher than that, so it runs to the bottom, 95 - 26 - 2 = 67.
    expect(svg).toContain('<line x1="201.00" y1="33.00" x2="201.00" y2="67.00" stroke="#666666"')
    expect(svg).toContain(
      '<image href="data:image/png;base64,AA==" x="193.00" y="16.00" width="16" height="16"/>',
    )
    expect(print([1000, 1100], { iconDataUri: () => null })).not.toContain('<image')
  })

  it('is the graph alone without the figures', () => {
    const svg = print([500, 500, 500], { includeStats: false })
    expect(svg).not.toContain('<text')
    expect(svg).toContain('<line x1="6.00" y1="2.00" x2="201.00" y2="2.00"')
  })
})

it.each([
  ['<openrally:dss/>', 'dss'],
  ['<speed>60</speed>,<ass />', 'ass'],
  ['<DSS/>', undefined],
  ['<fuelling/>', undefined],
])('an icon tagged %s is marked as %s', (gpx_tags, kind) => {
  // The src must not be empty, or the icon would be passed over whatever its tags.
  const waypoint = { ...getEmptyWaypoint(), waypointIcon: { src: 'x', gpx_tags } as WaypointIcon }
  expect(getControlMarkers([waypoint], [0])[0]?.kind).toBe(kind)
})
