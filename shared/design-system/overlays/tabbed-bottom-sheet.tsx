/*
 * Shows a list of tabs in a bottom sheet and, once one is chosen, its page in place of the list. A
 * single selected id decides between the two: an id that belongs to a tab shows that tab, and
 * anything else shows the list. Rows, the back button and the tab's own content all change this
 * id, and opening the sheet sets it anew.
 */
import { BottomSheet, BottomSheetBody, BottomSheetHeader } from '@quendal/design-system/bottom-sheet'
import { isGiven } from '@quendal/design-system/children'
import { Button } from '@quendal/design-system/control-button'
import { drawIcon, type IconSource } from '@quendal/design-system/draw-icon'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import { type ReactNode, useRef, useState } from 'react'
import { flushSync } from 'react-dom'

interface SheetTabActions {
  showIndex(): void
  /**
   * An id that no tab has leads to the list.
   */
  show(id: string): void
}

export interface SheetTab {
  readonly id: string
  readonly label: string
  readonly icon?: IconSource
  /** Stands at the end of its row, such as a count. */
  readonly trailing?: ReactNode
  /**
   * A function is called during the sheet's render, so it must not call the actions right there,
   * but from a handler.
   */
  readonly content: ReactNode | ((actions: SheetTabActions) => ReactNode)
}

interface TabbedBottomSheetProps {
  open: boolean
  onOpenChange: (open: boolean) => void
  title?: string
  tabs: readonly SheetTab[]
  /** The tab that it opens on, instead of the list of all. */
  initialTabId?: string
}

/** The phone form of a panel with tabs: a list of them, and a page for each. */
export function TabbedBottomSheet({ open, onOpenChange, title, tabs, initialTabId }: TabbedBottomSheetProps) {
  // The initial value counts for the first render alone; the block below applies it at later
  // openings.
  const [selectedId, select] = useState(initialTabId)
  const [wasOpen, setWasOpen] = useState(open)
  // Setting state during render makes React render again before it shows anything, so the old tab
  // does not flash up. Noting `open` first makes the condition false next time, which ends the
  // loop. Just the opening resets the choice: a closing sheet keeps its page, and a new
  // `initialTabId` has no effect while it is open.
  if (open !== wasOpen) {
    setWasOpen(open)
    if (open) select(initialTabId)
  }
  // Looked up at each render, so a selected tab that drops out of `tabs` gives way to the list.
  const tab = tabs.find(({ id }) => id === selectedId)
  const showIndex = () => select(undefined)
  // Null while a tab's page is shown, as the list is not rendered then.
  const list = useRef<HTMLUListElement>(null)

  function goBack(): void {
    // The list must be in the document before its buttons can be sought, hence the synchronous
    // render. `tab` is still the one from before it: for the second of two tabs the index is 1,
    // which picks the second button. This needs exactly one button in each row, in the order of
    // `tabs`.
    flushSync(showIndex)
    // The button has gone with the keyboard on it.
    focusInPlace(tab && list.current?.querySelectorAll('button')[tabs.indexOf(tab)])
  }

  return (
    <BottomSheet open={open} onOpenChange={onOpenChange} title={title} size="full">
      <div className="orvek-mobile-sheet flex min-h-0 flex-1 flex-col" data-tabbed-sheet-pages={tab ? 'tab' : 'index'}>
        {(tab || title) && <BottomSheetHeader title={tab?.label ?? title} showBack={Boolean(tab)} onBack={goBack} />}
        {tab ? (
          <section
            aria-label={tab.label}
            className="min-h-0 flex-1 overflow-y-auto overscroll-contain pb-[env(safe-area-inset-bottom)]"
          >
            {typeof tab.content === 'function' ? tab.content({ showIndex, show: select }) : tab.content}
          </section>
        ) : (
          <BottomSheetBody>
            <ul ref={list} className="divide-y divide-(--orvek-sheet-divider)">
              {tabs.map(({ id, label, icon, trailing }) => (
                <li key={id}>
                  <Button
                    variant="quiet"
                    placement="row"
                    data-row-size="sheet"
                    icon={
                      isGiven(icon as ReactNode) && (
                        <span className="text-muted-foreground">{drawIcon(icon, { className: 'size-5' })}</span>
                      )
                    }
                    iconEnd={<ChevronRightGlyph />}
                    onClick={() => select(id)}
                  >
                    {label}
                    {isGiven(trailing) && <span className="shrink-0 text-muted-foreground">{trailing}</span>}
                  </Button>
                </li>
              ))}
            </ul>
          </BottomSheetBody>
        )}
      </div>
    </BottomSheet>
  )
}
