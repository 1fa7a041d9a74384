import type { ToLegacyServerData } from '../legacy-bridge'
import type { KindSchema } from '../schema/kind-schema'

// What routing needs to know of blocks, kinds and their components. The registries fit these types, and so does a table
// in a test.

export interface RoutableBlock {
  readonly type: string
  readonly content?: string | undefined
  readonly metadata?: Readonly<Record<string, unknown>> | undefined
  readonly serverData?: unknown
}

export interface RoutableKind {
  readonly schema?: KindSchema | null | undefined
  /** An older block type that draws the kind. */
  readonly legacyBlockType?: string | null | undefined
  readonly toLegacyServerData?: ToLegacyServerData | null | undefined
  /** Drawn as an artifact, whose view reads a value in many forms and shows the text of any other. */
  readonly artifact?: unknown
}

export interface RoutableComponent {
  readonly componentKey: string
  readonly resolvedBy: 'db' | 'compiled'
  readonly source?: string | null | undefined
  readonly isActive: boolean
  readonly hasComponentSource?: boolean | undefined
}

export interface IrRouteEnv {
  readonly kinds: {
    getDefinition(kind: string): RoutableKind | null | undefined
    schemaState?(kind: string): string | null | undefined
  }
  readonly components: {
    resolve(kind: string, platform: string, role: string): RoutableComponent | null | undefined
    readFailedFor?(kind: string, platform: string): boolean
    hasSettledFor?(kind: string, platform: string): boolean
  }
  reportError(diagnostic: { readonly source: string; readonly message: string; readonly raw: unknown }): void
  readonly platform: string
}

/** Whether enough is known of the kind to say who draws it. */
export const isRouteDecidable = ({ kinds, components, platform }: IrRouteEnv, kind: string): boolean =>
  (components.hasSettledFor?.(kind, platform) ?? true) && kinds.schemaState?.(kind) !== 'pending'
