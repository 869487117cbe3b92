/** The ground: water, sand, hills, holes and surfaces. */
import { draw, mirror, place, turn } from '../draw.js'
import { icon } from '../icon.js'
import * as symbol from '../pictures/symbols.js'

/**
 * Gives bare path data, so a caller can stroke the same curve in different ways. The curve crosses
 * y at x 8, 50, 92 and 136, going up, down and up between them. Control points 18 away pull it
 * about 13.5 off the line, so wave(44) runs from about 30.5 to 57.5.
 */
const wave = (/** @type {number} */ y) =>
  `M8 ${y}C24 ${y - 18} 34 ${y - 18} 50 ${y}C66 ${y + 18} 76 ${y + 18} 92 ${y}C108 ${y - 18} 120 ${y - 18} 136 ${y}`
const track = 'line M50 136L62 96M94 136L82 96'
/**
 * Written as a full path element because it needs its own colour and width. Waves at different
 * heights bend in step, so those at 44, 72 and 100 stay 28 apart all along and do not touch.
 */
const water = (/** @type {number} */ y) => `<path stroke="#0b63b5" stroke-width="9" d="${wave(y)}"/>`
/**
 * Strokes a given path just as water strokes its wave. One path can hold both banks if each starts
 * with its own M. Colour and width are repeated in the two helpers, so change them together to
 * keep the water alike.
 */
const blueBanks = (/** @type {string} */ path) => `<path stroke="#0b63b5" stroke-width="9" d="${path}"/>`
/**
 * Takes the points as separate arguments, not as one array, and gives each a radius of 5. The
 * points [30, 104] and [52, 116] become "solid O 30 104 5O 52 116 5"; the next O ends the number
 * before it, so no separator is needed.
 */
const dots = (/** @type {[number, number][]} */ ...at) =>
  'solid ' + at.map(([x, y]) => `O ${x} ${y} 5`).join('')
const sand = dots([30, 104], [52, 116], [74, 104], [96, 116], [118, 104])

/** A dry river bed: two banks with a sandy bottom. */
const bed = (/** @type {string} */ one, /** @type {string} */ other, /** @type {string} */ bottom) =>
  draw(`line ${one}${other}`, `<path stroke-width="9" stroke-dasharray=".1 17" d="${bottom}"/>`)

/**
 * The bottom follows the same bends halfway between the banks: they start at y 50 and 94, and it
 * starts at 70 and ends at 72. Both banks are joined into one line drawing, so each must begin
 * with its own M.
 */
const wadi = bed(
  'M6 50C28 36 48 36 72 50C96 64 116 64 138 50',
  'M6 94C28 80 48 80 72 94C96 108 116 108 138 94',
  'M10 70C30 58 50 58 72 72C94 86 114 86 136 72',
)

/** Slabs with their joints, and the stones in them. */
const slabs = draw('grey-box M40 10H104L138 134H6Z', 'line M32 42H112M20 84H124')
/** A mixer on its slabs: nothing else says what they are made of. */
const concrete = draw(
  'grey-box M4 98H140V126H4Z',
  'line M50 98V126M96 98V126',
  'solid M6 86V62L18 46H42V86ZM42 72H132V86H42Z',
  'gap M16 64L22 54H34V64Z',
  'box M52 58L66 32L100 24L124 42L112 66H58Z',
  'line M74 32L86 62M94 28L106 62',
  'gap O 28 88 13O 76 88 13O 112 88 13',
  'solid O 28 88 10O 76 88 10O 112 88 10',
)

/**
 * Three records are titled Wadi and differ by id and shape, so the title alone does not identify
 * one. The second is made of arcs around the lower left: the banks have radii 100 and 48, and the
 * sandy bottom has 74, halfway between. In Concrete In Water the order matters: the slabs come
 * first, then a white wave 23 wide, then the blue one 9 wide on the same curve. That leaves 7 of
 * white on either side, which keeps the dark joints from running into the water.
 */
export const rivers = [
  icon('Wadi', wadi, { id: 'a49a0b2e-3be5-4659-8251-8205fd4e9571' }),
  icon(
    'Wadi',
    bed('M10 34A100 100 0 0 1 110 134', 'M10 86A48 48 0 0 1 58 134', 'M14 60A74 74 0 0 1 84 130'),
    { id: 'b405660d-6c6a-4a89-8bc7-eacc7d454cd6' },
  ),
  icon('Wadi', bed('M8 76C44 72 84 46 98 8', 'M40 136C76 122 122 88 136 40', 'M28 108C66 98 104 68 118 26'), {
    id: '18ab36c9-48dd-43ed-bb30-36895d471711',
  }),
  icon(
    'Sandy Wadi',
    draw(
      'line M6 34C28 20 48 20 72 34C96 48 116 48 138 34M6 110C28 96 48 96 72 110C96 124 116 124 138 110',
      '<path stroke-width="9" stroke-dasharray=".1 17" d="M10 52C30 40 50 40 72 54C94 68 114 68 136 54M10 70C30 58 50 58 72 72C94 86 114 86 136 72M10 88C30 76 50 76 72 90C94 104 114 104 136 90"/>',
    ),
  ),
  icon(
    'River',
    draw(
      blueBanks('M6 46C28 32 48 32 72 46C96 60 116 60 138 46M6 98C28 84 48 84 72 98C96 112 116 112 138 98'),
      '<path stroke="#0b63b5" stroke-width="6" d="M26 66C40 62 50 64 60 68M84 80C96 86 108 86 118 84"/>',
    ),
  ),
  icon('River / Water', draw(water(44), water(72), water(100))),
  icon('Water Ford', draw(water(54), water(90), 'solid M72 6L94 34H50ZM66 34H78V124H66Z')),
  icon(
    'Wading / Water Crossing',
    draw(
      'solid M26 66V52L42 48L54 30H90L106 48L118 52V66Z',
      'gap M60 38H70V48H54ZM76 38H86L96 48H76Z',
      water(82),
      water(110),
    ),
  ),
  icon(
    'Lake / Puddle',
    draw(
      '<path fill="#8ee3f5" stroke="#0b63b5" d="M20 84C6 60 34 34 62 42C84 26 128 38 128 68C140 92 108 112 80 102C56 116 28 108 20 84Z"/>',
      '<path stroke="#0b63b5" stroke-width="6" d="M44 68H74M66 84H100"/>',
    ),
  ),
  icon(
    'Water Marsh',
    draw(
      '<path stroke="#0b63b5" stroke-width="9" d="M8 100H60M84 100H136M36 124H108"/>',
      'line M34 86V42M34 86C32 68 24 58 10 58M34 86C36 68 44 58 58 58M110 86V42M110 86C108 68 100 58 86 58M110 86C112 68 120 58 134 58',
    ),
  ),
  icon(
    'Concrete In Water',
    draw(slabs, `<path stroke="#fff" stroke-width="23" d="${wave(74)}"/>`, water(74)),
  ),
  icon('Concrete', concrete),
]

const dune = 'M4 116C40 112 62 72 92 40C92 72 106 104 140 116Z'

/**
 * Several pictures depend on paint order. Soft Sand draws a whole wheel, cuts its hub, then clears
 * everything below a wavy edge before adding the surface line and the grains, so the wheel looks
 * sunk; the clearing must reach past y 112, where the wheel ends (62 + 50). Sand Spit draws the
 * road first so that the sand covers it. Grains go on outlined or coloured shapes, since black
 * dots would vanish on a solid one. In Sandpit, each row of dots is shifted by about half a step
 * from the row above.
 */
export const sands = [
  icon(
    'Dunes',
    draw(
      'solid M2 100C24 96 36 70 56 48C56 70 66 92 84 100Z',
      'solid M60 124C84 118 92 92 112 64C112 90 122 116 142 124Z',
    ),
  ),
  icon(
    'Sandy Crest',
    draw(
      'box M6 116C42 112 66 72 94 36C94 72 108 106 138 116Z',
      dots([40, 104], [60, 104], [80, 104], [100, 104], [62, 88], [80, 88], [80, 70]),
    ),
  ),
  icon(
    'Sand Spit',
    draw(
      'line M54 136V8M106 136V8',
      '<path fill="#e9c46a" d="M4 34C40 26 62 44 84 50C104 56 122 62 124 72C124 84 104 88 84 92C60 98 40 116 4 110Z"/>',
      dots([22, 52], [44, 56], [66, 64], [22, 74], [44, 78], [66, 82], [88, 72], [22, 94], [44, 96]),
    ),
  ),
  icon(
    'Sandpit',
    draw(
      'line M4 40H24C34 122 110 122 120 40H140',
      dots([44, 54], [63, 54], [82, 54], [101, 54], [53, 71], [72, 71], [91, 71], [63, 87], [82, 87]),
    ),
  ),
  icon(
    'Sandy Plain',
    draw(
      'box M32 36H112L138 112H6Z',
      dots(
        [46, 52],
        [63, 52],
        [81, 52],
        [98, 52],
        [42, 72],
        [62, 72],
        [82, 72],
        [102, 72],
        [32, 94],
        [52, 94],
        [72, 94],
        [92, 94],
        [112, 94],
      ),
    ),
  ),
  icon(
    'Soft Sand',
    draw(
      'solid O 72 62 50',
      'gap O 72 62 20',
      'gap M14 78C34 70 50 88 72 78C94 70 110 88 130 78V124H14Z',
      'line M8 82C28 70 50 92 72 82C94 72 116 92 136 82',
      dots([28, 104], [50, 112], [72, 104], [94, 112], [116, 104]),
    ),
  ),
  icon(
    'Fesh-Fesh',
    draw(
      symbol.dust,
      place(symbol.tyre, { x: 94, y: 68, size: 0.82 }),
      'line M6 112H138',
      dots([24, 128], [56, 128], [88, 128], [120, 128]),
    ),
  ),
  icon(
    'Plain / Chott',
    draw(
      'box M30 34H114L138 112H6Z',
      '<path stroke-width="6" d="M58 36L50 58L22 66M50 58L74 76L100 60L92 36M100 60L122 66M74 76L66 110M74 76L104 90L110 110M104 90L130 86M66 94L28 88"/>',
    ),
  ),
]

/**
 * Climbs from y 118 on the left to y 44 on the right, about 30 degrees. Up Hill draws its arrow
 * almost parallel to that (40 up over 68 across), so a new gradient needs a new arrow too.
 */
const slope = 'solid M8 118L136 44V118Z'

/**
 * Down Hill mirrors the slope but has an arrow of its own: mirroring the whole Up Hill icon would
 * show a climb to the left instead of a descent to the right. Step Up and Step Down follow the
 * same rule, with mirrored ground (y 112 to 64, and 64 to 112) and separately written arrows.
 * Thick ground lines are full path elements because they set their own stroke width. In
 * Compression the arrow stops at y 50, above the small car in the hollow, whose lowest point is y
 * 124.
 */
export const hills = [
  icon('Mountain', 'solid M2 120L46 40L68 78L92 24L142 120Z'),
  icon('Summit', 'solid M6 124L68 44V6H106L96 17L106 28H76V44L138 124Z'),
  icon(
    'Crest Of Hill',
    draw(
      '<path stroke-width="11" d="M6 112C50 112 50 50 72 50C94 50 94 112 138 112"/>',
      'solid M72 6L88 32H56Z',
    ),
  ),
  icon('Up Hill', draw(slope, 'line M20 78L88 38M88 38L64 36M88 38L76 58'), {
    id: '4b7226a4-ed3a-41f6-9d2f-ba54c1ee64a4',
  }),
  icon('Down Hill', draw(mirror(slope), 'line M56 38L124 78M124 78L100 80M124 78L112 58'), {
    id: 'c7196b3b-0755-4b98-81f0-4b94ef2769ec',
  }),
  icon(
    'Step Up',
    draw('<path stroke-width="11" d="M8 112H72V64H136"/>', 'line M36 86V28M20 44L36 28L52 44'),
    { id: '3e18c702-2d61-4b5c-bf59-d5b9c4e6f237' },
  ),
  icon(
    'Step Down',
    draw('<path stroke-width="11" d="M8 64H72V112H136"/>', 'line M108 24V82M92 66L108 82L124 66'),
    { id: '83e5a4b8-34d9-4121-a4af-b313e906eff6' },
  ),
  icon('Drop', draw('solid M4 38H74V106H140V128H4Z', 'line M108 14V78M90 60L108 78L126 60')),
  icon('Bump', 'solid M4 104H34C50 104 54 52 72 52C90 52 94 104 110 104H140V116H4Z', {
    id: 'db5ce618-6590-460a-ade6-89286edb2834',
  }),
  icon(
    'Double Bump',
    'solid M2 104H12C26 104 28 58 42 58C56 58 60 100 72 100C84 100 88 58 102 58C116 58 118 104 132 104H142V116H2Z',
  ),
  icon(
    'Dip',
    'solid M4 50H34C50 50 54 102 72 102C90 102 94 50 110 50H140V62H116C104 62 98 116 72 116C46 116 40 62 28 62H4Z',
    { id: '66210e19-3a88-4b2b-8439-e6498c6349a1' },
  ),
  icon(
    'Undulation',
    '<path stroke-width="11" d="M6 84C22 84 20 54 36 54C54 54 52 94 72 94C92 94 90 54 108 54C124 54 122 84 138 84"/>',
  ),
  icon(
    'Bumpy / Broken',
    '<path stroke-width="10" d="M6 92L22 66L34 90L50 56L64 92L80 62L92 88L108 58L120 90L138 68"/>',
  ),
  icon(
    'Jump',
    draw(
      'solid M4 126L50 90V126ZM140 126L98 104V126Z',
      turn(place(symbol.car, { x: 76, y: 48, size: 0.66 }), -8),
      'dash M58 82C72 76 84 80 94 92',
    ),
  ),
  icon(
    'Compression',
    draw(
      '<path stroke-width="11" d="M4 76C34 76 38 124 72 124C106 124 110 76 140 76"/>',
      place(symbol.car, { y: 84, size: 0.5 }),
      'line M72 8V50M56 34L72 50L88 34',
    ),
  ),
  icon('Plateau', 'solid M2 118C26 118 26 56 46 56H98C118 56 118 118 142 118Z'),
  icon('Valley', draw('solid M2 30C36 34 46 104 72 104C98 104 108 34 142 30V126H2Z')),
  icon('Pass', draw('solid M2 122L36 30L72 88L108 30L142 122Z', 'line M72 66V16M56 32L72 16L88 32')),
  icon(
    'Gorge',
    draw(
      'solid M2 22H50L44 50L56 76L48 122H2ZM142 22H94L100 50L88 76L96 122H142Z',
      'line M72 34V118M60 106L72 118L84 106',
    ),
  ),
  icon(
    'Volcano',
    draw(
      'solid M4 128L50 62L62 70L72 60L84 70L94 62L140 128Z',
      '<path stroke="#e2231a" stroke-width="9" d="M72 46V12M54 48C52 32 44 24 30 22M90 48C92 32 100 24 114 22"/>',
    ),
  ),
]

/**
 * The car is turned by 20 degrees to stand square on the ground line, which falls 44 over 122, or
 * about 19.8 degrees. Change the two together, or the car will no longer match the slope. This
 * drawing leans to the right.
 */
const leaning = draw(
  turn(place(symbol.carFront, { x: 66, y: 62, size: 0.84 }), 20),
  '<path stroke-width="10" d="M8 88L130 132"/>',
)
/**
 * The ground stops around x 92 and the arrow falls at x 118, so the drop is on the right. The car
 * stands on the ledge, whose top is at y 78.
 */
const cliff = draw(
  place(symbol.carFront, { x: 46, y: 44, size: 0.72 }),
  'solid M2 78H92L86 96L92 112L88 134H2Z',
  'line M118 40V122M102 106L118 122L134 106',
)
/**
 * The arc radius must stay half the distance between the legs: 108 - 44 = 64, so 32. The stroke
 * ends at y 92, just inside the arrowhead that starts at y 90, so no gap shows. The arrowhead is
 * centred on the left leg at x 44.
 */
const hairpin =
  '<path stroke-width="13" d="M108 132V60A32 32 0 0 0 44 60V92"/><path fill="#000" d="M44 122L64 90H24Z"/>'
/**
 * Joins the results of draw and place with a plus, which works as long as both are text. The ditch
 * lies between x 14 and 56, and the car is centred at x 100 over the level ground beyond it.
 */
const ditchOnLeft =
  draw('solid M2 72H14L24 104H46L56 72H142V130H2Z') + place(symbol.carFront, { x: 100, y: 35, size: 0.62 })
/**
 * The road's right edge is eaten away from x 104 to as far as x 62, with loose pieces beyond it.
 * The white centre line at x 46 has to come last, or the solid road would hide it, and it must
 * stay left of the deepest bite.
 */
const washout = draw(
  'solid M26 8H104V36L80 44L84 58L62 68L74 82L66 94L86 100L104 112V136H26Z',
  'solid M104 58L114 52L120 62L110 68ZM94 80L106 78L108 90L96 92ZM122 84L132 82L134 94L124 94Z',
  '<path stroke="#fff" stroke-width="6" d="M46 20V40M46 60V80M46 100V120"/>',
)

/**
 * Sided icons store one drawing and mirror it, but the stored side varies: the ditch is drawn on
 * the left, while the cliff, the washout and the leaning car are drawn for the right. Check which
 * side a drawing shows before using it unmirrored. Lateral Inclination names no side in its title,
 * yet it is the right-hand one, as its key says; the left-hand one has the side in its title.
 * Mirroring suits these drawings because they hold no lettering.
 */
export const holes = [
  icon(
    'Big Bowl / Cuvette',
    draw(
      '<path stroke-width="11" d="M6 34H20C24 88 44 122 72 122C100 122 120 88 124 34H138"/>',
      place(symbol.car, { y: 94, size: 0.4 }),
    ),
  ),
  icon(
    'Hole',
    draw('<ellipse cx="72" cy="102" rx="58" ry="26" fill="#000"/>', 'solid M58 8H86V36H104L72 68L40 36H58Z'),
  ),
  icon(
    'Collapse / Ditch / Ravine',
    'solid M4 36H56V52L48 66L62 84L52 104L60 108H84L92 104L82 84L96 66L88 52V36H140V52H102L108 66L96 84L106 106L94 120H50L38 106L48 84L36 66L42 52H4Z',
    {
      id: 'f656db23-659c-4ed3-af61-4275c4623998',
    },
  ),
  icon('Ditch', 'solid M2 54H48L58 106H86L96 54H142V128H2Z'),
  icon('Ditch On Left', ditchOnLeft),
  icon('Ditch On Right', mirror(ditchOnLeft)),
  icon('Drop On Left', mirror(cliff)),
  icon('Drop On Right', cliff),
  icon('Washout On Left', mirror(washout)),
  icon('Washout On Right', washout),
  icon('Lateral Inclination', leaning, { key: 'inclination right' }),
  icon('Lateral Inclination Left', mirror(leaning)),
  icon(
    'Landslide',
    draw(
      'solid M4 130V12L26 30L34 62L58 84L66 130Z',
      'solid M68 46L84 36L98 48L92 66L74 66ZM92 86L112 76L130 92L122 114L98 112ZM54 30L66 24L72 36L60 42Z',
    ),
  ),
]

/**
 * Fallen Tree paints a white band 30 wide across the road and then a trunk 17 wide, leaving 6.5
 * clear on either side so that the road seems to break at the tree. Mud goes over the tyre to bury
 * its lower part. The ripples of Corrugations are eight halves of 16.5, so they run 132 from x 6
 * to 138. In Grassy Track each height makes one tuft: 124 gives a blade up to 100 and side leaves
 * ending at 108. Snow repeats one line at 60 and 120 degrees, which gives six arms.
 */
export const surfaces = [
  icon(
    'Rocky Track',
    draw(
      track.replace(/.*/, 'line M34 136L56 10M110 136L88 10'),
      'solid M58 124L66 104L82 108L86 124ZM64 84L72 68L84 76L80 88ZM66 50L74 38L82 48Z',
    ),
  ),
  icon(
    'Stone Field',
    'solid M10 58L20 38L40 40L44 58ZM58 50L68 28L92 32L96 50ZM104 66L112 48L130 50L136 66ZM24 92L36 70L58 74L62 92ZM76 96L86 74L108 78L112 96ZM8 124L18 106L34 108L38 124ZM50 126L60 108L78 110L84 126ZM98 126L108 108L126 110L132 126Z',
  ),
  icon(
    'Deep Ruts',
    draw(
      'solid M46 16H98L108 46H114V74H30V46H36Z',
      'gap M52 24H92L98 44H46Z',
      'solid R 20 60 26 54 6R 98 60 26 54 6',
      'solid M2 86H12V122H54V92H90V122H132V86H142V134H2Z',
    ),
  ),
  icon(
    'Corrugations',
    draw(
      place(symbol.car, { y: 48, size: 0.86 }),
      '<path stroke-width="10" d="M6 112q8.250-24 16.500 0t16.500 0t16.500 0t16.500 0t16.500 0t16.500 0t16.500 0t16.500 0"/>',
    ),
  ),
  icon(
    'Mud',
    draw(
      place(symbol.tyre, { y: 58, size: 1 }),
      'brown M4 98C16 78 28 92 42 88C56 84 64 74 76 86C88 96 100 82 112 86C124 88 132 90 140 100V132H4Z',
      'brown O 20 62 9O 124 58 9O 34 34 6O 112 30 6O 10 38 5O 134 34 5',
    ),
  ),
  icon(
    'Slippery',
    draw(
      place(symbol.carFront, { y: 42, size: 0.72 }),
      'line M46 84C30 98 66 108 48 130M98 84C82 98 118 108 100 130',
    ),
  ),
  icon(
    'Snow',
    turn(
      draw(
        'line M72 10V134M56 22L72 38L88 22M56 122L72 106L88 122',
        turn('line M72 10V134M56 22L72 38L88 22M56 122L72 106L88 122', 60),
        turn('line M72 10V134M56 22L72 38L88 22M56 122L72 106L88 122', 120),
      ),
      0,
    ),
  ),
  icon(
    'Ice',
    draw(
      '<path fill="#8ee3f5" d="M16 44L72 18L128 44V100L72 126L16 100Z"/>',
      'line M16 44L72 70L128 44M72 70V126',
    ),
  ),
  icon(
    'Narrow Track',
    '<path stroke-width="10" d="M20 134V108L54 84V60L20 36V10M124 134V108L90 84V60L124 36V10"/>',
  ),
  icon(
    'Track Narrows',
    draw(
      '<path stroke-width="10" d="M18 134V94L52 54V10M126 134V94L92 54V10"/>',
      'solid M72 72L94 104H79V132H65V104H50Z',
    ),
  ),
  icon(
    'Track Widens',
    draw(
      '<path stroke-width="10" d="M52 134V90L18 50V10M92 134V90L126 50V10"/>',
      'solid M72 12L94 44H79V72H65V44H50Z',
    ),
  ),
  icon('Hairpin Left', hairpin),
  icon('Hairpin Right', mirror(hairpin)),
  icon(
    'Beach',
    draw('solid M34 66C40 34 70 18 98 30C118 40 122 60 116 78Z', 'line M76 52L62 112', water(124)),
  ),
  icon(
    'Waterfall',
    draw(
      'solid M4 30H48V126H4Z',
      '<path stroke="#0b63b5" stroke-width="10" d="M48 34H66C80 34 82 48 82 62V110M48 52H58C64 52 64 60 64 66V110"/>',
      '<path stroke="#0b63b5" d="M52 126C62 116 72 134 84 126C94 116 106 134 118 126"/>',
    ),
  ),
  icon(
    'Speed Bump',
    draw(
      '<path stroke-width="10" d="M6 106H138"/>',
      'solid M30 106C36 76 108 76 114 106Z',
      'yellow M52 88L62 84L68 106H56ZM80 83L92 87L96 106H84Z',
    ),
  ),
  icon(
    'Tree Roots',
    '<path stroke-width="10" d="M72 10V50M72 50C70 78 30 74 14 116M72 50C74 80 56 96 50 128M72 50C74 80 96 92 94 128M72 50C76 78 114 74 130 116"/>',
  ),
  icon(
    'Fallen Tree',
    draw(
      'line M40 136V8M104 136V8',
      '<path stroke="#fff" stroke-width="30" stroke-linecap="butt" d="M22 87L122 61"/>',
      '<path stroke-width="17" stroke-linecap="butt" d="M10 90L134 58"/>',
      'line M64 76L54 46M86 72L100 100',
    ),
  ),
  icon('Steps', '<path stroke-width="11" d="M8 126H34V98H62V70H90V42H136"/>'),
  icon(
    'Grassy Track',
    draw(
      'line M26 136L50 10M118 136L94 10',
      ...[124, 84, 46].map(
        (y) =>
          `<path stroke-width="6" d="M72 ${y}V${y - 24}M72 ${y}C71 ${y - 10} 66 ${y - 16} 56 ${y - 16}M72 ${y}C73 ${y - 10} 78 ${y - 16} 88 ${y - 16}"/>`,
      ),
    ),
  ),
  icon('Erosion', 'line M30 134V10M114 134V10M72 12L58 34L82 52L60 74L84 94L64 112L74 134'),
]
