import { shallowRef } from 'vue'
import { platform } from '@/api/platformAPI'
import { DEFAULT_ICON_WIDTH } from '@/constants'
import type { Point } from '@/model/elements'
import type { IconRecord } from '@/model/icons/iconRecord'
import { addDroppedFiles } from '@/stores/view/icons/addIcons'
import { changeIcons } from '@/stores/view/icons/changeIcons'

/** The icon of the user's that is on its way to another place. */
export const draggedIcon = shallowRef<IconRecord>()

/** Writes down what a drawing or a row needs of an icon: the record, and where it is held. */
export function carryIcon(data: DataTransfer, icon: IconRecord, grab: Point): void {
  const src = icon.system ? icon.src : (platform.icons.pictureSync(icon.id) ?? icon.src)
  data.setData('icon', JSON.stringify({ ...icon, src }))
  data.setData('offsetX', String(grab.x))
  data.setData('offsetY', String(grab.y))
}

/** Lets an icon follow the pointer in the size in which a drawing takes it. */
export function startIconDrag(event: DragEvent, icon: IconRecord): void {
  const { dataTransfer } = event
  const picture = (event.currentTarget as HTMLElement).querySelector('.picture')
  if (!dataTransfer || !picture) return
  const { left, top, width, height } = picture.getBoundingClientRect()
  const x = ((event.clientX - left) / width) * DEFAULT_ICON_WIDTH
  const y = ((event.clientY - top) / height) * DEFAULT_ICON_WIDTH

  carryIcon(dataTransfer, icon, { x, y })
  dataTransfer.effectAllowed = dataTransfer.dropEffect = 'move'

  const ghost = picture.cloneNode(true) as HTMLElement
  ghost.style.cssText = `position: fixed; top: -200px; width: ${DEFAULT_ICON_WIDTH}px; height: ${DEFAULT_ICON_WIDTH}px`
  document.body.append(ghost)
  dataTransfer.setDragImage(ghost, x, y)
  setTimeout(() => ghost.remove())
  if (!icon.system) draggedIcon.value = icon
}

export function endIconDrag(): void {
  draggedIcon.value = undefined
}

/** Whether a folder takes what is being dragged: one of its own kind, or files. */
export const folderTakes = ({ dataTransfer }: DragEvent): boolean =>
  draggedIcon.value !== undefined || dataTransfer?.types.includes('Files') === true

/** Whether the pointer has gone out of the element, not only on to something in it. */
export const hasLeft = ({ currentTarget, relatedTarget }: DragEvent): boolean =>
  !(currentTarget as Element).contains(relatedTarget as Node | null)

/** Takes what is let go over a folder, or over one of its icons. */
export async function dropOnFolder(event: DragEvent, folder: string, onto?: IconRecord): Promise<void> {
  const icon = draggedIcon.value
  const files = [...(event.dataTransfer?.files ?? [])]
  if (icon) await changeIcons(() => platform.icons.rearrange(icon.id, onto?.id ?? null, folder))
  else if (files.length) await addDroppedFiles(files, folder)
}
