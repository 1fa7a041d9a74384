import { globalSlot } from '@quendal/kit/global-slot'
import { messageOf } from '@quendal/kit/message-of'
import { scopeEntryOf } from './entries'
import { packageScopeLoader, type ScopeModule } from './package-modules'

export type ScopeEntryState =
  | { readonly state: 'ready'; readonly module: ScopeModule }
  | { readonly state: 'pending'; readonly settled: Promise<void> }
  | { readonly state: 'failed'; readonly message: string }
  /** The page that draws the code does not supply it. */
  | { readonly state: 'missing' }

interface ScopeModules {
  readonly provided: Map<string, ScopeModule>
  /** Those of the provided that only hold the place of the real module. */
  readonly standIns: Set<string>
  readonly loaded: Map<string, ScopeModule>
  readonly pending: Map<string, Promise<void>>
  readonly failed: Map<string, string>
}

const modules = () =>
  globalSlot<ScopeModules>('quendal.code-runtime.modules', () => ({
    provided: new Map(),
    standIns: new Set(),
    loaded: new Map(),
    pending: new Map(),
    failed: new Map(),
  }))

interface ProvideOptions {
  /** They only hold the place of the real modules. */
  readonly standIn?: boolean
}

/** Supplies documented modules, or replaces them, from the page that draws stored code. */
export function provideScopeEntries(
  given: Readonly<Record<string, ScopeModule>>,
  { standIn = false }: ProvideOptions = {},
): void {
  const { provided, standIns, loaded, pending, failed } = modules()
  for (const [path, module] of Object.entries(given)) {
    if (!scopeEntryOf(path)) {
      throw new Error(
        `[code-runtime] "${path}" is not a documented scope entry. Add it to the registry in @quendal/code-runtime (scope/entries) with a description first.`,
      )
    }
    provided.set(path, module)
    if (standIn) standIns.add(path)
    else standIns.delete(path)
    for (const known of [loaded, pending, failed]) known.delete(path)
  }
}

/** How far a module is. The first question starts its load. */
export function scopeEntryState(path: string): ScopeEntryState {
  const { provided, loaded, pending, failed } = modules()
  const module = loaded.get(path)
  if (module) return { state: 'ready', module }
  const message = failed.get(path)
  if (message !== undefined) return { state: 'failed', message }
  const settled = pending.get(path)
  if (settled) return { state: 'pending', settled }
  const own = provided.get(path)
  const load = own ? () => own : packageScopeLoader(path)
  return load ? startLoad(path, load) : { state: 'missing' }
}

function startLoad(path: string, load: () => ScopeModule | Promise<ScopeModule>): ScopeEntryState {
  const { loaded, pending, failed } = modules()
  const fail = (failure: unknown): ScopeEntryState => {
    const message = messageOf(failure)
    failed.set(path, message)
    return { state: 'failed', message }
  }
  try {
    const answer = load()
    if (!(answer instanceof Promise)) {
      loaded.set(path, answer)
      return { state: 'ready', module: answer }
    }
    // A module that the page supplied meanwhile stays.
    const isCurrent = () => pending.get(path) === settled
    const settled: Promise<void> = answer
      .then(
        (module) => {
          if (isCurrent()) loaded.set(path, module)
        },
        (failure) => {
          if (isCurrent()) fail(failure)
        },
      )
      .finally(() => {
        if (isCurrent()) pending.delete(path)
      })
    pending.set(path, settled)
    return { state: 'pending', settled }
  } catch (failure) {
    return fail(failure)
  }
}

/** Loads these modules, also those that failed before, and settles when none of them is still under way. */
export async function loadScopeEntries(paths: Iterable<string>): Promise<void> {
  const { failed } = modules()
  await Promise.all(
    [...new Set(paths)].map((path) => {
      failed.delete(path)
      const entry = scopeEntryState(path)
      return entry.state === 'pending' ? entry.settled : undefined
    }),
  )
}
