/*
 * Runs the save, save-as, export and new-file actions of a real store against a fake disk with
 * scripted answers. A test lines up dialog places and buttons on the desk, may hook into the
 * moment of writing, and then compares the files on the desk with the flags and path in the state.
 * The timing cases matter here: edits, second saves and newly opened roadbooks that arrive while a
 * dialog is open or a file is being written.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { platform } from '@/api/platformAPI'
import type { ProgramStore } from '@/stores'
import { createProgramStore } from '@/stores/createProgramStore'
import { sitDown, type Desk } from '../../../../test/fixtures/disk'
import { makeRoute } from '../../../../test/fixtures/makeRoute'

let desk: Desk
let store: ProgramStore
const state = () => store.state.roadbook

beforeEach(() => {
  vi.spyOn(console, 'error').mockReturnValue()
  desk = sitDown()
  store = createProgramStore()
  // Each test begins with 20 unsaved waypoints, a count that the new-roadbook tests use to tell
  // whether the route was replaced.
  store.commit('setState', { roadbook: makeRoute({ points: 20, waypoints: 4 }), needsSave: true })
})

describe('saving', () => {
  it('asks for a place the first time only', async () => {
    // No place is lined up, so the dialog gives no path: the save ends quietly, with the roadbook
    // still unsaved and no file written.
    await store.dispatch('saveFile')
    expect([state().needsSave, state().saving, desk.files.size]).toEqual([true, false, 0])

    desk.choices = ['/home/leg.vl2']
    await store.dispatch('saveFile')
    expect([state().needsSave, state().filepath]).toEqual([false, '/home/leg.vl2'])
    expect(store.state.view.recentFiles).toEqual(['/home/leg.vl2'])
    store.commit('editRoadbookHeader', { property: 'name', text: 'Leg 7' })
    await store.dispatch('saveFile')
    expect(desk.files.get('/home/leg.vl2')).toContain('"Leg 7"')
  })

  it('asks once for a place when it is told twice, and the place is not given', async () => {
    const ask = vi.spyOn(platformAPI!.dialog, 'showSaveDialog')
    // The first call sets saving and isNaming before it waits for the dialog, so the second finds
    // both set and returns without asking.
    await Promise.all([store.dispatch('saveFile'), store.dispatch('saveFile')])
    expect(ask).toHaveBeenCalledOnce()
    expect(state()).toMatchObject({ needsSave: true, saving: false })
  })

  it('leaves unsaved what is edited while the file is being written', async () => {
    desk.choices = ['/home/leg.vl2']
    // The text was serialized before the write began, so this edit cannot be in the file and the
    // end of the save must not mark it as saved.
    desk.meanwhile = () => store.commit('editRoadbookHeader', { property: 'name', text: 'Too late' })
    await store.dispatch('saveFileAs')
    expect(desk.files.get('/home/leg.vl2')).not.toContain('Too late')
    expect(state().needsSave).toBe(true)
  })

  // The two writers are waited for differently: a save under way is held in a promise, while an
  // export is noticed only when the saving flag changes.
  const writers = [['saveFile'], ['exportKmlAs', { filePath: '/home/leg.kml' }]] as const
  it.each(writers)('writes what was edited during %s when it is saved then', async (action, request?) => {
    store.commit('setState', { filepath: '/home/leg.vl2' })
    let again: Promise<void> | undefined
    desk.meanwhile = () => {
      // The save started here writes a file too; without this guard, its own write could run the
      // hook and start yet another save.
      if (again) return
      store.commit('editRoadbookHeader', { property: 'name', text: 'Too late' })
      again = store.dispatch('saveFile')
    }
    await store.dispatch(action as 'exportKmlAs', request)
    // The second save is a promise of its own and may outlast the first action, so the checks wait
    // for both.
    await again
    expect(desk.files.get('/home/leg.vl2')).toContain('Too late')
    expect(state()).toMatchObject({ needsSave: false, saving: false })
  })

  it('keeps what another program has written into the file', async () => {
    desk.choices = ['/home/leg.vl2']
    await store.dispatch('saveFileAs')
    await store.dispatch('saveFile')
    // Saving twice in a row makes no backup, since the file still holds what the program itself
    // wrote.
    expect(desk.files.size).toBe(1)
    desk.files.set('/home/leg.vl2', 'the work of a colleague')
    await store.dispatch('saveFile')
    expect(desk.files.get('/home/leg.vl2')).toContain('"route"')
    // Only the start of the backup's name is compared, as the rest varies with the time of saving.
    const copy = [...desk.files.keys()].find((path) => path.startsWith('/home/Backup_of_leg_as_saved_on_'))
    expect(desk.files.get(copy!)).toBe('the work of a colleague')

    // The folder may take no new file.
    vi.spyOn(platform.fileSystem, 'copyFile').mockRejectedValueOnce(new Error('EPERM'))
    // When the copy beside the file fails, the backup is expected in this folder instead, and the
    // save still goes through.
    vi.spyOn(platform.app, 'getPathSync').mockReturnValue('/profile')
    desk.files.set('/home/leg.vl2', 'more of it')
    await store.dispatch('saveFile')
    expect(desk.files.get('/home/leg.vl2')).toContain('"route"')
    const refuge = [...desk.files.keys()].find((path) => path.startsWith('/profile/Backup_of_leg_'))
    expect(desk.files.get(refuge!)).toBe('more of it')

    // A small change in the same second tells by the content alone.
    const colleague = `[${desk.files.get('/home/leg.vl2')!.slice(1)}`
    // The colleague's text differs from the saved one in its first character only, so its length
    // gives nothing away either.
    desk.files.set('/home/leg.vl2', colleague)
    await store.dispatch('saveFile')
    expect([...desk.files.values()]).toContain(colleague)
  })

  it('says nothing of a roadbook that was opened while the file was being written', async () => {
    desk.choices = ['/home/leg.vl2']
    desk.meanwhile = () =>
      store.commit('setState', { roadbook: makeRoute({ points: 5 }), filepath: '', needsSave: true })
    // The write compares the open route with the one it began with; they differ now, so neither
    // the path nor the saved state is put on the new roadbook.
    await store.dispatch('saveFileAs')
    expect([state().needsSave, state().filepath]).toEqual([true, ''])
  })

  it('writes the roadbook that its user has named a file for, whatever is opened meanwhile', async () => {
    store.commit('editRoadbookHeader', { property: 'name', text: 'Leg 7' })
    // The other roadbook arrives while the dialog is open. The route to write was taken before the
    // question, so the named file gets "Leg 7", and the path of the newly opened roadbook stays.
    platformAPI!.dialog.showSaveDialog = async () => {
      store.commit('setState', { roadbook: makeRoute({ points: 5 }), filepath: '/home/other.vl2' })
      store.commit('saveEnded')
      return '/home/leg.vl2'
    }
    await store.dispatch('saveFileAs')
    expect(desk.files.get('/home/leg.vl2')).toContain('"Leg 7"')
    expect(state()).toMatchObject({ filepath: '/home/other.vl2', saving: false })
  })

  it('offers another place where the file cannot be written', async () => {
    store.commit('setState', { filepath: '/media/full.vl2' })
    desk.refused.add('/media/full.vl2')
    // The save rejects with the error of the first write, whatever comes of the offer of another
    // place. None is lined up yet, so the roadbook stays unsaved.
    await expect(store.dispatch('saveFile')).rejects.toThrow('EACCES')
    expect([state().needsSave, desk.said]).toEqual([true, ['Error Saving File']])
    desk.choices = ['/home/full.vl2']
    await expect(store.dispatch('saveFile')).rejects.toThrow('EACCES')
    // The write to the other place is not awaited by saveFile, so its result has to be polled for.
    await vi.waitFor(() => expect(state()).toMatchObject({ needsSave: false, filepath: '/home/full.vl2' }))
  })
})

describe('a new roadbook', () => {
  it.each([
    { button: 'Cancel', place: '/a.vl2', replaced: false, saved: false },
    { button: 'Save', place: undefined, replaced: false, saved: false },
    { button: 'Save', place: '/a.vl2', replaced: true, saved: true },
    { button: 'Discard', place: undefined, replaced: true, saved: false },
  ])('after "$button" and the place $place', async ({ button, place, replaced, saved }) => {
    // "Save" without a place counts as a refusal: the roadbook is still unsaved after the attempt,
    // so it must not be replaced.
    desk.buttons = [button]
    desk.choices = place ? [place] : []
    const asked = store.dispatch('newFile', 'road_rally')
    if (replaced) await asked
    else await expect(asked).rejects.toThrow('cancelled')
    expect([state().roadbook.waypoints.length, desk.files.size]).toEqual([replaced ? 0 : 20, saved ? 1 : 0])
    if (replaced)
      expect(state()).toMatchObject({ roadbook: { current_style: 'road_rally' }, needsSave: false })
  })

  it('needs no question about what a save is just writing', async () => {
    store.commit('setState', { filepath: '/home/leg.vl2' })
    // The save is already running when the new file is asked for; the check for unsaved changes
    // waits for it and then finds nothing to ask about.
    await Promise.all([store.dispatch('saveFile'), store.dispatch('newFile', 'road_rally')])
    expect([desk.said, desk.files.size, state().roadbook.waypoints.length]).toEqual([[], 1, 0])
  })

  it('is given up by "Cancel" also when the changes have been saved meanwhile', async () => {
    // The answer is judged before the unsaved flag is read again, so a save that ends meanwhile
    // does not turn "Cancel" into consent.
    platformAPI!.dialog.showMessageBox = async ({ cancelId = 0 }) => {
      store.commit('saveSuccessful')
      return { response: cancelId, checkboxChecked: false }
    }
    await expect(store.dispatch('newFile', 'road_rally')).rejects.toThrow('cancelled')
  })
})
