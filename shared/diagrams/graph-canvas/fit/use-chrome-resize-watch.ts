/*
 * Compares a text of the canvas size and its chrome with the last one, and calls back when they
 * differ. Observers of sizes and children trigger the comparison, and a timer or the cleanup of
 * the effect ends it all.
 */
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useEffect } from 'react'
import { readChrome } from './chrome-reading'

/** Tools are drawn, loaded and measured within this time. */
const WATCH_MS = 4000
const TOOLS = '[data-graph-toolbar], [data-graph-zoom], [data-graph-corner]'
const TOUCHES = ['pointerdown', 'wheel', 'touchstart'] as const

const signatureOf = (canvas: Element) => {
  const { insets, corners } = readChrome(canvas)
  return JSON.stringify([canvas.clientWidth, canvas.clientHeight, insets, corners])
}

/** Tells of tools that take other room, while a canvas opens. Once a person has touched the canvas, it is silent. */
export function useChromeResizeWatch(canvas: Element | null, onResize: () => void): void {
  const latest = useLatestRef(onResize)
  useEffect(() => {
    if (!canvas) return
    let signature = signatureOf(canvas)
    let isTouched = false
    let frame = 0
    const look = () => {
      const now = signatureOf(canvas)
      if (now === signature) return
      // Stored even after a touch, so that the same change isn't compared as new again.
      signature = now
      if (!isTouched) latest.current()
    }
    const sizes = new ResizeObserver(() => {
      // Several size changes before the next frame lead to one reading.
      cancelAnimationFrame(frame)
      frame = requestAnimationFrame(look)
    })
    // Starts over with the tools that exist now. Observing an element reports its size once, so a
    // tool that was just added is also looked at.
    const observe = () => {
      sizes.disconnect()
      for (const element of [canvas, ...canvas.querySelectorAll(TOOLS)]) sizes.observe(element)
    }
    const children = new MutationObserver(observe)
    const touch = () => {
      isTouched = true
    }
    observe()
    children.observe(canvas, { childList: true })
    // Capturing hears a touch even where a tool inside the canvas stops the event.
    for (const type of TOUCHES) canvas.addEventListener(type, touch, { capture: true, passive: true })
    const stop = () => {
      clearTimeout(timer)
      cancelAnimationFrame(frame)
      sizes.disconnect()
      children.disconnect()
      for (const type of TOUCHES) canvas.removeEventListener(type, touch, { capture: true })
    }
    const timer = setTimeout(stop, WATCH_MS)
    return stop
  }, [canvas, latest])
}
