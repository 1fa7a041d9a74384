import type { ServerRecord } from '../../turn/state'

/** What feeds one of an agent's variables or context values. */
export type ScopeMapping =
  | { readonly mapType: 'surface_value'; readonly target: string; readonly required?: boolean }
  | { readonly mapType: 'direct_value'; readonly target: unknown }
  | { readonly mapType: 'prompt_user'; readonly prompt?: string; readonly defaultValue?: unknown }
  | { readonly mapType: 'unmapped' | 'offered_value' }

/** Mappings by the name of what they feed. They are saved, so nothing is sure about them. */
export type ScopeMappings = Readonly<Record<string, unknown>>

interface ScopeContextEntry {
  readonly key: string
  readonly value: unknown
  readonly label?: string
  readonly type?: string
}

/** What a page answers when it is read. */
export interface ScopeReading {
  readonly scope: ServerRecord
  /** These take the place of the request's own. */
  readonly mappings?: ScopeMappings
  readonly alwaysOnKeys?: readonly string[]
  readonly contextEntries?: readonly ScopeContextEntry[]
  /** Values for variables. */
  readonly offer?: ServerRecord
  readonly contextRows?: readonly { readonly key: string }[]
}

/** The values of the page that go along though no mapping names them. */
export type ScopeFallthrough = 'all' | 'engineered' | 'none'

/** What a start says of the page that it comes from. */
export interface ScopedRequest {
  readonly applicationScope?: ServerRecord
  /** Reads the page at the moment of sending. */
  readonly readScope?: (text: string) => unknown
  readonly scopeMappings?: ScopeMappings
  readonly scopeFallthrough?: ScopeFallthrough
  readonly alwaysOnKeys?: readonly string[]
  readonly declarationsOf?: { readonly agentId: string; readonly agentVersionId?: string }
  readonly agentId?: string
  readonly agentVersionId?: string
  readonly input?: { readonly text?: string }
  readonly variables?: ServerRecord
  readonly context?: ServerRecord
  readonly contextRows?: readonly { readonly key: string }[]
}
