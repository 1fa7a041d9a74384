/** The files of a component, compiled. */
export interface CodeGraph {
  readonly entry: string
  readonly modules: ReadonlyMap<string, CompiledModule>
}

export interface CompiledModule {
  readonly file: string
  /** Runs as the body of a function that is given `require`, `module` and `exports`. */
  readonly code: string
  /** Without imports and parameters. */
  readonly declaredTopLevel: readonly string[]
  /** Names of tags that the file binds itself wherever it uses them. */
  readonly jsxBoundLocally?: readonly string[]
  /** What could be the component of a file without a default export, in the order of declaration. */
  readonly componentCandidates: readonly string[]
  readonly importBindings: readonly ImportBinding[]
  /** All that the compiled code requires, also what it only passes on. */
  readonly requiredPaths: readonly string[]
  /** What the compiled code uses and nowhere declares. */
  readonly freeNames: ReadonlyMap<string, NameUse>
  /** Banned names in it that nothing could stop while it runs. Code that has any never runs. */
  readonly breaches?: readonly string[]
  /** There when plain media elements were asked to be replaced. */
  readonly mediaRewrites?: readonly MediaRewrite[]
}

/** Whether a name is used as a tag and in no other way. */
export type NameUse = 'tag' | 'value'

export interface ImportBinding {
  readonly local: string
  readonly source: string
  /** `default` for a default import, `*` for a whole module. */
  readonly imported: string
}

export interface MediaRewrite {
  readonly file: string
  /** 0 when it is unknown. */
  readonly line: number
  /** The tag. */
  readonly from: string
  /** The component. */
  readonly to: string
  /** The attributes and classes that were left out. */
  readonly dropped: readonly string[]
}

/** Files by their paths. */
export type StoredFiles = Readonly<Record<string, string>>

export interface TransformOptions {
  /** Draws plain images, videos, audio and embeds by the parts of the kind kit. */
  readonly mediaKit?: boolean
}

export interface CodeError {
  readonly code: string
  readonly message: string
  /** Whether the same call may work later. */
  readonly retryable: boolean
  readonly diagnostic?: string
}

export type TransformAnswer =
  { readonly ok: true; readonly graph: CodeGraph } | { readonly ok: false; readonly error: CodeError }
