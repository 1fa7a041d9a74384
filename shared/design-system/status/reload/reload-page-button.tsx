import { Button } from '@quendal/design-system/button'
import { RefreshCwGlyph } from '@quendal/icons/glyphs'

export const RELOAD_PAGE_LABEL = 'Reload page'
/** Says why a reload helps when a part of the page did not load. */
export const CODE_LOAD_FAILURE_LINE = 'Reload to get it back.'

/** The button looks busy until the page is gone, or for this long. */
const BUSY_MS = 4000

function reloadPage(): Promise<void> {
  window.location.reload()
  return new Promise((resolve) => setTimeout(resolve, BUSY_MS))
}

export function ReloadPageButton({ className }: { className?: string }) {
  return (
    <Button
      type="button"
      variant="outline"
      size={className ? 'sm' : 'compact'}
      className={className}
      onClick={reloadPage}
    >
      <RefreshCwGlyph className="size-3.5" /> {RELOAD_PAGE_LABEL}
    </Button>
  )
}
