/*
 * Signs a user in and out of the running program, with a small HTTP server on this machine
 * answering as the account service. The program learns the server's address from two environment
 * variables set before the test. One long test goes through refusals, success, a second window,
 * the files on disk, a rejected token after a reload, and logout. `forgotten` lets it hold back
 * the server's answer to the config request until it chooses.
 */
import { readdirSync, readFileSync, statSync } from 'node:fs'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { join } from 'node:path'
import type { Page } from '@playwright/test'
import { expect, test } from './program'

const TOKEN = 'c0ffee-token'
const user = { email: 'crew@rally.example', authentication_token: TOKEN, id: 12 }

/** The account service, as far as it is asked here. */
const service = createServer(async (request, response) => {
  // The body arrives in chunks; an empty one is read as an empty object.
  let text = ''
  for await (const part of request) text += part
  const { password } = JSON.parse(text || '{}') as { password?: string }
  const reply = (status: number, body: unknown) => response.writeHead(status).end(JSON.stringify(body))
  // Three outcomes: "wrong" fails, "right" succeeds with the user, and any other password reports
  // success but brings no user.
  if (request.url === '/api/v2/auth/sign_in')
    reply(200, { success: password !== 'wrong', user: password === 'right' ? user : null })
  else if (request.url === '/api/v2/auth/get_config' && forgotten) await forgotten.then(() => reply(200, {}))
  else reply(404, {})
})
/** Where it is set, the service knows no token, and says so once this is over. */
let forgotten: Promise<void> | undefined

// Port 0 lets the system choose a free port, so the address can be read only once the server
// listens.
test.beforeAll(async () => {
  await new Promise<void>((done) => service.listen(0, '127.0.0.1', done))
  const address = `http://127.0.0.1:${(service.address() as AddressInfo).port}`
  process.env.VL_API_SERVER = address
  process.env.VL_FUNCTIONS_SERVER = address
})
test.afterAll(() => {
  delete process.env.VL_API_SERVER
  delete process.env.VL_FUNCTIONS_SERVER
  service.close()
})

/**
 * A file may vanish between the listing and the look at it; it is then left out instead of
 * throwing.
 */
const filesIn = (folder: string): string[] =>
  readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .map((name) => join(folder, name))
    .filter((path) => statSync(path, { throwIfNoEntry: false })?.isFile())

test('a user signs in, in all windows, and the token stays out of every file', async ({ program, page }) => {
  const dialog = page.getByRole('dialog', { name: 'LOGIN TO VELMORA' })
  await dialog.getByPlaceholder('Email').fill(user.email)
  const refusal = dialog.getByText('Verification failed. Please confirm email and password.')
  for (const password of ['wrong', 'answered without a user']) {
    await dialog.getByPlaceholder('Password').fill(password)
    await page.keyboard.press('Enter')
    await expect(refusal).toBeVisible()
    // Dismissed so that the next round has to bring up a message of its own.
    await dialog.getByRole('button', { name: 'dismiss' }).click()
  }

  await dialog.getByPlaceholder('Password').fill('right')
  await dialog.getByRole('button', { name: 'Login', exact: true }).click()
  await expect(page.getByText(`Login Successful: ${user.email}`)).toBeVisible()
  await expect(dialog).toBeHidden()

  const second = await program.openWindow(() => program.clickMenu('File', 'New Cross Country'))
  const tokenIn = (window: Page) => window.evaluate('store.state.view.user?.authentication_token')
  // Nobody signs in here, so the token has to come from the first window; polling gives it time.
  await expect.poll(() => tokenIn(second)).toBe(TOKEN)

  // The search runs on raw bytes, so binary files are covered too.
  const holders = filesIn(program.folder).filter((path) => readFileSync(path).includes(TOKEN))
  expect(holders).toEqual([])

  await page.bringToFront()
  let refuse = () => {}
  // The promise runs its callback at once, so `refuse` is already the real resolver when the page
  // reloads.
  forgotten = new Promise((resolve) => (refuse = resolve))
  // Listening starts before the reload, so the message cannot be missed.
  const asked = page.waitForEvent('console', { predicate: (said) => said.text().includes('Token rejected') })
  await page.reload()
  await page.keyboard.press('Shift')
  // Until here the config request hangs. The rejection must not open the dialog by itself; only
  // the button in the status bar does.
  refuse()
  await asked
  await expect(dialog).toBeHidden()
  await page.getByRole('status').getByRole('button', { name: 'Login' }).click()
  await expect(dialog).toBeVisible()
  await page.keyboard.press('Escape')
  await program.clickMenu('Account', 'Logout')
  for (const window of [page, second]) await expect.poll(() => tokenIn(window)).toBeUndefined()
})
