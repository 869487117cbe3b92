import { platform } from '@/api/platformAPI'
import { t } from '@/configs/i18nPage'
import { fieldsOf, type Fields } from '@/utils/data/unknownFields'
import type { AccountQuestion, AccountSignature } from '@/types/account'

/** A request that brought no good answer. */
export class AccountFailure extends Error {
  /** `status` is 0 where no answer came. */
  constructor(readonly status: number) {
    super(
      status ? t('The server answered with error {status}.', { status }) : t('The server did not answer.'),
    )
  }
}

/** What the service answers; fails for every status but those of success. */
export async function askAccount(
  question: AccountQuestion,
  body: unknown,
  signature?: AccountSignature,
): Promise<unknown> {
  const answer = await platform.ipc.invoke('account:ask', question, body, signature)
  if ('failure' in answer) throw new AccountFailure(answer.failure)
  return answer.body
}

/** The user that an answer tells of, where the service has agreed. */
export function userIn(answer: unknown): Fields | undefined {
  const { success, user } = fieldsOf(answer)
  return success === true ? fieldsOf(user) : undefined
}

/** A dialog's own words for a failure, with what happened behind them. */
export const tellFailure = (words: string, error: unknown): string =>
  error instanceof AccountFailure ? `${words} (${error.message})` : words
