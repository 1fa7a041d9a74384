/** The row that is open: in its window, beside the table, or as the record that isn't there. */
export function OpenRecord() {
  return null
}
