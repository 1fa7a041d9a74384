import { messageOf } from '@quendal/kit/message-of'
import { packageScopeLoader } from './package-modules'
import { modules, type ScopeLoader, type ScopeModule } from './provided-modules'

export type ScopeEntryState =
  | { readonly state: 'ready'; readonly module: ScopeModule }
  | { readonly state: 'pending'; readonly settled: Promise<void> }
  | { readonly state: 'failed'; readonly message: string }
  /** The page that draws the code does not supply it. */
  | { readonly state: 'missing' }

/** How far a module is. The first question starts its load. */
export function scopeEntryState(path: string): ScopeEntryState {
  const { provided, loaded, pending, failed } = modules()
  const module = loaded.get(path)
  if (module) return { state: 'ready', module }
  const message = failed.get(path)
  if (message !== undefined) return { state: 'failed', message }
  const settled = pending.get(path)
  if (settled) return { state: 'pending', settled }
  const load = provided.get(path) ?? packageScopeLoader(path)
  return load ? startLoad(path, load) : { state: 'missing' }
}

function startLoad(path: string, load: ScopeLoader): ScopeEntryState {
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
