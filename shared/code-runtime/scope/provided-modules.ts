// The modules that pages supply to stored code. This loads none of them, nor the design system that every scope has.
import { globalSlot } from '@quendal/kit/global-slot'
import { scopeEntryOf } from './entries'

export type ScopeModule = Readonly<Record<string, unknown>>

/** A module, or one that is still to come. */
export type ScopeLoader = () => ScopeModule | Promise<ScopeModule>

interface ScopeModules {
  readonly provided: Map<string, ScopeLoader>
  /** Those of the provided that only hold the place of the real module. */
  readonly standIns: Set<string>
  readonly loaded: Map<string, ScopeModule>
  readonly pending: Map<string, Promise<void>>
  readonly failed: Map<string, string>
}

export const modules = () =>
  globalSlot<ScopeModules>('quendal.code-runtime.modules', () => ({
    provided: new Map(),
    standIns: new Set(),
    loaded: new Map(),
    pending: new Map(),
    failed: new Map(),
  }))

const isLoader = (given: ScopeModule | ScopeLoader): given is ScopeLoader => typeof given === 'function'

interface ProvideOptions {
  /** They only hold the place of the real modules. */
  readonly standIn?: boolean
}

/**
 * Supplies documented modules, or replaces them, from the page that draws stored code. A function loads its module with
 * the first code that needs it.
 */
export function provideScopeEntries(
  given: Readonly<Record<string, ScopeModule | ScopeLoader>>,
  { standIn = false }: ProvideOptions = {},
): void {
  const { provided, standIns, loaded, pending, failed } = modules()
  for (const [path, module] of Object.entries(given)) {
    if (!scopeEntryOf(path)) {
      throw new Error(
        `[code-runtime] "${path}" is not a documented scope entry. Add it to the registry in @quendal/code-runtime (scope/entries) with a description first.`,
      )
    }
    provided.set(path, isLoader(module) ? module : () => module)
    if (standIn) standIns.add(path)
    else standIns.delete(path)
    for (const known of [loaded, pending, failed]) known.delete(path)
  }
}
