import type { Point } from '@quendal/design-system/tip-placement'
import { globalSlot } from '@quendal/kit/global-slot'
import { createContext, type RefObject } from 'react'

interface PointerSample extends Point {
  readonly t: number
}

/** What the tooltips of a page know of each other. The maps are by trigger element. */
export const tooltips = globalSlot('quendal.design-system.tooltips', () => ({
  openCount: 0,
  pagePointer: undefined as Point | undefined,
  samples: new WeakMap<Element, PointerSample>(),
  shows: new WeakMap<Element, () => void>(),
  replacers: new WeakMap<Element, () => void>(),
}))

export function followPagePointer(): void {
  if (tooltips.pagePointer) return
  tooltips.pagePointer = { x: -1, y: -1 }
  const note = ({ clientX: x, clientY: y }: PointerEvent) => (tooltips.pagePointer = { x, y })
  document.addEventListener('pointermove', note, { capture: true, passive: true })
}

interface TooltipRoot {
  readonly open: boolean
  readonly hint: string | undefined
  readonly trigger: RefObject<HTMLElement | null>
  /** These two leave a tooltip alone whose caller gives `open`. */
  show(): void
  hide(): void
  /** Asks for the closing, as Radix does. */
  dismiss(): void
}

export const TooltipRootContext = createContext<TooltipRoot | null>(null)
export const HasProviderContext = createContext(false)
