/** Minutes in words: "9 min" within the hour, "1:25" from there on. */
export function formatSequenceDuration(minutes: number): string {
  if (minutes < 60) return `${minutes} min`
  const rest = Math.round(minutes % 60)
  return `${Math.floor(minutes / 60)}:${String(rest).padStart(2, '0')}`
}
