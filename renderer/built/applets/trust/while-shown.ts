// An applet asks only while it is shown. It could lead on to another one, over which its question would seem to be that one's.
import type { AppletChannel, FrameOptions } from '@quendal/applets/contract'

interface Shown {
  /** Until its own picture is there, nothing that the person presses can be meant for it. */
  since: number
  readonly gone: AbortController
  /** The same applet may be shown in several places of a page. */
  places: number
}

/** As it was last shown. */
const lastShown = new WeakMap<AppletChannel, Shown>()

const signalOf = (channel: AppletChannel) => lastShown.get(channel)?.gone.signal

/** Since when the person sees it; nothing for one that was never to be shown. */
export const shownSince = (channel: AppletChannel): number | undefined => lastShown.get(channel)?.since

/** Whether the person has gone on from it. */
export const wasLeft = (channel: AppletChannel): boolean => signalOf(channel)?.aborted === true

/** The applet is shown until the returned function is called. */
export function noteShown(channel: AppletChannel): () => void {
  const known = wasLeft(channel) ? undefined : lastShown.get(channel)
  const shown = known ?? { since: Number.POSITIVE_INFINITY, gone: new AbortController(), places: 0 }
  lastShown.set(channel, shown)
  shown.places += 1
  return () => {
    shown.places -= 1
    if (shown.places === 0) shown.gone.abort()
  }
}

/** The person sees the applet itself now, and no longer that it loads. */
export function noteDrawn(channel: AppletChannel, now: number): void {
  const shown = lastShown.get(channel)
  if (shown) shown.since = Math.min(shown.since, now)
}

type Confirm = NonNullable<FrameOptions['confirmSpend']>

/** The same question, which nobody is asked for an applet that isn't there. */
export const whileShown =
  (channel: AppletChannel, confirm: Confirm): Confirm =>
  async (ask) => {
    const signal = signalOf(channel)
    return signal?.aborted === false && (await confirm({ ...ask, signal })) && !signal.aborted
  }
