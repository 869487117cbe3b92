import type { UserCredentials } from '@/types/account'
import { fieldsOf } from '@/utils/data/unknownFields'

/** The entry of the signed-in user in the system's credential storage, the token's only home. */
export const TOKEN_SECRET = 'authentication_token'

/** What that entry holds: a token goes with one address only. */
export const secretOf = ({ email, authentication_token }: UserCredentials): string =>
  JSON.stringify({ email, token: authentication_token })

/** The token that is kept for this user; empty for somebody else's. */
export function tokenFor(email: string, secret: string | null): string {
  if (!secret?.startsWith('{')) return secret ?? '' // As earlier versions kept it.
  const kept = fieldsOf(JSON.parse(secret))
  return kept.email === email ? String(kept.token ?? '') : ''
}
