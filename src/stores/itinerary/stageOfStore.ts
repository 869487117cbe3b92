import { computed, type ComputedRef } from 'vue'
import { stageFacts, type StageFacts } from '@/utils/itinerary/stageFacts'
import type { ProgramStore } from '..'
import { itineraryRows } from './rows'

const known = new WeakMap<ProgramStore, ComputedRef<StageFacts>>()

/** What the organiser's columns of the open roadbook rest on, worked out once for all rows. */
export function stageOfStore(store: ProgramStore): () => StageFacts {
  let facts = known.get(store)
  if (!facts) {
    const { roadbook } = store.state
    facts = computed(() => {
      void roadbook.revisions.route
      return stageFacts(roadbook.roadbook, itineraryRows(store))
    })
    known.set(store, facts)
  }
  return () => facts.value
}
