import { appendFileSync, readFileSync, rmSync, writeFileSync } from 'node:fs'
import type { GpsFix } from '@/utils/gps/fix'

/** Nearly three hours at five a second; standing still counts for nothing. */
const MAX_FIXES = 50_000

const lineOf = (fix: GpsFix): string => `${JSON.stringify(fix)}\n`

/** Where the receiver has been of late, for a recording whose page or program breaks down in its middle. */
export class Trail {
  private known: GpsFix[] | undefined

  constructor(private readonly path: string) {}

  add(fix: GpsFix): void {
    const last = this.fixes.at(-1)
    if (!fix.valid || (last?.lat === fix.lat && last.lon === fix.lon)) return
    this.fixes.push(fix)
    try {
      if (this.fixes.length <= MAX_FIXES) return appendFileSync(this.path, lineOf(fix))
      this.known = this.fixes.slice(-MAX_FIXES / 2)
      writeFileSync(this.path, this.known.map(lineOf).join(''))
    } catch (error) {
      console.warn('[gps] the trail cannot be written:', error)
    }
  }

  /** From where the receiver was at this time, in milliseconds since 1970: a car that stands adds nothing. */
  since(time: number): GpsFix[] {
    const there = this.fixes.findLastIndex(({ receivedAt }) => receivedAt <= time)
    return this.fixes.slice(Math.max(there, 0))
  }

  /** Whoever ends the program as usual has saved what he wants to keep. */
  forget(): void {
    rmSync(this.path, { force: true })
  }

  /** Also those of a program that was killed. */
  private get fixes(): GpsFix[] {
    return (this.known ??= this.read())
  }

  private read(): GpsFix[] {
    let text: string
    try {
      text = readFileSync(this.path, 'utf8')
    } catch {
      return []
    }
    return text.split('\n').flatMap((line) => {
      try {
        return [JSON.parse(line) as GpsFix]
      } catch {
        // A power cut leaves half a line, or zeros.
        return []
      }
    })
  }
}
