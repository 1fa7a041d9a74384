/*
 * Shows a card in a bottom sheet whose code is fetched on demand. `PeekSheet` adds a trigger and
 * joins it to the open state, while `PeekSheetBody` takes that state from its owner and mounts
 * nothing before the first opening. `OpenedSheet` then waits for the loaded component, measures
 * the card and picks a short or a tall sheet.
 */
import { type SheetMeasure, useShortSheet } from '@quendal/design-system/bottom-sheet/use-short-sheet'
import { AtRestSlot } from '@quendal/design-system/button/at-rest-slot'
import { createDeferredLoader } from '@quendal/design-system/deferred-face/loader'
import { useFaceState } from '@quendal/design-system/deferred-face/use-face-state'
import { type OpenStateProps, useOpenState } from '@quendal/design-system/layers/use-open-state'
import { type ReactElement, useMemo, useState } from 'react'
import { PeekSheetContext, type PeekSheetFooter } from '../card/contexts'
import { PEEK_LABEL, type PeekSurfaceProps } from './presentation'

const SHEET_CODE = {
  name: 'bottom-sheet',
  loader: createDeferredLoader(() => import('@quendal/design-system/bottom-sheet/bottom-sheet')),
}

/**
 * The first child of the scroller has the full height of the content, while the scroller itself
 * may be cut to the room it gets.
 */
const scrolledIn = (column: HTMLElement) => column.querySelector<HTMLElement>('[data-orvek-peek-scroller] > *')

const measureWith = (footer: PeekSheetFooter): SheetMeasure<HTMLElement> => ({
  watch: scrolledIn,
  // With content 300px high and a pinned footer of 60px the result is 360; for a footer that is
  // not pinned it is 300. A card without a scroller is measured by the column's own scroll height.
  natural(column) {
    const pinned = footer === 'pinned' ? column.querySelector<HTMLElement>('[data-orvek-peek-footer]') : null
    return (scrolledIn(column)?.offsetHeight ?? column.scrollHeight) + (pinned?.offsetHeight ?? 0)
  },
})

interface PeekSheetBodyProps extends Omit<PeekSurfaceProps, 'presentation'> {
  open: boolean
  onOpenChange(open: boolean): void
}

/** The bottom sheet around a card. Its code comes with the first opening; when it cannot, the sheet closes again. */
export function PeekSheetBody(props: PeekSheetBodyProps) {
  const [wasOpened, setWasOpened] = useState(props.open)
  // Setting state during the render makes React start again at once, so the first opening does not
  // paint an empty step. The flag never goes back, which keeps the sheet mounted after closing and
  // lets it receive `open` as false.
  if (props.open && !wasOpened) setWasOpened(true)
  return wasOpened ? <OpenedSheet {...props} /> : null
}

function OpenedSheet({
  open,
  onOpenChange,
  label = PEEK_LABEL,
  sheetFooter: footer = 'pinned',
  children,
}: PeekSheetBodyProps) {
  const BottomSheet = useFaceState(SHEET_CODE, { open, onOpenChange }).eager?.BottomSheet
  // Kept in state and not in a ref, because the column appears only after the code has loaded, and
  // its arrival must cause a render that passes it to the measuring hook.
  const [column, setColumn] = useState<HTMLElement | null>(null)
  const isShort = useShortSheet(open, column, measureWith(footer), footer)
  // The same object is kept while the footer stays the same, so that readers of the context are
  // not rendered again for nothing.
  const sheet = useMemo(() => ({ footer }), [footer])
  if (!BottomSheet) return null
  return (
    <BottomSheet
      open={open}
      onOpenChange={onOpenChange}
      title={label}
      surface="solid"
      fit={isShort}
      contentClassName={isShort ? undefined : 'min-h-[70dvh]'}
    >
      <div ref={setColumn} className="flex min-h-0 flex-auto flex-col">
        <PeekSheetContext value={sheet}>{children}</PeekSheetContext>
      </div>
    </BottomSheet>
  )
}

/**
 * Runs at pointer down, ahead of the click that opens, so the download gets a head start.
 */
function warmSheet(): void {
  SHEET_CODE.loader.load().catch(() => {
    // The opening loads again, and tells of a failure.
  })
}

interface PeekSheetProps extends Omit<PeekSurfaceProps, 'presentation'>, Omit<OpenStateProps, 'defaultOpen'> {
  trigger?: ReactElement
}

export function PeekSheet({ trigger, open: given, onOpenChange, ...props }: PeekSheetProps) {
  const [open, setOpen] = useOpenState({ open: given, onOpenChange })
  return (
    <>
      <AtRestSlot onPointerDown={warmSheet} onClick={() => setOpen(true)}>
        {trigger}
      </AtRestSlot>
      <PeekSheetBody {...props} open={open} onOpenChange={setOpen} />
    </>
  )
}
