import { ref } from 'vue'
import type { IconTab } from '@/model/icons/iconRecord'
import { isFolder } from '@/model/icons/myIcons'
import { draggedIcon, dropOnFolder, folderTakes, hasLeft } from './dragging'

/** How long an icon rests on a folder before the folder opens, so that it can find its place there. */
const REST = 1000

/** Lets the user's folders take icons and files, by their tabs as well as by what they hold. */
export function useFolderDrops(open: (folder: string) => void) {
  /** The folder that the pointer is over. */
  const target = ref<string>()
  let opening: ReturnType<typeof setTimeout> | undefined

  function leave(): void {
    clearTimeout(opening)
    target.value = undefined
  }

  function dragOver(event: DragEvent, id: string): void {
    if (!folderTakes(event)) return
    event.preventDefault()
    if (target.value === id) return
    clearTimeout(opening)
    target.value = id
    opening = setTimeout(() => {
      if (draggedIcon.value) open(id)
    }, REST)
  }

  /** What a folder's element listens to: `v-on="dropsOn(tab)"`. */
  function dropsOn({ id }: IconTab) {
    if (!isFolder(id)) return {}
    return {
      dragenter: (event: DragEvent) => dragOver(event, id),
      dragover: (event: DragEvent) => dragOver(event, id),
      dragleave(event: DragEvent) {
        // The next folder has been entered by then.
        if (target.value === id && hasLeft(event)) leave()
      },
      drop(event: DragEvent) {
        leave()
        event.preventDefault()
        void dropOnFolder(event, id)
      },
    }
  }
  return { target, dropsOn }
}
