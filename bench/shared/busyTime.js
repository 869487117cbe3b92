/**
 * Runs scripts in the page and answers how long its own thread is busy with each, in milliseconds: also in
 * the frames after it. What the thread merely waits for doesn't count.
 * @param {import('@playwright/test').Page} page @returns {Promise<(script: string) => Promise<number>>}
 */
export async function busyTime(page) {
  const tools = await page.context().newCDPSession(page)
  await tools.send('Performance.enable', { timeDomain: 'threadTicks' })
  const spent = async () => {
    const { metrics } = await tools.send('Performance.getMetrics')
    return (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? 0) * 1000
  }
  return async (script) => {
    await page.waitForTimeout(500)
    const before = await spent()
    await page.evaluate(script)
    await page.waitForTimeout(500)
    return (await spent()) - before
  }
}
