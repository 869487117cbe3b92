/** What went wrong in the system's own words, without those of the way from the core to the page. */
export function reasonOf(error: unknown): string {
  const message = error instanceof Error ? error.message : String(error ?? '')
  return message.replace(/^Error invoking remote method '[^']*': /, '').replace(/^Error: /, '')
}
