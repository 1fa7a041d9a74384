/*
 * Brings the two sources of a component, a table row and an entry compiled into the page, into one
 * resolution shape, so that later code need not ask where it came from. The same key format serves
 * whoever stores or looks up by kind, platform and role.
 */
import type { KindComponentRow } from '../tables'

export const COMPONENT_ROLES = ['output', 'input', 'loading'] as const
export type ComponentRole = (typeof COMPONENT_ROLES)[number]

/** A component that came with the page. */
export interface CompiledEntry
  extends Pick<KindComponentRow, 'kind' | 'platform' | 'role' | 'componentKey' | 'source' | 'config'> {}

/** Whether a view belongs to one person or to an organization. */
export type LayerScope = 'user' | 'organization'

/** Which component draws a kind. */
export interface ComponentResolution extends Pick<KindComponentRow, 'componentKey' | 'source' | 'config' | 'isActive'> {
  readonly resolvedBy: 'db' | 'compiled'
  readonly componentSource: string | null
  readonly hasComponentSource: boolean
  readonly propsTransform: string | null
  readonly pinnedKindVersion: number | null
  readonly updatedAt: string | null
  readonly createdBy: string | null
  readonly rowId?: string | null
  /** Set for a view of a person's or an organization's own. */
  readonly layer?: { readonly scope: LayerScope; readonly rowId: string | undefined } | null
}

/**
 * The optional marker is a label for readers, not a check: a plain string is assignable too.
 */
export type ResolverKey = string & { readonly isResolverKey?: never }

/**
 * The control character keeps the parts apart: without it "ab" + "c" and "a" + "bc" would be one
 * key. It must not occur inside a part.
 */
export const resolverKey = (kind: string, platform: string, role: string): ResolverKey =>
  [kind, platform, role].join('\u0001')

/**
 * The row's own flag wins, even when false; only when it is absent does the source text decide,
 * and blank text counts as none.
 */
export const resolutionOfRow = (row: KindComponentRow, scope?: LayerScope): ComponentResolution => ({
  componentKey: row.componentKey,
  source: row.source,
  config: row.config,
  isActive: row.isActive,
  resolvedBy: 'db',
  componentSource: row.componentSource,
  hasComponentSource: row.hasComponentSource ?? Boolean(row.componentSource?.trim()),
  propsTransform: row.propsTransform,
  pinnedKindVersion: row.pinnedKindVersion,
  updatedAt: row.updatedAt,
  createdBy: row.createdBy,
  rowId: row.id ?? null,
  layer: scope ? { scope, rowId: row.id } : null,
})

export const resolutionOfEntry = ({ componentKey, source, config }: CompiledEntry): ComponentResolution => ({
  componentKey,
  source,
  config,
  isActive: true,
  resolvedBy: 'compiled',
  componentSource: null,
  hasComponentSource: false,
  propsTransform: null,
  pinnedKindVersion: null,
  updatedAt: null,
  createdBy: null,
})
