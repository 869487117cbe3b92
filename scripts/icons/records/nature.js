/** Landmarks that grew or lie there. */
import { draw, place } from '../draw.js'
import { icon } from '../icon.js'
import { camel, cow } from '../pictures/symbols.js'
import { levelCrossing } from './shared.js'

/**
 * The full-size outline fills x 14 to 130 and y 32 to 116. The box gives the silhouette, and the
 * line strokes on top of it give the inner edges, which meet at 74,74. The 'Rock' icon uses it as
 * it stands and boulder() places smaller ones, so a change here shows in 'Rock', in the first
 * 'Rocks' and in 'Boulders Both Sides'.
 */
const rock = draw('box M14 116L26 62L62 32L106 46L130 116Z', 'line M62 32L74 74L130 116M74 74L52 116')
/**
 * Passes the same weight of 7 whatever the size, so stones of 0.44, 0.52 and 0.56 get one stroke
 * setting. 'Boulders Both Sides' puts two of them at x 32 and 112, each 40 from the middle at 72,
 * with the track edges at 64 and 80 between them.
 */
const boulder = (/** @type {number} */ x, /** @type {number} */ y, /** @type {number} */ size) =>
  place(rock, { x, y, size, weight: 7 })

/**
 * The trunk runs up to y 50 while the crown starts at y 54, so the crown covers the trunk's end
 * and no seam shows. The wide leaves mirror each other about x 72 (14 and 130, 26 and 118), and a
 * separate subpath adds the upright leaf that breaks the symmetry. The icon 'palm' uses it at full
 * size and 'palms' places it twice, at 0.66 and 0.72.
 */
const palm = draw(
  '<path stroke-width="11" d="M72 128C80 100 80 76 72 50"/>',
  'solid M72 54C54 34 30 36 14 58C32 52 44 54 54 58C36 62 26 76 26 96C40 76 56 66 72 54C88 66 104 76 118 96C118 76 108 62 90 58C100 54 112 52 130 58C114 36 90 34 72 54ZM72 54C62 34 68 20 80 12C80 26 84 36 72 54Z',
)
/**
 * Five blades start from the one root at 72,118, and the outer ones are pairs about x 72, such as
 * 44 with 100 and 24 with 120. This is a single shorthand string, so it goes to icon() without
 * draw().
 */
const tuft =
  'line M72 118V56M72 118C70 92 58 74 44 66M72 118C74 92 86 74 100 66M72 118C64 104 46 94 24 92M72 118C80 104 98 94 120 92'
/**
 * The trunk goes up to y 86, 4 units into the crown, whose lower edge is at y 90. Each side arc
 * spans from y 36 to y 90, a chord of about 54, so its radius of 28 is barely enough: below about
 * 27 SVG enlarges the radius by itself and the number stops having an effect.
 */
const roundTree = draw(
  'line M72 130V86',
  'solid M72 10A30 30 0 0 1 102 36A28 28 0 0 1 104 90H40A28 28 0 0 1 42 36A30 30 0 0 1 72 10Z',
)
/**
 * One closed path holds three tiers and the trunk. The tiers widen downwards, 56, 80 and 100 units
 * across, and the outline steps back in by 12 and then 16 units on each side before the next one
 * starts. The icon 'fir' uses it whole and 'Forest' places it three times.
 */
const fir = 'solid M72 6L100 46H88L112 82H96L122 116H80V134H64V116H22L48 82H32L56 46H44Z'

/**
 * Names may repeat here, as 'Rocks' and 'Sign Post' do, and then the key tells the icons apart.
 * drawn() in retired.js searches by name and takes the first match, so the order of such twins
 * matters. The legacyId of 0 on 'Above Bridge' is a real value although it is falsy. Later shapes
 * cover earlier ones: the gap in 'Under Bridge' has to follow the road it interrupts. The tread of
 * 'Tire' comes from dashes: 6 + 12.8 is 18.8, and a circumference of about 377 takes 20 of them,
 * so the ring closes evenly.
 */
export const rocksAndBridges = [
  icon(
    'Roundabout',
    draw(
      '<circle cx="72" cy="72" r="50" fill="#fff" stroke-width="32"/>',
      '<path stroke="#fff" stroke-width="7" d="M80 12L64 23L80 34M120 109L119 90L101 98M16 95L33 103L35 84"/>',
    ),
    {
      id: 'c1fccf61-81f6-439c-8e0c-2c1fb16958c0',
      legacyId: 80,
      isRoundabout: true,
      template: { x: 99.5, y: 84, z: '0' },
      was: [
        { svg: true, isRoundabout: undefined, template: { x: 99.5, y: 67.5, z: '0' } },
        { svg: true, isRoundabout: undefined, template: { x: 99.5, y: 67.5 } },
        { isRoundabout: undefined, template: undefined, keep_on_top: true },
      ],
    },
  ),
  levelCrossing,
  icon(
    'Under Bridge',
    draw(
      '<path stroke-width="10" d="M72 138V108M72 36V6"/>',
      'gap M24 54H120V90H24Z',
      '<path stroke-width="10" d="M8 32L28 54H116L136 32M8 112L28 90H116L136 112"/>',
    ),
  ),
  icon(
    'Above Bridge',
    '<path stroke-width="10" d="M32 8L54 28V116L32 136M112 8L90 28V116L112 136M6 72H36M108 72H138"/>',
    {
      legacyId: 0,
      template: { z: -1 },
      was: [{ name: 'Over Bridge', template: undefined }],
    },
  ),
  icon('Rock', rock),
  icon('Rocks', draw(boulder(72, 46, 0.56), boulder(40, 96, 0.56), boulder(106, 98, 0.52)), { key: 'rocks' }),
  icon(
    'Rocks',
    'solid M14 118L24 92L46 86L58 118ZM66 118L74 70L100 62L124 84L130 118ZM34 76L42 54L62 52L66 70ZM80 50L88 34L104 38L108 52Z',
    {
      key: 'loose rocks',
    },
  ),
  icon(
    'Painted Rock',
    draw(
      'grey-box M8 130L16 84L44 58L92 62L116 88L122 130Z',
      'red-bold M34 104H84M66 86L86 104L66 122',
      'line M136 10L112 42',
      'red M116 32L124 42C120 58 106 66 92 66C98 60 98 44 106 36Z',
    ),
  ),
  icon(
    'Cairn',
    draw(
      'solid M14 126C10 106 26 98 72 98C118 98 134 106 130 126ZM32 92C30 76 44 70 74 70C102 70 114 78 110 92ZM48 64C46 52 56 46 72 46C90 46 98 54 94 64ZM60 40C58 28 64 22 72 22C82 22 88 30 84 40Z',
    ),
    {
      id: 'd6c1e972-79a0-4f8d-a954-b3a8ab09efbd',
    },
  ),
  icon(
    'Boulders Both Sides',
    draw(boulder(32, 84, 0.44), boulder(112, 84, 0.44), 'line M64 124V30M80 124V30'),
  ),
  icon('Mountian', draw('solid M6 122L62 22L138 122Z', 'gap M62 40L82 66L68 62L58 72L46 68Z'), {
    key: 'mountian',
  }),
  icon(
    'Table Mountain',
    draw(
      'sand M2 130L30 96L34 46H98L102 78L118 82L142 130Z',
      'fine M36 62H98M33 80H102',
      'line M2 130L30 96L34 46H98L102 78L118 82L142 130Z',
      'orange O 122 36 14',
    ),
  ),
  icon('Sign Post', draw('line M72 132V16', 'solid M34 26H108L130 46L108 66H34Z'), { key: 'sign post' }),
  icon(
    'Information Board',
    draw('line M34 132V28M110 132V28', 'box M18 24H126V94H18Z', 'fine M36 44H108M36 60H108M36 76H84'),
    { order: 12.5 },
  ),
  icon(
    'Sign Post',
    draw('line M72 134V10', 'solid M40 16H108L128 34L108 52H40ZM104 62H36L16 80L36 98H104Z'),
    { key: 'two sign posts' },
  ),
  icon(
    'Kilometre Stone',
    draw(
      'box M34 126V58A38 38 0 0 1 110 58V126Z',
      'red M38 54A34 34 0 0 1 106 54V62H38Z',
      'line M22 126H122',
    ),
  ),
  icon('Flag', draw('line M36 132V12', 'solid M36 16C60 2 84 36 122 18V72C84 90 60 56 36 70Z'), {
    key: 'flag landmark',
  }),
  icon(
    'Marker Post',
    draw(
      'box M52 130V28L92 14V130Z',
      'solid M56 52L88 41V90L56 101Z',
      'red R 65 58 14 28 2',
      'line M30 130H114',
    ),
  ),
  icon(
    'Advertising Board',
    draw(
      'line M40 132V88M104 132V88',
      'solid R 8 20 128 70 3',
      'gap M20 32H124V78H20Z',
      'solid M36 66L58 42L74 58L86 48L108 66Z',
    ),
  ),
  icon(
    'Tire',
    draw(
      'solid O 72 72 60',
      'gap O 72 72 32',
      'line O 72 72 18',
      '<circle cx="72" cy="72" r="60" stroke="#fff" stroke-width="10" stroke-dasharray="6 12.800" stroke-linecap="butt"/>',
    ),
  ),
]

/**
 * 'Crops' builds three shapes for each x and spreads the nine strings into draw(). For x 36 the
 * leaves reach from 22 to 50, and for x 72 from 58 to 86, which leaves 8 units between plants; a
 * wider leaf than 14 eats into that. In 'Forest' the gap triangle lies after the two side firs and
 * before the middle one, so that the middle tree stands clear of them. Three icons are named
 * 'Tree'; a search by name meets the round one first, so a new 'Tree' belongs after it.
 */
export const plants = [
  icon(
    'Camel Grass',
    draw(
      'solid M6 124C24 92 48 84 72 84C96 84 120 92 138 124Z',
      'line M72 86V30M66 86C64 62 54 48 38 40M78 86C80 62 90 48 106 40M58 88C50 76 38 68 22 66M86 88C94 76 106 68 122 66',
    ),
  ),
  icon('Bushes', 'solid M16 116A24 24 0 0 1 26 74A26 26 0 0 1 66 62A28 28 0 0 1 106 70A25 25 0 0 1 128 116Z'),
  icon(
    'Hedge',
    draw(
      'line M34 132V104M72 132V104M110 132V104',
      'solid M6 112V58A15 15 0 0 1 32 48A17 17 0 0 1 60 46A17 17 0 0 1 88 46A17 17 0 0 1 114 48A15 15 0 0 1 138 58V112Z',
      '<path stroke="#fff" stroke-width="5" d="M24 66L32 74L40 66M62 62L70 70L78 62M102 66L110 74L118 66M42 88L50 96L58 88M84 88L92 96L100 88"/>',
    ),
  ),
  icon(
    'Reeds',
    draw(
      'line M40 128V50M72 128V36M104 128V50M72 128L54 92M104 128L120 88',
      '<path stroke-width="16" d="M40 56V28M72 40V14M104 56V28"/>',
    ),
  ),
  icon(
    'Vineyard',
    draw(
      'line M70 42V12',
      'solid M72 30C76 10 104 4 124 14C116 34 92 42 72 30Z',
      'solid O 33 53 12O 59 53 12O 85 53 12O 46 76 12O 72 76 12O 59 99 12O 59 122 10',
    ),
    { order: 22.5 },
  ),
  icon('Grass', tuft),
  icon(
    'Crops',
    draw(
      ...[36, 72, 108].flatMap((x) => [
        `line M${x} 130V40`,
        `solid M${x} 12C${x + 12} 26 ${x + 10} 38 ${x} 44C${x - 10} 38 ${x - 12} 26 ${x} 12Z`,
        `fine M${x} 62L${x - 14} 48M${x} 62L${x + 14} 48M${x} 82L${x - 14} 68M${x} 82L${x + 14} 68`,
      ]),
    ),
  ),
  icon(
    'Forest',
    draw(
      place(fir, { x: 32, y: 80, size: 0.62 }),
      place(fir, { x: 112, y: 80, size: 0.62 }),
      'gap M72 6L122 122H22Z',
      place(fir, { x: 72, y: 68, size: 0.86 }),
    ),
  ),
  icon('Tree', roundTree, { key: 'tree' }),
  icon('Tree', fir, { key: 'fir' }),
  icon(
    'Dead Tree',
    '<path stroke-width="10" d="M72 132V60L44 28M72 84L104 48V20M72 60L84 30M104 48L126 44M44 28V10M56 42L26 46"/>',
  ),
  icon(
    'Tree',
    draw(
      '<path stroke-width="10" d="M72 130V88L38 56M72 88L106 56M72 100V50"/>',
      'solid M8 60C10 30 44 18 72 18C100 18 134 30 136 60Z',
    ),
    { key: 'acacia', png: true },
  ),
  icon('Cactus', '<path stroke-width="22" d="M72 126V26M72 92H36V58M72 78H108V44"/>', { key: 'cactus' }),
  icon(
    'Cactus',
    draw(
      'solid M54 132V106C40 100 38 74 54 62C46 42 56 14 74 14C92 14 98 44 90 60C106 70 106 100 90 106V132Z',
      'solid M42 70C22 76 8 56 16 42C26 28 48 42 50 62ZM94 66C92 46 108 30 122 36C136 46 126 70 102 76Z',
    ),
    { key: 'prickly pear' },
  ),
  icon('Palm Tree', palm, { key: 'palm' }),
  icon(
    'Palm Tree',
    draw(place(palm, { x: 42, y: 84, size: 0.66 }), place(palm, { x: 102, y: 62, size: 0.72 })),
    { key: 'palms' },
  ),
]

/**
 * Body with legs, then the head, then a cut along the neck. Head and body overlap around x 38 to
 * 42, and both are solid, so without the cut they would run together into one blot. The cut has to
 * come last, since a solid drawn after it would cover it again.
 */
const sheep = draw(
  'solid M40 52A16 16 0 0 1 66 42A18 18 0 0 1 98 44A17 17 0 0 1 122 64A16 16 0 0 1 116 92H110V118H98V94H62V118H50V92A15 15 0 0 1 38 74Z',
  'solid M38 50C26 44 14 52 10 64C10 74 20 78 28 76L42 72Z',
  'cut M42 54L40 74',
)

/**
 * The cow and the camel are the same pictures that signs.js shrinks for 'Cattle' and 'Camels
 * Crossing', so an edit to either picture has to stay readable at less than half size. This list
 * is not among those that drawn() in retired.js searches, so a retired icon can't borrow from it
 * until the list is added there.
 */
export const animals = [icon('Animal', cow, { key: 'animal' }), icon('Camel', camel), icon('Sheep', sheep)]
