// What is wrong with the tables that an applet declares, in words for whoever writes them.
import type { AppletSource } from '@quendal/applets/contract'
import { capitalize } from '@quendal/kit/capitalize'
import { normaliseName } from '@quendal/records-ui/typed-values/typed-names'
import { type DeclaredField, FIELD_TYPES, isChoice, makingOrder, type TableToMake, tablesToMake } from './declaration'
import { sampleRowsOf } from './sample-rows'

interface KnownTable {
  readonly name: string
  readonly table_id: string
  readonly organization_id: string
}

const FIELD_KEY = /^[a-z][a-z0-9_]*$/
const quoted = (words: string) => `"${words}"`

function choiceProblems(where: string, { options }: DeclaredField): string[] {
  if (options.length === 0) return [`${where} is a choice and lists no options`]
  const lower = options.filter((option) => /^[a-z]/.test(option.trim()))
  const [first] = lower
  if (first === undefined) return []
  return [
    `${where} lists ${lower.map(quoted).join(', ')} — a choice is the word she reads, so write each as she would (${quoted(capitalize(first.trim()))})`,
  ]
}

function linkProblems(
  where: string,
  { links: { alias, tableId } }: DeclaredField,
  ownAlias: string,
  sources: readonly AppletSource[],
  organizationId: string | undefined,
): string[] {
  if (alias === undefined) {
    return tableId === undefined ? [`${where} is a link and names no links_to.alias or links_to.table_id`] : []
  }
  if (alias === ownAlias) return [`${where} links to its own table`]
  const far = sources.find((source) => source.alias === alias)
  if (!far) return [`${where} links to source ${quoted(alias)}, which the record does not declare`]
  if ('entity' in far) {
    return [`${where} links to ${quoted(alias)}, platform records — use type entity_reference with links_to.entities`]
  }
  const isElsewhere = 'table_id' in far && organizationId !== undefined && far.organization_id !== organizationId
  return isElsewhere ? [`${where} links to ${quoted(alias)}, a table in another organization`] : []
}

function tableProblems(
  { alias, table }: TableToMake,
  sources: readonly AppletSource[],
  organizationId: string | undefined,
): string[] {
  const { name, fields, titleField, rows } = table
  const here = `new table ${quoted(name || alias)}`
  if (fields.length === 0) return [`${here} has no fields`]

  const keys = fields.map(({ key }) => key)
  const ofFields = fields.flatMap((field, index) => {
    const { key, label, type, links } = field
    const where = `${here}, field ${quoted(key)}`
    return [
      ...(FIELD_KEY.test(key) ? [] : [`${here}: field key ${quoted(key)} must be lower_snake_case`]),
      ...(keys.indexOf(key) < index ? [`${where} appears twice`] : []),
      ...(label.trim() ? [] : [`${where} has no label`]),
      ...(FIELD_TYPES.includes(type) ? [] : [`${where}: type ${quoted(type)} is not one of ${FIELD_TYPES.join(', ')}`]),
      ...(isChoice(field) ? choiceProblems(where, field) : []),
      ...(type === 'relation' ? linkProblems(where, field, alias, sources, organizationId) : []),
      ...(type === 'entity_reference' && links.entities.length === 0
        ? [`${where} is an entity reference and names no links_to.entities`]
        : []),
    ]
  })
  const ofTitle =
    titleField === undefined || keys.includes(titleField)
      ? []
      : [`${here}: title_field ${quoted(titleField)} is not one of its fields`]
  if (rows === undefined) return [...ofFields, ...ofTitle]
  if (!Array.isArray(rows)) return [...ofFields, ...ofTitle, `${here}: rows must be a list of rows`]
  const ofRows = sampleRowsOf(table).flatMap((row, index) =>
    Object.keys(row)
      .filter((key) => !keys.includes(key))
      .map((key) => `${here}, sample row ${index + 1}: ${quoted(key)} is not one of its fields`),
  )
  return [...ofFields, ...ofTitle, ...ofRows]
}

/** Every problem of every new table. An empty list says that they can be made. */
export function validateTableDeclarations(
  sources: readonly AppletSource[],
  known: readonly KnownTable[] = [],
  organizationId?: string,
): string[] {
  const tables = tablesToMake(sources)
  const problems = tables.flatMap((one, index) => {
    const { alias, table } = one
    const { name } = table
    const isSame = (other: string) => normaliseName(other) === normaliseName(name)
    const isTwice = tables.slice(0, index).some((other) => isSame(other.table.name))
    const there = known.find(
      (table) => isSame(table.name) && [undefined, table.organization_id].includes(organizationId),
    )
    const ofName = !name
      ? [`source ${quoted(alias)} declares a new table with no name`]
      : [
          ...(isTwice ? [`two new tables are both called ${quoted(name)}`] : []),
          ...(there
            ? [
                `new table ${quoted(name)}: she already has a table called ${quoted(name)} (table_id ${there.table_id}) — build on it instead`,
              ]
            : []),
        ]
    return [...ofName, ...tableProblems(one, sources, organizationId)]
  })
  if (problems.length > 0 || makingOrder(tables)) return problems
  return ['the new tables link to each other in a circle — one link must go']
}
