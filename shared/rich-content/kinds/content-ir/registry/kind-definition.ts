import type { ToLegacyServerData } from '../legacy-bridge'
import type { KindSchema } from '../schema'

/** What is known of a kind, so that its values can be read and drawn. */
export interface KindDefinition {
  readonly kind: string
  /** Null for a kind that is known but whose values can't be read. */
  readonly schema?: KindSchema | null
  /** Set once the schema was read, and not compiled into the page. */
  readonly schemaSource?: 'content_ir' | 'table'
  readonly tier?: string
  readonly loadingComponent?: string | null
  /** The block type that draws the kind. */
  readonly legacyBlockType?: string | null
  readonly artifact?: { readonly canvasType: string }
  /** Of a kind whose values are a table's records. */
  readonly table?: TableKindFacet
  readonly toLegacyServerData?: ToLegacyServerData | null
  readonly discriminatorAliases?: readonly string[]
  readonly toMarkdown?: (value: unknown) => string
  readonly component?: unknown
  readonly persistence?: unknown
}

export interface TableKindFacet {
  readonly organizationId: string | null
  readonly tableId: string
  readonly optionsTableIds?: readonly string[]
  /** Changes with the table's structure. */
  readonly stamp?: string | null
  /** Why the table can't be read. */
  readonly refusal: string | null
  readonly name?: string | null
}

export type TableKindRead =
  | { readonly ok: true; readonly schema: KindSchema; readonly facet: TableKindFacet; readonly facts: unknown }
  | { readonly ok: false; readonly facet: TableKindFacet }

type Stop = () => void

/** How a host reads the tables whose records are values. */
export interface TableKindSource {
  readTableKind(kind: string, tableId: string): Promise<TableKindRead>
  /** The listener is given the table whose structure changed; null when that may be any. */
  hearTableStructure(listener: (tableId: string | null) => void): Stop
  joinTableLive(
    organizationId: string,
    tableId: string,
    optionsTableIds: readonly string[],
    callbacks: { shape(): void; records(change: unknown): void },
  ): Stop
}

export type KindSchemaState = 'loaded' | 'pending' | 'absent' | 'failed'
