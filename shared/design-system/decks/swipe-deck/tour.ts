/*
 * Remembers in localStorage which tours were shown, as '1' under each key; any other value reads
 * as unseen.
 */
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { pageStorage } from '@quendal/kit/page-storage'

export const TOUR_KEY = 'orvek.swipe-deck.tour'

export const tourSeen = (key: string): boolean => nullIfThrown(() => pageStorage('localStorage')?.getItem(key)) === '1'

export function markTourSeen(key: string): void {
  nullIfThrown(() => pageStorage('localStorage')?.setItem(key, '1'))
}
