import { FENCE_EVENT, FENCED_EVENT } from '@quendal/kit/fence-event'
import { settings } from '@quendal/settings'
import { useLayoutEffect, useState } from 'react'

/** What is loaded from the platform itself tells nobody else of the reader. */
export const OWN_SITES = [settings.files, settings.publicFiles]

export interface Fence {
  /** The origins that a document may reach beside the platform's files. */
  readonly sites: readonly string[]
  /** How its address begins if there are any, by which the window knows it. No other document can guess that. */
  readonly addressStart: string
}

/** The sites of all frames that are shown, by how their addresses begin. */
const frames = new Map<string, readonly string[]>([['about:srcdoc', OWN_SITES]])
let last: { readonly asked: string; readonly holds: Promise<void> } | undefined

/** Ends once the window keeps these frames to their sites. Nothing where no window can. */
function fenceFrames(): Promise<void> | undefined {
  const asked = JSON.stringify([...frames])
  if (last?.asked === asked) return last.holds
  const isHeard = !dispatchEvent(new CustomEvent(FENCE_EVENT, { detail: asked, cancelable: true }))
  if (!isHeard) return undefined
  const holds = new Promise<void>((resolve) => {
    addEventListener(FENCED_EVENT, function hear(event) {
      if ((event as CustomEvent<string>).detail !== asked) return
      removeEventListener(FENCED_EVENT, hear)
      resolve()
    })
  })
  last = { asked, holds }
  return holds
}

/**
 * For a document whose content policy lets it reach only these sites. The engine doesn't ask that policy about every picture, so
 * the window has to hold back the others. Nothing until it does: the document must not be shown before.
 */
export function useFence(sites: readonly string[] = []): Fence | undefined {
  const [fence, setFence] = useState<Fence>()
  const wanted = sites.join(' ')
  useLayoutEffect(() => {
    const reached = wanted.split(' ').filter(Boolean)
    const addressStart = `data:text/html;fence=${crypto.randomUUID()};charset=utf-8,`
    if (reached.length > 0) frames.set(addressStart, [...OWN_SITES, ...reached])
    let isWanted = true
    const show = () => isWanted && setFence({ sites: reached, addressStart })
    const held = fenceFrames()
    if (held) void held.then(show)
    else show()
    return () => {
      isWanted = false
      frames.delete(addressStart)
    }
  }, [wanted])
  return fence
}
