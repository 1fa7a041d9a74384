/** An import that stored code may write. */
export interface ScopeEntry {
  /** As stored code writes it. */
  readonly path: string
  /**
   * What of it stored code may use without importing it: the listed exports, every export, or the whole module under
   * one name.
   */
  readonly strategy: 'named' | 'spread' | 'namespace'
  /** Who supplies it: this package, or the page that draws the code. */
  readonly owner: 'package' | 'host'
  readonly description: string
  readonly exports?: readonly string[]
  /** Exports that have a second name; `default` is the default export. */
  readonly exportMap?: Readonly<Record<string, string>>
  /** The one name of a whole module. */
  readonly namespaceName?: string
  /** Names whose use brings the module along, also without an import. */
  readonly provides?: readonly string[]
  /** Only an import brings it along, never the use of a name. */
  readonly core?: boolean
  /** Every scope has it. */
  readonly alwaysDemanded?: boolean
  /** A component that it lacks is drawn as a note that says so. */
  readonly safeProxy?: boolean
}

type Details = Omit<ScopeEntry, 'path' | 'strategy' | 'owner' | 'description' | 'exports' | 'namespaceName'>

export const named =
  (owner: ScopeEntry['owner']) =>
  (path: string, exports: readonly string[], description: string, details: Details = {}): ScopeEntry => ({
    path,
    strategy: 'named',
    owner,
    exports,
    description,
    ...details,
  })

export const spread =
  (owner: ScopeEntry['owner']) =>
  (path: string, description: string, details: Details = {}): ScopeEntry => ({
    path,
    strategy: 'spread',
    owner,
    description,
    ...details,
  })
