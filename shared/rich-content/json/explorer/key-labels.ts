import { ownValue } from '@quendal/kit/own-value'
import { shortened } from '@quendal/kit/whole-characters'
import { cellText, isNested } from '../panes/cells'
import { isJsonObject } from '../viewer/tables'
import { itemOfKey, valueAtPath } from './paths'

/** The fields of a list's items by which they can be told apart. */
export function listLabelKeys(value: unknown): string[] {
  const first = Array.isArray(value) ? value[0] : undefined
  if (!isJsonObject(first)) return []
  return Object.keys(first).filter((key) => key !== '' && !isNested(first[key]))
}

const LONGEST_LABEL = 60

/** "0 · Alice" for an item whose list is labelled by a field, else the key itself. */
export function keyChipLabel(key: string, value: unknown, labelKey: string | undefined): string {
  const item = itemOfKey(key)
  if (labelKey === undefined || item === undefined || !Array.isArray(value) || !isJsonObject(value[item])) return key
  const label = ownValue(value[item], labelKey)
  if (label === null || label === undefined || isNested(label)) return key
  return `${item} · ${shortened(cellText(label), LONGEST_LABEL)}`
}

/** The value whose keys the row offers. */
export const valueAboveRow = (root: unknown, keys: readonly string[], row: number): unknown =>
  valueAtPath(root, keys.slice(0, row))

/** The last row that lists items with fields. */
export function deepestLabelledList(root: unknown, keys: readonly string[]): { row: number; labels: string[] } | null {
  for (let row = keys.length - 1; row >= 0; row--) {
    const labels = listLabelKeys(valueAboveRow(root, keys, row))
    if (labels.length > 0) return { row, labels }
  }
  return null
}
