import { sleep } from '@/utils/data/sleep'

/** Long enough to travel compressed. */
const PART_LENGTH = 1_500_000

/** Puts a long text together from small parts, in lengths that can each be written without holding the page up. */
export async function* gently(parts: Iterable<string>): AsyncGenerator<string> {
  let text = ''
  for (const part of parts) {
    text += part
    if (text.length < PART_LENGTH) continue
    yield text
    text = ''
    await sleep()
  }
  yield text
}
