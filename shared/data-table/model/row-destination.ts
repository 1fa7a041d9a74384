import type { OpeningSettings } from './settings/opening-settings'

type Destinations<Row> = Pick<OpeningSettings<Row>, 'detail' | 'window' | 'rowClick'>

export const isDetailOn = <Row>({ detail }: Destinations<Row>): boolean => detail?.enabled !== false

export const isWindowOn = <Row>(settings: Destinations<Row>): boolean =>
  settings.window?.enabled !== false && (isDetailOn(settings) || settings.window !== undefined)

/** Where the table itself shows a row: in a window of its own, or in the details beside the table. */
export function opensInWindow<Row>(settings: Destinations<Row>): boolean {
  if (settings.rowClick === 'window') return true
  return settings.rowClick !== 'detail' && isWindowOn(settings) && settings.window?.openOnRowClick !== false
}
