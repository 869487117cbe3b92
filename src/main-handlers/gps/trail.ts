import type { GpsFix } from '@/utils/gps/fix'

/** Nearly three hours at five a second; standing still counts for nothing. */
const MAX_FIXES = 50_000

/** Where the receiver has been of late, for a page that breaks down in the middle of a drive. */
export class Trail {
  private fixes: GpsFix[] = []

  add(fix: GpsFix): void {
    const last = this.fixes.at(-1)
    if (!fix.valid || (last?.lat === fix.lat && last.lon === fix.lon)) return
    this.fixes.push(fix)
    if (this.fixes.length > MAX_FIXES) this.fixes = this.fixes.slice(-MAX_FIXES / 2)
  }

  /** In milliseconds since 1970. */
  since(time: number): GpsFix[] {
    return this.fixes.filter(({ receivedAt }) => receivedAt >= time)
  }
}
