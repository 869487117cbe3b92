import { ref, type Ref } from 'vue'
import { t } from '@/configs/i18nPage'
import { underLoader } from '@/stores/underLoader'
import { useStore } from '@/stores/useStore'
import { tellFailure } from './askAccount'
import { isEmail } from './email'

/** What a dialog of the account asks for: the fields that are there. */
export interface AccountEntry {
  email: string
  password?: string
  repeated?: string
}

function problemIn({ email, password, repeated = password }: AccountEntry): string {
  if (!isEmail(email)) return t('Please enter a valid email address.')
  return repeated === password ? '' : t("Your password confirmation don't match your password.")
}

export interface AccountForm {
  /** What went wrong, until it is dismissed. */
  error: Ref<string>
  /** Runs a request with what is entered; true when the service has agreed. */
  send(doing: string, refusal: string, request: () => Promise<boolean>): Promise<boolean>
}

export function useAccountForm(entry: AccountEntry): AccountForm {
  const store = useStore()
  const error = ref('')

  async function send(doing: string, refusal: string, request: () => Promise<boolean>): Promise<boolean> {
    if (store.state.view.loaderVisible) return false
    const problem = problemIn(entry)
    let hasAgreed = false
    try {
      if (!problem) await underLoader(store, doing, async () => void (hasAgreed = await request()))
      error.value = hasAgreed ? '' : problem || refusal
    } catch (failure) {
      error.value = tellFailure(refusal, failure)
    }
    return hasAgreed
  }
  return { error, send }
}
