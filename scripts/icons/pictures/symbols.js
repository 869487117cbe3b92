/** Signs for things and people, drawn to stand alone or on a board. */
import { draw, place } from '../draw.js'

export const clock = draw('box O 72 72 42', 'line M72 46V72L90 82')

export const flag = draw('line M44 28V118', 'solid M44 32H110L96 54L110 76H44Z')

/** Its squares stay black and white on every ground. */
export const chequeredFlag = draw(
  'line M36 28V118',
  '<path fill="white" d="M36 30H114V82H36Z"/>',
  '<path fill="black" stroke="none" stroke-width="0" d="M36 30h26v26h-26zM88 30h26v26h-26zM62 56h26v26h-26z"/>',
)

export const stamp = draw(
  'solid O 72 42 16',
  'solid M64 50H80L84 78H60Z',
  'solid R 36 76 72 20 5',
  'line M40 112H104',
)

/**
 * R gives x, y, width, height and corner radius: the body covers x 34 to 86, and the hose starts
 * at 86, on its right edge. The window comes after the body because SVG paints later shapes over
 * earlier ones.
 */
export const fuelPump = draw(
  'solid R 34 28 52 90 7',
  'gap R 43 38 34 24 2',
  'line M86 76H92A6 6 0 0 1 98 82V98A8 8 0 0 0 114 98V58L98 42',
)

/**
 * The jaws are an arc of radius 22 about a centre near 54 54, open to the upper left; butt caps
 * keep their ends flat, so the opening does not close up. The handle runs in to 64 64, about where
 * the ring's inner edge lies.
 */
export const spanner = draw(
  '<path stroke-width="17" d="M102 102L64 64"/>',
  '<path stroke-width="15" stroke-linecap="butt" d="M56 32A22 22 0 1 1 32 56"/>',
)

/** For boards that are struck through: the bar cuts the handle and leaves the jaws whole. */
export const spannerAside = draw(
  place(spanner, { x: 63, y: 63, size: 0.82 }),
  '<path stroke-width="14" d="M60 60L108 108"/>',
)

export const cross = 'red M56 28H88V56H116V88H88V116H56V88H28V56H56Z'

/**
 * The tread closes without a seam because the dashes fit the circle: its length is about 295.3,
 * and 26 pairs of 4 + 7.36 make 295.4. Another radius needs another gap. The inner ring is 10 wide
 * about radius 15, so it covers 10 to 20 and leaves the cleared band from there to 28.
 */
export const tyre = draw(
  'solid O 72 72 47',
  '<circle cx="72" cy="72" r="47" stroke="#fff" stroke-width="7" stroke-dasharray="4 7.360" stroke-linecap="butt"/>',
  'gap O 72 72 28',
  '<circle cx="72" cy="72" r="15" stroke-width="10"/>',
)

export const flash = 'yellow M84 22L42 82H68L58 122L104 60H76Z'

/** A mast that sends: signs of power are yellow flashes. */
export const radioMast = [
  'line M72 56L50 120M72 56L94 120M58 98H86',
  'solid O 72 46 9',
  'line M52 66A28 28 0 0 1 52 26M92 66A28 28 0 0 0 92 26M36 76A44 44 0 0 1 36 18M108 76A44 44 0 0 0 108 18',
].join('\n')

/**
 * Has to stay a plain string that starts with solid: the Fire record swaps that word for red to
 * get its colour.
 */
export const flame =
  'solid M76 18C80 44 110 56 110 88A38 36 0 0 1 34 88C34 72 42 62 50 54C50 64 54 68 58 70C56 48 62 30 76 18Z'

export const helicopter = draw(
  'line M22 36H112M67 36V52',
  'solid M48 52H84C104 52 118 66 120 82C120 92 114 96 106 96H66C54 96 48 84 42 74L18 66V44H28L34 58H48Z',
  'gap M86 62C98 64 106 72 108 80H86Z',
  'line M54 114H110M68 98V112M96 98V112',
)

/** An officer in a peaked cap. */
export const officer = draw(
  'solid M34 50C34 30 52 22 72 22C92 22 110 30 110 50L100 58H44Z',
  'solid M46 66H98C98 86 88 96 72 96C56 96 46 86 46 66Z',
  'solid M22 128C22 108 38 100 54 98L72 114L90 98C106 100 122 108 122 128Z',
)

export const camera = draw('solid M20 46H46L54 32H90L98 46H124V112H20Z', 'gap O 72 78 24', 'solid O 72 78 13')

/**
 * The two at the sides come first and the middle one is painted over them. Its box shapes are 2
 * larger than the solid ones that follow (radius 18 under 16), which leaves a rim that parts the
 * three figures.
 */
export const people = draw(
  'solid O 40 52 15',
  'solid O 104 52 15',
  'solid M16 112V92A24 22 0 0 1 64 92V112ZM80 112V92A24 22 0 0 1 128 92V112Z',
  'box O 72 48 18',
  'box M42 120V94A30 26 0 0 1 102 94V120Z',
  'solid O 72 48 16',
  'solid M44 120V94A28 24 0 0 1 100 94V120Z',
)

/** A marshal who holds a flag. */
export const marshal = draw(
  'solid O 54 38 16',
  'solid M30 122V84A22 22 0 0 1 54 62A22 22 0 0 1 78 84V122Z',
  'line M70 78L96 66M96 28V104',
  'solid M96 28H128V56H96Z',
)

export const car = draw(
  'solid M14 92V74L34 68L50 46H94L112 68L130 74V92Z',
  'gap M58 54H70V68H46ZM78 54H90L102 68H78Z',
  'solid O 42 94 15',
  'solid O 102 94 15',
  'gap O 42 94 6',
  'gap O 102 94 6',
)

export const carFront = draw(
  'solid M38 38H106L116 70L124 76V112H106V102H38V112H20V76L28 70Z',
  'gap M46 48H98L104 68H40Z',
  'gap O 40 86 7',
  'gap O 104 86 7',
)

export const lorry = draw(
  'solid M10 40H82V96H10ZM88 54H112L130 76V96H88Z',
  'gap M96 62H108L118 76H96Z',
  'solid O 36 98 15',
  'solid O 106 98 15',
  'gap O 36 98 6',
  'gap O 106 98 6',
)

export const motorbike = draw(
  'line O 32 94 20',
  'line O 112 94 20',
  'line M32 94L60 62H92L112 94M60 62L74 94H98L92 62L84 40H98',
  'solid M44 50H76V64H50Z',
)

/**
 * The lower bar just spans the space between the wheels: from 34 + 18 = 52 to 110 - 18 = 92.
 */
export const buggy = draw(
  'line O 34 98 18',
  'line O 110 98 18',
  'line M20 70H124M40 70L58 34H90L106 70M72 34V70M52 98H92',
  'solid M20 66H124V82H20Z',
)

/** Waves of heat or of sound, rising. */
export const heat = 'line M48 18C38 28 58 34 48 46M72 18C62 28 82 34 72 46M96 18C86 28 106 34 96 46'

/**
 * The shackle's legs run down to y 66, past the body's top edge at 64, so that no gap shows
 * between them.
 */
export const padlock = draw('line M52 66V50A20 20 0 0 1 92 50V66', 'solid R 38 64 68 52 8', 'gap O 72 86 9')

export const arrowUp = 'solid M72 18L104 58H82V124H62V58H40Z'
/**
 * This is arrowUp turned over about y 72: each y becomes 144 less itself, as 18 to 126 and 58 to
 * 86. Change both together, since Oncoming Traffic shows them side by side.
 */
export const arrowDown = 'solid M72 126L104 86H82V20H62V86H40Z'

export const tent = draw('solid M72 30L130 114H14Z', 'gap M72 62L94 114H50Z')

/** One to three exclamation marks. @param {number} level */
export const exclamations = (level) =>
  [...Array(level).keys()]
    .map((i) => 72 + 36 * (i - (level - 1) / 2))
    .map((x) => `red M${x - 15.5} 25H${x + 15.5}L${x + 8} 88H${x - 8}ZO ${x} 106 12`)
    .join('\n')

export const cow = draw(
  'solid M50 44H118C130 44 134 52 134 62L130 86V126H117V94H104V126H91V92H72V126H59V94H48V126H35V88L26 76L12 74L6 64L22 40L36 34Z',
  'line M26 42C14 34 12 26 17 18M38 38C48 34 52 26 47 18',
  'gap M66 52H88C88 66 68 72 66 52ZM100 62C110 56 122 62 120 72C112 82 98 76 100 62Z',
)

export const camel =
  'solid M10 34C12 24 22 20 32 24C40 28 38 40 40 54C42 66 48 70 54 66C60 44 70 32 80 32C92 32 96 48 104 58C118 60 126 70 128 92L122 94L118 82V126H108L104 92H66L62 126H52V90C34 88 26 74 26 58V42L14 42Z'

/** Sand or dust that a wheel throws up, to the left. */
export const dust =
  'solid M6 100A15 15 0 0 1 14 74A17 17 0 0 1 40 62A18 18 0 0 1 62 84A12 12 0 0 1 58 104H14Z'
