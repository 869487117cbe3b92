/*
 * Runs the request helpers against a real HTTP server on this machine and checks what they return
 * and how they fail. A test passes its listener to `serve`, and the hook closes that server
 * afterwards. The address carries a key in its query, so that a failure which quotes too much is
 * noticed.
 */
import type { RequestListener } from 'node:http'
import { afterEach, expect, it } from 'vitest'
import { serveLocally, type LocalServer } from '../../../test/fixtures/localServer'
import { requestBytes, requestJson, RequestFailure } from './request'

let server: LocalServer | undefined
afterEach(() => server?.close())

async function serve(listener: RequestListener): Promise<string> {
  server = await serveLocally(listener)
  return `${server.address}/tiles?access_token=secret`
}

/**
 * Turns a rejection into a value. An answer that succeeds gives undefined, so a missing failure
 * breaks the expectations instead of passing unseen.
 */
const failureOf = (answer: Promise<unknown>) =>
  answer.then(
    () => undefined,
    (error) => error as RequestFailure,
  )

it('gives a good answer', async () => {
  const address = await serve((request, response) => {
    request.on('data', (data) => response.end(JSON.stringify({ got: String(data) })))
  })
  expect(await requestJson(address, { method: 'POST', body: 'x' })).toEqual({ got: 'x' })
})

it.each<[string, RequestListener, RegExp, number?, string?]>([
  ['a refusal', (_, to) => to.writeHead(401).end('No such key'), /: 401 Unauthorized$/, 401, 'No such key'],
  ['a body that never ends', (_, to) => void to.write('{'), /: no answer in 100 ms$/],
  ['silence', () => {}, /: no answer in 100 ms$/],
  ['a cut line', (_, to) => void to.socket?.destroy(), /: no connection$/],
  ['a page for people', (_, to) => to.end('<html>'), /: the answer is no JSON$/, undefined, '<html>'],
])('tells %s, and no key', async (_, listener, message, status, text = '') => {
  // Only rows that expect the timeout wait for it; the long limit keeps a slow machine from
  // turning the others into one.
  const timeLimitMs = message.source.includes('100 ms') ? 100 : 10_000
  const failure = await failureOf(requestJson(await serve(listener), { timeLimitMs }))
  expect(failure).toBeInstanceOf(RequestFailure)
  expect(failure).toMatchObject({ message: expect.stringMatching(message), status, text })
  expect(failure?.message).toMatch(/^http:\/\/127\.0\.0\.1:\d+\/tiles: /)
  expect(failure?.stack).not.toContain('secret')
})

it('quotes no broken address', async () => {
  // The unclosed bracket makes the address invalid, so this fails without a server.
  const failure = await failureOf(requestBytes('http://user:secret@[/a?key=secret'))
  expect(failure?.message).toBe('http://[/a: no connection')
})
