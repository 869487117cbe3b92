/** The signed-in user. */
export interface UserCredentials {
  email: string
  /** Kept in the system's credential storage, never in a file. */
  authentication_token?: string
  user_id: number | string
  has_legacy_zip_file?: boolean
  /** True while the address awaits its activation. */
  emailUnverified?: boolean
}

/** What a page may ask of the account service. The core knows the addresses and the client key. */
export type AccountQuestion =
  'signIn' | 'checkToken' | 'findArchive' | 'signUp' | 'resetPassword' | 'resendActivation'

/** Who asks, where the question is about the user's own data. */
export interface AccountSignature {
  email: string
  token: string
}

/** The service's answer, or the status of a failure: 0 where no answer came. */
export type AccountAnswer = { body: unknown } | { failure: number }
