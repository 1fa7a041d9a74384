/** Offers to save what was changed. */
export function UnsavedChanges() {
  return null
}
