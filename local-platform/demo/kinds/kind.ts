import type { DEMO_ORGANIZATIONS } from '../organizations'

export interface DemoKind {
  readonly kind: string
  readonly label: string
  /** Whose it is. Without one it is everybody's. */
  readonly organization?: keyof typeof DEMO_ORGANIZATIONS
  readonly metadata?: {
    readonly family?: string
    /** The placeholder that stands where a value is still arriving. */
    readonly loading_component?: string
    readonly presentation?: object
  }
  /** Null for a kind that only has the older list of fields, in `data`. */
  readonly schema: object | null
  readonly data?: readonly object[]
  readonly sample: object
}

/** The JSON Schema of a value that names its kind. */
export const schemaOf = (kind: string, properties: object, required: readonly string[] = []) => ({
  type: 'object',
  properties: { __kind: { const: kind }, ...properties },
  required: ['__kind', ...required],
})

export const TEXT = { type: 'string' } as const
export const NUMBER = { type: 'number' } as const
export const listOf = (items: object) => ({ type: 'array', items })
