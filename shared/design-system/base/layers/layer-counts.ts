import { globalSlot } from '@quendal/kit/global-slot'
import { useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { isInsideFloatingLayer, isInsideNotices } from './outside-presses'

export const MODAL_LAYER_Z = 10000

const SHIELDED_EVENTS = ['wheel', 'touchmove', 'focusin', 'focusout'] as const

const modal = globalSlot('quendal.design-system.modal-layer-registry', () => ({
  count: 0,
  listeners: new Set<() => void>(),
}))
const front = globalSlot('quendal.design-system.front-layer-registry', () => ({ count: 0 }))

// A modal layer's scroll lock and its hold on the keyboard listen on the document. The one must not hear what scrolls a
// floating layer, nor the other that the keyboard goes to a notice.
// In a slot, since another copy of this module may be the one that takes it off.
const shieldLayers = globalSlot('quendal.design-system.floating-layer-shield', () => (event: Event) => {
  const entered = event.type === 'focusout' ? (event as FocusEvent).relatedTarget : event.target
  if (event instanceof FocusEvent ? isInsideNotices(entered) : isInsideFloatingLayer(entered)) event.stopPropagation()
})

function changeCount(registry: { count: number }, by: 1 | -1): void {
  registry.count = Math.max(0, registry.count + by)
  for (const type of typeof document === 'undefined' || registry !== modal ? [] : SHIELDED_EVENTS) {
    if (modal.count === 0) document.body.removeEventListener(type, shieldLayers)
    else if (modal.count === 1 && by === 1) document.body.addEventListener(type, shieldLayers, { passive: true })
  }
  for (const listener of modal.listeners) listener()
}

function countLayer(registry: { count: number }): () => void {
  let counted = true
  changeCount(registry, 1)
  return () => {
    if (!counted) return
    counted = false
    changeCount(registry, -1)
  }
}

function subscribe(listener: () => void): () => void {
  modal.listeners.add(listener)
  return () => void modal.listeners.delete(listener)
}

const layerTotal = () => modal.count + front.count

export const registerModalLayer = (): (() => void) => countLayer(modal)

export const isModalLayerOpen = (): boolean => modal.count > 0

export function useModalLayer(active: boolean): void {
  useLayoutEffect(() => (active ? registerModalLayer() : undefined), [active])
}

export const useModalLayerOpen = (): boolean => useSyncExternalStore(subscribe, isModalLayerOpen, () => false)

export function useFrontLayer(active: boolean): void {
  useLayoutEffect(() => (active ? countLayer(front) : undefined), [active])
}

export function FrontLayerMark(): null {
  useFrontLayer(true)
  return null
}

/** How many modal and front layers have opened since this one became active. */
export function useLayersOpenedAbove(active: boolean): number {
  const [totalBefore, setTotalBefore] = useState<number>()
  // After the layout effects, in which the caller may have counted itself.
  useEffect(() => setTotalBefore(active ? layerTotal() : undefined), [active])
  const above = () => (active && totalBefore !== undefined ? Math.max(0, layerTotal() - totalBefore) : 0)
  return useSyncExternalStore(subscribe, above, () => 0)
}

export const floatingLayerZIndex = (zIndex: number, modalOpen: boolean): number =>
  modalOpen ? Math.max(zIndex, MODAL_LAYER_Z) : zIndex

export const useFloatingLayerZIndex = (zIndex: number): number => floatingLayerZIndex(zIndex, useModalLayerOpen())
