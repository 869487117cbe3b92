import type { Route } from '@/model/types'

export type StageType =
  'SpecialStage' | 'Liaison' | 'Transfer' | 'Service' | 'Start' | 'Finish' | 'Section' | 'Neutralization'

export interface RallyStage {
  id: string
  name: string
  /** The bare name of the roadbook's file, which holds on every system. */
  filePath: string
  type: StageType
  status: 'ok'
}

export interface RallyDay {
  id: string
  name: string
  /** "YYYY-MM-DD". */
  date: string
  stages: RallyStage[]
}

/** A rally of several days, each with its stages in running order. */
export interface RallyEvent {
  version: '2.0'
  id: string
  name: string
  startDate: string
  endDate?: string
  created: string
  updated: string
  details?: { location?: string; organizerName?: string; iocCountryCode?: string; timeZone?: string }
  days: RallyDay[]
}

export const newId = (): string =>
  Math.random().toString(36).slice(2, 10).padEnd(8, '0') + Date.now().toString(36).slice(-6)

export function createRallyEvent(name: string, startDate: string): RallyEvent {
  const now = new Date().toISOString()
  return { version: '2.0', id: newId(), name, startDate, created: now, updated: now, days: [] }
}

export const createDay = (name: string, date: string): RallyDay => ({ id: newId(), name, date, stages: [] })

/** The last step of a path of any system. */
export const toStoredFileName = (path: string): string => path.split(/[\\/]/).at(-1)!

export const isStorableFileName = (name: string): boolean => /^[^\\/]+$/.test(name) && !/^\.\.?$/.test(name)

export function createStage(name: string, fileName: string, type: StageType = 'SpecialStage'): RallyStage {
  const filePath = toStoredFileName(fileName)
  if (!isStorableFileName(filePath))
    throw new Error(`rallyEvent: refusing to store "${fileName}" — filePath must be a bare filename`)
  return { id: newId(), name, filePath, type, status: 'ok' }
}

/** A roadbook of its own is a stage that is run for time. */
export const stageTypeFor = (_route: Route): StageType => 'SpecialStage'
