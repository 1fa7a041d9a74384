import { isRecord } from '@quendal/kit/unknown-value'
import type { StoredKindComponent } from './declarations'

export const GENERIC_STRUCTURED_COMPONENT_KEY = 'generic_structured'
/** The kind under which the components of all kinds of tables are looked up. */
export const TABLE_KIND_COMPONENT = 'platform_record'

/** Without the creator, whom no visitor may read. */
export const KIND_COMPONENT_COLUMNS = [
  'id',
  'kind_definition_id',
  'platform',
  'role',
  'component_key',
  'source',
  'is_active',
  'config',
  'component_source',
  'props_transform',
  'pinned_kind_version',
  'updated_at',
  'created_at',
  'updated_by',
  'is_default',
  'sort_order',
] as const satisfies readonly (keyof StoredKindComponent)[]

export type StoredComponentRow = Pick<StoredKindComponent, (typeof KIND_COMPONENT_COLUMNS)[number]>

/** A component that draws a kind, as the component resolver holds it. */
export interface KindComponentRow {
  readonly id?: string
  readonly kind: string
  readonly platform: string
  /** Such as "output". */
  readonly role: string
  readonly componentKey: string
  readonly source: string
  readonly config: Readonly<Record<string, unknown>>
  readonly isActive: boolean
  /** The component's code, where it was read. */
  readonly componentSource: string | null
  readonly propsTransform: string | null
  readonly hasComponentSource?: boolean
  readonly pinnedKindVersion: number | null
  readonly updatedAt: string | null
  readonly createdAt?: string | null
  readonly createdBy: string | null
  /** One of these is set on a view for one person, or for the members of an organization. */
  readonly audienceUserId?: string | null
  readonly audienceOrganizationId?: string | null
}

/** A row as it is stored, or as the component resolver holds it. */
type Comparable = Partial<
  Pick<StoredComponentRow, 'id' | 'component_key' | 'is_default' | 'sort_order' | 'created_at'> &
    Pick<KindComponentRow, 'componentKey' | 'createdAt'>
>

const compareTexts = (one: string, other: string) => (one < other ? -1 : one > other ? 1 : 0)
const isGeneric = (row: Comparable) => (row.component_key ?? row.componentKey) === GENERIC_STRUCTURED_COMPONENT_KEY
const createdAtOf = (row: Comparable) => row.created_at ?? row.createdAt ?? ''

function comparePreference(one: Comparable, other: Comparable): number {
  return (
    Number(isGeneric(one)) - Number(isGeneric(other)) ||
    Number(other.is_default === true) - Number(one.is_default === true) ||
    (one.sort_order ?? 0) - (other.sort_order ?? 0) ||
    compareTexts(createdAtOf(one), createdAtOf(other)) ||
    compareTexts(one.id ?? '', other.id ?? '')
  )
}

/** The first one draws its kind. */
export const sortKindComponentRows = <Row extends Comparable>(rows: readonly Row[]): Row[] =>
  rows.toSorted(comparePreference)

function configOf(config: unknown, kind: string): KindComponentRow['config'] {
  if (isRecord(config)) return config
  if (config != null) {
    console.warn(`[content_ir] kind_component config for "${kind}" is not a JSON object — ignored.`)
  }
  return {}
}

/** Stored rows in the order of preference. `kinds` names the kind of each definition, by its id. */
export function projectRows(
  rows: readonly StoredComponentRow[],
  kinds: ReadonlyMap<string, string>,
): KindComponentRow[] {
  return sortKindComponentRows(rows).flatMap((row) => {
    const kind = kinds.get(row.kind_definition_id)
    if (kind === undefined) {
      console.warn(
        `[content_ir] skipped kind_component row with dangling kind_definition_id "${row.kind_definition_id}".`,
      )
      return []
    }
    return {
      id: row.id,
      kind,
      platform: row.platform,
      role: row.role,
      componentKey: row.component_key,
      source: row.source,
      config: configOf(row.config, kind),
      isActive: row.is_active,
      componentSource: row.component_source ?? null,
      propsTransform: row.props_transform ?? null,
      hasComponentSource: Boolean(row.component_source),
      pinnedKindVersion: row.pinned_kind_version,
      updatedAt: row.updated_at,
      createdAt: row.created_at,
      createdBy: row.updated_by,
    }
  })
}
