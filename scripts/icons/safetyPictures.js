/**
 * The markers of the safety plan, by id. They stand on aerial pictures at 32 pixels: one bold thing each,
 * on a ground of its own colour. People wear the tabards of their role.
 */
import { draw, place } from './draw.js'
import { letter } from './letters.js'
import {
  camera,
  car,
  carFront,
  chequeredFlag,
  flame,
  flash,
  fuelPump,
  lorry,
  people,
  spanner,
  tyre,
} from './pictures/symbols.js'
import { board, information, mandatory, prohibition, warning } from './signs.js'

/**
 * Puts place's options in a fixed order, so that the table below stays short: the point, the
 * scale, then the weight of the strokes. The point 72, 72 is the middle of the picture. A mark 100
 * units wide is 50 wide at size 0.5. The weight is 7 unless given; the spanner of the service
 * signs asks for 14.
 */
const at = (/** @type {string} */ drawing, x, y, size, weight = 7) => place(drawing, { x, y, size, weight })

/** White ink for a dark ground. @param {string} drawing */
const white = (drawing) =>
  `<g stroke="#fff">${draw(drawing).replaceAll('#fff', '#00f').replaceAll('#000', '#fff').replaceAll('#00f', 'none')}</g>`

/** @param {string} text @param {string} [color] */
const label = (text, color = '#000', options = {}) =>
  letter(text, { color, w: 74, h: 38, weight: 10, ...options })

/** Somebody in a tabard, with a mark on the chest. @param {string} tabard @param {string} mark */
const person = (tabard, mark = '') =>
  draw(
    'gap O 72 36 32',
    'solid O 72 34 24',
    `${tabard}-box M12 136V104A38 38 0 0 1 50 66H94A38 38 0 0 1 132 104V136Z`,
  ) + mark

/**
 * Letters for the front of a tabard, which reaches from y 66 to 136. The values here replace
 * label's own 74 by 38 and weight 10, because label spreads its options last. The result goes to
 * person as the mark, which is added after the tabard and so lies on top of it. Black is the
 * default; the blue tabard of the post chief needs white.
 */
const chest = (/** @type {string} */ text, color = '#000') =>
  label(text, color, { y: 105, w: 84, h: 42, weight: 9 })

/**
 * A copy of the flash in blue, for yellow and white grounds; flash itself stays yellow for the
 * blue disc of radio-mandatory. Only the first yellow is replaced, and a flash without that word
 * would come back unchanged and raise no error, so its ink in symbols.js and this line belong
 * together.
 */
const blueFlash = flash.replace('yellow', 'blue')
/**
 * Two bars 24 wide and 100 long that cross at 72, 72, so the size given to at reads as a
 * percentage of a hundred units: 0.95 makes a cross of 95, 0.32 one of 32. The doctor's tabard
 * repeats these points in gap ink, as its ground is red; a new shape has to be entered there too.
 */
const redCross = 'red M60 22H84V60H122V84H84V122H60V84H22V60H60Z'
/** A vehicle with a mark above it or on its side. @param {string} ground @param {string[]} parts */
const vehicle = (ground, ...parts) => board(ground, '') + draw(...parts)

/**
 * Drawn here already, unlike the shorthand of the arrows below; vehicle hands it to draw along
 * with its other parts. The ambulance then covers a square of 52 at size 0.75, so 39 units, on the
 * side of the body and sets a cross of 32 on it, which leaves a rim of 3.5. The wheels come last
 * because they overlap the body's lower edge at y 104.
 */
const van = draw(
  'solid M10 44H92L116 70L132 76V104H10Z',
  'gap M88 54L104 72H84V54Z',
  'solid O 38 106 15',
  'solid O 106 106 15',
  'gap O 38 106 6',
  'gap O 106 106 6',
)

/**
 * A shaft 32 thick from x 16 to 76 and a head 88 high that ends in a tip at x 130. It is left as
 * shorthand for board to draw. Orange is not among the grounds on which board turns black to
 * white, so the arrow keeps its solid ink there.
 */
const arrowRight = 'solid M16 56H76V28L130 72L76 116V88H16Z'
/**
 * The right arrow mirrored about x 72: each x becomes 144 less x, so 16 turns into 128, 76 into 68
 * and the tip at 130 into 14, while the y values stay. Nothing derives one from the other, so
 * change the two together.
 */
const arrowLeft = 'solid M128 56H68V28L14 72L68 116V88H128Z'
/**
 * Points up, with a shaft 36 wide and its tip at y 14. It stands on a green board, where board
 * swaps black for white, so this solid arrow comes out white.
 */
const arrowAhead = 'solid M72 14L118 66H90V130H54V66H26Z'

/** Three chevrons. @param {string} ground @param {string} ink @param {1 | -1} side */
const chevrons = (ground, ink, side) => {
  // Makes the path of one chevron from the x of its back edge, as it would be when pointing right.
  // It takes ground, ink and direction from the call around it and uses only side.
  const one = (/** @type {number} */ x) => {
    // The first two values are positions and are mirrored about x 72; the third is a length, so
    // only its sign changes. For x 16 and side 1 they stay 16, 34 and 22. For side -1 they become
    // 128, 110 and -22, and the chevron points left.
    const [a, b, tip] = [x, x + 18, 22].map((value, i) => (i < 2 ? 72 + side * (value - 72) : side * value))
    // Goes along the top, out to the tip, back along the foot and into the notch. For x 16 and
    // side 1 that gives M16 42H34L56 72L34 102H16L38 72Z. The notch uses the same tip length as
    // the point, which keeps the band equally thick, 18 units, along its whole run.
    return `M${a} 42H${b}L${b + tip} 72L${b} 102H${a}L${a + tip} 72Z`
  }
  // The starts lie 37 apart and a chevron is 18 thick, so 19 units of ground show between two of
  // them, and the last tip ends at x 130, inside the board's 138. One ink word serves all three,
  // as they are joined into a single path. The ground has to come first, or it would cover them;
  // the outline comes last to stay whole.
  return draw(`${ground} R 6 34 132 76 8`, `${ink} ${[16, 53, 90].map(one).join('')}`, 'line R 6 34 132 76 8')
}

/** @type {Record<string, string>} */
export const safetyPictures = {
  'marshal-position': person('orange'),
  'stage-safety-officer': person('orange', chest('SO')),
  'post-chief': person('blue', chest('PC', '#fff')),
  'medical-marshal': person('white', at(redCross, 72, 103, 0.5)),
  'radio-marshal': person('yellow', at(blueFlash, 72, 102, 0.62)),
  steward: person('cyan', chest('ST')),
  'radio-mandatory': mandatory(flash),
  'radio-support': draw('blue O 72 72 68', 'gap O 72 72 52') + at(blueFlash, 72, 72, 0.86),
  'radio-car': vehicle('yellow', at(car, 72, 92, 0.86), at(blueFlash, 72, 36, 0.5)),
  'warning-sign': warning('solid M63 50H81L77 92H67ZO 72 106 8'),
  ...Object.fromEntries(
    ['a', 'b', 'c', 'd'].map((kind) => [
      `warning-${kind}`,
      draw('yellow-box M72 12L136 126H8Z') +
        label(kind.toUpperCase(), '#000', { y: 92, w: 44, h: 48, weight: 12 }),
    ]),
  ),
  'stop-sign':
    draw('red M46 6H98L138 46V98L98 138H46L6 98V46Z') + label('STOP', '#fff', { w: 108, h: 44, weight: 11 }),
  'road-closed': prohibition('red R 32 60 80 24'),
  'spectator-yes': board('green', people),
  'spectator-no': prohibition(at(people, 72, 74, 0.68), true),
  'spectator-possible':
    board('yellow', at(people, 56, 78, 0.8)) +
    label('?', '#000', { x: 112, y: 60, w: 30, h: 62, weight: 12 }),
  'spectator-crossing': information(
    draw(
      'gap O 78 30 12',
      '<path stroke="#fff" stroke-width="12" d="M76 52L70 78L90 96M70 78L52 98M56 66L76 54L96 66"/>',
      'gap M18 108H36V126H18ZM50 108H68V126H50ZM82 108H100V126H82ZM112 108H126V126H112Z',
    ),
  ),
  'evacuation-route': board('green', arrowAhead),
  'fire-extinguisher': board(
    'red',
    draw(
      'solid M50 62A22 16 0 0 1 94 62V122H50Z',
      'line M72 44V30M72 30H100M72 34L44 44L36 66',
      'solid R 62 36 20 12 2',
    ),
  ),
  'fire-point': board('red', flame),
  'spill-kit': board(
    'yellow',
    draw(
      'solid M36 66H108L100 126H44Z',
      'line M40 62A32 30 0 0 1 104 62',
      'blue M72 74C84 92 88 98 88 104A16 15 0 0 1 56 104C56 98 60 92 72 74Z',
    ),
  ),
  'medical-cross': board('white', at(redCross, 72, 72, 0.95)),
  'first-aid-post': board('green', 'solid M58 28H86V58H116V86H86V116H58V86H28V58H58Z'),
  doctor: person('red', at('gap M60 22H84V60H122V84H84V122H60V84H22V60H60Z', 72, 103, 0.5)),
  ambulance: vehicle('white', van, at('gap M46 46H98V98H46Z', 50, 74, 0.75), at(redCross, 50, 74, 0.32)),
  'medical-intervention-vehicle': vehicle('white', at(car, 72, 94, 0.9), at(redCross, 72, 36, 0.4)),
  'rescue-vehicle': vehicle(
    'red',
    white(at(lorry, 72, 90, 0.9)),
    label('SOS', '#fff', { y: 34, w: 84, h: 28, weight: 6.5 }),
  ),
  'recovery-vehicle': vehicle(
    'orange',
    'solid M10 88H94V100H10ZM98 58H116L134 78V100H98Z',
    'solid O 32 106 13',
    'solid O 112 106 13',
    'gap O 32 106 5',
    'gap O 112 106 5',
    at(car, 50, 62, 0.62),
  ),
  'helicopter-landing':
    draw('blue O 72 72 68', '<circle cx="72" cy="72" r="54" stroke="#fff"/>') +
    label('H', '#fff', { w: 50, h: 58, weight: 15 }),
  'rendezvous-point': board(
    'green',
    draw(
      'solid O 72 72 12',
      'solid M60 60H28L38 50L20 32L32 20L50 38L60 28ZM84 60V28L94 38L112 20L124 32L106 50L116 60Z',
      'solid M84 84H116L106 94L124 112L112 124L94 106L84 116ZM60 84V116L50 106L32 124L20 112L38 94L28 84Z',
    ),
  ),
  'media-marshal': person('green', at(white(camera), 72, 104, 0.5)),
  photographer: board('green', camera),
  'video-camera': board('green', 'solid R 16 50 76 56 8M96 70L128 50V106L96 86ZO 40 34 14O 72 34 14'),
  'ob-truck': vehicle(
    'green',
    white(at(lorry, 72, 94, 0.9)),
    '<path stroke="#fff" stroke-width="9" d="M30 22A26 26 0 0 0 62 54M46 38L62 22M40 58L46 48"/>',
  ),
  'led-screen': board(
    'green',
    draw('solid R 18 28 108 70 6', 'line M48 100V128M96 100V128') + draw('green M60 44L92 63L60 82Z'),
  ),
  'media-area': board('green', '') + label('MEDIA', '#fff', { w: 112, h: 48, weight: 8 }),
  'media-point':
    draw('green-box M72 140C52 106 22 88 22 54A50 50 0 0 1 122 54C122 88 92 106 72 140Z') +
    at(white(camera), 72, 54, 0.58),
  'media-access-route':
    board('green', '') + white('solid M72 12L112 54H88V80H56V54H32Z') + at(white(camera), 72, 106, 0.46),
  'stage-commander':
    board('red', '') + at(chequeredFlag, 56, 62, 0.62) + label('SC', '#fff', { x: 84, y: 106, w: 70, h: 36 }),
  office:
    board('white', draw('solid M72 16L134 64H118V124H26V64H10Z')) +
    label('HQ', '#fff', { y: 94, w: 64, h: 38 }),
  toilets: information(label('WC', '#fff', { w: 100, h: 56, weight: 14 })),
  'spectator-parking': information(
    label('P', '#fff', { x: 50, y: 60, w: 44, h: 72, weight: 16 }) + at(white(people), 98, 98, 0.5),
  ),
  'officials-parking':
    draw('grey-box R 8 8 128 128 14') +
    label('P', '#000', { x: 50, y: 60, w: 44, h: 72, weight: 16 }) +
    at(person('orange'), 100, 98, 0.42),
  'trailer-park': information(
    label('P', '#fff', { x: 44, y: 46, w: 30, h: 48, weight: 12 }) +
      white(
        draw('solid M18 84H104V104H18Z', 'line M104 98H126V110', 'solid O 56 112 14') +
          draw('solid M72 78L82 62H100L108 78Z'),
      ),
  ),
  'ticket-control':
    board('yellow', 'solid M14 44H130V60A12 12 0 0 0 130 84V100H14V84A12 12 0 0 0 14 60Z') +
    draw(
      '<path stroke="#ffd500" stroke-dasharray="8 12" d="M94 50V96"/>',
      '<path stroke="#ffd500" d="M34 64H74M34 80H64"/>',
    ),
  'service-in': information(
    at(white(spanner), 54, 88, 0.8, 14) + white('solid M112 66L88 40H102V16H122V40H136Z'),
  ),
  'service-out':
    draw('orange-box R 8 8 128 128 14') +
    at(spanner, 54, 88, 0.8, 14) +
    draw('solid M112 16L88 42H102V66H122V42H136Z'),
  scrutineering: board(
    'white',
    at(carFront, 62, 60, 0.78) + draw('box O 98 92 24', '<path stroke-width="12" d="M116 110L130 126"/>'),
  ),
  'tyre-fitting': board('white', tyre),
  'remote-refuel': board('yellow', fuelPump),
  'tow-truck': vehicle(
    'yellow',
    'solid M10 80H92V100H10ZM88 52H112L132 76V100H88Z',
    'gap M98 60H108L120 76H98Z',
    'solid O 36 104 14',
    'solid O 110 104 14',
    '<path stroke-width="9" d="M76 80L28 32V56A8 8 0 0 0 44 58"/>',
  ),
  'barrier-steel': draw(
    'box R 8 34 128 72 10',
    'line M30 36V104M51 36V104M72 36V104M93 36V104M114 36V104',
    'line M28 108L18 126M28 108L38 126M116 108L106 126M116 108L126 126',
  ),
  'barrier-plastic': draw(
    'red-box M22 30H122L136 114H8Z',
    'gap M52 34H92L96 110H48Z',
    'line M22 30H122L136 114H8Z',
  ),
  'concrete-block': draw('grey-box M46 26H98L106 78L130 96V122H14V96L38 78Z', 'line M38 78H106'),
  'bale-round': draw(
    'sand-box O 72 72 60',
    'line M72 72A10 10 0 0 1 92 72A22 22 0 0 1 48 72A32 32 0 0 1 110 72A42 42 0 0 1 32 84',
  ),
  'bale-square': draw(
    'sand-box R 10 32 124 80 6',
    '<path stroke-width="9" d="M46 32V112M98 32V112"/>',
    'fine M18 58H38M56 50H88M58 76H84M56 96H88M106 62H126M106 88H124M20 88H36',
  ),
  'traffic-cone': draw(
    'orange-box M60 14H84L112 112H32Z',
    'gap M53 44H91L98 68H46Z',
    'line M60 14H84L112 112H32Z',
    'orange-box R 10 112 124 18 5',
  ),
  'dont-cut-post': draw(
    'box R 52 8 40 128 8',
    'red M56 12H88V38H56ZM56 64H88V90H56ZM56 112H88V132H56Z',
    'line R 52 8 40 128 8',
  ),
  'chevron-board-left': chevrons('yellow', 'solid', -1),
  'chevron-board-right': chevrons('yellow', 'solid', 1),
  'chevron-board-left-rw': chevrons('gap', 'red', -1),
  'chevron-board-right-rw': chevrons('gap', 'red', 1),
  'direction-arrow': board('orange', arrowRight),
  'direction-arrow-left': board('orange', arrowLeft),
  banner:
    draw('<path stroke-width="10" d="M16 22V130M128 22V130"/>', 'blue-box M18 36H126V92H18Z') +
    label('AD', '#fff', { y: 64, w: 66, h: 32 }),
  jump: board(
    'yellow',
    at(`${car}`, 72, 50, 0.72) + draw('solid M14 122C44 122 50 98 72 98C94 98 100 122 130 122Z'),
  ),
  'jump-arch': draw(
    'red-box M8 134V72A64 60 0 0 1 136 72V134H108V76A36 34 0 0 0 36 76V134Z',
    'gap M62 18H82V40H62Z',
  ),
  'steel-fence': draw(
    'box R 10 28 124 78 4',
    'fine M30 30V104M50 30V104M72 30V104M94 30V104M114 30V104M12 54H132M12 80H132',
    '<path stroke-width="10" d="M10 20V130M134 20V130"/>',
  ),
  'mesh-fence': draw(
    'orange-box R 10 30 124 74 4',
    '<path stroke="#fff" stroke-width="6" d="M20 44H124M20 67H124M20 90H124" stroke-dasharray="10 12" stroke-linecap="butt"/>',
    '<path stroke-width="10" d="M10 20V130M134 20V130"/>',
  ),
}
