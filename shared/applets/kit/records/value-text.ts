// What the rows of a source say, in words.
import { formatFieldValue } from '@quendal/design-system/value-formats'
import { ownValue } from '@quendal/kit/own-value'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import type { ColumnChoice } from '@quendal/records/data-port/columns'
import { linksOf } from '@quendal/records/values'
import type { AppletColumn, LabelledLink } from '../../contract'

export const UNTITLED = 'Untitled'

export type RowValues = Readonly<Record<string, unknown>>
type TextColumn = Pick<AppletColumn, 'type' | 'choices' | 'formerChoices' | 'format'>

export const itemsOf = (value: unknown): readonly unknown[] => [value ?? []].flat()

/** The links in a field, with the names that they were read with. */
export const labelledLinksOf = (value: unknown): LabelledLink[] =>
  itemsOf(value).flatMap((item) =>
    linksOf(item).map((link) => ({ ...link, label: textFieldOf(item, 'label') || null })),
  )

const isLink = (value: unknown) => isRecord(value) && typeof value.id === 'string' && 'label' in value

const PLAIN: TextColumn = { type: 'text' }

function itemText(value: unknown, { type, choices, formerChoices, format }: TextColumn): string {
  if (isLink(value)) return textFieldOf(value, 'label') || UNTITLED
  if (typeof value === 'boolean') return value ? 'Yes' : 'No'
  const isHeld = (choice: ColumnChoice) => choice.value === value
  const choice = choices?.find(isHeld) ?? formerChoices?.find(isHeld)
  return choice?.label ?? formatFieldValue(value, format, type).text
}

/** The value of a field as people read it, on one line. */
export const valueText = (value: unknown, column: TextColumn = PLAIN): string =>
  itemsOf(value)
    .map((item) => itemText(item, column))
    .filter(Boolean)
    .join(', ')

export const rowTitleOf = (row: RowValues, titleColumn: AppletColumn | undefined): string =>
  (titleColumn && valueText(ownValue(row, titleColumn.key), titleColumn)) || UNTITLED
