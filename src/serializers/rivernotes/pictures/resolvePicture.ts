import type { IconElement } from '@/model/elements'
import { catalogue } from '@/model/icons/catalogue'
import type { IconRecord } from '@/model/icons/iconRecord'
import type { RiverNotesImportSummary } from '../importSummary'
import { hashFpictureElement } from './hash'
import { fpictureDataUri } from './pictureArt'
import { knownPicture } from './pictureMap'

/** What takes the place of a picture: letters, an icon, the picture's own art, or nothing. */
export interface ResolvedPicture {
  /** Empty for a picture that holds nothing. */
  hash: string
  lettering?: string
  icon?: IconRecord & Pick<IconElement, 'assetHash'>
  /** The address of the picture's own art, which the icon then shows. */
  art?: string
}

/** Icons that show the art of another program keep to their place: nobody chose them from a palette. */
const OWN_ART: IconRecord = { id: '', name: 'RiverNotes symbol', src: '', noReuse: true }

/** `src` is the icon that stands for the picture, `known` the art that was taken over before. */
export function resolvePicture(
  element: Element,
  src: string | undefined,
  known: ReadonlyMap<string, string>,
): ResolvedPicture {
  const hash = hashFpictureElement(element)
  const { lettering } = knownPicture(hash)
  if (lettering) return { hash, lettering }
  const icon = src ? catalogue.findByProp('src', src) : undefined
  if (icon) return { hash, icon }
  const art = hash ? (known.get(hash) ?? fpictureDataUri(element)) : undefined
  return art ? { hash, art, icon: { ...OWN_ART, assetHash: hash } } : { hash }
}

/** Enters the pictures of a waypoint into the summary. */
export function countPictures(
  pictures: readonly ResolvedPicture[],
  index: number,
  summary: RiverNotesImportSummary,
): void {
  for (const { hash, lettering, icon, art } of pictures) {
    if (art) {
      summary.iconsPassedThrough++
      summary.passedThroughIcons.push({ index, hash })
      summary.passedThroughIconAssets.set(hash, art)
    } else if (icon || lettering) summary.iconsMapped++
    else {
      summary.iconsUnmapped++
      if (hash) summary.unmappedIcons.push({ index, hash })
    }
  }
}
