import { useComposedRefs } from 'radix-ui/internal'
import type { Ref, RefCallback } from 'react'
import { triggerOf } from './focus-moves'

const Z_INDEX_CLASS = /(?:^|\s)z-\[(\d+)\](?=\s|$)/

/** The highest z-index of the element and its ancestors. */
export function stackedZIndex(element: Element): number {
  let highest = 0
  for (let at: Element | null = element; at; at = at.parentElement) {
    const candidates = [
      at instanceof HTMLElement ? at.style.zIndex : '',
      getComputedStyle(at).zIndex,
      Z_INDEX_CLASS.exec(at.getAttribute('class') ?? '')?.[1] ?? '',
    ]
    highest = Math.max(highest, ...candidates.map((text) => Number.parseInt(text, 10)).filter(Number.isFinite))
  }
  return highest
}

function lift(content: HTMLElement | null): void {
  const trigger = content && triggerOf(content)
  if (!trigger) return
  const triggerZIndex = stackedZIndex(trigger)
  if (triggerZIndex > stackedZIndex(content)) content.style.zIndex = String(triggerZIndex)
}

/** A ref that lifts positioned content to its trigger's layer when that lies higher than its own. */
export const useLiftAboveTrigger = <Content extends HTMLElement>(ref?: Ref<Content>): RefCallback<Content> =>
  useComposedRefs<Content>(lift, ref)
