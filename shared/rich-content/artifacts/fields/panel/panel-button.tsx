import { BottomSheet, BottomSheetBody } from '@quendal/design-system/bottom-sheet'
import { KEEP_EVENTS_INSIDE } from '@quendal/design-system/layers/keep-events-inside'
import { Popover, PopoverAnchor, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { useIsMobile } from '@quendal/kit/media-query'
import { type KeyboardEvent, useEffect, useRef, useState } from 'react'
import { useBlockMenuRow } from '../../../blocks/menu/scope'
import { handleUndoRedoKey, useBlockEditHistory } from '../edit-history'
import { ControlsAnchor, ControlsButton, controlsMenuRow } from '../trigger'
import type { BlockControlsModel } from '../use-block-controls'
import { BlockInspector } from './inspector'
import { scrollAreaOf } from './scroll-area'

export interface BlockControlsPanelButtonProps {
  controls: BlockControlsModel | null | undefined
  /** Names the panel. */
  title?: string
  /** The button that stood here before was pressed already. */
  openOnMount?: boolean
  /** The button that stood here before had the keyboard. */
  focusOnMount?: boolean
  /** The panel is opened by a menu. */
  anchorOnly?: boolean
  inline?: boolean
}

/** With less room than this below the button it is brought to the middle first. */
const MIN_ROOM_PX = 320
/** The panel's width, which a smaller window narrows, and the room that stays free beside it. */
const [WIDTH_REM, MARGIN_REM] = [26, 1]

/** How far the panel would reach out of the page. It stays where it opens, and so nothing else would bring it back. */
function hiddenWidth({ left, right }: DOMRect): number {
  const { fontSize, direction } = getComputedStyle(document.documentElement)
  const rem = Number.parseFloat(fontSize)
  const room = window.innerWidth - MARGIN_REM * rem
  const width = Math.min(WIDTH_REM * rem, room - MARGIN_REM * rem)
  return Math.max(0, direction === 'rtl' ? left + width - room : width + MARGIN_REM * rem - right)
}

/** Where the panel opens: below the button, unless a page that can't scroll further has no room there. */
function sideOf(trigger: Element, scrollArea: Element | undefined): 'top' | 'bottom' {
  const { top = 0, bottom = window.innerHeight } = scrollArea?.getBoundingClientRect() ?? {}
  const box = trigger.getBoundingClientRect()
  const [above, below] = [box.top - Math.max(top, 0), Math.min(bottom, window.innerHeight) - box.bottom]
  return below < MIN_ROOM_PX && below < above ? 'top' : 'bottom'
}

const MENUS = '[data-control-move-menu], [data-slot="dropdown-menu-content"]'

export function BlockControlsPanelButton({ controls, ...props }: BlockControlsPanelButtonProps) {
  return controls ? <PanelButton controls={controls} {...props} /> : null
}

function PanelButton(props: BlockControlsPanelButtonProps & { controls: BlockControlsModel }) {
  const { controls, title = 'Controls', openOnMount, focusOnMount, anchorOnly = false, inline = false } = props
  const isPhone = useIsMobile()
  const [isOpen, setOpen] = useState(false)
  const [scrollArea, setScrollArea] = useState<HTMLElement>()
  const [side, setSide] = useState<'top' | 'bottom'>('bottom')
  const [shift, setShift] = useState(0)
  const trigger = useRef<HTMLElement>(null)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const history = useBlockEditHistory()

  function prepare(): void {
    if (isPhone || !trigger.current) return
    const area = scrollAreaOf(trigger.current)
    setScrollArea(area)
    const box = trigger.current.getBoundingClientRect()
    setShift(hiddenWidth(box))
    if (box.bottom > window.innerHeight - MIN_ROOM_PX) trigger.current.scrollIntoView({ block: 'center' })
    setSide(sideOf(trigger.current, area))
  }
  function openSoon(): void {
    clearTimeout(timer.current)
    timer.current = setTimeout(() => {
      prepare()
      setOpen(true)
    })
  }
  useBlockMenuRow(controlsMenuRow({ run: openSoon }))
  // biome-ignore lint/correctness/useExhaustiveDependencies: this is about the first draw alone.
  useEffect(() => {
    if (focusOnMount) trigger.current?.focus()
    if (openOnMount) openSoon()
    return () => clearTimeout(timer.current)
  }, [])

  const keepInside = {
    ...KEEP_EVENTS_INSIDE,
    onKeyDown(event: KeyboardEvent) {
      KEEP_EVENTS_INSIDE.onKeyDown(event)
      if (!handleUndoRedoKey(event, history)) return
      event.preventDefault()
      event.stopPropagation()
    },
  }

  if (isPhone) {
    return (
      <>
        {anchorOnly ? (
          <ControlsAnchor inline={inline} ref={trigger} />
        ) : (
          <ControlsButton
            ref={trigger as React.Ref<HTMLButtonElement>}
            aria-haspopup="dialog"
            aria-expanded={isOpen}
            onClick={() => setOpen(true)}
          />
        )}
        {/* Around all of the sheet: its frame has the keyboard at first. */}
        <div className="contents" {...keepInside}>
          <BottomSheet open={isOpen} onOpenChange={setOpen} title={title} surface="solid">
            <BottomSheetBody>
              <div data-block-controls-sheet="" className="p-4">
                <BlockInspector controls={controls} />
              </div>
            </BottomSheetBody>
          </BottomSheet>
        </div>
      </>
    )
  }
  return (
    <Popover
      open={isOpen}
      onOpenChange={(open) => {
        if (open) prepare()
        setOpen(open)
      }}
    >
      {anchorOnly ? (
        <PopoverAnchor asChild>
          <ControlsAnchor inline={inline} ref={trigger} />
        </PopoverAnchor>
      ) : (
        <PopoverTrigger asChild>
          <ControlsButton ref={trigger as React.Ref<HTMLButtonElement>} />
        </PopoverTrigger>
      )}
      <PopoverContent
        align="end"
        alignOffset={-shift}
        side={side}
        avoidCollisions={false}
        collisionBoundary={scrollArea}
        width="xl"
        padding="md"
        surface="solid"
        aria-label={title}
        data-block-controls-panel=""
        data-collision-boundary={scrollArea ? 'scroll-area' : undefined}
        onOpenAutoFocus={(event) => {
          event.preventDefault()
          if (event.currentTarget instanceof HTMLElement) event.currentTarget.focus({ preventScroll: true })
        }}
        onInteractOutside={(event) => {
          if (event.target instanceof Element && event.target.closest(MENUS)) event.preventDefault()
        }}
        {...keepInside}
      >
        <BlockInspector controls={controls} />
      </PopoverContent>
    </Popover>
  )
}
