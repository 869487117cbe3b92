/** Landmarks that people live, work and pray in. */
import { draw } from '../draw.js'
import { icon } from '../icon.js'
import { letter } from '../letters.js'
import { tent } from '../pictures/symbols.js'
import { information } from '../signs.js'

/**
 * The wall's path is left open at the top, so no line runs across under the roof. Its ends at y 66
 * stay hidden, because the roof is painted later and at that height covers about x 14 to 130, more
 * than the walls at 26 and 118. A narrower roof or wider walls would bare them. The door comes
 * last, to lie on the wall, and ends with it at y 122.
 */
const house = draw('box M26 66V122H118V66', 'solid M72 12L136 72H8Z', 'solid M60 122V88H84V122Z')

/**
 * Two records are named House, so each has a key of its own to tell them apart. The lexicon files
 * signs by meaning, here the name, so within a tab both houses stand side by side with the same
 * word. It breaks names at spaces only: beside a sign of the largest size, 21, a cell 67 wide
 * leaves 41 for text, and Ruin / Abandoned, reckoned at about 49, goes on two lines. In the
 * drawings each gap shape has to follow the solid one it opens.
 */
export const dwellings = [
  icon('House', house, { key: 'house' }),
  icon(
    'House',
    draw(
      'box M14 124V68H130V124Z',
      'solid M28 26H116L138 70H6Z',
      'solid M96 10H112V30H96ZM30 84H50V102H30ZM94 84H114V102H94ZM62 84H82V124H62Z',
    ),
    { key: 'long house', png: true },
  ),
  icon(
    'Hut',
    draw(
      'box M36 74V124H108V74',
      'solid M72 10C90 40 112 60 132 76H12C32 60 54 40 72 10Z',
      'solid M60 124V94H84V124Z',
    ),
  ),
  icon(
    'Ruin / Abandoned',
    draw(
      'box M18 124V62L34 48L44 66L62 34L76 60L92 50V78L112 90L126 86V124Z',
      'solid M38 82H54V100H38Z',
      'solid M72 124V96H90V124Z',
    ),
    { was: [{ name: 'Ruin' }] },
  ),
  icon(
    'Fort / Castle',
    'solid M10 124V28H26V42H38V28H54V62H64V50H80V62H90V28H106V42H118V28H134V124H86V100A14 14 0 0 0 58 100V124Z',
    { was: [{ name: 'Fort' }] },
  ),
  icon(
    'Tower',
    draw('solid M46 126L50 46H40V18H52V28H64V18H80V28H92V18H104V46H94L98 126Z', 'gap M66 62H78V82H66Z'),
  ),
  icon(
    'Church',
    draw(
      'solid M10 124V82L52 62V124ZM52 124V56L78 30L104 56V124Z',
      'line M78 34V6M68 16H88',
      'gap M70 124V100A8 8 0 0 1 86 100V124Z',
      'solid M104 124V72H132V124Z',
    ),
  ),
  icon(
    'Mosque',
    draw(
      'solid M44 124V82C40 58 64 56 80 34C96 56 120 58 116 82V124Z',
      'solid M14 124V44L23 26L32 44V124Z',
      'line M80 36V22',
      'gap M70 124V104A10 10 0 0 1 90 104V124Z',
      'solid M8 62H38V70H8Z',
    ),
  ),
  icon(
    'Chapel',
    draw(
      'line M72 40V8M60 20H84',
      'solid M36 126V72L72 38L108 72V126Z',
      'gap M60 126V98A12 12 0 0 1 84 98V126Z',
    ),
  ),
  icon(
    'Lighthouse',
    draw(
      'solid M46 128L56 50H88L98 128ZM50 42H94V50H50ZM58 18H86V42H58ZM56 18L72 6L88 18Z',
      'gap M53 74H91L93 90H51ZM64 24H80V36H64Z',
      'line M42 24L16 14M42 34H14M102 24L128 14M102 34H130',
    ),
  ),
  icon(
    'Windmill',
    draw(
      'solid M48 130L58 60H86L96 130Z',
      '<path stroke-width="7" d="M24 14L120 106M118 12L26 108"/>',
      'solid M24 14L38 8L66 48L60 50ZM118 12L126 26L86 54L84 48ZM120 106L106 114L78 72L84 68ZM26 108L18 94L58 66L62 72Z',
      'gap O 72 59 5',
    ),
  ),
  icon('Factory', 'solid M10 124V70L44 48V70L78 48V70L96 58L100 14H118L124 58V124Z'),
  icon(
    'Silo',
    draw(
      'solid M14 130V42A30 30 0 0 1 74 42V130ZM82 130V88L110 64L138 88V130Z',
      '<path stroke="#fff" stroke-width="6" stroke-linecap="butt" d="M14 46H74M14 68H74M14 90H74M14 112H74"/>',
      'gap M100 130V102H120V130Z',
    ),
  ),
  icon(
    'Barn',
    draw(
      'solid M12 124V60L36 28L72 12L108 28L132 60V124Z',
      'gap M46 124V72H98V124Z',
      'line M50 76L94 120M94 76L50 120',
    ),
  ),
]

/** A house of its own kind: what it is stands in its wall. */
const named = (/** @type {string} */ inner) => draw('box M14 62V128H130V62', 'solid M72 8L140 66H4Z', inner)

/**
 * Border Post's bar is one line painted three times, and the order makes the stripes: 18 wide for
 * the rim, then white and dashed red at 10, so 4 of the rim shows on each side. The line is about
 * 81 long, so dashes of 15 and gaps of 14 give three red stripes and a white end. School hands its
 * book to named, which paints it last; it has to fit on the wall, between x 14 and 130 and below
 * the roof's edge at y 66. Cemetary is spelt as in the lexicon's MEANINGS, so change both
 * together.
 */
export const publicPlaces = [
  icon(
    'Bus Stop',
    draw(
      'line M30 134V10',
      'solid R 42 34 92 70 10',
      'gap M52 46H86V70H52ZM92 46H124V70H92Z',
      'solid O 62 106 11',
      'solid O 114 106 11',
      'solid R 14 10 32 24 3',
    ),
  ),
  icon(
    'Hotel',
    information(
      draw(
        '<path stroke="#fff" stroke-width="11" d="M26 40V106M26 92H118V106"/>',
        'gap M62 58H104A14 14 0 0 1 118 72V86H62ZO 43 68 12',
      ),
    ),
  ),
  icon(
    'Restaurant',
    information('cut M46 28V118M34 28V50A12 12 0 0 0 58 50V28M98 118V28C84 34 82 56 84 76H98'),
  ),
  icon(
    'Shop',
    draw(
      'solid M20 20H124L136 56H8Z',
      'box M18 60H126V126H18Z',
      'solid M80 76H108V126H80Z',
      'fine M34 78H62V102H34Z',
      'cut M44 26L38 50M72 26V50M100 26L106 50',
    ),
  ),
  icon(
    'School',
    named(
      draw(
        'line M72 88V120M72 88C60 78 46 78 36 84V114C46 110 60 110 72 120C84 110 98 110 108 114V84C98 78 84 78 72 88',
      ),
    ),
  ),
  icon('Hospital', information(letter('H', { h: 84, w: 72, weight: 18, color: '#fff' }))),
  icon(
    'Sports Field',
    draw('green-box M8 28H136V116H8Z', 'cut M72 32V112M12 54H28V90H12M132 54H116V90H132', 'cut O 72 72 16'),
  ),
  icon(
    'Cemetary',
    draw(
      'solid M18 126V62A22 22 0 0 1 62 62V126Z',
      'line M102 126V40M82 62H122M8 126H136',
      'cut M40 58V90M30 70H50',
    ),
  ),
  icon('Monument', 'solid M58 100L64 26L72 12L80 26L86 100ZM40 106H104V118H40ZM24 122H120V134H24Z'),
  icon(
    'Statue',
    draw(
      'solid O 70 18 12',
      'solid M54 34H88L92 60L86 98H56L50 60Z',
      '<path stroke="#fff" stroke-width="5" d="M71 74V96"/>',
      'line M84 40L108 14M56 40L38 62L50 76',
      'solid M42 98H102V112H42ZM28 116H116V132H28Z',
    ),
  ),
  icon(
    'Wayside Cross',
    draw(
      '<path stroke-width="14" stroke-linecap="butt" d="M72 8V106M40 38H104"/>',
      'solid M50 102H94V116H50ZM36 118H108V132H36Z',
    ),
  ),
  icon(
    'Native / Local Camp',
    draw(
      'solid M6 118C28 96 30 62 38 48L72 66L106 48C114 62 116 96 138 118Z',
      'line M38 48V30M106 48V30M72 66V42',
      'gap M58 118L72 84L86 118Z',
    ),
  ),
  icon('Tent', tent),
  icon(
    'Quarry',
    draw(
      '<path stroke-width="11" d="M30 118L100 40M114 118L44 40"/>',
      '<path stroke-width="13" d="M76 22C96 24 114 38 122 60M68 22C48 24 30 38 22 60"/>',
    ),
  ),
  icon(
    'Cave',
    draw(
      'box M6 126L18 82L40 56L54 28L88 18L110 48L126 78L138 126Z',
      'solid M36 126C34 84 52 66 74 66C98 66 112 88 108 126Z',
      'line M54 28L64 46M110 48L100 54',
    ),
  ),
  icon(
    'Termite Mound',
    draw(
      'solid M10 130C20 116 28 100 30 82C32 68 42 66 48 74C50 50 52 14 68 12C84 10 86 40 90 60C96 50 108 52 108 68C110 96 120 116 134 130Z',
      'gap O 67 38 5O 74 66 6O 52 94 6O 80 96 5O 98 84 5O 64 114 5O 104 114 6',
    ),
  ),
  icon(
    'Border Post',
    draw(
      'solid M4 40H64V52H4ZM10 52H58V128H10Z',
      'gap M20 62H48V86H20Z',
      '<path stroke-width="18" d="M70 96L132 44"/>',
      '<path stroke="#fff" stroke-width="10" stroke-linecap="butt" d="M70 96L132 44"/>',
      '<path stroke="#e2231a" stroke-width="10" stroke-linecap="butt" stroke-dasharray="15 14" d="M70 96L132 44"/>',
    ),
  ),
]
