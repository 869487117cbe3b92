import { platform } from '@/api/platformAPI'
import { settings } from '@/configs/settings'

/** Counts a use of the program, where the installation names an account to count for. */
export function track(name: string, parameters?: Record<string, unknown>): void {
  if (settings.VL_ANALYTICS_ID) platform.telemetry.trackEvent(name, parameters)
}

/** Notes a failure that nobody else reports. @public */
export function captureMessage(message: string): void {
  console.error(message)
}
