import { markRaw, reactive, watch, type WatchHandle, type WatchOptions } from 'vue'

/**
 * A table of operations: names with the signature that callers see.
 * `interface RoadbookMutations { waypointSelected(index: number): void }`
 */
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- bounds any signature; callers get the exact one
type Table<T> = { [K in keyof T]: (...args: any[]) => unknown }
type Args<F> = F extends (...args: infer A) => unknown ? A : never
type Result<F> = F extends (...args: never[]) => infer R ? Awaited<R> : never

/** How a module carries out its mutations: at once, on its own part of the state. */
export type MutationTree<State, M extends Table<M>> = {
  [K in keyof M]: (state: State, ...args: Args<M[K]>) => void
}

/** How a module carries out its actions: with the whole store, and with time. */
export type ActionTree<Context, A extends Table<A>> = {
  [K in keyof A]: (store: Context, ...args: Args<A[K]>) => Result<A[K]> | Promise<Result<A[K]>>
}

export interface Module {
  state: object
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each module's own types are checked where it is written
  mutations?: Record<string, (state: any, ...args: any[]) => void>
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- as above
  actions?: Record<string, (store: any, ...args: any[]) => unknown>
  /** Puts the module's name and a slash before the names of its operations. */
  namespaced?: boolean
}

export interface Operation {
  type: string
  payload: unknown
}

type Listener = (operation: Operation) => void

/** The GPS receiver reports several times a second: who wants to know watches its state. */
const isFromReceiver = (mutation: string): boolean => mutation.startsWith('gps')

/**
 * The page's state with named operations on it. The names are an outside contract: the core, the
 * console and the tests drive a page through `commit` and `dispatch`.
 */
export class Store<State extends object, M extends Table<M>, A extends Table<A>> {
  readonly state: State
  private readonly mutations = new Map<string, (...args: unknown[]) => void>()
  private readonly actions = new Map<string, (...args: unknown[]) => unknown>()
  private readonly mutationListeners = new Set<Listener>()
  private readonly actionListeners = new Set<Listener>()

  constructor(modules: { [K in keyof State]: Module }) {
    markRaw(this)
    const state: Record<string, object> = {}
    for (const [name, module] of Object.entries<Module>(modules)) state[name] = module.state
    this.state = reactive(state) as State

    for (const [name, module] of Object.entries<Module>(modules)) {
      const own = this.state[name as keyof State]
      const prefix = module.namespaced ? `${name}/` : ''
      for (const [key, mutate] of Object.entries(module.mutations ?? {}))
        this.register(this.mutations, prefix + key, (...args) => mutate(own, ...args))
      for (const [key, act] of Object.entries(module.actions ?? {}))
        this.register(this.actions, prefix + key, (...args) => act(this, ...args))
    }
  }

  private register<F>(table: Map<string, F>, name: string, operation: F): void {
    if (table.has(name)) throw new Error(`Two modules name an operation "${name}"`)
    table.set(name, operation)
  }

  /** Changes the state at once and tells every subscriber, unless it comes from the GPS receiver. */
  commit<K extends keyof M & string>(type: K, ...args: Args<M[K]>): void {
    const mutate = this.mutations.get(type)
    if (!mutate) return console.error(`[store] unknown mutation: ${type}`)
    mutate(...args)
    if (isFromReceiver(type)) return
    for (const listener of [...this.mutationListeners]) listener({ type, payload: args[0] })
  }

  async dispatch<K extends keyof A & string>(type: K, ...args: Args<A[K]>): Promise<Result<A[K]>> {
    const act = this.actions.get(type)
    if (!act) throw new Error(`Unknown action: ${type}`)
    const result = (await act(...args)) as Result<A[K]>
    for (const listener of [...this.actionListeners]) listener({ type, payload: args[0] })
    return result
  }

  hasMutation(type: string): boolean {
    return this.mutations.has(type)
  }

  hasAction(type: string): boolean {
    return this.actions.has(type)
  }

  /** Calls the listener after every mutation but those of the GPS receiver; the result ends that. */
  subscribe(listener: Listener): () => void {
    this.mutationListeners.add(listener)
    return () => this.mutationListeners.delete(listener)
  }

  /** Calls `after` when an action has succeeded; the result ends that. */
  subscribeAction({ after }: { after: Listener }): () => void {
    this.actionListeners.add(after)
    return () => this.actionListeners.delete(after)
  }

  watch<T>(
    getter: (state: State) => T,
    callback: (now: T, before: T | undefined) => void,
    options?: WatchOptions,
  ): WatchHandle {
    return watch(() => getter(this.state), callback, options)
  }
}
