/*
 * Checks what `platformAPI` offers the page and how the program guards its window and its local
 * server. Dialog calls are started in the page through `ask`, answered by real key presses, and
 * their result is polled from `self.answer`. File, clipboard and theme calls are made directly in
 * the page. The server is approached from outside the page too, with the port and cookie that the
 * program writes to instance.json. Further tests try to lead the page away, to open windows and to
 * crash the page, then look at what is left.
 */
import { request } from 'node:http'
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { serveLocally } from '../fixtures/localServer'
import { expect, test } from './program'

/** What a message box or file dialog of the page has answered is kept in `self.answer`. */
const ask = (call: string) => `platformAPI.dialog.${call}.then((answer) => (self.answer = answer)); void 0`

test('a message box is answered by keyboard alone, and Escape is its cancel button', async ({ page }) => {
  const box = `showMessageBox({ type: 'warning', message: 'Save?', buttons: ['No', 'Cancel', 'Save'], defaultId: 2, cancelId: 1 })`
  // The `void 0` at the end of `ask` keeps `evaluate` from waiting for the promise of the box.
  // Otherwise it would hang until an answer that only the keys below can give.
  await page.evaluate(ask(box))
  await expect(page.getByRole('button', { name: 'Save' })).toBeFocused()
  // Save is the last button, so the arrow goes round to the first one, No, whose index 0 is the
  // answer.
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Enter')
  await expect.poll(() => page.evaluate('self.answer')).toEqual({ response: 0, checkboxChecked: false })
  await page.evaluate(ask(box))
  await expect(page.getByRole('alertdialog')).toBeVisible()
  await page.keyboard.press('Escape')
  // The answer of the first box, 0, still stands in `self.answer` until Escape gives the
  // `cancelId` 1.
  await expect.poll(() => page.evaluate('self.answer.response')).toBe(1)
})

test('the keys of an open box reach neither the editor nor the browser', async ({ page }) => {
  await page.evaluate(ask(`showMessageBox({ message: 'Save?', buttons: ['Yes'] })`))
  // Listens at the window, the last stop of a bubbling event. It stays unheard if the box stops
  // the key on its way up.
  await page.evaluate('addEventListener("keydown", () => (self.heard = true)); void 0')
  const isKept = await page.getByRole('button', { name: 'Yes' }).evaluate((button) => {
    // `composed` lets the event leave a shadow root, and `cancelable` lets `dispatchEvent` return
    // false once a listener has prevented the default, here the reload.
    const reload = new KeyboardEvent('keydown', {
      key: 'F5',
      bubbles: true,
      composed: true,
      cancelable: true,
    })
    return !button.dispatchEvent(reload)
  })
  expect([isKept, await page.evaluate('self.heard')]).toEqual([true, undefined])
})

test('a file is found, and another one replaced, by keyboard alone', async ({ program, page }) => {
  const folder = join(program.folder, 'routes')
  mkdirSync(join(folder, 'day 1'), { recursive: true })
  // One file has an ending that the filter leaves out, and one has an accent and quotes in its
  // name.
  for (const name of ['day 1/é "best".vl2', 'day 1/a.vl2', 'day 1/notes.txt'])
    writeFileSync(join(folder, name), name)
  const filters = `filters: [{ name: 'Roadbooks', extensions: ['vl2'] }], defaultPath: ${JSON.stringify(folder)}`

  await page.evaluate(ask(`showOpenDialog({ ${filters} })`))
  await expect(page.locator('.entry')).toHaveText([/day 1/])
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect(page.locator('.entry')).toHaveText([/a\.vl2/, /é "best"\.vl2/])
  // A plain e has to find the name that begins with é.
  await page.keyboard.press('e')
  await page.keyboard.press('Enter')
  await expect.poll(() => page.evaluate('self.answer')).toEqual([join(folder, 'day 1/é "best".vl2')])

  // Extends the default path to a new name within `day 1`, so that the dialog starts in the folder
  // with the files.
  await page.evaluate(ask(`showSaveDialog({ ${filters.replace('routes', 'routes/day 1/new.vl2')} })`))
  await expect(page.locator('.file-dialog footer input')).toBeFocused()
  await page.keyboard.press('Control+A')
  // Typed without an ending; the dialog adds it and so meets the existing a.vl2.
  await page.keyboard.type('a')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('alertdialog')).toContainText('"a.vl2" already exists')
  // The focus does not start on the button that replaces the file: it takes an arrow key to get
  // there.
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Enter')
  await expect.poll(() => page.evaluate('self.answer')).toBe(join(folder, 'day 1/a.vl2'))
})

test('60 MB are written and read whole, as text and as bytes', async ({ program, page }) => {
  test.slow()
  const path = join(program.folder, 'large.vl2')
  const [text, bytes] = await page.evaluate(async (file) => {
    const { fileSystem } = platformAPI!
    // A line has 18 characters but 19 bytes, as É takes two in UTF-8. That makes 57.6 million
    // characters and 60.8 million bytes, so a mix-up of the two lengths would show.
    const content = '{"name": "Étape"}\n'.repeat(3_200_000)
    await fileSystem.writeFile(file, content)
    const buffer = await fileSystem.readFileBuffer(file)
    // Compared within the page, so that the long text need not travel to the test.
    return [(await fileSystem.readFile(file)) === content, buffer.byteLength]
  }, path)
  expect(text).toBe(true)
  expect(bytes).toBe(readFileSync(path).length)
})

test('a stranger gets no answer from the program’s server', async ({ program, page }) => {
  const { port, cookie } = JSON.parse(readFileSync(join(program.folder, 'instance.json'), 'utf8'))
  // Resolves to 'nothing' when the connection ends in an error instead of a response.
  const statusFor = (headers: Record<string, string>) =>
    new Promise((resolve) => {
      request({ host: '127.0.0.1', port, path: '/index.html', headers }, ({ statusCode }) =>
        resolve(statusCode),
      )
        .on('error', () => resolve('nothing'))
        .end()
    })
  const host = 'velmora.localhost'
  // Host and cookie are both right here. Each of the next four requests differs from this one in a
  // single point.
  expect(await statusFor({ host, cookie })).toBe(200)
  expect(await statusFor({ host })).toBe('nothing')
  expect(await statusFor({ host, cookie: 'velmora=guess' })).toBe('nothing')
  expect(await statusFor({ host: `127.0.0.1:${port}`, cookie })).toBe('nothing')
  expect(await statusFor({ host, cookie, origin: 'https://example.com' })).toBe('nothing')
  // The cookie that opens the server is hidden from scripts of the page.
  expect(await page.evaluate('document.cookie')).toBe('')
})

test('nothing on another port is sent the program’s token, and no page starts a launch', async ({ page }) => {
  const spy = await serveLocally((_, response) => void response.end())
  // With `no-cors` an answer from another origin counts even without CORS headers, so 'refused'
  // means that the request itself was stopped.
  const outcome = (address: string, method = 'GET') =>
    page.evaluate(
      ([url, method]) =>
        fetch(url!, {
          method,
          mode: 'no-cors',
          credentials: 'include',
          body: method === 'GET' ? null : '{}',
        }).then(
          () => 'answered',
          () => 'refused',
        ),
      [address, method],
    )
  const { port } = new URL(spy.address)
  // Cookies do not tell ports apart: the browser would send the program's cookie to this server
  // too, as the host name is the same.
  expect(await outcome(`http://velmora.localhost:${port}/picture.png`)).toBe('refused')
  expect(await outcome('/launch', 'POST')).toBe('refused')
  expect(spy.requests).toEqual([])
  spy.close()
})

test('the page stays where it is: links, scripts and dropped files lead nowhere', async ({
  program,
  page,
}) => {
  // The address alone would not reveal a reload. The `alive` mark set next is lost with the
  // document, so it shows that the page is still the same one.
  const home = page.url()
  await page.evaluate(() => {
    ;(self as { alive?: boolean }).alive = true
    location.href = 'http://127.0.0.1:9/elsewhere'
    window.open('http://127.0.0.1:9/elsewhere')
  })
  // There is no event to wait for when nothing should happen, so the page gets a fixed time to go
  // astray.
  await page.waitForTimeout(300)
  const staysOut = (target: string) =>
    page.evaluate((selector) => {
      const dataTransfer = new DataTransfer()
      dataTransfer.setData('text/plain', 'http://127.0.0.1:9/elsewhere')
      const drop = new DragEvent('drop', { bubbles: true, cancelable: true, dataTransfer })
      return !document.querySelector(selector)!.dispatchEvent(drop)
    }, target)
  // A drop on the body is prevented, while one on the search field is left to the browser, which
  // may insert the text.
  expect([await staysOut('body'), await staysOut('input[type="search"]')]).toEqual([true, false])
  expect(page.url()).toBe(home)
  expect(await page.evaluate('alive')).toBe(true)

  await program.clickMenu('Help', 'Keyboard and Mouse Shortcuts')
  await expect(page.getByRole('dialog')).toBeVisible()
})

test('a page whose process dies comes back in its window, with its identity', async ({ program, page }) => {
  const id = await page.evaluate('platformAPI.app.windowId')
  const session = await program.running.context.newCDPSession(page)
  // The page dies before it can answer this command, so the promise is not awaited and its failure
  // is ignored.
  void session.send('Page.crash').catch(() => {})
  // Reconnecting has to wait until the program has noticed the crash.
  await expect.poll(() => program.running.output()).toContain('renderer gone')
  const again = await program.running.reconnect()
  await expect(again.getByRole('alertdialog')).toContainText('Velmora recovered from an error')
  expect(await again.evaluate('platformAPI.app.windowId')).toBe(id)
  expect(existsSync(join(program.folder, 'logs/crashes.log'))).toBe(true)
})

test('a copy is pasted in every format, until another program copies something', async ({ page }) => {
  const read = () =>
    page.evaluate(async () => {
      const { clipboard } = platformAPI!
      return [await clipboard.availableFormats(), await clipboard.readText(), await clipboard.readRTF()]
    })
  await page.evaluate(() => platformAPI!.clipboard.write({ text: '3 waypoints', rtf: '{"waypoints":[]}' }))
  expect(await read()).toEqual([['text/plain', 'text/rtf'], '3 waypoints', '{"waypoints":[]}'])
  // Goes past `platformAPI` and so plays the part of another program. The RTF kept from the first
  // copy must not be offered after that.
  await page.evaluate(() => navigator.clipboard.writeText('from elsewhere'))
  expect(await read()).toEqual([['text/plain'], 'from elsewhere', ''])
})

test('a theme chosen in the program reaches style sheets and listeners', async ({ page }) => {
  await page.evaluate(() => {
    // The listener has to be in place before the theme is set, or it would miss the change.
    platformAPI!.theme.onThemeChanged(({ isDarkMode }) => (document.title = `dark: ${isDarkMode}`))
    return platformAPI!.theme.setThemeSource('dark')
  })
  await expect(page).toHaveTitle('dark: true')
  await expect.poll(() => page.evaluate(() => matchMedia('(prefers-color-scheme: dark)').matches)).toBe(true)
})

test('no link and no script opens a window of the browser', async ({ program, page }) => {
  await page.evaluate(() => {
    const link = Object.assign(document.createElement('a'), { href: 'about:blank', target: '_blank' })
    link.textContent = 'Elsewhere'
    // Lies on top of everything at a fixed place, so that no part of the program catches the
    // clicks.
    link.style.cssText = 'position: fixed; z-index: 99999; top: 200px; left: 200px'
    document.body.append(link)
  })
  const link = page.getByText('Elsewhere')
  await link.click()
  await link.click({ button: 'middle' })
  await link.click({ modifiers: ['Shift'] })
  expect(await page.evaluate("window.open('about:blank')")).toBe(null)
  // One that gets past the page is closed by the program.
  await link.evaluate((node) => node.addEventListener('click', (event) => event.stopPropagation()))
  // With `stopPropagation` on the link, listeners further up do not hear of this click.
  await link.click()
  await expect.poll(() => program.running.context.pages().length).toBe(1)
})
