/*
 * Reads ratio texts and derives from the number their label, their hint and their group in a list.
 * `ratioOf` decides for all of them what counts as a ratio.
 */
import type { OptionGroup } from '@quendal/design-system/option-combobox'
import { fieldLabel } from '@quendal/kit/format/labels'

const COMMON = ['1:1', '16:9', '9:16', '4:3', '3:4']

/** With more ratios than these, the less common ones are folded. */
const MOST_UNFOLDED = 6

/** The width for a height of 1; nothing for a word such as "auto". */
export function ratioOf(value: string): number | undefined {
  const [, width, height] = /^\s*(\d*\.?\d+)\s*[:/x]\s*(\d*\.?\d+)\s*$/i.exec(value) ?? []
  // No match gives NaN, "0:9" gives 0 and "9:0" gives Infinity; the next line turns all three into
  // undefined.
  const ratio = Number(width) / Number(height)
  return ratio > 0 && Number.isFinite(ratio) ? ratio : undefined
}

/** Equal for two spellings of one ratio. */
const keyOf = (value: string) => ratioOf(value)?.toPrecision(9)

export const ratioLabel = (value: string): string => (ratioOf(value) === undefined ? fieldLabel(value) : value)

export function ratioHint(value: string): string | undefined {
  const ratio = ratioOf(value)
  if (ratio === undefined) return undefined
  return ratio === 1 ? 'Square' : ratio > 1 ? 'Landscape' : 'Portrait'
}

export function ratioGroups(options: readonly string[]): OptionGroup[] {
  const words = options.filter((option) => ratioOf(option) === undefined)
  const ratios = options.filter((option) => ratioOf(option) !== undefined)
  // Follows the order of `COMMON` but keeps the caller's spelling. A common ratio that isn't
  // offered yields an empty array, which `flatMap` drops.
  const common = COMMON.flatMap((ratio) => ratios.find((option) => keyOf(option) === keyOf(ratio)) ?? [])
  const rest = ratios
    .filter((option) => !common.includes(option))
    .sort((one, other) => (ratioOf(other) ?? 0) - (ratioOf(one) ?? 0))
  // Words don't count: six ratios and "auto" stay unfolded, seven ratios fold.
  const folds = ratios.length > MOST_UNFOLDED
  return [
    { options: words },
    { options: folds ? common : [...common, ...rest] },
    { heading: 'More ratios', options: folds ? rest : [], collapsed: true },
  ].filter(({ options: found }) => found.length > 0)
}
