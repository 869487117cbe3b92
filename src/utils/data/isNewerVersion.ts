/** Compares versions such as "1.9.0" and "1.10.0" number by number. */
export const isNewerVersion = (version: string, than: string): boolean =>
  version.localeCompare(than, 'en', { numeric: true, sensitivity: 'base' }) > 0
