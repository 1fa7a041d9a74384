// The least that a framed page and its host need to open holes: what the pages of applets bring by themselves.
import { listenToFrame } from '../html-frame/frame-listeners'
import type { FrameRenderBlocks } from '../html-frame/frame-render-blocks'
import { scriptElement, scriptText } from '../html-frame/in-frame/script-text'
import { renderBlockTracker } from '../render-blocks/tracker'

/**
 * Handed to the framed page as an argument and checked again in `carryHoles`, so both ends agree
 * on it.
 */
const PREFIX = 'orvek:page:'

/** Runs in the framed page. Each element with `data-hole` becomes a hole for the request that is written there. */
function bridgeHoles(track: typeof renderBlockTracker, prefix: string): void {
  const tell = (type: string, fields: object) => parent.postMessage({ type: prefix + type, ...fields }, '*')
  // Holes that have been announced. The first view of a hole goes out as an open with its request,
  // later ones as a view alone.
  const opened = new Set<string>()
  const elementOf = (id: string) => document.getElementById(id)
  let isBackwards = false
  addEventListener('keydown', ({ key, shiftKey }) => {
    // The key comes before the focus moves, so the focus handler knows from which end the person
    // enters the hole.
    if (key === 'Tab') isBackwards = shiftKey
  })

  function start(): void {
    const tracker = track(window, (holeId, view) => {
      const block = JSON.parse(elementOf(holeId)?.dataset.hole ?? 'null')
      tell(opened.has(holeId) ? 'render-block-view' : 'render-block-open', {
        holeId,
        view,
        ...(!opened.has(holeId) && { block }),
      })
      opened.add(holeId)
    })
    for (const element of document.querySelectorAll<HTMLElement>('[data-hole]')) {
      // A plain element takes no focus without this, and Tab would pass the hole by.
      element.tabIndex = 0
      element.addEventListener('focus', () =>
        tell('render-block-focus', { holeId: element.id, edge: isBackwards ? 'end' : 'start' }),
      )
      tracker.add(element.id, element)
    }
  }
  addEventListener('load', () => tell('hello', {}))
  addEventListener('message', ({ source, data }) => {
    if (source !== parent) return
    const element = elementOf(data.holeId)
    // Tracking waits for the host's layout message, and once a hole has opened, another such
    // message starts nothing.
    if (data.type === 'layout' && opened.size === 0) start()
    if (data.type === 'render-block-scroll') scrollBy(data.dx, data.dy)
    if (data.type === 'render-block-size' && element) element.style.height = `${data.height}px`
    if (data.type === 'render-block-state' && element) element.textContent = data.sentence ?? ''
    if (data.type === 'render-block-focus-out' && element) {
      const stops = [...document.querySelectorAll<HTMLElement>('a[href], button, input, [data-hole]')]
      // Moves to the neighbour in document order. Past either end there is no such element, and
      // the focus stays where it is.
      stops[stops.indexOf(element) + (data.edge === 'after' ? 1 : -1)]?.focus()
    }
  })
}

/**
 * Both functions go into the page as text, so `bridgeHoles` gets the tracker and the prefix as
 * arguments and cannot use this module.
 */
export const withHoles = (html: string): string =>
  html + scriptElement('data-holes', scriptText(bridgeHoles, renderBlockTracker, PREFIX))

/** For `onFrame`: carries the messages of such a page. */
export function carryHoles(
  frame: HTMLIFrameElement,
  { renderBlocks }: { readonly renderBlocks: FrameRenderBlocks },
): () => void {
  let detach: (() => void) | undefined
  const stop = listenToFrame(frame, (message) => {
    const { type, ...payload } = message as { type: string }
    if (!type?.startsWith(PREFIX)) return
    // A page says hello each time it loads. After a reload the old attachment is ended before a
    // new one is made, so there is never more than one per frame.
    if (type === `${PREFIX}hello`) {
      detach?.()
      detach = renderBlocks.attach((outbound) => frame.contentWindow?.postMessage(outbound, '*'))
    } else renderBlocks.receive(type.slice(PREFIX.length), payload)
  })
  // Stops listening first, so no late hello can attach again after the detach.
  return () => {
    stop()
    detach?.()
  }
}
