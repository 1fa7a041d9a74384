import type { ActionContext } from './context'

/** "absent" is not offered; the two "unavailable" ones are offered greyed, and say why; any other is offered. */
export interface Eligibility {
  readonly status: 'absent' | 'unavailable' | 'unavailable-verb' | (string & {})
  readonly sentence?: string
  readonly verb?: string
}

export type ActionResult<Data = unknown> =
  | { readonly ok: true; readonly data: Data }
  | {
      readonly ok: false
      readonly error: { readonly code: string; readonly message: string; readonly retryable: boolean }
    }

export interface ActionPorts {
  readonly diagnostics: {
    capture(error: unknown, where: { area: 'actions'; detail: Readonly<Record<string, string>> }): void
  }
  readonly notify?: { error(title: string, description: string): void }
  /** Present when a signed-out person can be signed in on the way. */
  readonly auth?: unknown
}

interface RunContext {
  readonly ports: ActionPorts
  readonly context: ActionContext
  readonly signal: AbortSignal
}

export interface Action {
  /** Unique among all providers. */
  readonly id: string
  readonly label: string | ((context: ActionContext) => string)
  readonly description?: string
  readonly category: string
  /** Where it may appear; without the list, in the menu. */
  readonly surfaces?: readonly string[]
  /** The write targets that it writes. */
  readonly writes?: readonly string[]
  readonly requiresAuth?: boolean
  eligible(context: ActionContext): Eligibility
  /** What a menu runs. */
  run(...args: unknown[]): unknown
  /** What running it by id calls. */
  invoke?(input: unknown, run: RunContext): ActionResult | Promise<ActionResult>
  /** Set by the registry. */
  readonly provider?: string
}

export interface ActionProvider {
  readonly id: string
  actions(context: ActionContext): Iterable<Action> | Promise<Iterable<Action>>
  /** The ids that it promises to yield. */
  declaredIds?(): Iterable<string>
  readonly [ownField: string]: unknown
}

export interface ActionRestriction {
  readonly exclude?: readonly string[]
  /** The only categories allowed. */
  readonly categories?: readonly string[]
}
