// What a grid of cells hears of the page around it.
import type { GridController } from '@quendal/data-table/model/grid/grid-controller'
import type { CellGrid } from '@quendal/data-table/model/grid/use-cell-grid'
import { focusedElement } from '@quendal/design-system/focus/focus-moves'
import { isInsideFloatingLayer } from '@quendal/design-system/layers/outside-presses'
import { globalSlot } from '@quendal/kit/global-slot'
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { isUnderLayer } from './covered'
import { isForField } from './event-place'
import { pressUndoKey } from './grid-keys'

/** The grid that got a selection last, until somebody presses elsewhere. */
const activeGrid = () => globalSlot('quendal.data-table.active-grid', (): { controller?: GridController } => ({}))

function endActive(controller: GridController) {
  if (activeGrid().controller === controller) activeGrid().controller = undefined
}

/** Parts of the table that work on the selection, and so keep it. */
const KEEPS_SELECTION = '[data-orvek-table-toolbar], [data-orvek-table-spreadsheet], [data-orvek-unsaved-changes]'

/**
 * Copies, cuts, pastes and undoes: in the whole grid with its head, and from elsewhere while it is the active one. A
 * press on a notice, or on the page's background, takes the keyboard away from cells that still look selected.
 */
export function useClipboardAndUndo(controller: GridController, frame: RefObject<HTMLElement | null>) {
  useEffect(() => {
    const isForGrid = ({ target, defaultPrevented }: Event) => {
      if (defaultPrevented || !frame.current || isForField(target)) return false
      const around = target instanceof Element ? target.closest('[data-orvek-table-spreadsheet]') : null
      if (around) return around === frame.current
      return activeGrid().controller === controller && !isUnderLayer(frame.current)
    }
    const copy = (event: ClipboardEvent) => {
      const isTextMarked = document.getSelection()?.isCollapsed === false
      const text = isForGrid(event) && !isTextMarked && controller.selectionTsv()
      // A held key cuts once more. The cells are empty by then, and what they held would be gone from the clipboard.
      if (!text || (event.type === 'cut' && !text.trim())) return
      event.preventDefault()
      event.clipboardData?.setData('text/plain', text)
      if (event.type === 'cut') void controller.clear()
      else controller.tellCopied()
    }
    const paste = (event: ClipboardEvent) => {
      const text = isForGrid(event) && controller.range && event.clipboardData?.getData('text/plain')
      if (!text) return
      event.preventDefault()
      controller.pasteText(text)
    }
    const undo = (event: KeyboardEvent) => {
      if (isForGrid(event)) pressUndoKey(controller, event)
    }
    const stop = controller.marks.subscribe(() => {
      if (controller.range) activeGrid().controller = controller
    })
    const listening = new AbortController()
    const { signal } = listening
    document.addEventListener('copy', copy, { signal })
    document.addEventListener('cut', copy, { signal })
    document.addEventListener('paste', paste, { signal })
    document.addEventListener('keydown', undo, { signal })
    return () => {
      stop()
      listening.abort()
      endActive(controller)
    }
  }, [controller, frame])
}

/** A press elsewhere ends the selection, and the grid is no longer the active one. */
export function usePressOutside(controller: GridController, frame: RefObject<HTMLElement | null>) {
  useEffect(() => {
    const press = ({ target }: PointerEvent) => {
      if (!(target instanceof Element)) return
      const table = frame.current?.closest('[data-orvek-table]')
      const keeper = target.closest(KEEPS_SELECTION)
      if (isInsideFloatingLayer(target) || target.closest('[role="dialog"], [role="menu"]')) return
      if (keeper && table?.contains(keeper)) return
      endActive(controller)
      if (!controller.range) return
      controller.drop()
      const focused = focusedElement()
      if (focused && frame.current?.contains(focused)) focused.blur()
    }
    document.addEventListener('pointerdown', press, true)
    return () => document.removeEventListener('pointerdown', press, true)
  }, [controller, frame])
}

/**
 * A page that has become narrow shows cards in the grid's place, and the keyboard is lost with the grid. Once that is
 * back, it has the keyboard again, with the selected cell in view.
 */
export function useFocusAfterCards({ controller, surface }: Pick<CellGrid, 'controller' | 'surface'>) {
  useEffect(() => {
    // The rows are drawn once their room is measured.
    const request = requestAnimationFrame(() => {
      const [cell, drawn] = [controller.range?.focus, surface.current]
      if (!cell || !drawn?.mayTakeFocus()) return
      drawn.reveal(cell)
      drawn.focus()
    })
    return () => cancelAnimationFrame(request)
  }, [controller, surface])
}

/** Layers give the keyboard back at once, or after they have faded. */
const LAYER_GONE_MS = [0, 60, 250]

/** When a menu or a dialog closes and leaves the keyboard nowhere, the grid takes it. */
export function useFocusAfterLayers(
  controller: GridController,
  frame: RefObject<HTMLElement | null>,
  focus: () => void,
) {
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
