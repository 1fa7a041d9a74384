import { recordOf, type Stored, textOr } from '@quendal/data/stored-values'
import { caselessCollator, displayId } from '@quendal/kit/format'
import { formatDateTime } from '@quendal/kit/format-time'
import { nameAsSeen } from '@quendal/kit/name-as-seen'
import { TABLE_SECTIONS, type TableSection, tableSection } from '@quendal/records'

/** A table that the person can reach, as the store lists it. It may hold more members than are named here. */
export interface HomeTable {
  readonly table_id: string
  readonly table_name: string
  readonly organization_id: string
  readonly organization_name: string
  readonly [member: string]: unknown
}

export interface TableEntry {
  readonly table: HomeTable
  readonly id: string
  readonly label: string
  /** It holds the choices of a column. */
  readonly isList: boolean
  readonly section: TableSection
  /** The section's heading. */
  readonly group: string
}

const text = (table: HomeTable, member: string) => textOr(table[member], '').trim()

const isPlatformOwned = (table: HomeTable) => table.platform_owned === true || table.kept_by_the_app === true

export function isChoiceList(table: HomeTable): boolean {
  if (text(table, 'kept_for')) return table.kept_for === 'choices'
  return table.kind === 'list' && isPlatformOwned(table)
}

export const tableSectionOf = (table: HomeTable): TableSection =>
  tableSection({
    kind: table.kind,
    kept_for: table.kept_for,
    platform_owned:
      isPlatformOwned(table) || text(table, 'work_kind') !== '' || text(table, 'slug').startsWith('records_ui_'),
  })

const SHORT_DATE = { month: 'short', day: 'numeric', year: 'numeric' } as const
const dateOf = (value: unknown) => formatDateTime(value, SHORT_DATE, '')

/** A list is called by its column, whose table may be among the others. */
function listLabel(table: HomeTable, tables: readonly HomeTable[]): string {
  const name = table.table_name
  if (!Object.hasOwn(table, 'used_in_table_id')) return name
  const base = name.replace(/\s+choices$/i, '')
  const usedIn = text(table, 'used_in_table_id')
  if (!usedIn || usedIn === table.table_id) {
    return [`${base} — no column`, dateOf(table.created_at)].filter(Boolean).join(' · ')
  }
  const owner = tables.find(({ table_id }) => table_id === usedIn)
  return owner ? `${base} — ${owner.table_name}` : name
}

const placeOf = (sought: TableSection) => TABLE_SECTIONS.findIndex(({ section }) => section === sought)

/** The tables as they are offered: section by section, each under a label of its own. */
export function tableEntries(tables: readonly HomeTable[]): { readonly entries: readonly TableEntry[] } {
  const sorted = tables
    .map((table): TableEntry => {
      const [section, isList] = [tableSectionOf(table), isChoiceList(table)]
      const label = isList ? listLabel(table, tables) : table.table_name
      const group = TABLE_SECTIONS[placeOf(section)]?.label ?? ''
      return { table, id: table.table_id, label, isList, section, group }
    })
    .sort(
      (one, other) => placeOf(one.section) - placeOf(other.section) || caselessCollator.compare(one.label, other.label),
    )
  const taken = new Set<string>()
  const entries = sorted.map((entry) => {
    let { label } = entry
    // Somebody may have called a table "Orders (2)".
    for (let count = 2; taken.has(nameAsSeen(label)); count++) label = `${entry.label} (${count})`
    taken.add(nameAsSeen(label))
    return { ...entry, label }
  })
  return { entries }
}

const keyOf = ({ organization_id, table_name }: HomeTable) => `${organization_id}|${table_name.trim().toLowerCase()}`

/** For tables of one organization that share a name, by id: who made each and when it changed. */
export function sharedNameDetails(tables: readonly HomeTable[]): ReadonlyMap<string, string> {
  const details = new Map<string, string>()
  for (const namesakes of Map.groupBy(tables, keyOf).values()) {
    if (namesakes.length < 2) continue
    const lines = namesakes.map((table) => {
      const [maker, changed] = [text(table, 'created_by_name'), dateOf(table.updated_at)]
      return [maker && `by ${maker}`, changed && `changed ${changed}`].filter(Boolean).join(' · ')
    })
    namesakes.forEach(({ table_id }, index) => {
      const line = lines[index] ?? ''
      const isShared = lines.indexOf(line) !== lines.lastIndexOf(line)
      const detail = isShared ? [line, `#${displayId(table_id, 'short')}`].filter(Boolean).join(' · ') : line
      if (detail) details.set(table_id, detail)
    })
  }
  return details
}

export const homeTablesOf = (answer: unknown): HomeTable[] => {
  const { tables } = recordOf(answer)
  return (Array.isArray(tables) ? tables : []).map(recordOf).flatMap((table: Stored) => {
    const id = textOr(table.table_id, '')
    // A table that is being copied has no rows to choose from yet.
    if (!id || table.kind === 'copying') return []
    return {
      ...table,
      table_id: id,
      table_name: textOr(table.table_name, '') || 'A table',
      organization_id: textOr(table.organization_id, ''),
      organization_name: textOr(table.organization_name, ''),
    }
  })
}
