/** Road signs. */
import { draw, mirror, place } from '../draw.js'
import { icon } from '../icon.js'
import { letter } from '../letters.js'
import * as symbol from '../pictures/symbols.js'
import { information, mandatory, prohibition, warning } from '../signs.js'

/**
 * The head is 56 wide and 34 long on a shaft of 18, all centred on x 72. It serves both the
 * mandatory sign 'Ahead Only' and the information sign 'One Way', so it has to fit both
 * backgrounds.
 */
const upArrow = 'gap M72 26L100 60H81V118H63V60H44Z'
/**
 * This is upArrow turned by a quarter: its tip 72,26 becomes 118,72 and its tail at y 118 becomes
 * x 26. Change the two together to keep their proportions equal. On the blue plate of 'One Way
 * Right', which spans y 42 to 102, the head from 44 to 100 leaves just 2 units above and below, so
 * it can't grow. The left-hand signs mirror it.
 */
const sideArrow = 'gap M118 72L84 100V81H26V63H84V44Z'
/**
 * The line runs on to x 88, 4 units past the base of the head at 84, so that no seam opens between
 * them. The miter join keeps the outer corner square and the butt end keeps the foot flat. The
 * head has the same 56 by 34 as the straight arrows.
 */
const bentArrow = draw(
  '<path stroke="#fff" stroke-width="17" stroke-linecap="butt" stroke-linejoin="miter" d="M46 114V66H88"/>',
  'gap M118 66L84 38V94Z',
)
/**
 * Points down to the right, for 'Pass On Right', and is mirrored for the left. The base of the
 * head has its middle at 82,82 and the line goes on to 88,88, which hides the joint. The head is
 * symmetric about the diagonal, so 102,62 and 62,102 have to change as a pair.
 */
const keepArrow = draw(
  '<path stroke="#fff" stroke-width="17" stroke-linecap="butt" d="M44 44L88 88"/>',
  'gap M106 106L102 62L62 102Z',
)

/**
 * Black, unlike the arrows above, since it goes on warning signs. The road shifts from x 60 to 84
 * and ends at y 74, 2 units inside the head, whose base is at y 76. It is drawn for the bend to
 * the right and mirrored for the left.
 */
const curve = draw('<path stroke-width="10" d="M60 112V100C60 86 84 90 84 74"/>', 'solid M84 54L97 76H71Z')
/**
 * Swings right to x 84 and back to 64, so the head is centred on 64. A single icon uses it, as it
 * stands. The stroke is 9 where curve has 10, because two bends have to share about the same
 * height.
 */
const doubleCurve = draw(
  '<path stroke-width="9" d="M62 114V110C62 100 84 102 84 91C84 80 64 82 64 70"/>',
  'solid M64 50L77 72H51Z',
)
/**
 * The legs stand at x 56 and 84, and the radius of 14 is exactly half that distance, which makes
 * the top a true half circle. If the legs move, the radius has to follow. The head points down,
 * with its base at y 90 and the line ending 2 units inside it.
 */
const hairpin = draw(
  '<path stroke-width="9" d="M56 114V82A14 14 0 0 1 84 82V92"/>',
  'solid M84 108L96 90H72Z',
)

/**
 * Signs with a left and a right form mostly mirror one drawing. In 'No Overtaking' the red car is
 * the black one with each '#000' in its markup replaced, so it turns red only as long as the
 * picture writes its black in just that way. The dashes of 'Roundabout Sign' are 45 + 22, or 67,
 * and three of them make 201, the circumference at radius 32; another radius needs other dashes,
 * or the three arrowheads no longer meet the gaps. In 'End Of Priority Road' the bar comes last,
 * so that it crosses the yellow.
 */
export const orders = [
  icon(
    'Stop Sign',
    draw(
      'red M46 6H98L138 46V98L98 138H46L6 98V46Z',
      '<path stroke="#fff" stroke-width="4" d="M49 14H95L130 49V95L95 130H49L14 95V49Z"/>',
      letter('STOP', { w: 106, h: 40, weight: 8, color: '#fff' }),
    ),
    { key: 'road sign stop' },
  ),
  icon('Give Way', `<path stroke="#e2231a" stroke-width="16" fill="#fff" d="M72 128L134 22H10Z"/>`),
  icon(
    'Priority Road',
    draw(
      '<path fill="#fff" stroke-width="5" d="M72 6L138 72L72 138L6 72Z"/>',
      'yellow M72 28L116 72L72 116L28 72Z',
    ),
  ),
  icon(
    'End Of Priority Road',
    draw(
      '<path fill="#fff" stroke-width="5" d="M72 6L138 72L72 138L6 72Z"/>',
      'yellow M72 28L116 72L72 116L28 72Z',
      'bold M110 34L34 110',
    ),
  ),
  icon('No Entry', draw('red O 72 72 68', 'gap R 24 59 96 26 2')),
  icon('Road Closed', prohibition('')),
  icon(
    'No Left Turn',
    prohibition(
      draw('<path stroke-width="13" stroke-linecap="butt" d="M94 112V64H62"/>', 'solid M32 64L66 40V88Z'),
      true,
    ),
  ),
  icon(
    'No Right Turn',
    prohibition(
      draw('<path stroke-width="13" stroke-linecap="butt" d="M50 112V64H82"/>', 'solid M112 64L78 40V88Z'),
      true,
    ),
  ),
  icon(
    'No U-Turn',
    prohibition(
      draw(
        '<path stroke-width="12" stroke-linecap="butt" d="M94 112V62A20 20 0 0 0 54 62V78"/>',
        'solid M54 108L76 76H32Z',
      ),
      true,
    ),
  ),
  icon(
    'No Overtaking',
    prohibition(
      draw(
        place(symbol.carFront, { x: 94, size: 0.4 }),
        place(symbol.carFront, { x: 50, size: 0.4 }).replaceAll('#000', '#e2231a'),
      ),
    ),
  ),
  icon(
    'No Motor Vehicles',
    prohibition(
      draw(
        place(symbol.motorbike, { y: 50, size: 0.48, weight: 5 }),
        place(symbol.car, { y: 94, size: 0.56 }),
      ),
    ),
  ),
  icon('No Trucks', prohibition(place(symbol.lorry, { size: 0.64 }))),
  icon(
    'Height Limit',
    prohibition(draw('solid M56 26H88L72 46ZM56 118H88L72 98Z', letter('3.5', { w: 72, h: 38, weight: 8 }))),
  ),
  icon(
    'Width Limit',
    prohibition(draw('solid M24 56V88L42 72ZM120 56V88L102 72Z', letter('2', { w: 44, h: 46, weight: 10 }))),
  ),
  icon('Weight Limit', prohibition(letter('7.5t', { w: 88, h: 44, weight: 9 }))),
  icon('Turn Left Ahead', mandatory(mirror(bentArrow))),
  icon('Turn Right Ahead', mandatory(bentArrow)),
  icon('Turn Left', mandatory(mirror(sideArrow))),
  icon('Turn Right', mandatory(sideArrow)),
  icon('Ahead Only', mandatory(upArrow)),
  icon('Pass On Left', mandatory(mirror(keepArrow))),
  icon('Pass On Right', mandatory(keepArrow)),
  icon(
    'Roundabout Sign',
    mandatory(
      mirror(
        draw(
          '<circle cx="72" cy="72" r="32" stroke="#fff" stroke-width="13" stroke-dasharray="45 22" stroke-linecap="butt"/>',
          'gap M100 34L118 62L88 64ZM92 112L62 122L74 92ZM24 78L34 46L56 66Z',
        ),
      ),
    ),
  ),
  icon('One Way', information(upArrow)),
  icon(
    'One Way Left',
    draw('blue R 4 42 136 60 6', place(mirror(sideArrow), { size: 1 }).replace('gap', 'gap')),
  ),
  icon('One Way Right', draw('blue R 4 42 136 60 6', sideArrow)),
]

/**
 * Bare path data, without a leading word such as 'line', because it is set straight into the d
 * attribute of a path. The two strokes cross at 72,78, the middle of both.
 */
const crossroads = 'M72 112V44M50 78H94'

/**
 * Pictures made for the full canvas are shrunk to about 0.36 to 0.72 and mostly set below the
 * middle, at y 82 to 90, where 72 would be the centre. 'Steep Descent' and 'Steep Ascent' are
 * mirror images worked out by hand: 36 becomes 108, and the text moves from x 76 to 68. Running
 * mirror() over one of them would turn the '10%' around as well. The lamps of 'Traffic Lights
 * Ahead' are 22 apart with a radius of 9, which leaves 4 units between them.
 */
export const roadDangers = [
  icon('Danger Sign', warning(letter('!', { y: 82, h: 60, weight: 15 }))),
  icon('Crossroads', warning(`<path stroke-width="11" d="${crossroads}"/>`)),
  icon(
    'Side Road Left',
    warning('<path stroke-width="11" d="M76 112V48"/><path stroke-width="7" d="M76 84H50"/>'),
  ),
  icon(
    'Side Road Right',
    warning('<path stroke-width="11" d="M68 112V48"/><path stroke-width="7" d="M68 84H94"/>'),
  ),
  icon('Bend Left', warning(mirror(curve))),
  icon('Bend Right', warning(curve)),
  icon('Double Bend', warning(doubleCurve)),
  icon('Hairpin Bend', warning(hairpin)),
  icon(
    'Steep Descent',
    warning(draw('solid M36 74L106 112H36Z', letter('10%', { x: 76, y: 70, w: 44, h: 20, weight: 4.5 }))),
  ),
  icon(
    'Steep Ascent',
    warning(draw('solid M108 74L38 112H108Z', letter('10%', { x: 68, y: 70, w: 44, h: 20, weight: 4.5 }))),
  ),
  icon('Road Narrows', warning('<path stroke-width="9" d="M50 112V92L62 76V54M94 112V92L82 76V54"/>')),
  icon('Speed Hump', warning('solid M34 110H46C54 88 90 88 98 110H110V116H34Z')),
  icon(
    'Slippery Road',
    warning(
      draw(
        place(symbol.carFront, { y: 70, size: 0.36 }),
        'fine M60 88C50 96 70 102 58 114M84 88C74 96 94 102 82 114',
      ),
    ),
  ),
  icon(
    'Loose Gravel',
    warning(
      draw(
        place(symbol.car, { x: 64, y: 90, size: 0.42 }),
        'solid O 98 92 4',
        'solid O 106 102 4',
        'solid O 94 106 4',
        'solid O 100 78 4',
      ),
    ),
  ),
  icon(
    'Falling Rocks',
    warning(
      draw('solid M42 112V96L58 72L64 58L72 112Z', 'solid O 82 76 6', 'solid O 92 92 7', 'solid O 82 106 5'),
    ),
  ),
  icon(
    'Bumpy Road',
    warning(
      'solid M32 108C44 108 46 82 57 82C68 82 66 100 72 100C78 100 76 82 87 82C98 82 100 108 112 108V114H32Z',
    ),
    { order: 40.5 },
  ),
  icon(
    'Pedestrians',
    warning(
      draw(
        'solid O 74 52 7',
        '<path stroke-width="8" d="M72 66V88L60 112M72 88L86 112M72 68L58 80M72 68L88 80"/>',
      ),
    ),
  ),
  icon(
    'Children',
    warning(
      draw(
        'solid O 58 66 6',
        'solid O 88 60 7',
        'fine M58 76V94L50 112M58 94L66 112M58 80L70 86M88 72V92L78 112M88 92L98 112M88 76L70 86',
      ),
    ),
  ),
  icon('Cattle', warning(place(symbol.cow, { x: 74, y: 86, size: 0.44, weight: 4 }))),
  icon(
    'Wild Animals',
    warning(
      place(
        draw(
          'solid M14 52L30 36L44 42L56 62L100 68L114 60L118 72L112 82L120 102L138 118L130 126L108 110L92 92L66 90L40 112L20 108L22 98L38 100L50 82L40 58L20 60Z',
          'solid M66 86L58 122H48L54 84ZM92 88L112 128L102 132L80 92Z',
          'line M36 38L30 12M32 26L18 16M42 40L52 14M47 28L62 22',
        ),
        { x: 72, y: 88, size: 0.48, weight: 3.5 },
      ),
    ),
  ),
  icon('Camels Crossing', warning(place(symbol.camel, { y: 82, size: 0.48 }))),
  icon(
    'Railway Crossing With Barrier',
    warning('<path stroke-width="6" d="M42 76H102M42 96H102M50 66V112M64 66V112M80 66V112M94 66V112"/>'),
  ),
  icon(
    'Railway Crossing Without Barrier',
    warning(
      place(
        draw(
          'solid M36 76H54V56H68V76H92V50H106V100H36Z',
          'solid O 52 104 9',
          'solid O 74 104 9',
          'solid O 96 104 9',
        ),
        { y: 90, size: 0.72 },
      ),
    ),
  ),
  icon('Traffic Lights Ahead', warning(draw('red O 72 58 9', 'yellow O 72 80 9', 'green O 72 102 9'))),
  icon(
    'Road Works',
    warning(
      draw(
        'solid O 66 54 7',
        '<path stroke-width="8" d="M64 66L70 86L58 112M70 86L82 112"/>',
        '<path stroke-width="5" d="M62 70L84 84L98 104"/>',
        'solid M86 114C88 102 108 102 112 114Z',
      ),
    ),
  ),
  icon(
    'Two-Way Traffic',
    warning(
      draw('<path stroke-width="8" d="M60 112V70M84 54V98"/>', 'solid M60 54L70 72H50ZM84 114L94 96H74Z'),
    ),
  ),
  icon(
    'Side Wind',
    warning(
      draw('line M52 76V112', 'solid M52 72L66 74V98L52 100ZM72 75L82 77V95L72 97ZM88 78L97 80V92L88 94Z'),
    ),
  ),
  icon(
    'Quayside',
    warning(
      draw(
        place(symbol.car, { x: 74, y: 74, size: 0.4 }),
        '<path stroke-width="6" d="M36 112C44 102 52 118 60 110C68 102 76 118 84 110C92 102 100 118 108 110"/>',
        'solid M40 90H72V100H40Z',
      ),
    ),
  ),
]

/**
 * One object is handed to four icons, so its nested options are common to them. A setting meant
 * for a single sign needs an object of its own. The drawings that go with it are blank plates with
 * no lettering.
 */
const textSign = { canvasHints: { type: 'SignIcon', options: {} } }
/**
 * Reaches from x 5 to the tip at 139, and 5 + 139 is 144, so the mirrored plate for the left keeps
 * the same margins. Its height, y 34 to 110, matches the square-ended written signs.
 */
const fingerPost = '<path fill="#fff" stroke="#0b63b5" d="M5 34H112L139 72L112 110H5Z"/>'

/**
 * On the information signs, shapes filled with #0b63b5 lie over white ones to look like openings:
 * the tunnel mouth, the pump window, the tent door. That works only while the colour equals the
 * blue of the plate. 'Motorway' and 'Town Entry' have their pictures written out again in their
 * end and exit forms, where a red bar follows last, so an edit to one has to be repeated in the
 * other. The chevrons of 'Curve Marker Left' repeat every 34 units (54, 88, 122), and the
 * right-hand marker mirrors the whole drawing.
 */
export const places = [
  icon('Parking', information(letter('P', { h: 88, w: 70, weight: 19, color: '#fff' }))),
  icon(
    'Motorway',
    draw(
      'green R 8 8 128 128 14',
      'gap M50 120L62 34H70V50H74V34H82L94 120H74V96H70V120Z',
      'gap M26 46H118V56H26Z',
    ),
  ),
  icon(
    'End Of Motorway',
    draw(
      'green R 8 8 128 128 14',
      'gap M50 120L62 34H70V50H74V34H82L94 120H74V96H70V120Z',
      'gap M26 46H118V56H26Z',
      'red-bold M118 26L26 118',
    ),
  ),
  icon('Dead End', information(draw('gap M62 62H82V122H62Z', 'red R 34 28 76 28 0'))),
  icon(
    'Tunnel Sign',
    information(
      draw(
        'gap M28 118V70A44 44 0 0 1 116 70V118Z',
        '<path fill="#0b63b5" stroke="none" d="M46 118V72A26 26 0 0 1 98 72V118Z"/>',
      ),
    ),
  ),
  icon(
    'Filling Station',
    information(
      draw(
        '<path fill="#fff" stroke="none" d="M36 34H82V118H36Z"/>',
        '<path fill="#0b63b5" stroke="none" d="M44 44H74V66H44Z"/>',
        '<path stroke="#fff" d="M84 76H92V98A8 8 0 0 0 108 98V60L94 44"/>',
      ),
    ),
  ),
  icon(
    'Telephone',
    information(
      '<path stroke="#fff" stroke-width="17" d="M46 36C30 60 84 118 108 100M46 36L56 50M108 100L94 88"/>',
    ),
  ),
  icon('Information', information(draw('gap O 72 38 10', 'gap M58 56H82V106H92V116H54V106H64V66H58Z'))),
  icon(
    'First Aid',
    information(draw('gap R 30 24 84 96 0', 'red M62 42H82V62H102V82H82V102H62V82H42V62H62Z')),
  ),
  icon(
    'Viewpoint',
    information(
      '<path stroke="#fff" stroke-width="9" d="M72 28V50M72 94V116M28 72H50M94 72H116M41 41L56 56M88 88L103 103M103 41L88 56M56 88L41 103"/>',
    ),
  ),
  icon(
    'Camp Site',
    information(draw('gap M72 34L118 110H26Z', '<path fill="#0b63b5" stroke="none" d="M72 70L92 110H52Z"/>')),
  ),
  icon(
    'Town Entry',
    draw(
      'box R 6 28 132 88 6',
      place(draw('solid M10 120V70L36 44L62 70V120ZM66 120V40H92V120ZM96 120V76L116 56L136 76V120Z'), {
        y: 70,
        size: 0.66,
      }),
    ),
  ),
  icon(
    'Town Exit',
    draw(
      'box R 6 28 132 88 6',
      place(draw('solid M10 120V70L36 44L62 70V120ZM66 120V40H92V120ZM96 120V76L116 56L136 76V120Z'), {
        y: 70,
        size: 0.66,
      }),
      'red-bold M126 36L18 108',
    ),
  ),
  icon(
    'Road Number',
    draw('red R 10 34 124 76 8', letter('N7', { w: 90, h: 50, weight: 11, color: '#fff' })),
  ),
  icon(
    'Curve Marker Left',
    draw(
      'solid R 6 30 132 84 4',
      '<path stroke="#fff" stroke-width="15" stroke-linejoin="miter" stroke-linecap="butt" d="M54 40L26 72L54 104M88 40L60 72L88 104M122 40L94 72L122 104"/>',
    ),
  ),
  icon(
    'Curve Marker Right',
    mirror(
      draw(
        'solid R 6 30 132 84 4',
        '<path stroke="#fff" stroke-width="15" stroke-linejoin="miter" stroke-linecap="butt" d="M54 40L26 72L54 104M88 40L60 72L88 104M122 40L94 72L122 104"/>',
      ),
    ),
  ),
  icon('Written Sign', '<path fill="#fff" stroke="#0b63b5" d="M5 34H139V110H5Z"/>', textSign),
  icon('Written Sign Left', mirror(fingerPost), textSign),
  icon('Written Sign Right', fingerPost, textSign),
  icon('Written Town Sign', '<path fill="#fff" stroke="#e2231a" d="M5 34H139V110H5Z"/>', textSign),
]
