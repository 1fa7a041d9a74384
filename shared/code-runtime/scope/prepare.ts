import { demandedScopeEntries } from './demanded'
import { loadScopeEntries } from './scope-state'

export interface ScopeSpec {
  /** Modules that the code gets in any case. */
  readonly entries?: readonly string[]
  /** The page's own values. They take the place of whatever has their names. */
  readonly overrides?: Readonly<Record<string, unknown>>
  /** What reaches the network, browser storage or the evaluator throws instead, unless this is `false`. */
  readonly shadowDangerousGlobals?: boolean
}

/** Loads the modules of a scope and those that the sources need, so that linking finds none still under way. */
export async function prepareScope({ entries = [] }: ScopeSpec, sources: readonly string[] = []): Promise<void> {
  // A name may be declared in one place and meant for a module in another: here too much is better than too little.
  const demanded = ['', ...sources].flatMap((source) => demandedScopeEntries(source, undefined, []))
  await loadScopeEntries([...entries, ...demanded])
}
