import type { CellAddress } from '@quendal/data-table/rules/cells/cell-patch'
import { useTable } from '@quendal/data-table/table/core/table-model'
import { focusedElement } from '@quendal/design-system/focus/focus-moves'
import { isInsideFloatingLayer } from '@quendal/design-system/layers/outside-presses'
import { globalSlot } from '@quendal/kit/global-slot'
import { isImeKey, isTabKey } from '@quendal/kit/keys'
import {
  type ClipboardEvent,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useRef,
} from 'react'
import { cellKeyAction } from './cell-key-action'
import { isUnderLayer } from './covered'
import { cellAround, isForControl, isForField } from './event-place'
import type { EndDirection, GridController } from './grid-controller'
import { SelectedCellWords } from './selected-cell-words'
import { TypeCatcher } from './type-catcher'
import type { CellGrid } from './use-cell-grid'
import { useDragSelection } from './use-drag-selection'

/** The grid that got a selection last takes what is pasted onto the page. */
const activeGrid = () => globalSlot('quendal.data-table.active-grid', (): { surface?: object } => ({}))

/** Parts of the table that work on the selection, and so keep it. */
const KEEPS_SELECTION = '[data-orvek-table-toolbar], [data-orvek-table-spreadsheet], [data-orvek-unsaved-changes]'

const FIELD_ENDS: Readonly<Record<string, EndDirection>> = { Enter: 'down', Escape: 'stay' }

/** A field that a host draws into a cell may close by such a key, and then leaves the keyboard nowhere. */
function leaveHostField(grid: CellGrid, event: KeyboardEvent<HTMLElement>) {
  const { target, shiftKey, altKey } = event
  const isTab = isTabKey(event)
  const direction = isTab ? (shiftKey ? 'left' : 'right') : FIELD_ENDS[event.key]
  const address = grid.controller.range?.focus
  const isOwn = target instanceof Element && target.closest('[data-orvek-cell-editor]') !== null
  if (!direction || !address || isOwn || isImeKey(event) || !isForField(target)) return
  if (event.key === 'Enter' && (shiftKey || altKey)) return
  setTimeout(() => {
    if (!focusedElement()) grid.endEdit(direction, address, 'keyboard')
  })
}

interface GridSurfaceProps {
  frame: RefObject<HTMLDivElement | null>
  reveal(address: CellAddress): void
  children: ReactNode
}

const keysOf = (controller: GridController, event: KeyboardEvent<HTMLElement>) => {
  const { currentTarget, target } = event
  const action = cellKeyAction(event, getComputedStyle(currentTarget).direction === 'rtl')
  if (!action) return
  const from = cellAround(target)
  // A button in a cell keeps the keys that press it.
  if (isForControl(target) && action.kind !== 'move' && action.kind !== 'extend') return
  switch (action.kind) {
    case 'move':
      // Without a selection, Tab leads out of the grid.
      if (event.key === 'Tab' && !controller.range) return
      controller.move(action.move, from)
      break
    case 'extend':
      controller.extend(action.move, from)
      break
    case 'selectAll':
      controller.selectAll()
      break
    case 'selectRow':
      controller.selectRow()
      break
    case 'selectColumn':
      controller.selectColumn()
      break
    case 'clearCell':
      void controller.clear()
      break
    case 'fillDown':
      void controller.fillDown()
      break
    case 'undo':
      void controller.undo()
      break
    case 'redo':
      void controller.redo()
      break
    case 'edit':
      // A held key edits one cell, and doesn't run down the column.
      if (event.repeat || (event.key === ' ' ? controller.pressSpace() : controller.edit(null))) break
      return
    case 'editSeeded':
      if (controller.edit(action.seed)) break
      return
    case 'escape':
      if (!controller.range) return
      controller.drop()
      break
    default:
      // The page's own events for copying follow.
      return
  }
  event.preventDefault()
}

/** Around the table while its cells are those of a spreadsheet: takes keys, presses and what is pasted. */
export function GridSurface({ frame, reveal, children }: GridSurfaceProps) {
  const { grid, scrollBox } = useTable()
  const { controller, surface } = grid
  const catcher = useRef<HTMLTextAreaElement>(null)

  const focus = () => {
    // Else the browser copies the text that is selected elsewhere.
    document.getSelection()?.removeAllRanges()
    catcher.current?.focus({ preventScroll: true })
  }
  useLayoutEffect(() => {
    surface.current = {
      reveal,
      focus,
      mayTakeFocus() {
        const focused = focusedElement()
        return !focused || frame.current?.contains(focused) === true
      },
    }
  })
  useLayoutEffect(
    () => () => {
      surface.current = undefined
    },
    [surface],
  )
  useActiveGrid(controller, frame)
  usePressOutside(controller, frame)
  useFocusAfterLayers(controller, frame, focus)
  const drag = useDragSelection(controller, scrollBox)

  const copy = (event: ClipboardEvent) => {
    if (isForField(event.target)) return false
    const text = controller.selectionTsv()
    if (!text) return false
    event.preventDefault()
    event.clipboardData.setData('text/plain', text)
    return true
  }
  const press = (event: MouseEvent<HTMLElement>) => {
    const address = cellAround(event.target)
    if (event.target instanceof Element && event.target.closest('[data-orvek-table-fill-handle]')) {
      event.preventDefault()
      drag.begin('fill')
      return
    }
    if (event.button !== 0 || !address || isForControl(event.target)) return
    event.preventDefault()
    focus()
    if (event.shiftKey && controller.range) controller.extendTo(address)
    else controller.select(address)
    drag.begin('select')
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it is the whole of a grid, whose cells are drawn inside.
    <div
      ref={frame}
      data-orvek-table-scroll-frame=""
      data-orvek-table-spreadsheet="true"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: the keyboard reaches the grid by it.
      tabIndex={0}
      className="relative flex min-h-0 min-w-0 flex-col outline-none"
      onFocus={({ target, currentTarget }) => {
        if (target === currentTarget) focus()
        // Else Shift+Tab would lead from the catcher to the grid, and back.
        if (target === currentTarget || (target as Element) === catcher.current) currentTarget.tabIndex = -1
      }}
      onBlur={({ currentTarget }) => {
        currentTarget.tabIndex = 0
      }}
      onKeyDownCapture={(event) => leaveHostField(grid, event)}
      onKeyDown={(event) => {
        const isInHead = event.target instanceof Element && event.target.closest('thead') !== null
        if (!isInHead && !event.defaultPrevented && !isImeKey(event) && !isForField(event.target)) {
          keysOf(controller, event)
        }
      }}
      onMouseDown={press}
      onMouseOver={(event) => drag.enter(cellAround(event.target))}
      onCopy={(event) => copy(event) && controller.tellCopied()}
      onCut={(event) => copy(event) && void controller.clear()}
      onPaste={(event) => {
        const text = event.clipboardData.getData('text/plain')
        if (isForField(event.target) || !controller.range || !text) return
        event.preventDefault()
        controller.pasteText(text)
      }}
    >
      <TypeCatcher ref={catcher} onText={(text) => controller.edit(text)} />
      {children}
      <SelectedCellWords controller={controller} />
    </div>
  )
}

/** Takes pastes that reach nobody else: a press on the page's background leaves the keyboard nowhere. */
function useActiveGrid(controller: GridController, frame: RefObject<HTMLElement | null>) {
  useEffect(() => {
    const own = {}
    const stop = controller.marks.subscribe(() => {
      if (controller.range) activeGrid().surface = own
    })
    const paste = (event: globalThis.ClipboardEvent) => {
      const { target } = event
      const isTaken = event.defaultPrevented || isForField(target)
      const isInGrid = target instanceof Element && target.closest('[data-orvek-table-spreadsheet]') !== null
      if (isTaken || isInGrid || activeGrid().surface !== own || !controller.range) return
      const text = event.clipboardData?.getData('text/plain')
      if (!text || !frame.current || isUnderLayer(frame.current)) return
      event.preventDefault()
      controller.pasteText(text)
    }
    document.addEventListener('paste', paste)
    return () => {
      stop()
      document.removeEventListener('paste', paste)
      if (activeGrid().surface === own) activeGrid().surface = undefined
    }
  }, [controller, frame])
}

/** A press elsewhere ends the selection. */
function usePressOutside(controller: GridController, frame: RefObject<HTMLElement | null>) {
  useEffect(() => {
    const press = ({ target }: PointerEvent) => {
      if (!controller.range || !(target instanceof Element)) return
      const table = frame.current?.closest('[data-orvek-table]')
      const keeper = target.closest(KEEPS_SELECTION)
      if (isInsideFloatingLayer(target) || target.closest('[role="dialog"], [role="menu"]')) return
      if (keeper && table?.contains(keeper)) return
      controller.drop()
      const focused = focusedElement()
      if (focused && frame.current?.contains(focused)) focused.blur()
    }
    document.addEventListener('pointerdown', press, true)
    return () => document.removeEventListener('pointerdown', press, true)
  }, [controller, frame])
}

/** Layers give the keyboard back at once, or after they have faded. */
const LAYER_GONE_MS = [0, 60, 250]

/** When a menu or a dialog closes and leaves the keyboard nowhere, the grid takes it. */
function useFocusAfterLayers(controller: GridController, frame: RefObject<HTMLElement | null>, focus: () => void) {
  const latestFocus = useRef(focus)
  useLayoutEffect(() => {
    latestFocus.current = focus
  })
  useEffect(() => {
    const timers = new Set<ReturnType<typeof setTimeout>>()
    const check = () => {
      const grid = frame.current
      if (!grid?.isConnected || !controller.range || isUnderLayer(grid)) return
      const focused = focusedElement()
      const isOpener = focused?.matches('[aria-haspopup], [aria-expanded]') && !isForField(focused)
      if (!focused || isOpener) latestFocus.current()
    }
    const layers = new MutationObserver((changes) => {
      const isGone = changes.some(({ removedNodes }) =>
        [...removedNodes].some(
          (node) =>
            node instanceof Element &&
            node.matches('[data-orvek-floating-layer], [role="dialog"], [data-radix-popper-content-wrapper]'),
        ),
      )
      if (!isGone || !controller.range) return
      for (const delay of LAYER_GONE_MS) {
        const timer = setTimeout(() => {
          timers.delete(timer)
          check()
        }, delay)
        timers.add(timer)
      }
    })
    layers.observe(document.body, { childList: true })
    return () => {
      layers.disconnect()
      for (const timer of timers) clearTimeout(timer)
    }
  }, [controller, frame])
}
