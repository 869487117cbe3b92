import { beforeEach, expect, test } from 'vitest'
import { applySettings } from '@/configs/settings'
import { RequestFailure, type RequestOptions } from '@/utils/network/request'
import { eventCodeProblem, generateEventId, viewerUrlFor } from './eventCode'
import { publishSafetyPlan, SafetyPublishError } from './publishSafetyPlan'

beforeEach(() => applySettings({ VL_SAFETY_PLAN_VIEWER: 'https://plans.example/' }))

test.each([
  [' Rally-2026.Abc_9 ', ''],
  ['abc', 'The event ID needs at least 10 characters.'],
  ['a'.repeat(33), 'The event ID can be at most 32 characters.'],
  ['rallye été', 'The event ID can only use letters, digits, dots, dashes and underscores.'],
])('the ID "%s": %s', (code, problem) => expect(eventCodeProblem(code)).toBe(problem))

test('a new ID tells the event, and is always a good one', () => {
  // Each byte picks a character by its remainder after division by 31, the length of the alphabet:
  // 31 wraps to 0 and gives A, 61 gives 30 and so 9, and 255 gives 7 and so H.
  const bytes = () => Uint8Array.of(0, 30, 31, 61, 255, 8, 11, 23)
  // Upper case turns ß into SS, and the accented letters, the spaces and the exclamation mark are
  // dropped. The prefix is then exactly 12 characters long.
  expect(generateEventId('Großer Été 2026!', bytes)).toBe('GROSSERT2026-A9A9HJN2')
  // Nothing in this name survives the filter, so the fixed prefix steps in.
  expect(generateEventId('砂漠')).toMatch(/^RALLY-[A-HJKMNP-Z2-9]{8}$/)
  expect(viewerUrlFor(' RALLY-ABCDEFGH ')).toBe('https://plans.example/#rally-abcdefgh')
})

type Answer = object | string | number | [status: number, body: string]

const GRANT = { uploadUrl: 'https://storage.example/put?key=1', url: 'https://plans.example/#granted' }
const credentials = { server: 'https://api.example/', apiKey: 'key', email: 'a@b.example', token: 'secret' }
const plan = { eventCode: 'RALLY-ABCDEFGH', title: 'Été – 1', sealed: Uint8Array.of(1, 2, 3) }

/** Publishes where the three requests get these answers; a 0 is none at all. */
async function publish(...answers: Answer[]) {
  const asked: { address: string; question: RequestOptions }[] = []
  const request = async (address: string | URL, question: RequestOptions = {}) => {
    asked.push({ address: String(address), question })
    // Answers beyond the prepared ones count as 0, so an unexpected extra request fails as a lost
    // connection.
    const answer = answers.shift() ?? 0
    if (answer === 0) throw new RequestFailure('', 'no connection')
    if (Array.isArray(answer)) throw new RequestFailure('', '', ...(answer as [number, string]))
    return new TextEncoder().encode(typeof answer === 'string' ? answer : JSON.stringify(answer))
  }
  // A failure is returned as the outcome instead of thrown, so that the recorded requests can
  // still be checked.
  const outcome = await publishSafetyPlan(credentials, plan, { request }).catch((error: unknown) => error)
  return { asked, outcome }
}

test('a plan goes to storage between two calls to the service', async () => {
  const { asked, outcome } = await publish(GRANT, '', { publishedAt: '2026-01-02T00:00:00Z' })
  expect(outcome).toEqual({
    eventCode: 'rally-abcdefgh',
    url: GRANT.url,
    publishedAt: '2026-01-02T00:00:00Z',
  })
  const [grant, put, confirmation] = asked
  expect(grant!.address).toBe('https://api.example/api/v2/safety_plans/upload')
  // Both É and é and the long dash are removed from the title, which leaves the two spaces around
  // the dash side by side.
  expect(JSON.parse(grant!.question.body as string)).toEqual({
    eventCode: 'rally-abcdefgh',
    title: 't  1',
    size: 3,
  })
  expect(put).toMatchObject({ address: GRANT.uploadUrl, question: { method: 'PUT' } })
  // The storage belongs to somebody else.
  expect(JSON.stringify(put!.question.headers)).not.toMatch(/secret|x-api-key/)
  expect(confirmation!.address).toBe('https://api.example/api/v2/safety_plans/published')
})

// The number of requests shows the step that failed: 1 for the grant, 2 for the upload, 3 for the
// confirmation. The same status can thus mean different things, as 500 does at the first and the
// third.
test.each<[code: string, message: RegExp, requests: number, ...answers: Answer[]]>([
  ['unauthorized', /^Sign in again/, 1, [401, '']],
  ['code-taken', /another account/, 1, [409, 'taken']],
  ['too-large', /200 MB/, 1, [413, '']],
  ['bad-code', /rejected the event code/, 1, [422, '']],
  ['server', /^The server could not store the plan \(500: x{120}\)\.$/, 1, [500, 'x'.repeat(500)]],
  ['server', /\(500\)\.$/, 1, [500, '']],
  ['network', /no connection/, 1, 0],
  ['not-deployed', /not deployed/, 1, '<!doctype html>'],
  ['server', /did not return an upload address/, 1, {}],
  ['network', /could not be uploaded/, 2, GRANT, 0],
  ['server', /\(403 AccessDenied\)/, 2, GRANT, [403, '<Error><Code>AccessDenied</Code></Error>']],
  ['code-taken', /did not arrive in storage/, 3, GRANT, '', [409, 'not-uploaded']],
  ['not-registered', /online at https:\/\/plans.example\/#granted but/, 3, GRANT, '', [500, '']],
])('%s: %s', async (code, message, requests, ...answers) => {
  const { asked, outcome } = await publish(...answers)
  expect(outcome).toBeInstanceOf(SafetyPublishError)
  expect(outcome).toMatchObject({ code, message: expect.stringMatching(message) as string })
  expect(asked).toHaveLength(requests)
})
