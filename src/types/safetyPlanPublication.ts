import type { SafetyPlanPublication } from '@/model/types'

/** A sealed plan on its way to the service. */
export interface PublishRequest {
  eventCode: string
  /** The roadbook's name. */
  title: string
  sealed: Uint8Array<ArrayBuffer>
}

export type PublishFailureCode =
  | 'unauthorized'
  | 'code-taken'
  | 'too-large'
  | 'bad-code'
  | 'server'
  | 'network'
  | 'not-deployed'
  /** The plan is online, but the service has no record of it. */
  | 'not-registered'

export interface PublishFailure {
  code: PublishFailureCode
  /** A sentence for the organiser. Never logged: it may hold the crew's link, which opens the plan. */
  message: string
  /** Of the server's answer. */
  status?: number
  /** Where a plan is online that is "not-registered". */
  url?: string
}

export type PublishAnswer =
  { published: Required<Omit<SafetyPlanPublication, 'title'>> } | { failure: PublishFailure }
