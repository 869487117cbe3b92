/** Puts the records together into the catalogue and names the picture of each. */
import { idFor, idOf, legacyIdFor } from './icon.js'
import { retiredIcons } from './records/retired.js'
import { loose } from './records/shared.js'
import { speedLimitEnds, speedLimits } from './records/speed.js'
import { stageControls } from './records/stageControls.js'
import { tabs } from './tabs.js'

/** @typedef {import('./icon.js').IconSource} IconSource */
/** @typedef {{ id: string, svg: boolean, drawing: string }} Picture */

/** An option that only the successor's tags name would be asked for in vain. */
function inheritedFields(
  /** @type {Record<string, any>} */ fields,
  /** @type {Record<string, any>} */ changed,
) {
  const merged = { ...fields, ...changed }
  if (changed.options || !fields.options) return merged
  const names = (/** @type {string} */ tags, /** @type {string} */ option) =>
    String(tags ?? '').includes(`\${${option}}`)
  const options = Object.entries(fields.options).filter(
    ([option]) => names(merged.gpx_tags, option) || !names(fields.gpx_tags, option),
  )
  return { ...merged, options: Object.fromEntries(options) }
}

/**
 * One icon and its earlier versions, newest first: each names the one before it.
 * @param {IconSource} source
 */
function family(source) {
  const key = source.key ?? source.id ?? source.name
  const newest = idOf(source)
  const legacy_id = source.legacyId ?? legacyIdFor(key)
  let next = newest
  const record = (id, name, svg, disabled, superceded_by, fields) => ({
    name,
    id,
    legacy_id,
    src: `/icons/${id}.${svg ? 'svg' : 'png'}`,
    disabled,
    ...(superceded_by && { superceded_by }),
    ...fields,
  })
  const { png, ...fields } = source.fields
  const current = record(
    newest,
    source.name,
    !(png || source.retired),
    source.retired ?? false,
    undefined,
    fields,
  )
  const older = source.was.map(({ id, name = source.name, svg = false, alone, ...changed }, version) => {
    const own = id ?? idFor(`${key} version -${version + 1}`)
    const successor = alone ? undefined : next
    next = own
    return record(own, name, svg, true, successor, alone ? changed : inheritedFields(fields, changed))
  })
  return [current, ...older]
}

/** Whole numbers in the order of the list; a place of its own stands between two of them. */
function assignments(/** @type {IconSource[]} */ icons) {
  let next = 0
  return icons.map((source) => ({ id: idOf(source), order: source.order ?? next++ }))
}

/**
 * Searches take the first icon that fits, so the signs of the speed tab come before those of the
 * stages, and the stage controls before those of the long-distance rallies.
 */
function everyIcon() {
  const crossCountryFirst = [...tabs].sort(
    (a, b) => Number(b.class === 'cross_country') - Number(a.class === 'cross_country'),
  )
  /** @type {Map<string, IconSource>} */
  const found = new Map()
  const all = [
    speedLimits,
    speedLimitEnds,
    stageControls,
    ...crossCountryFirst.map((tab) => tab.icons),
    loose,
    retiredIcons,
  ]
  for (const source of all.flat()) {
    const known = found.get(idOf(source))
    if (known && known.fields !== source.fields)
      throw new Error(`Two icons are "${source.key ?? source.name}": give one a key`)
    found.set(idOf(source), known ?? source)
  }
  return [...found.values()]
}

export function buildCatalogue() {
  const families = everyIcon().map((source) => ({ source, records: family(source) }))
  /** @type {Picture[]} */
  const pictures = families.flatMap(({ source, records }) =>
    records.map(({ id, src }) => ({ id, svg: src.endsWith('.svg'), drawing: source.drawing })),
  )
  return {
    manifest: {
      tab_groups: tabs.map(({ icons, ...tab }) => ({ ...tab, icons: assignments(icons) })),
      icons: families.flatMap(({ records }) => records),
    },
    pictures,
  }
}
