/*
 * Checks that a road speed can be set, read back and cleared, and that it leaves a stage's speed
 * alone.
 */
import { expect, test } from 'vitest'
import { withIcons } from '../../../test/fixtures/withIcons'
import { roadSpeedOf, withRoadSpeed } from './roadSpeed'

test('the speed of the road after a control is in the file; a stage that starts there keeps its own', () => {
  const control = withIcons(['<timecontrol/>'])
  // Clearing the temporary field proves that the 50 comes from the safety data, which is what the
  // file keeps.
  const saved = { ...control, ...withRoadSpeed(control, 50), t_stageSpeed: undefined }
  expect(roadSpeedOf(saved)).toBe(50)
  expect(roadSpeedOf({ ...saved, ...withRoadSpeed(saved, undefined) })).toBeNull()

  const start = withIcons(['<dss/>'], { safetyData: { dssCustomSpeed: 80 } })
  const both = { ...start, ...withRoadSpeed(start, 50) }
  expect([roadSpeedOf(both), both.safetyData?.dssCustomSpeed]).toEqual([50, 80])
})
