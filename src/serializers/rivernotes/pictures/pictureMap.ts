import type { FlipState } from '../drawing/pictures'

const icon = (id: string) => `/icons/${id}.svg`

/** The picture of a step, which an arrow beside it turns into one up or down. */
export const RIVERNOTES_STEP_GLYPH_HASH = '870d9d9c'
export const RIVERNOTES_STEP_DOWN_ICON_SRC = icon('83e5a4b8-34d9-4121-a4af-b313e906eff6')
export const RIVERNOTES_LESS_VISIBLE_ICON_SRC = icon('5978fd85-b87f-43bf-be40-4887ed5b305f')
export const RIVERNOTES_ROUNDABOUT_ICON_SRC = icon('c1fccf61-81f6-439c-8e0c-2c1fb16958c0')

/** By the level of the danger, from 1. */
export const RIVERNOTES_DANGER_ICON_SRC: readonly string[] = [
  '',
  icon('bffeadbd-116b-49a7-921e-20dff8deec4b'),
  icon('a6c80c12-49b1-4e68-a21f-a6d48ef0a0ed'),
  icon('fab72ac2-f809-4ddc-9a7a-c9a24768bb4e'),
]
export const RIVERNOTES_GLOBAL_DANGER_ICON_SRC: readonly string[] = [
  '',
  icon('2992697a-90ab-4a84-a721-512309d757ff'),
  icon('576884ff-4ca3-4ffd-be7c-580a62db85ad'),
  icon('10bbbf0f-4703-4c7d-a53a-68ee9c5216cc'),
]

/** How much of its frame a picture fills, and how far off the middle, in frame sizes. */
interface Ink {
  fracW: number
  fracH: number
  offX: number
  offY: number
}

/** What the program knows of a picture that organisers paste. */
interface KnownPicture {
  /** The icon that shows the same. */
  src?: string
  /** Its mirrored versions, where they mean something else. */
  flipped?: Partial<Record<FlipState, string>>
  /** Degrees by which the icon is drawn at another angle. */
  rotation?: number
  ink?: Ink
  /** Green letters in place of an icon. */
  lettering?: string
  /** Lies under the track. */
  isGround?: boolean
}

const [, DANGER_1, DANGER_2, DANGER_3] = RIVERNOTES_DANGER_ICON_SRC
const DOWN_HILL = icon('c7196b3b-0755-4b98-81f0-4b94ef2769ec')

/**
 * The pictures that have an icon of their own, by their hash. All others come over as they are; the console
 * lists their hashes after an import, which is how this table grows.
 */
const KNOWN_PICTURES: ReadonlyMap<string, KnownPicture> = new Map<string, KnownPicture>([
  [RIVERNOTES_STEP_GLYPH_HASH, { src: icon('3e18c702-2d61-4b5c-bf59-d5b9c4e6f237') }],
  [
    '0d7172b7',
    {
      src: icon('4b7226a4-ed3a-41f6-9d2f-ba54c1ee64a4'),
      flipped: { '1 0': DOWN_HILL, '1 1': DOWN_HILL, '0 1': RIVERNOTES_LESS_VISIBLE_ICON_SRC },
      ink: { fracW: 0.714, fracH: 0.715, offX: -0.013, offY: 0.01 },
    },
  ],
  [
    '99986f88',
    {
      src: icon('66210e19-3a88-4b2b-8439-e6498c6349a1'),
      flipped: { '1 0': icon('db5ce618-6590-460a-ade6-89286edb2834') },
    },
  ],
  [
    '1cb14bfb',
    { src: RIVERNOTES_GLOBAL_DANGER_ICON_SRC[1], ink: { fracW: 0.623, fracH: 1, offX: 0, offY: 0 } },
  ],
  ['f3b1d9af', { src: DANGER_1 }],
  ['e49176fb', { src: DANGER_2 }],
  ['4463512f', { src: DANGER_2 }],
  ['713419ba', { src: DANGER_3 }],
  ['8e60c5e9', { src: icon('35b38bdc-7f86-4174-b336-ba3bf14d09f5') }],
  [
    '603fd68e',
    {
      src: icon('8499960b-d101-4a60-9d99-f3fb3380736a'),
      rotation: 90,
      ink: { fracW: 0.283, fracH: 0.845, offX: 0.033, offY: -0.002 },
    },
  ],
  ['b81462d6', { src: icon('a49a0b2e-3be5-4659-8251-8205fd4e9571'), rotation: 90 }],
  [
    'fa7e05ae',
    {
      src: icon('f656db23-659c-4ed3-af61-4275c4623998'),
      rotation: -90,
      ink: { fracW: 0.354, fracH: 0.669, offX: -0.004, offY: 0.003 },
    },
  ],
  ['b02dd8ad', { lettering: 'ET' }],
  ['47cb076e', { lettering: 'ET à' }],
  ['9f817e8a', { isGround: true }],
])

export const knownPicture = (hash: string): KnownPicture => KNOWN_PICTURES.get(hash) ?? {}

/** The address of the icon that stands for a picture, if there is one. */
export function pictureIconSrc(flip: FlipState | undefined, hash: string): string | undefined {
  const { src, flipped } = knownPicture(hash)
  return (flip && flipped?.[flip]) ?? src
}

/** Every icon that can take the place of something drawn: `iconInk.json` holds what is drawn of it. */
export function iconTargets(): string[] {
  const ofPictures = [...KNOWN_PICTURES.values()].flatMap(({ src = '', flipped = {} }) => [
    src,
    ...Object.values(flipped),
  ])
  const targets = [
    RIVERNOTES_STEP_DOWN_ICON_SRC,
    RIVERNOTES_LESS_VISIBLE_ICON_SRC,
    RIVERNOTES_ROUNDABOUT_ICON_SRC,
    ...RIVERNOTES_DANGER_ICON_SRC,
    ...RIVERNOTES_GLOBAL_DANGER_ICON_SRC,
    ...ofPictures,
  ]
  return [...new Set(targets)].filter(Boolean).sort()
}
