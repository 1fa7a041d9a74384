export interface SelectionSettings<Row> {
  readonly selectedIds: readonly string[]
  onSelectedIdsChange(ids: readonly string[]): void
  isRowSelectable?(row: Row): boolean
  /** The row's own id when absent. */
  getSelectionId?(row: Row): string
  /** "row" when absent. */
  readonly noun?: string
  readonly rowAriaLabel?: string
  /** Another one forgets where a range began, and the rows that are out of view. */
  readonly scopeKey?: string
  /** Where present, the host says whether all rows that match are selected, also those that never came. */
  readonly allMatching?: boolean
  onAllMatchingChange?(isOn: boolean): void
  /** False never offers it. */
  readonly selectAllMatching?: false | (() => unknown)
}
