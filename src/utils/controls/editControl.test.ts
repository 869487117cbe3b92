/*
 * Checks what happens to a control's options when its author picks zones or a time, and where the
 * target time ends up. The first tests hand literal options to single functions. The last two run
 * whole edits through a store: options are read back, changed, turned into an edit and committed,
 * so each save starts from what the previous one left. Cross country and road rally get one each
 * because they store the time in different places.
 */
import { expect, test } from 'vitest'
import type { ControlZone, IconOptions, ZoneType } from '@/model/icons/iconRecord'
import type { IconElement } from '@/model/elements'
import type { Format, Waypoint } from '@/model/types'
import { getEmptyWaypoint } from '@/model/emptyWaypoint'
import { icons } from '../../../test/fixtures/icons'
import { createProgramStore } from '@/stores/createProgramStore'
import { timeProperties, withOpenAroundClear } from './controlProperties'
import { controlOptionsToEdit, editControl } from './editControl'
import type { RowIcon } from './waypointIcons'
import { withZones } from './zoneChoice'

const out = (type: ZoneType): ControlZone => ({ type, direction: 'out' })
const entrance: ControlZone = { type: 'regroup', direction: 'in' }

// A time survives new zones only if the old zones did not offer it. Service offers 15, so 15 is
// dropped and technical, with 3 and 10 on offer, leaves null; 7 was never on offer and stays.
test.each<[string, IconOptions, ControlZone[], number | null | undefined]>([
  ['the only figure of a zone is taken', { zones: [] }, [out('tfz')], 15],
  ['one of several figures is for the author to choose', { zones: [] }, [out('service')], null],
  ['a figure goes with its zone', { zones: [out('service')], timeAllowed: 15 }, [out('technical')], null],
  ['a figure of the author stays', { zones: [out('service')], timeAllowed: 7 }, [out('technical')], 7],
  ['an entrance holds nobody', { zones: [out('tfz')], timeAllowed: 15 }, [entrance], null],
])('target time: %s', (_, options, zones, time) => {
  expect(withZones(options, zones).timeAllowed).toBe(time)
  // With `keepsTime` set, 20 must survive whatever either set of zones offers.
  expect(withZones({ ...options, timeAllowed: 20 }, zones, true).timeAllowed).toBe(20)
})

test('a regroup exit opens a section until its author says no, and forgets the answer when it goes', () => {
  const chosen = withZones({ zones: [] }, [out('regroup')])
  expect(chosen.opensSection).toBe(true)
  // The touched flag is what makes the refusal last: without it, the next choice with a regroup
  // exit would set `opensSection` to true again.
  const refused = { ...chosen, opensSection: false, opensSectionTouched: true }
  expect(withZones(refused, [entrance, out('regroup')]).opensSection).toBe(false)
  expect(withZones(refused, [])).toEqual({ zones: [], timeAllowed: null })
})

// The `${time}` and `${open}` in these tags are literal text, since the strings are not template
// literals. The same finish icon takes a stage time in a road rally and none in cross country.
test.each<[Partial<IconElement>, Format, string[]]>([
  [{ gpx_tags: '<stop>${time}</stop>', options: { time: 5 } }, 'cross_country', ['stop']],
  [{ gpx_tags: '<stop_for_restart/>' }, 'cross_country', []],
  [{ gpx_tags: "<dt open='${open}'/>", options: { open: 1000 } }, 'cross_country_dakar', ['hold']],
  [{ gpx_tags: '<timecontrol/>', options: { time: 60 } }, 'road_rally', []],
  [{ smartTag: 'ass', gpx_tags: '<ass/>' }, 'road_rally', ['stage']],
  [{ smartTag: 'ass', gpx_tags: '<ass/>' }, 'cross_country', []],
  [{ gpx_tags: '<assistance/>' }, 'road_rally', []],
])('an icon %j takes, in %s, the times %j', (icon, format, times) => {
  expect(timeProperties(icon as RowIcon, format)).toEqual(times)
})

// An open radius below the validation radius is raised to it, so 300 with 500 gives 500. An empty
// or absent one stays as it is instead of becoming a number.
test.each<[unknown, number, unknown]>([
  [300, 500, 500],
  [300, 200, 300],
  [300, 5000, 300],
  ['', 200, ''],
  [undefined, 200, undefined],
])('an open radius of %j with a validation radius of %j becomes %j', (open, clear, then) => {
  expect(withOpenAroundClear({ open, clear }).open).toBe(then)
})

/** A waypoint with a time control in a roadbook of this format, edited as its dialog does. */
function openControl(format: Format) {
  const store = createProgramStore()
  // The empty `zones` list matters: with `zones` undefined, the time would stay on the icon even
  // in cross country.
  const control: IconElement = { ...icons.timeControl, type: 'Icon', eId: 'tc', options: { zones: [] } }
  const waypoint: Waypoint = { ...getEmptyWaypoint(), waypointid: 0, notes: { elements: [control] } }
  store.commit('updateRoadbookMetadata', { current_style: format, waypoints: [waypoint] })
  // Read anew on each call, so that no assertion looks at a waypoint from before a commit.
  const now = () => store.state.roadbook.roadbook.waypoints[0]!
  const icon = () => now().notes.elements[0] as IconElement
  return {
    store,
    now,
    options: () => controlOptionsToEdit(icon(), now(), format),
    // Returns whether there was anything to commit. A null edit skips `updateWaypoint`, but
    // distances are recalculated either way.
    save(edited: IconOptions) {
      const edit = editControl(now(), icon(), edited, {}, format)
      if (edit) store.commit('updateWaypoint', edit.waypoint, edit.itinerary)
      store.commit('recalculateDistances')
      return edit !== null
    },
  }
}

test('in cross country a target time can be corrected, cleared and taken back', () => {
  const { store, now, options, save } = openControl('cross_country')
  const time = () => now().safetyData?.customAllotedTime
  store.commit('updateWaypointSafetyData', { waypointId: 0, safetyData: { postName: 'Ford' } })
  save({ ...options(), zones: [out('service')], timeAllowed: 20 })
  save({ ...options(), timeAllowed: 30 })
  expect([time(), options().timeAllowed]).toEqual(['0:30', 30])
  // Saving what was just read must change nothing: 30 equals the time in force, and the icon has
  // no `timeAllowed` of its own, so the edit is null.
  expect(save(options())).toBe(false)
  save({ ...options(), timeAllowed: null })
  expect(time()).toBeUndefined()
  // Three saves made a change, so three undos walk back from the cleared time to 0:30, 0:20 and
  // none. An extra history entry from the unchanged save would shift this sequence.
  for (const before of ['0:30', '0:20', undefined]) {
    store.state.roadbook.commandHistory.undo()
    store.commit('recalculateDistances')
    expect(time()).toBe(before)
  }
  expect(now().safetyData).toEqual({ postName: 'Ford' })
})

test('in a road rally the target time stands on the icon', () => {
  const { now, options, save } = openControl('road_rally')
  save({ ...options(), zones: [out('service')], timeAllowed: null })
  // Null has to be kept on the icon as a deliberate "no time"; an absent value would fail here.
  expect(options().timeAllowed).toBeNull()
  save({ ...options(), timeAllowed: 45 })
  expect([options().timeAllowed, now().safetyData]).toEqual([45, undefined])
})
