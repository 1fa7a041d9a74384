import type { KpiTable } from '../../site-data/kpi-board'

/** Whether the table's weeks can be compared. */
export const isWeekly = ({ weeks }: Pick<KpiTable, 'weeks'>): boolean => weeks.length > 1

const WEEKS = ['7w', '6w', '5w', '4w', '3w', '2w', 'Last', 'This']

/** A row for each of the last eight weeks, with the count of every table. A table's last count is that of this week. */
export const weekRows = (tables: readonly Pick<KpiTable, 'id' | 'weeks'>[]): Record<string, string | number>[] =>
  WEEKS.map((week, position) => ({
    ...Object.fromEntries(tables.map(({ id, weeks }) => [id, weeks.at(position - WEEKS.length) ?? 0])),
    week,
  }))
