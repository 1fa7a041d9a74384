import {
  formatRelativeTime,
  type RelativeTimeOptions,
  shortUtcDate,
  todayInZone,
  withRenderedSettings,
} from '@quendal/kit/format-time'
import { ownZone } from '@quendal/kit/format-time/wall-time'
import { useIsClient } from '@quendal/kit/lazy'
import { useMemo, useSyncExternalStore } from 'react'
import { clockValue, listenToClock } from './clock'

const useClock = () => useSyncExternalStore(listenToClock, clockValue, () => 0)

/** Until the page runs on the person's computer, the text is a date that reads the same everywhere. */
export function timeText(value: unknown, options: RelativeTimeOptions | undefined, isClient: boolean): string {
  return isClient ? formatRelativeTime(value, options) : shortUtcDate(value, options?.fallback)
}

/** A function that words a time. It is a new one at every tick, so that what was remembered with it is made anew. */
export function useRelativeTimeText(): (value: unknown, options?: RelativeTimeOptions) => string {
  const [isClient, tick] = [useIsClient(), useClock()]
  // biome-ignore lint/correctness/useExhaustiveDependencies: the tick is what makes the texts stale.
  return useMemo(() => (value, options) => timeText(value, options, isClient), [isClient, tick])
}

/** The current time, drawn again at every tick; null until the page runs on the person's computer. */
export function useHydratedNow(): number | null {
  useClock()
  return useIsClient() ? Date.now() : null
}

/** The day that calendars in the zone show. What uses it is drawn again when the next one begins, and not at every tick. */
export const useToday = (zone: string): string =>
  useSyncExternalStore(
    listenToClock,
    // At midnight itself, nothing lies between midnight and now yet.
    () => todayInZone(zone, Date.now() - 1),
    () => '',
  )

/** The computer's own zone. What uses it is drawn again once the computer has travelled. */
export const useOwnZone = (): string => useSyncExternalStore(listenToClock, ownZone, () => '')

const asItIs = (makeText: () => string) => makeText()

/** Runs a maker of text, at first under the locale and zone with which the page was drawn. */
export function useHydrationSafeText(): (makeText: () => string) => string {
  return useIsClient() ? asItIs : withRenderedSettings
}
