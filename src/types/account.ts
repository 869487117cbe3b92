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
