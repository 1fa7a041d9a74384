import {
  type DateColumn,
  dayLocaleAmong,
  readDateColumn,
  type TypedDateOptions,
} from '@quendal/design-system/written-dates'
import { columnsToAsk, type Rows } from './typed-number'

/** The dates of one column. Where that leaves their order of day and month open, the columns beside it tell. */
export const readDatesInRows = (rows: Rows, header: string, options: TypedDateOptions = {}): DateColumn =>
  readDateColumn(
    rows.map((row) => row[header] ?? ''),
    { ...options, inDoubt: dayLocaleAmong(columnsToAsk(rows)) },
  )
