/*
 * Runs the program against a fake panorama service and checks that moves of the map reach the
 * panorama and moves of the panorama reach the map. The tile server sends the source text of
 * `service` as the script, so that function runs inside the frame and can use nothing from this
 * module. The fake writes its latitude, longitude and heading into an `h1`, which the test reads
 * back. The steps of the test build on one another: each starts from the camera, selection and
 * notes that the one before it left.
 */
import { makeRoute } from '../fixtures/makeRoute'
import { expect, test as base } from './program'
import { read, showRoute } from './route'
import { startTileServer } from './tileServer'

/** Stands in for the service's script: a panorama that shows where it is, turns when it is dragged and steps north. */
function service(): void {
  // `setPosition` and `setPov` store the new value before `change` redraws the text and calls the
  // listener, so a listener that asks `getPosition` or `getPov` gets the new state.
  class StreetViewPanorama {
    place = { lat: 0, lng: 0 }
    pov = { heading: 0, pitch: 0 }
    listeners: Record<string, () => void> = {}
    text = document.createElement('h1')
    constructor(element: HTMLElement, options: { position: { lat: number; lng: number } }) {
      this.text.style.cssText =
        'margin: 0; height: 100%; color: #fff; background: linear-gradient(#48c, #063)'
      element.append(this.text)
      element.addEventListener('pointermove', ({ buttons, movementX }) => {
        // One pixel of dragging adds one degree. Moves without a pressed button leave the heading
        // alone.
        if (buttons) this.setPov({ heading: this.pov.heading + movementX, pitch: 0 })
      })
      element.addEventListener('dblclick', () =>
        this.setPosition({ ...this.place, lat: this.place.lat + 0.01 }),
      )
      // No listener can be registered yet, so this first call just fills the text.
      this.setPosition(options.position)
    }
    change(event: string): void {
      this.text.textContent = `${this.place.lat.toFixed(3)} ${this.place.lng.toFixed(3)} ${this.pov.heading.toFixed()}°`
      this.listeners[event]?.()
    }
    setPosition(place: { lat: number; lng: number }): void {
      this.place = place
      this.change('position_changed')
    }
    setPov(pov: { heading: number; pitch: number }): void {
      this.pov = pov
      this.change('pov_changed')
    }
    getPov = () => this.pov
    getPosition = () => ({ lat: () => this.place.lat, lng: () => this.place.lng })
    addListener(event: string, listener: () => void): void {
      // Keeps one listener for an event; a second one for the same event replaces the first.
      this.listeners[event] = listener
    }
  }
  class StreetViewService {
    async getPanorama(
      { location }: { location: { lat: number } },
      answer: (data: object | null, status: string) => void,
    ): Promise<void> {
      // There are no roads in the south.
      if (location.lat > 0) return answer({ copyright: '©' }, 'OK')
      // A place without pictures is told twice: the callback gets null with the status, then the
      // promise rejects. A caller has to cope with both.
      answer(null, 'ZERO_RESULTS')
      throw new Error('ZERO_RESULTS')
    }
  }
  const maps = { importLibrary: async () => ({ StreetViewPanorama, StreetViewService }) }
  const page = window as unknown as { google: object; streetViewLoaded(): void }
  page.google = { maps }
  // Comes last, because the callback may use `google.maps` at once.
  page.streetViewLoaded()
}

const test = base.extend({
  start: async ({}, use) => {
    // A string is served as a script and a number as a status. The script comes just for the key
    // set in `env` below, so a wrong key leaves the frame without a panorama.
    const server = await startTileServer((path) =>
      path.startsWith('/maps/api/js?key=secret&v=weekly') ? `(${service.toString()})()` : 404,
    )
    await use({
      profile: {
        'view_config.json': {
          mapPosition: { lat: 45, lon: 6, zoom: 12, pitch: 0, bearing: 0 },
          mapAnimations: false,
          showLanguagePane: false,
        },
      },
      env: { VL_STREET_VIEW_SERVER: server.address, VL_STREET_VIEW_KEY: 'secret' },
    })
    server.close()
  },
})

test('map and panorama lead each other, and the picture goes into the notes', async ({ page, program }) => {
  // A map that comes later than its route shows the whole of it.
  await expect(page.locator('#map canvas')).toBeVisible()
  await showRoute(page, makeRoute({ format: 'road_rally' }))
  await page.getByRole('button', { name: 'Toggle Street View' }).click()
  const panorama = page.frameLocator('iframe[title="Street View"]')
  const shown = panorama.locator('h1')
  // The `mapPosition` of the profile: lat 45, lon 6 and bearing 0.
  await expect(shown).toHaveText(/45.000 6.000 0°/)

  // The foreign script reaches nothing of the program.
  const reach = await shown.evaluate(() => {
    const tries = [
      () => parent.document,
      () => localStorage,
      () => document.cookie,
      () => 'platformAPI' in self,
    ]
    return tries.map((reach) => {
      try {
        // An empty cookie string or an undefined value still counts as reached, so the first three
        // tries must throw to give false.
        return reach() !== false
      } catch {
        return false
      }
    })
  })
  expect(reach).toEqual([false, false, false, false])

  const waypoint = await read(page, ({ roadbook }) => {
    // `shown` holds indexes into `waypoints`. The latitude is cut to three decimals to match the
    // text of the fake.
    const index = roadbook.revisions.shown[1]!
    return { index, lat: Number(roadbook.roadbook.waypoints[index]!.lat).toFixed(3) }
  })
  await program.commit('scrollMapTo', waypoint.index)
  await expect(shown).toHaveText(new RegExp(`^${waypoint.lat}`))

  const camera = () => read(page, ({ view }) => view.mapPosition)
  const { bearing, lat } = await camera()
  const box = (await page.locator('iframe').boundingBox())!
  await page.mouse.move(box.x + 100, box.y + 200)
  await page.mouse.down()
  // Four moves of 10 pixels turn the fake by about 40 degrees, well over the 20 asked for below.
  await page.mouse.move(box.x + 140, box.y + 200, { steps: 4 })
  await page.mouse.up()
  await expect.poll(async () => Math.abs((await camera()).bearing - bearing)).toBeGreaterThan(20)
  await page.mouse.dblclick(box.x + 100, box.y + 200)
  // `toBeCloseTo` allows less than 0.005 here, so a map that missed the step of 0.01 fails.
  await expect.poll(async () => (await camera()).lat).toBeCloseTo(lat + 0.01)

  // Brings the panorama back from the step north and makes this waypoint the one whose notes are
  // read below.
  await program.commit('waypointSelected', waypoint.index)
  await expect(shown).toHaveText(new RegExp(`^${waypoint.lat}`))
  // The menu's keys work while the pointer rests on the panorama.
  await page.keyboard.press('Control+Alt+s')
  // The first 22 characters are just the prefix `data:image/png;base64,`, which keeps the image
  // itself out of a failure message.
  const background = () =>
    read(page, ({ roadbook: { roadbook, selectedWptId } }) =>
      roadbook.waypoints[selectedWptId]!.notes.backgroundImageUrl?.slice(0, 22),
    )
  await expect.poll(background).toBe('data:image/png;base64,')
  // Clears the picture, so that the next one can only come from the button.
  await program.commit('undoEdit')
  expect(await background()).toBeFalsy()
  await page.getByRole('button', { name: 'Camera Icon' }).click()
  await expect.poll(background).toBe('data:image/png;base64,')

  const search = page.getByRole('combobox', { name: 'Search' })
  await search.click()
  // A southern latitude, for which the fake has no pictures.
  await search.fill('-45, 6')
  await search.press('Enter')
  await expect(page.getByText('There are no pictures of this place.')).toBeVisible()

  await program.commit('openChangeFormatModal', 'cross_country')
  await page.getByRole('button', { name: 'Change to' }).click()
  await expect(page.locator('iframe')).toBeHidden()
})
