/** Icons of earlier releases that have no successor; old roadbooks still draw them. */
import { draw } from '../draw.js'
import { icon } from '../icon.js'
import { letter } from '../letters.js'
import * as symbol from '../pictures/symbols.js'
import { board, ended } from '../signs.js'
import { dwellings, publicPlaces } from './buildings.js'
import { dangers, headings, services } from './crossCountry.js'
import { controls } from './crossCountryControls.js'
import { plants, rocksAndBridges } from './nature.js'
import { loose, resetDistance, timeToWaypoint } from './shared.js'
import { orders } from './signs.js'
import { holes, rivers, sands } from './terrain.js'
import { energy, fences } from './works.js'

/**
 * The pool that drawn() searches. The lists are flattened one level, while the last two are single
 * icons and so are joined on with concat. The order is part of the result: where two icons share a
 * name, the earlier one supplies the drawing. An icon from a list that is not named here can't be
 * borrowed, so a new retired icon may need its source list added first.
 */
const today = [
  dwellings,
  publicPlaces,
  controls,
  dangers,
  headings,
  services,
  plants,
  rocksAndBridges,
  loose,
  orders,
  holes,
  rivers,
  sands,
  energy,
  fences,
]
  .flat()
  .concat(resetDistance, timeToWaypoint)

/** The drawing of an icon that is still in use. @param {string} name */
function drawn(name) {
  // The match is on the exact name, capitals and punctuation included, and the key is not looked
  // at. Of the three 'Tree' icons in plants, for example, the round one is met first. The calls
  // run while this module loads, so renaming an icon that is still borrowed stops the import with
  // the missing name in the message.
  const found = today.find((source) => source.name === name)
  if (!found) throw new Error(`No icon "${name}"`)
  return found.drawing
}

/** @param {string} name @param {string} drawing @param {Record<string, unknown>} [fields] */
const retired = (name, drawing, fields) =>
  icon(name, drawing, { key: `retired ${name}`, retired: true, ...fields })

/**
 * Eight boards from one pattern: 50 gives the name '50 Meter', the lettering '50m' and, through
 * retired(), the key 'retired 50 Meter'. The text is fitted to 112 by 44 on a board of 132 by 76,
 * whether it has three characters or four.
 */
const distanceBoards = [50, 100, 150, 200, 250, 300, 350, 400].map((metres) =>
  retired(`${metres} Meter`, draw('box R 6 34 132 76 8', letter(`${metres}m`, { w: 112, h: 44, weight: 9 }))),
)

/**
 * Goes into set_wpt_icon for level 3. It is a bare id, not looked up by name as the drawings are,
 * so a mistyped one raises no error here.
 */
const safetyWaypoint = '95ae0499-e350-4d21-8ecf-13a3c164cdb9'
/**
 * Each level returns a pair, and flatMap joins the pairs into one flat run of six icons, ready to
 * be spread into retiredIcons.
 */
const dangerLevels = [1, 2, 3].flatMap((level) => {
  // For levels 1 and 2 the condition is false, and spreading false adds nothing, so set_wpt_icon
  // is absent there and not merely undefined.
  const fields = {
    gpx_tags: `<danger>${level}</danger>`,
    ...(level === 3 && { set_wpt_icon: safetyWaypoint }),
  }
  // The pair shares one fields object, which retired() spreads into a fresh one for each icon.
  // Level 3 breaks the naming pattern: its second icon is '3 All' where level 1 has '1 Danger
  // All'. The key is derived from the name, so making the names uniform would change the key too.
  return [
    retired(`${level} Danger`, drawn(`Danger Level ${level}`), fields),
    retired(
      level === 3 ? '3 All' : `${level} Danger All`,
      drawn(`Global Danger Level ${level} In The Note`),
      fields,
    ),
  ]
})

/**
 * Most entries pair an old name with a drawing still in use, so redrawing the current icon also
 * changes how old roadbooks look. The 'retired' prefix in the key keeps an old 'Flag' apart from
 * the current one. The ${cap}, ${reset}, ${open} and ${clear} marks stand in ordinary quotes and
 * stay in the tag as text; in backticks JavaScript would try to evaluate them while loading and
 * fail, as no such variables exist here.
 */
export const retiredIcons = [
  retired('Flag', drawn('Flag')),
  retired('Stop', drawn('Stop')),
  retired('Stop Sign', drawn('Stop Sign')),
  retired('Chrono', drawn('Insert Time To Waypoint Distance')),
  retired('Time Control', drawn('Time Control')),
  retired('Start', board('red', symbol.flag)),
  retired('Finish', board('red', symbol.chequeredFlag)),
  retired('Ambulance', drawn('Medical Vehical Point')),
  retired('Media', board('yellow', symbol.camera), { gpx_tags: '<media/>' }),
  ...distanceBoards,
  retired('CAP Heading', drawn('Exit CAP'), { gpx_tags: '<cap>${cap}</cap>' }),
  retired('Insert Time Speed Distance Time', drawn('Insert Time To Waypoint Distance')),
  retired('Reset Distance to Zero', drawn('Reset to Distance to Zero'), {
    gpx_tags: '<reset>${reset}</reset>',
    options: { reset: 0 },
  }),
  retired('Camber', drawn('Lateral Inclination')),
  retired('Start special stage', drawn('Start Selective Section'), {
    gpx_tags: "<dss open='${open}' clear='${clear}'/>",
  }),
  retired('End of Zone', drawn('End Zone'), { legacyId: 92044, gpx_tags: '<endofzone/>' }),
  retired(
    'Sensitive zone',
    draw(
      'green O 72 72 62',
      'gap M72 36C92 56 98 74 92 92C84 108 60 108 52 92C46 74 52 56 72 36Z',
      'line M72 60V118',
    ),
  ),
  ...dangerLevels,
  retired('Assistance Zone End', ended(symbol.spannerAside)),
  retired('Tire Mark Check Zone End', drawn('End of Tyre Marking Zone')),
  retired('Gate barrier', drawn('Barrier')),
  ...['Herbes1', 'Herbes2', 'Herbes3', 'Grass'].map((name) => retired(name, drawn('Grass'))),
  retired('Monument', drawn('Monument')),
  retired('Sand', drawn('Sandy Plain')),
  retired('Dunes', drawn('Dunes')),
  retired('Pinfold', drawn('Animal Pen')),
  retired('Camp', drawn('Camp')),
  retired('No cattle passage', drawn('Cattle Guard')),
  retired('Electric line', drawn('Electric Line')),
  retired('Fence', drawn('Fence')),
  retired('Building', drawn('Building')),
  retired('Small Rocks', drawn('Rocks')),
  retired('Bushes', drawn('Bushes')),
  retired('Sign', drawn('Information Board')),
  retired('Sign2', drawn('Advertising Board')),
  retired('Sign Post', drawn('Sign Post')),
  retired('Tree', drawn('Tree')),
  retired('Windmill', drawn('Windmill')),
  retired('Dry Lake Bed', drawn('Plain / Chott')),
  retired('Lake', drawn('Lake / Puddle')),
]
