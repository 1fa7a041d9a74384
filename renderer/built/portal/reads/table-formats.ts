import { recordsOf, type Stored, textOr } from '@quendal/data/stored-values'
import { isUuid } from '@quendal/kit/format'
import { chosenKeys } from '@quendal/records/values'
import type { TableFormats } from './portal-table'

/** The labels of a field's choices. A choice that is gone has none, and its id says nothing. */
function choiceText({ public_choices }: Stored, value: unknown): string | undefined {
  const choices = recordsOf(public_choices)
  const labelOf = (key: string) => textOr(choices.find((one) => one.key === key)?.label, isUuid(key) ? '' : key)
  const labels = chosenKeys(value).map(labelOf).filter(Boolean)
  return labels.join(', ') || undefined
}

/** How the organization's own lists show a field. It loads apart, since only portals need it. */
export async function loadTableFormats(): Promise<TableFormats> {
  const [{ formatForField }, { specialValueText }] = await Promise.all([
    import('@quendal/records-ui/values/looks'),
    import('@quendal/records-ui/values/special-text'),
  ])
  return {
    formatOf(field) {
      const format = formatForField(field)
      const unit = textOr(field.unit, '').trim()
      return format?.id === 'number' && unit
        ? { ...format, options: { suffix: ` ${unit}`, ...format.options } }
        : format
    },
    textOf(field, value) {
      if (typeof value === 'boolean') return value ? 'Yes' : 'No'
      return field.type === 'list' ? choiceText(field, value) : specialValueText(field, value)
    },
  }
}
