/*
 * Hands components the store that the page provided under a symbol key, and throws when there is
 * none.
 */
import { inject, type InjectionKey } from 'vue'
import type { ProgramStore } from '.'

export const storeKey: InjectionKey<ProgramStore> = Symbol('store')

/** The page's store, for components. */
export function useStore(): ProgramStore {
  const store = inject(storeKey)
  if (!store) throw new Error('The page has provided no store')
  return store
}
