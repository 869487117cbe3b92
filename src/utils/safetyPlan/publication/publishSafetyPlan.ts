/*
 * Publishes a sealed plan in three steps that must keep their order: the API grants an upload
 * address, the bytes go to that address, and a second API call confirms that they are there. The
 * address from the first answer feeds the second step, and the same code and size go into both API
 * calls. Failed requests are turned into `SafetyPublishError`, whose code tells callers what kind
 * of failure it was. A failure after the upload is treated apart, because the plan is then already
 * in storage.
 */
import type { SafetyPlanPublication } from '@/model/types'
import type { PublishFailure, PublishFailureCode, PublishRequest } from '@/types/safetyPlanPublication'
import { fieldsOf, textOf, type Fields } from '@/utils/data/unknownFields'
import { RequestFailure, type requestBytes } from '@/utils/network/request'
import { eventCodeProblem, normalizeEventCode, viewerUrlFor } from './eventCode'

export interface PublishCredentials {
  /** Base address of the API server. */
  server: string
  apiKey: string
  email: string
  token: string
}

export interface PublishTransport {
  /** Sends a request, over secure connections only. */
  request: typeof requestBytes
  isOffline?: boolean
}

/**
 * The upload carries the whole plan and gets an hour, while the short API calls get a minute each.
 */
const UPLOAD_LIMIT_MS = 60 * 60_000
const ANSWER_LIMIT_MS = 60_000

/** Its message may hold the crew's link: it is for the organiser, not for a log. */
export class SafetyPublishError extends Error implements PublishFailure {
  override readonly name = 'SafetyPublishError'
  readonly status?: number
  readonly url?: string

  constructor(
    readonly code: PublishFailureCode,
    message: string,
    { status, url }: Pick<PublishFailure, 'status' | 'url'> = {},
  ) {
    super(message)
    this.status = status
    this.url = url
  }
}

/** The service takes printable ASCII only. */
const asciiHeader = (text: string): string =>
  text
    .replace(/[^ -~]/g, '')
    .trim()
    .slice(0, 120)

function publishErrorFor(status: number, body: string): SafetyPublishError {
  const error = (code: PublishFailureCode, message: string) =>
    new SafetyPublishError(code, message, { status })
  switch (status) {
    case 401:
      return error('unauthorized', 'Sign in again before publishing.')
    case 409:
      // Two conflicts share this status and this failure code. Only the body tells them apart, and
      // it decides the message.
      return body.includes('not-uploaded')
        ? error('code-taken', 'The upload did not arrive in storage. Try again.')
        : error('code-taken', 'That event code was published from another account. Choose a different code.')
    case 413:
      return error('too-large', 'The plan is too large to publish (200 MB limit).')
    case 422:
      return error('bad-code', 'The server rejected the event code.')
    default: {
      // The body may be a long page, so at most 120 characters are quoted. An empty one leaves
      // just the status, as in "(500)".
      const reason = body ? `: ${body.slice(0, 120)}` : ''
      return error('server', `The server could not store the plan (${status}${reason}).`)
    }
  }
}

/**
 * The status is 200 because the request itself succeeded and only its answer was not the expected
 * JSON.
 */
const notDeployed = () =>
  new SafetyPublishError(
    'not-deployed',
    'Publishing from the app is not switched on yet: the upload service is not deployed. Use Save File….',
    { status: 200 },
  )

function unreachable(server: string, reason: string, isOffline = false): SafetyPublishError {
  const advice = `If you are online, the publish service is not answering at ${server}; try again in a minute, or use Save File….`
  return new SafetyPublishError(
    'network',
    isOffline
      ? `The server could not be reached: ${reason}.`
      : `The server could not be reached (${reason}). ${advice}`,
  )
}

async function callApi(
  { server, apiKey, email, token }: PublishCredentials,
  path: string,
  question: Fields,
  { request, isOffline }: PublishTransport,
): Promise<Fields> {
  // The paths begin with a slash, so one at the end of the server address would be doubled.
  const base = server.replace(/\/$/, '')
  let answer: string
  try {
    const bytes = await request(base + path, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', 'x-api-key': apiKey, email, token },
      body: JSON.stringify(question),
      timeLimitMs: ANSWER_LIMIT_MS,
    })
    answer = new TextDecoder().decode(bytes)
  } catch (error) {
    // Only failures of the request are translated here. Anything else is passed on unchanged.
    if (!(error instanceof RequestFailure)) throw error
    // Without a status no answer came at all, so this is reported as a network failure and not as
    // a refusal.
    if (error.status === undefined) throw unreachable(base, error.reason, isOffline)
    throw publishErrorFor(error.status, error.text)
  }
  try {
    // A page in its place is no JSON either.
    return fieldsOf(JSON.parse(answer))
  } catch {
    throw notDeployed()
  }
}

async function upload(address: string, sealed: Uint8Array<ArrayBuffer>, { request }: PublishTransport) {
  try {
    // The storage gets neither the API key nor the token, unlike the calls to the service.
    await request(address, {
      method: 'PUT',
      headers: {
        'Content-Type': 'application/octet-stream',
        'Cache-Control': 'no-cache',
        'x-amz-tagging': 'kind=safety-plan',
      },
      body: new Blob([sealed]),
      timeLimitMs: UPLOAD_LIMIT_MS,
    })
  } catch (error) {
    if (!(error instanceof RequestFailure)) throw error
    const { status, text, reason } = error
    if (status === undefined)
      throw new SafetyPublishError('network', `The plan could not be uploaded: ${reason}.`)
    // A refusal may come as XML with a `Code` element, which is quoted after the status, as in
    // "403 AccessDenied". Without one the status stands alone.
    const code = /<Code>([^<]*)<\/Code>/.exec(text)?.[1]
    const told = code ? `${status} ${code}` : status
    throw new SafetyPublishError('server', `The storage refused the upload (${told}).`, { status })
  }
}

/** Puts a sealed plan on the web. Fails with a `SafetyPublishError`. */
export async function publishSafetyPlan(
  credentials: PublishCredentials,
  { eventCode: typed, title, sealed }: PublishRequest,
  transport: PublishTransport,
): Promise<Required<Omit<SafetyPlanPublication, 'title'>>> {
  // The ID is checked before the first request, so a bad one costs no network call and leaves
  // nothing behind.
  const problem = eventCodeProblem(typed)
  if (problem) throw new SafetyPublishError('bad-code', problem)
  const eventCode = normalizeEventCode(typed)
  const size = sealed.length
  const call = (path: string, question: Fields) =>
    callApi(credentials, `/api/v2/safety_plans/${path}`, question, transport)

  // The title is reduced to printable ASCII and at most 120 characters; the code is sent in its
  // normalized form.
  const grant = await call('upload', { eventCode, title: asciiHeader(title), size })
  const uploadUrl = textOf(grant.uploadUrl)
  if (!uploadUrl) throw new SafetyPublishError('server', 'The server did not return an upload address.')
  await upload(uploadUrl, sealed, transport)

  // The link is settled before the confirmation, because the error below needs it if that call
  // fails.
  const url = textOf(grant.url) ?? viewerUrlFor(eventCode)
  try {
    const confirmed = await call('published', { eventCode, size })
    // Whatever the confirmation leaves out is filled in from what is known here, with the present
    // time for the date.
    return {
      eventCode: textOf(confirmed.eventCode) ?? eventCode,
      url: textOf(confirmed.url) ?? url,
      publishedAt: textOf(confirmed.publishedAt) ?? new Date().toISOString(),
    }
  } catch (error) {
    // A conflict means that the upload did not arrive or that the code belongs to another account,
    // so it must not be reported as a plan that is online.
    if (error instanceof SafetyPublishError && error.status === 409) throw error
    const reason = error instanceof Error ? error.message : 'no answer'
    // The bytes are in storage at this point, so the error carries the link and asks for another
    // run under the same ID instead of calling the upload lost.
    throw new SafetyPublishError(
      'not-registered',
      `The plan is online at ${url} but the server did not record it (${reason}). Publish again under the same ID to finish.`,
      { url },
    )
  }
}
