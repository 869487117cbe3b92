/*
 * Compares the generated icon catalogue on disk with a fresh build from its sources, then tests
 * the stored manifest against the rules its readers depend on. The first test ties manifest, SVG
 * pictures, safety markers and lexicon pages to `buildCatalogue` and `picture`; the others read
 * only stored files and imported tables. They share the parsed manifest and its index by id,
 * loaded once and never changed, so their order does not matter. An edited drawing or record fails
 * here until the catalogue is built again.
 */
import { readFileSync } from 'node:fs'
import { fileURLToPath } from 'node:url'
import { SaxesParser } from 'saxes'
import { describe, expect, it } from 'vitest'
import type { IconManifest } from '../../src/model/icons/iconRecord'
import { CONTROL_ICON_LABELS } from '../../src/serializers/waypointNaming/controlIconLabels'
import { SPEED_ICONS } from '../../src/serializers/waypointNaming/speedIcons'
import { buildCatalogue } from './catalogue.js'
import { picture } from './draw.js'
import { lexiconPages } from './lexicon.js'
import { safetyPictures } from './safetyPictures.js'

const root = fileURLToPath(new URL('../..', import.meta.url))
const manifest = JSON.parse(readFileSync(`${root}src/icon_manifest.json`, 'utf8')) as IconManifest
const byId = new Map(manifest.icons.map((icon) => [icon.id, icon]))
const current = manifest.icons.filter((icon) => !icon.disabled)

describe('the icon catalogue', () => {
  it('is what its sources build, pictures included', () => {
    const built = buildCatalogue()
    // The round trip through JSON drops fields that are undefined, such as one an older version
    // takes away, just as writing the manifest did.
    expect(manifest).toEqual(JSON.parse(JSON.stringify(built.manifest)))
    const files = new Map(
      built.pictures.map(({ id, svg, drawing }) => [`${id}.${svg ? 'svg' : 'png'}`, picture(drawing)]),
    )
    const stored = (path: string) => readFileSync(`${root}resources/${path}`, 'utf8')
    // PNG files are passed over: they hold rendered bytes, while the map holds the SVG text they
    // are drawn from.
    for (const [file, svg] of files) if (file.endsWith('.svg')) expect(stored(`icons/${file}`)).toBe(svg)
    for (const [id, drawing] of Object.entries(safetyPictures))
      expect(stored(`safety-icons/${id}.svg`)).toBe(picture(drawing))
    lexiconPages(built.manifest, files).forEach((page, i) =>
      expect(stored(`lexicon/FIA-Lexicon-${i + 1}.svg`)).toBe(page),
    )
  })

  it('fills its tabs', () => {
    expect(manifest.tab_groups.map((tab) => [tab.name, tab.icons.length])).toEqual([
      ['Road & Stage Rally', 58],
      ['Cross Country', 84],
      ['Landmarks', 106],
      ['Terrain', 74],
      ['Note', 46],
      ['Signs', 74],
      ['Speed', 69],
    ])
    const members = manifest.tab_groups.flatMap((tab) => tab.icons.map(({ id }) => id))
    // The tabs have 511 places in all but 499 different icons, since an icon may stand in more
    // than one tab.
    expect(new Set(members).size).toBe(499)
    expect(members.filter((id) => !byId.has(id))).toEqual([])
    // Within a tab no two icons may share a place, whether it was counted up or given by the icon
    // itself.
    for (const { icons } of manifest.tab_groups)
      expect(new Set(icons.map(({ order }) => order)).size).toBe(icons.length)
  })

  it('gives every record an id of its own and a picture 144 wide', () => {
    expect(byId.size).toBe(manifest.icons.length)
    for (const { id, src } of manifest.icons) {
      expect(id).toMatch(/^[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}$/)
      const bytes = readFileSync(`${root}resources${src}`)
      expect(src.startsWith(`/icons/${id}.`)).toBe(true)
      // A PNG has an 8-byte signature, then the length and type of its first chunk, 4 bytes each,
      // so the width starts at byte 16.
      if (src.endsWith('.png')) expect(bytes.readUInt32BE(16), src).toBe(144)
      // without the bare box a canvas would centre the artwork, not the field that it is drawn on
      else
        expect(bytes.toString(), src).toMatch(
          /^<svg [^>]*width="144" height="144"[^>]*><rect width="144" height="144" fill="none" stroke-width="0"\/>/,
        )
      // the PDF writer refuses a dash without length
      expect(bytes.toString(), src).not.toContain('dasharray="0')
    }
  })

  it('keeps the versions of an icon together, each naming the one before it', () => {
    const closed = new Set<number>()
    manifest.icons.forEach((icon, i) => {
      const before = manifest.icons[i - 1]
      // A change of `legacy_id` starts a new family, whose first record is the newest and names no
      // successor. The very first icon has nothing before it, so it starts one too. Meeting a
      // number again after its run has ended means that a family was split or two share a number.
      if (before?.legacy_id !== icon.legacy_id) {
        expect(closed.has(icon.legacy_id), `${icon.name}: a second run of ${icon.legacy_id}`).toBe(false)
        closed.add(icon.legacy_id)
        expect(icon.superceded_by).toBeUndefined()
      } else {
        expect(icon.disabled).toBe(true)
        // Icons of this one name are excused from the link, but their later records must still be
        // disabled.
        if (icon.name !== 'Distance Tick Mark') expect(icon.superceded_by).toBe(before.id)
      }
    })
  })

  it('holds well-formed GPX templates that name known options', () => {
    // Commas separate the templates, so a comma inside one would cut it into two broken pieces.
    for (const { name, gpx_tags } of manifest.icons)
      for (const template of gpx_tags?.split(',') ?? []) {
        const parser = new SaxesParser()
        parser.on('error', (error) => expect.unreachable(`${name}: ${error.message}`))
        parser.write(template).close()
        for (const [, option] of template.matchAll(/\$\{(.*?)\}/g))
          expect(['open', 'clear', 'time', 'reset', 'cap']).toContain(option)
      }
  })

  it('holds every icon that exported waypoint names are made from', () => {
    // Older, disabled versions count as present here, because the index holds every record.
    expect([...CONTROL_ICON_LABELS.keys()].filter((id) => !byId.has(id))).toEqual([])
    for (const [id, { label }] of SPEED_ICONS) expect(byId.get(id)?.name).toBe(label)
  })

  it('answers the names that importers look up', () => {
    const names = new Set(manifest.icons.map(({ name }) => name.toLowerCase()))
    const needed = readFileSync(new URL('neededNames.txt', import.meta.url), 'utf8')
      .trim()
      .split('\n')
    expect(needed.filter((name) => !names.has(name.toLowerCase()))).toEqual([])
  })

  it('has one current icon for each special part', () => {
    // Only current icons are counted: older versions inherit fields from their successors and
    // would push the number above one.
    const count = (holds: (icon: (typeof current)[number]) => unknown) => current.filter(holds).length
    expect(count((icon) => icon.double_note)).toBe(1)
    expect(count((icon) => icon.isRoundabout)).toBe(1)
    for (const type of ['cap', 'cap_avg', 'cap_calc']) expect(count((icon) => icon.cap_type === type)).toBe(1)
    for (const type of [
      'dss',
      'ass',
      'cp',
      'dz',
      'fz',
      'sn',
      'fn',
      'dn',
      'ft',
      'wpm',
      'wpe',
      'wps',
      'wpc',
      'wpn',
      'wpv',
      'wpp',
    ])
      expect(
        count((icon) => icon.position === 'wpm' && icon.type === type),
        type,
      ).toBe(1)
    for (const type of ['modif', 'newnote'])
      expect(count((icon) => icon.position === 'distbox' && icon.type === type)).toBe(1)
    for (const icon of manifest.icons)
      for (const id of [icon.tulipVersionId, icon.set_wpt_icon])
        if (id) expect(byId.has(id), icon.name).toBe(true)
  })
})
