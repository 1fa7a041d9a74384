import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { keepNoticesAbove } from '@quendal/design-system/notice-cards/room-below-notices'
import { CheckGlyph, XGlyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'

interface UnsavedChangesBarProps {
  changeCount: number
  saving: boolean
  onSave(): void
  onCancel(): void
  className?: string
}

/** Stays at the bottom of the window while changes wait, above what the page itself has there, such as "Offline". */
export function UnsavedChangesBar({ changeCount, saving, onSave, onCancel, className }: UnsavedChangesBarProps) {
  if (changeCount <= 0) return null
  return (
    <>
      {/* The room of the bar, so that it covers no last row. */}
      <div aria-hidden className="h-16 shrink-0 print:hidden" />
      <div
        ref={keepNoticesAbove}
        data-orvek-unsaved-changes=""
        className="pointer-events-none fixed inset-x-0 bottom-[var(--covered-bottom,0px)] z-40 flex justify-center px-4 pb-[calc(1.5rem+env(safe-area-inset-bottom))] print:hidden"
      >
        <section
          aria-label="Unsaved changes"
          className={cn(
            'pointer-events-auto flex min-w-0 items-center gap-2 rounded-full border bg-popover py-1.5 ps-4 pe-1.5 shadow-lg',
            className,
          )}
        >
          <span role="status" className="min-w-0 truncate text-callout tabular-nums">
            {formatCount(changeCount)} unsaved change{changeCount === 1 ? '' : 's'}
          </span>
          <Button
            variant="outline"
            icon={<XGlyph />}
            disabled={saving}
            className="border-destructive border-dashed"
            onClick={onCancel}
          >
            Cancel
          </Button>
          <Button variant="primary" icon={<CheckGlyph />} disabled={saving} busy={saving} onClick={onSave}>
            Save
          </Button>
        </section>
      </div>
    </>
  )
}
