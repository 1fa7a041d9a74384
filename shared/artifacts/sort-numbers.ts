import { momentsInColumn } from '@quendal/design-system/written-dates'
import { parseColumnNumbers } from '@quendal/rich-content/figures/table-chart'

/** The numbers by which the cells of a column are sorted, which are the moments of dates; none for other texts. */
export const sortNumbers = (texts: readonly string[]): readonly (number | null)[] =>
  momentsInColumn(texts) ?? parseColumnNumbers(texts)
