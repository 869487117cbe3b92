import type { IconElement } from '@/model/elements'
import { isControlTag } from '../cellTexts/controlTexts'
import { contains, covers, isWithin, widen, type Box } from '../measure/boxes'
import { boxOf, isCode } from '../measure/iconBox'
import { LEAST_GAP } from './flow'
import { clearIcons, isUnder, shrunkIcon } from './clearIcons'
import { firstWith, READABLE, withNotes, type Layout, type Parts } from './layout'
import { placeStill } from './placeStill'
import { withSign } from './rowOverNotes'
import { asNote, awayFrom, isStill, ownIcon, type StoredText } from './storedTexts'

/** How icons make way for a note that would be too small among them. */
const WAYS = [1, 0.85, 0.7, 0.55].map((shrink) => ({ shrink }))

/** Each part where its author has put it, as long as it is whole there; what is covered or just `made` finds room. */
export const layOutByHand = (parts: Parts): Layout =>
  firstWith(READABLE, WAYS, parts, ({ shrink }, least) => withIcons(parts, shrink, least))

function withIcons({ icons, texts, room, format, made }: Parts, shrink: number, least: number): Layout {
  const open = room.whole ?? room
  // What had to make way comes back when the notes are laid out anew.
  const own = made ? icons.map(ownIcon) : icons
  const wanted = own.map((icon) => (isCode(icon) ? icon : shrunkIcon(icon, shrink)))
  const shown = clearIcons(wanted, open, format)
  const codes = shown.filter(({ item }) => isCode(item)).map(boxOf)
  const { area, taken } = withSign(open, codes, format)
  // Just put there, or moved for what the row prints: a text under one of them, or on a code, is there by chance.
  const isNew = (icon: IconElement) => isCode(icon) || icon.eId === made?.eId || !icons.includes(icon)
  const fresh = shown.filter(({ item }) => isNew(item)).map(boxOf)
  const old = shown.filter(({ item }) => !isNew(item)).map(boxOf)
  const still = placeStill(texts.filter(isStill), old, { area, taken: [...taken, ...fresh] })

  const notes = texts.filter((text) => !isStill(text))
  // Texts that are nearer to each other read on.
  const apart = (box: Box) => widen(box, LEAST_GAP)
  const over = [...taken, ...fresh, ...still.boxes.map(apart)]
  const controls = notes.filter(({ text }) => isControlTag(text.smartTag))
  const isHidden = (note: StoredText) => {
    // Texts of controls change by themselves, and come to need the room of others.
    const others = controls.filter((one) => one !== note).map(({ box }) => apart(box))
    const all = [...over, ...others, ...(controls.includes(note) ? old : [])]
    return !isWithin(area, note.box) || all.some((one) => covers(one, note.box))
  }
  const isCovered = shown.some((icon) => !isCode(icon.item) && isUnder(icon, [...taken, ...codes]))
  const rest = {
    icons: shown.map(({ item }, i) => (item === own[i] ? item : awayFrom(own[i]!, item))),
    texts: still.places,
    codes,
    merit: isCovered ? 0.1 : 1,
  }
  if (!notes.some((note) => note.text.eId === made?.eId || isHidden(note))) return rest

  const inTurn = notes.map((note) => {
    const isMade = note.text.eId === made?.eId
    // A text that was put on an icon, such as the number on a board, belongs there.
    const lies = isMade ? contains : covers
    const belongs = made === undefined || old.some((icon) => lies(icon, note.box))
    return {
      ...asNote(note),
      top: isMade ? made?.top : undefined,
      stays: belongs && !note.text.new && note.own === note.place && !isHidden(note),
    }
  })
  return withNotes(rest, inTurn, [{ area, taken: [...over, ...old] }], least)
}
