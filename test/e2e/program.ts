import { execFile } from 'node:child_process'
import { fileURLToPath } from 'node:url'
import { test as base, expect, type Locator, type Page } from '@playwright/test'
import { startProgram, type ProgramOptions } from '../../scripts/program.js'

export { expect }

const START = fileURLToPath(new URL('../../scripts/start.js', import.meta.url))

/**
 * Runs the program as a command, with its files and its profile in this folder, until it ends. Answers
 * its exit code and what it has said on standard error.
 */
export function run(folder: string, ...args: string[]): Promise<{ code: unknown; said: string }> {
  // The test runner's wishes for colours would make Node itself say something.
  const { NO_COLOR: _, FORCE_COLOR: __, ...own } = process.env
  const env = { ...own, VL_DIAG_USERDATA: folder }
  return new Promise((resolve) =>
    execFile(process.execPath, [START, ...args], { cwd: folder, env }, (error, _, said) =>
      resolve({ code: error?.code ?? 0, said }),
    ),
  )
}

/** In the page. */
declare const store: {
  commit(name: string, payload?: unknown): void
  dispatch(name: string, payload?: unknown): Promise<unknown>
}

type Running = Awaited<ReturnType<typeof startProgram>>

/** The program as its user has it: a window, its menus and its dialogs. */
export class Program {
  readonly page: Page
  readonly running: Running

  constructor(running: Running) {
    this.running = running
    this.page = running.page
  }

  /** The profile's folder; a good place for a test's own files too. */
  get folder(): string {
    return this.running.folder
  }

  /** Clicks through the menu by labels: `clickMenu('File', 'Export', 'KML...')`. */
  async clickMenu(...labels: string[]): Promise<void> {
    const [title = '', ...items] = labels
    await this.titles.getByText(title, { exact: true }).click()
    for (const label of items) await this.item(label).last().click()
  }

  /** Clicks the menu item with this id, wherever it stands. */
  async clickMenuId(id: string): Promise<void> {
    const item = await this.findMenuId(id)
    await item.click()
  }

  /** The open menu's item with this id, for a look at its state; `Escape` closes the menu. */
  async findMenuId(id: string): Promise<Locator> {
    const wanted = this.page.locator(`.menu-item[data-menu-id="${id}"]`)
    for (const title of await this.titles.all()) {
      await title.click()
      if (await this.openUntilSeen(wanted, 0)) return wanted
      await this.page.keyboard.press('Escape')
    }
    throw new Error(`No menu item has the id "${id}"`)
  }

  /** Answers the open message box. */
  async answer(button: string): Promise<void> {
    const box = this.page.getByRole('alertdialog').last()
    await box.getByRole('button', { name: button, exact: true }).click()
  }

  /** Chooses a file in the open dialog, or a name to save under, by its whole path. */
  async chooseFile(path: string): Promise<void> {
    const dialog = this.page.locator('.file-dialog')
    await dialog.locator('footer input').fill(path)
    await dialog.locator('footer button.primary').click()
  }

  /** The window that this opens, once its page is up. */
  async openWindow(open: () => Promise<unknown>): Promise<Page> {
    const opened = this.running.context.waitForEvent('page')
    await open()
    const window = await opened
    await expect.poll(() => window.evaluate("'store' in self").catch(() => false)).toBe(true)
    return window
  }

  /** What the core and the console use too: `commit('toggleGpsRecorder')`. */
  async commit(mutation: string, payload?: unknown): Promise<void> {
    await this.page.evaluate(([name, value]) => store.commit(name as string, value), [mutation, payload])
  }

  async dispatch(action: string, payload?: unknown): Promise<void> {
    await this.page.evaluate(([name, value]) => store.dispatch(name as string, value), [action, payload])
  }

  private get titles(): Locator {
    return this.page.locator('.menu-title')
  }

  private item(label: string): Locator {
    return this.page.locator('.menu-item').filter({ has: this.page.getByText(label, { exact: true }) })
  }

  private async openUntilSeen(wanted: Locator, depth: number): Promise<boolean> {
    if ((await wanted.count()) > 0) return true
    const submenus = this.page.locator('.menu').nth(depth).locator('[aria-haspopup="menu"]')
    for (const submenu of await submenus.all()) {
      await submenu.click()
      if (await this.openUntilSeen(wanted, depth + 1)) return true
      // An open submenu covers what lies under it.
      await this.page.keyboard.press('Escape')
    }
    return false
  }
}

interface Fixtures {
  /** Set with `test.use({ start: { args: ['--open=…'], profile: { 'view_config.json': {…} } } })`. */
  start: ProgramOptions
  program: Program
}

export const test = base.extend<Fixtures>({
  start: [{}, { option: true }],
  program: async ({ start }, use, info) => {
    const running = await startProgram(start)
    // The program's own answer to a closing page holds, not the test runner's.
    running.page.on('dialog', () => {})
    await use(new Program(running))
    if (info.status !== info.expectedStatus) {
      await info.attach('console', { body: running.output() })
      const picture = await running.page.screenshot({ timeout: 3000 }).catch(() => undefined)
      if (picture) await info.attach('page', { body: picture, contentType: 'image/png' })
    }
    await running.stop()
  },
  page: async ({ program }, use) => use(program.page),
})
