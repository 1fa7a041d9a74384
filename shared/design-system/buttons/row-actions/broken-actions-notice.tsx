/*
 * Draws a disabled warning button where a row's actions would stand. After mounting it also warns
 * in the console, at most once for as long as the shared flag lives.
 */
import { Button } from '@quendal/design-system/button'
import { TriangleAlertGlyph } from '@quendal/icons/glyphs'
import { globalSlot } from '@quendal/kit/global-slot'
import { useEffect } from 'react'

const WARNING =
  "[OrvekDataTable] Table rowActions must return icon action descriptors. When the actions are drawn content, put them into a column with customActions. The actions cell shows a warning instead of the row's actions."

const LABEL = 'Row actions unavailable'

/** Stands for actions of a form that the table doesn't know. */
export function BrokenActionsNotice() {
  useEffect(() => {
    const told = globalSlot('quendal.design-system.broken-row-actions', () => ({ yet: false }))
    // The flag sits on an object from a global slot and not in component state, so the notices of
    // many rows can share one warning.
    if (!told.yet) console.warn(WARNING)
    told.yet = true
  }, [])
  return (
    <Button
      type="button"
      variant="ghost"
      size="icon"
      disabled
      aria-label={LABEL}
      title={`${LABEL}: this table's actions use an older format.`}
      data-orvek-table-actions-contract-broken=""
    >
      <TriangleAlertGlyph aria-hidden />
    </Button>
  )
}
