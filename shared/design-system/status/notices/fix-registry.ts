type FixParams = Readonly<Record<string, unknown>>

/** A notice's way through, by the token that the application has registered for it. */
export type FixReference = string | { readonly token?: string; readonly params?: FixParams; readonly label?: string }

export interface FixDefinition {
  run(params: FixParams): unknown
  readonly label?: string
  /** Whether the fix can be offered now. */
  available?(params: FixParams): boolean
}

export const fixRegistry = new Map<string, FixDefinition>()

/** The application calls this at its root. A later definition of a token replaces the earlier one. */
export function registerFixes(fixes: Readonly<Record<string, FixDefinition>>): void {
  for (const [token, definition] of Object.entries(fixes)) fixRegistry.set(token, definition)
}
