/** Landmarks that were built beside the road: lines, fences, water, traffic. */
import { draw, place, turn } from '../draw.js'
import { icon } from '../icon.js'
import { car, cow, lorry } from '../pictures/symbols.js'

/**
 * Shapes are painted in the order given, on a square of 144 units, so a body must come before what
 * lies on it. In the traffic light the housing covers y 6 to 118, the lamps of radius 13 stand 34
 * apart at y 28, 62 and 96, which leaves 8 between them, and the mast starts at 118 where the
 * housing ends. The sleepers of the train tracks widen from 68 to 116 units to give depth.
 */
export const energy = [
  icon(
    'Traffic Light',
    draw(
      'solid R 44 6 56 112 12',
      'line M72 118V136',
      'red O 72 28 13',
      'yellow O 72 62 13',
      'green O 72 96 13',
    ),
  ),
  icon(
    'Electric Pole',
    draw('<path stroke-width="10" d="M72 134V10M36 34H108"/>', 'solid M36 14h10v18h-10zM98 14h10v18h-10z'),
    { was: [{ name: 'Power Line' }] },
  ),
  icon(
    'Electric Line',
    draw(
      'line M28 132V30M116 132V30M12 40H44M100 40H132',
      'fine M16 36C40 66 84 66 104 36M40 36C64 66 108 66 128 36',
    ),
    { order: 49.3 },
  ),
  icon(
    'Solar Panels',
    draw(
      'solid M30 34H132L112 100H10Z',
      'cut M50 36L32 98M82 36L68 98M112 36L100 98M26 56H124M18 78H116',
      'line M62 100V126M44 126H80',
    ),
    { order: 49.5 },
  ),
  icon(
    'Wind Turbine',
    draw(
      'solid M67 64H77L82 134H62Z',
      'solid M72 56L64 4L80 14ZM72 60L122 92L106 96ZM72 60L22 92L24 76Z',
      'solid O 72 58 9',
    ),
    { order: 49.7 },
  ),
  icon(
    'Street Lamp',
    draw(
      'yellow M80 56H124L138 128H66Z',
      '<path stroke-width="10" d="M36 132V40A28 28 0 0 1 90 30"/>',
      'solid M70 56A32 28 0 0 1 134 56ZM22 126H50V136H22Z',
    ),
  ),
  icon(
    'High Voltage Tower',
    draw(
      'line M44 134L64 10H80L100 134M54 74L92 102M90 74L50 102',
      'line M20 42H124M30 70H114',
      'fine M20 42V54M124 42V54',
    ),
    { was: [{ name: 'Power Line' }] },
  ),
  icon(
    'Power Line',
    draw(
      'line M22 134V16M4 34H40M122 134V16M104 34H140',
      'fine M6 40Q72 88 106 40M38 40Q80 84 138 40',
      'solid M78 84L58 112H72L64 138L92 104H76L88 84Z',
    ),
  ),
  icon(
    'Train Tracks',
    '<path stroke-width="9" d="M54 8L26 136M90 8L118 136"/><path stroke-width="11" stroke-linecap="butt" d="M38 24H106M32 50H112M24 80H120M14 114H130"/>',
    {
      id: '35b38bdc-7f86-4174-b336-ba3bf14d09f5',
    },
  ),
  icon(
    'Train Station',
    draw(
      'solid M34 18H110A14 14 0 0 1 124 32V92A14 14 0 0 1 110 106H34A14 14 0 0 1 20 92V32A14 14 0 0 1 34 18Z',
      'gap M34 34H66V64H34ZM78 34H110V64H78Z',
      'gap O 42 86 8',
      'gap O 102 86 8',
      'line M44 110L28 134M100 110L116 134M38 122H106',
    ),
  ),
]

/**
 * Gives the path data of one barb, two crossed strokes 14 wide and 16 high with their middle at x,
 * y. For 50, 52 that is M43 44L57 60M57 44L43 60. It holds no ink, so the caller writes a word
 * such as fine before it, and as it begins with its own M, several can be joined into one path.
 * The y must be that of a wire, here 52 or 92.
 */
const barb = (/** @type {number} */ x, /** @type {number} */ y) =>
  `M${x - 7} ${y - 8}L${x + 7} ${y + 8}M${x + 7} ${y - 8}L${x - 7} ${y + 8}`
/**
 * Three rails at y 52, 76 and 100, again as bare path data that needs an ink in front. They run
 * from x 20 to 124, the inner edges of the gate's posts, which stand at 14 and 130 and are 12
 * wide. The gate adds its brace to the same path, from the lowest rail's left to the top rail's
 * right, so moving a rail means moving the brace.
 */
const bars = 'M20 52H124M20 76H124M20 100H124'

/**
 * Some of these pictures need their layers in this order. The pen paints the cow, then white
 * strokes 20 wide, then the rails 10 wide on the same lines, so 5 units of white part each rail
 * from the animal. The barrier lays red dashes of 15 over a white stripe, which shows in the gaps
 * of 14. Butt ends keep those gaps: round ones would add 5.5 to both ends of a dash and leave 3.
 */
export const fences = [
  icon(
    'Barbed Fence',
    draw(
      'line M22 128V22M122 128V22M8 52H136M8 92H136',
      `fine ${barb(50, 52)}${barb(94, 52)}${barb(72, 92)}`,
      `fine ${barb(46, 92)}${barb(98, 92)}`,
    ),
    {
      was: [{ name: 'Barbed Wire Fence' }],
    },
  ),
  icon('Fence', '<path stroke-width="9" d="M18 120V30M54 120V30M90 120V30M126 120V30M6 54H138M6 92H138"/>', {
    id: '8499960b-d101-4a60-9d99-f3fb3380736a',
  }),
  icon(
    'Fence Gate',
    draw('<path stroke-width="12" d="M14 128V24M130 128V24"/>', `line ${bars}M24 100L120 52`),
  ),
  icon(
    'Gate',
    draw(
      'solid M8 128V40L20 24L32 40V128ZM112 128V40L124 24L136 40V128Z',
      'line M32 56L66 68V122L32 128M112 56L78 68V122L112 128M50 62V124M94 62V124',
    ),
  ),
  icon(
    'Wall',
    draw(
      'solid M6 36H138V112H6Z',
      'cut M6 62H138M6 87H138M50 38V60M96 38V60M28 64V85M74 64V85M118 64V85M50 89V110M96 89V110',
    ),
  ),
  icon(
    'Cattle Guard',
    draw(
      'solid M36 74H108L140 134H4Z',
      'cut M36 88H108M27 103H117M18 119H126',
      '<path stroke-width="10" d="M32 68V18M112 68V18"/>',
      'line M4 30H32M4 52H32M112 30H140M112 52H140',
    ),
  ),
  icon(
    'Barrier',
    draw(
      'solid M8 60H34V130H8Z',
      '<path stroke-width="20" stroke-linecap="butt" d="M20 68L132 32"/>',
      '<path stroke="#fff" stroke-width="11" stroke-linecap="butt" d="M36 63L128 33"/>',
      '<path stroke="#e2231a" stroke-width="11" stroke-linecap="butt" stroke-dasharray="15 14" d="M36 63L128 33"/>',
    ),
  ),
  icon(
    'Concrete Blocks',
    draw('solid M8 112L16 74H56L64 112ZM80 112L88 74H128L136 112Z', 'solid M44 66L52 30H92L100 66Z'),
  ),
  icon(
    'Guard Rail',
    draw(
      'solid M22 40H36V128H22ZM65 40H79V128H65ZM108 40H122V128H108Z',
      'solid R 2 46 140 40 8',
      'cut M4 66H140',
      'red R 24 50 10 8 1R 67 50 10 8 1R 110 50 10 8 1',
    ),
  ),
  icon(
    'Animal Pen',
    draw(
      place(cow, { y: 50, size: 0.78 }),
      '<path stroke="#fff" stroke-width="20" d="M6 86H138M6 112H138"/>',
      '<path stroke-width="10" d="M14 132V66M130 132V66M6 86H138M6 112H138"/>',
    ),
  ),
]

/**
 * What is cut out of a body, such as the drop on a tank or the hoops of the barrel, follows the
 * body it lies on. The car of the wreck is placed first and then turned as a whole by 172 degrees,
 * 8 short of upside down, so it lies askew. Its ground line is a separate argument of draw,
 * outside the turn, and so stays level.
 */
export const water = [
  icon(
    'Well',
    draw(
      'solid M20 82H124L114 130H30Z',
      'line M28 82V34M116 82V34M72 40V66',
      'solid M8 38L72 8L136 38Z',
      'solid M60 60H84V76H60Z',
      'cut M24 100H118',
    ),
  ),
  icon(
    'Water Tank',
    draw(
      'solid M14 44H130V112H14Z',
      'gap M72 54C82 68 90 76 90 86A18 18 0 0 1 54 86C54 76 62 68 72 54Z',
      'line M30 116V128M114 116V128',
    ),
  ),
  icon(
    'Water Tower',
    draw(
      'solid M26 26L72 8L118 26V68L96 84H48L26 68Z',
      'line M50 86L40 134M94 86L104 134M46 110H98M72 84V134',
      'gap M72 28C80 40 86 46 86 54A14 14 0 0 1 58 54C58 46 64 40 72 28Z',
    ),
  ),
  icon(
    'Fountain',
    draw(
      'solid M12 88H132C130 108 116 116 100 118H44C28 116 14 108 12 88ZM62 118H82V134H62Z',
      'line M72 80V26M72 26C60 16 44 24 42 44M72 26C84 16 100 24 102 44',
    ),
  ),
  icon(
    'Dam',
    draw(
      'solid M46 22H64L108 122H46Z',
      'line M6 44C14 36 20 52 28 44C34 38 38 44 42 44M6 70C14 62 20 78 28 70C34 64 38 70 42 70M6 96C14 88 20 104 28 96C34 90 38 96 42 96M108 122H138',
    ),
  ),
  icon(
    'Pipeline',
    draw(
      'solid M2 72H142V112H2Z',
      'solid M24 62H42V122H24ZM102 62H120V122H102ZM58 60H86V76H58Z',
      '<path stroke-width="10" d="M72 62V28M44 26H100"/>',
      'cut M48 84H96',
    ),
  ),
  icon(
    'Oil Well',
    draw(
      '<path stroke-width="12" d="M26 52L112 30"/>',
      'solid M18 32C2 46 4 66 18 78L34 66V40Z',
      'line M70 42L46 128M70 42L98 128M56 94H88M112 34V128',
      'line M6 128H136',
      'solid O 112 34 12',
    ),
  ),
  icon(
    'Barrel',
    draw(
      'solid M28 22C50 12 94 12 116 22V122C94 132 50 132 28 122Z',
      'cut M28 54C54 62 90 62 116 54M28 90C54 98 90 98 116 90',
    ),
  ),
  icon(
    'Container',
    draw(
      'fine M14 58L72 24L130 58',
      'line M72 24V8',
      'solid M4 56H140V124H4Z',
      'cut M22 72V108M40 72V108M58 72V108M76 72V108M94 72V108',
    ),
  ),
  icon('Car Wreck', draw(turn(place(car, { y: 66, size: 1 }), 172), 'line M6 122H138')),
]

/**
 * A wheel is a solid circle with a gap circle on the same centre: radius 15 and 6 leave a ring of
 * 9. The ferry's hull is painted after the lorry and hides whatever reaches below the deck at y
 * 78. The rope of the cable car falls from y 44 to 16 and passes y 30 at x 72, which is why the
 * hanger starts there at 32; move both together.
 */
export const transport = [
  icon(
    'Recovery Vehicle',
    draw(
      'line M20 84L52 34L62 44',
      'line M52 34V54',
      'solid M14 82H84V98H14ZM88 54H112L130 76V98H88Z',
      'gap M96 62H108L118 76H96Z',
      'solid O 40 100 15',
      'solid O 106 100 15',
      'gap O 40 100 6',
      'gap O 106 100 6',
    ),
    { show_on_map: true },
  ),
  icon('Boat', draw('solid M8 90H136L116 122H30Z', 'solid M74 10L118 80H74ZM64 30V80H30Z')),
  icon(
    'Ferry',
    draw(
      place(lorry, { y: 44, size: 0.56 }),
      'solid M4 78H140L120 108H24Z',
      'line M8 126C20 116 30 134 42 126C54 116 64 134 76 126C88 116 98 134 110 126C118 120 128 126 136 126',
    ),
  ),
  icon(
    'Airfield',
    'solid M72 6C80 6 82 18 82 28V52L136 88V100L82 82V112L98 126V134L72 126L46 134V126L62 112V82L8 100V88L62 52V28C62 18 64 6 72 6Z',
  ),
  icon(
    'Cable Car',
    draw('line M6 44L138 16M72 32V56', 'solid R 26 56 92 70 12', 'gap M38 70H66V94H38ZM78 70H106V94H78Z'),
  ),
  icon(
    'Crane',
    draw(
      'line M44 132V20H134M44 20L20 40M44 46L70 20M44 20V8M116 20V70',
      'solid M14 32H36V54H14ZM104 70H128V92H104ZM24 124H64V134H24Z',
    ),
  ),
]
