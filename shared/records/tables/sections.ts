import { textOr } from '@quendal/data/stored-values'

/** The groups in which tables are listed, in their order. */
export const TABLE_SECTIONS = [
  { section: 'tables', label: 'Tables' },
  { section: 'one_page', label: 'One-page tables' },
  { section: 'built_on', label: 'Built on tables' },
  { section: 'built_in', label: 'Built in' },
  { section: 'agent_outputs', label: 'Agent outputs' },
  { section: 'prompt_blocks', label: 'Prompt blocks' },
  { section: 'lists', label: 'Lists' },
  { section: 'platform_tables', label: 'Platform tables' },
] as const

export type TableSection = (typeof TABLE_SECTIONS)[number]['section']

const PLATFORM_KINDS = ['kernel', 'system']
const BUILT_IN_KINDS = ['built_in', 'standard']
const BUILT_ON_KINDS = ['form', 'booking', 'dashboard', 'portal']

interface SectionFacts {
  readonly kind?: unknown
  readonly kept_for?: unknown
  readonly platform_owned?: unknown
  readonly platformOwned?: unknown
  /** The table has a single record, which is shown as a page. */
  readonly one_page?: unknown
}

export function tableLaneOf(table: SectionFacts): TableSection {
  const kind = textOr(table.kind, '').trim() || 'table'
  const keptFor = textOr(table.kept_for, '').trim()
  if (keptFor === 'agent_output' || kind === 'agent_output') return 'agent_outputs'
  if (keptFor === 'choices' || kind === 'list') return 'lists'
  if (table.platform_owned || table.platformOwned || keptFor || PLATFORM_KINDS.includes(kind)) return 'platform_tables'
  if (BUILT_IN_KINDS.includes(kind)) return 'built_in'
  if (BUILT_ON_KINDS.includes(kind)) return 'built_on'
  if (kind === 'prompt_block') return 'prompt_blocks'
  return table.one_page || kind === 'one_page' ? 'one_page' : 'tables'
}

/** Whether the platform itself works with the table. People are not offered it for rows of their own. */
export const isSystemTable = (
  table: SectionFacts & { readonly is_kernel?: unknown; readonly kept_by_the_app?: unknown },
) => Boolean(table.is_kernel || table.kept_by_the_app) || tableLaneOf(table) === 'platform_tables'

/** The tables section by section. Within one they keep their order. */
export function tableCatalogue<Table extends SectionFacts>(tables: readonly Table[]) {
  const bySection = Map.groupBy(tables, tableLaneOf)
  return TABLE_SECTIONS.flatMap(({ section }) => (bySection.get(section) ?? []).map((table) => ({ section, table })))
}
