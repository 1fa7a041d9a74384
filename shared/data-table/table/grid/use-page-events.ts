// What a grid of cells hears of the page around it.
import type { GridController } from '@quendal/data-table/model/grid/grid-controller'
import type { CellGrid } from '@quendal/data-table/model/grid/use-cell-grid'
import { focusedElement } from '@quendal/design-system/focus/focus-moves'
import { isInsideFloatingLayer } from '@quendal/design-system/layers/outside-presses'
import { globalSlot } from '@quendal/kit/global-slot'
import { type RefObject, useEffect, useLayoutEffect, useRef } from 'react'
import { isUnderLayer } from './covered'
import { isForField } from './event-place'

/** The grid that got a selection last takes what is pasted onto the page. */
const activeGrid = () => globalSlot('quendal.data-table.active-grid', (): { surface?: object } => ({}))

/** Parts of the table that work on the selection, and so keep it. */
const KEEPS_SELECTION = '[data-orvek-table-toolbar], [data-orvek-table-spreadsheet], [data-orvek-unsaved-changes]'

/** Takes pastes that reach nobody else: a press on the page's background leaves the keyboard nowhere. */
export function useActiveGrid(controller: GridController, frame: RefObject<HTMLElement | null>) {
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
export function usePressOutside(controller: GridController, frame: RefObject<HTMLElement | null>) {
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
