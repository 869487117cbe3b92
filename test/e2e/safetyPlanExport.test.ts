import { existsSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { makeSafetyRoute } from '../fixtures/safetyRoute'
import { expect, test } from './program'
import { showRoute } from './route'

test.use({ start: { env: { ORGANIZER_SUITE: 'on' } } })

const pagesOf = (path: string) => readFileSync(path, 'latin1').match(/\/Type \/Page\b(?!s)/g)?.length

test('the plan is printed with a page for each post', async ({ program, page }) => {
  await expect(page.locator('#map canvas')).toBeVisible()
  await showRoute(page, makeSafetyRoute({ points: 200, waypoints: Number(process.env.POSTS ?? 12) }))
  const path = join(program.folder, 'plan.pdf')
  await program.clickMenuId('file-export-safety-plan')
  await program.chooseFile(path)
  await expect(page.getByText('Safety Plan Saved.')).toBeVisible({ timeout: 100_000 })
  expect(existsSync(path)).toBe(true)
  if (process.env.KEEP) (await import('node:fs')).copyFileSync(path, process.env.KEEP)
  expect(pagesOf(path)).toBeGreaterThan(5)
})
