import { onBeforeUnmount, ref, type Ref } from 'vue'
import { emitter, type PageEvents } from '@/emitter'

/**
 * The answering side of a question that comes over the event bus: shows itself on the request and
 * gives each showing one answer.
 */
export function useQuestion<Ask extends keyof PageEvents, Answer extends keyof PageEvents>(
  request: Ask,
  result: Answer,
  take: (...payload: PageEvents[Ask]) => void = () => undefined,
): { visible: Ref<boolean>; answer: (...answer: PageEvents[Answer]) => void } {
  const visible = ref(false)
  const show = (...payload: PageEvents[Ask]) => {
    take(...payload)
    visible.value = true
  }
  emitter.on(request, show)
  onBeforeUnmount(() => emitter.off(request, show))
  return {
    visible,
    answer(...answer) {
      if (!visible.value) return
      visible.value = false
      emitter.emit(result, ...answer)
    },
  }
}
