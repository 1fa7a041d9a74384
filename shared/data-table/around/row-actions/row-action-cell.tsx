import type { RecordControls } from '@quendal/design-system/table-contexts'

/** What stands at the end of a row: its copies, its actions and its doors. */
export function RowActionStrip<Row>(_props: { row: Row; rowId: string; controls: RecordControls }) {
  return null
}
