import { faultsOf, type NoticeTextFault } from './faults'
import { rewritePass } from './pass'
import { Shelf, withoutMarkers } from './shelf'
import type { LinksMode } from './untouchable'

interface NoticeTextOptions {
  readonly links?: LinksMode
}

/** One rewrite can lay bare the next, as a bracket inside a bracket does. */
const MOST_PASSES = 3

/**
 * The text in words a person can read: links named, ids gone, code names spelled out, plurals right. A text
 * with nothing to fix comes back character for character.
 */
export function plainNoticeText(text: string, options?: NoticeTextOptions): string
export function plainNoticeText(text: string | null | undefined, options?: NoticeTextOptions): string | null
export function plainNoticeText(text: string | null | undefined, { links = 'name' }: NoticeTextOptions = {}) {
  if (text === null || text === undefined) return null
  const shelf = new Shelf()
  let rest = withoutMarkers(text)
  let passes = 0
  while (passes < MOST_PASSES && faultsOf(rest, links, shelf).length > 0) {
    rest = rewritePass(rest, links, shelf)
    passes++
  }
  return passes === 0 ? text : shelf.putBackAll(rest)
}

export function plainNoticeTextPass(text: string, links: LinksMode = 'name'): string {
  const shelf = new Shelf()
  return shelf.putBackAll(rewritePass(withoutMarkers(text), links, shelf))
}

export function findNoticeTextFaults(text: string, { links = 'name' }: NoticeTextOptions = {}): NoticeTextFault[] {
  return faultsOf(withoutMarkers(text), links, new Shelf())
}
