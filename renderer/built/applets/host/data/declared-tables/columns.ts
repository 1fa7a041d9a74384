import type { AppletColumn } from '@quendal/applets/contract'
import { type DeclaredField, type DeclaredTable, isChoice, titleFieldOf } from './declaration'

function linksOf({ type, links }: DeclaredField): Pick<AppletColumn, 'linksTo' | 'linksToSource'> {
  if (type === 'entity_reference') return { linksTo: links.entities }
  const target = links.tableId ?? links.alias
  if (type !== 'relation' || target === undefined) return {}
  return { linksTo: target, ...(links.alias !== undefined && { linksToSource: links.alias }) }
}

export function columnsOfDeclaredTable(table: DeclaredTable): AppletColumn[] {
  const title = titleFieldOf(table)
  return table.fields.map((field) => {
    const { key, label, type, options } = field
    const isTitle = key === title
    return {
      key,
      label,
      type,
      origin: 'custom',
      required: field.required ?? isTitle,
      multi: field.multi || type === 'multi_select',
      ...(isTitle && { title: true }),
      ...(isChoice(field) && options.length > 0 && { choices: options.map((value) => ({ value, label: value })) }),
      ...linksOf(field),
      readOnly: false,
    }
  })
}
