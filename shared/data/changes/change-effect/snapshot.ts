// The names of the records that the page has shown, for a notice about one that has left it already.
import { onPersonChange } from '@quendal/auth/custody/person-change'
import { capitalize } from '@quendal/kit/capitalize'
import { globalSlot } from '@quendal/kit/global-slot'
import { ageOf } from '@quendal/kit/time-since'
import { remember } from '../../remember'
import { isPage, pagePath } from '../page'
import type { ChangeReceipt } from '../receipts/receipt'
import { ID_ATTRIBUTES, recordElements } from './elements'

export const SNAPSHOT_GAP_MS = 200
const SNAPSHOT_MAX = 2000
const SNAPSHOT_LIFE_MS = 15_000
const NAME_MAX = 80

interface Shown {
  readonly at: number
  readonly name: string
  readonly path: string
}

const snapshot = () => globalSlot('quendal.kit.change-effect-shown', () => new Map<string, Shown>())

onPersonChange(() => snapshot().clear())

/** An element may outlive a change of address by a moment; its record still belongs to the page before. */
const firstSeen = new WeakMap<Element, { readonly id: string; readonly path: string }>()
let takenAt = Number.NEGATIVE_INFINITY

/** The first line that holds something (of a table's row, the first cell), cut to the length of a name. */
function nameIn(text: string | null | undefined): string {
  const letters = [
    ...(text
      ?.trim()
      .split(/[\n\t]/, 1)[0]
      ?.trim() ?? ''),
  ]
  return letters.length > NAME_MAX ? `${letters.slice(0, NAME_MAX - 1).join('')}…` : letters.join('')
}

function firstTextOf(element: Element): string {
  const texts = document.createTreeWalker(element, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) if (texts.currentNode.textContent?.trim()) return texts.currentNode.textContent
  return ''
}

const labelOf = (element: Element) => nameIn(element.getAttribute('aria-label'))

export function takeSnapshot(): void {
  const at = Date.now()
  takenAt = at
  for (const element of recordElements()) {
    const id = ID_ATTRIBUTES.map((name) => element.getAttribute(name)).find(Boolean)
    if (!id) continue
    const seen = firstSeen.get(element)
    const path = seen?.id === id ? seen.path : pagePath()
    firstSeen.set(element, { id, path })
    remember(snapshot(), id, { at, name: labelOf(element) || nameIn(firstTextOf(element)), path }, SNAPSHOT_MAX)
  }
}

export function notePageRecords(): void {
  if (isPage() && ageOf(takenAt) >= SNAPSHOT_GAP_MS) takeSnapshot()
}

function shownNameOf(element: Element | undefined): string {
  if (!element) return ''
  // biome-ignore lint/performance/useDomNodeTextContent: the name is what the person saw, without hidden text.
  const seen = element instanceof HTMLElement ? element.innerText : ''
  return labelOf(element) || nameIn(seen) || nameIn(element.textContent)
}

function rememberedNameOf(recordId: string): string {
  const shown = snapshot().get(recordId)
  return shown?.path === pagePath() && Date.now() - shown.at < SNAPSHOT_LIFE_MS ? shown.name : ''
}

/** The words that name a record in a notice. */
export const removalSubject = ({ label, record_id, record_type }: ChangeReceipt, element?: Element) =>
  label ||
  shownNameOf(element) ||
  rememberedNameOf(record_id) ||
  capitalize(record_type.replace(/[._-]+/g, ' ').trim()) ||
  'Record'
