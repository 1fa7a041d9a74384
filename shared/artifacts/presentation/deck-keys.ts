import { useLatestRef } from '@quendal/design-system/layers'
import { isEditableElement } from '@quendal/kit/editable'
import { globalSlot } from '@quendal/kit/global-slot'
import { isImeKey } from '@quendal/kit/keys'
import { ownValue } from '@quendal/kit/own-value'
import { type RefObject, useEffect } from 'react'

interface TurnableDeck {
  readonly element: HTMLElement
  readonly isFullScreen: () => boolean
  turn(by: 1 | -1): void
}

interface Decks {
  /** In the order in which they were mounted. */
  readonly all: Set<TurnableDeck>
  lastUsed?: TurnableDeck
}

const decksOfPage = () => globalSlot('quendal.artifacts.slide-decks', (): Decks => ({ all: new Set() }))

const isInView = ({ element }: TurnableDeck): boolean => {
  const { top, bottom, height } = element.getBoundingClientRect()
  return height > 0 && bottom > 0 && top < window.innerHeight
}

const ARROWS: Readonly<Record<string, 1 | -1>> = { ArrowLeft: -1, ArrowRight: 1 }
/** What a presenter's remote control sends. Outside of full screen they scroll the page. */
const REMOTE: Readonly<Record<string, 1 | -1>> = { PageUp: -1, PageDown: 1 }

/** The deck that a key turns while this element has the focus. */
function deckForKeys({ all, lastUsed }: Decks, focused: Element | null): TurnableDeck | undefined {
  if (isEditableElement(focused) || focused?.closest('[role=menu]')) return undefined
  const decks = [...all]
  const inFront = decks.find(({ element }) => element.contains(focused)) ?? decks.find((deck) => deck.isFullScreen())
  if (inFront) return inFront
  const isNowhere = focused === null || focused === document.body || focused === document.documentElement
  if (!isNowhere) return undefined
  return lastUsed && all.has(lastUsed) ? lastUsed : decks.filter(isInView).sort(byTop)[0]
}

const byTop = (one: TurnableDeck, other: TurnableDeck) =>
  one.element.getBoundingClientRect().top - other.element.getBoundingClientRect().top

function turnByKey(event: KeyboardEvent): void {
  const { key, altKey, ctrlKey, metaKey, defaultPrevented } = event
  const by = ownValue(ARROWS, key) ?? ownValue(REMOTE, key)
  if (!by || altKey || ctrlKey || metaKey || defaultPrevented || isImeKey(event)) return
  const deck = deckForKeys(decksOfPage(), document.activeElement)
  if (!deck || (key in REMOTE && !deck.isFullScreen())) return
  event.preventDefault()
  deck.turn(by)
}

/** Lets keys turn this deck, when they are meant for it and not for another one of the page. */
export function useDeckKeys(root: RefObject<HTMLElement | null>, isFullScreen: boolean, turn: TurnableDeck['turn']) {
  const latest = useLatestRef({ isFullScreen, turn })
  useEffect(() => {
    const element = root.current
    if (!element) return
    const decks = decksOfPage()
    const deck: TurnableDeck = {
      element,
      isFullScreen: () => latest.current.isFullScreen,
      turn: (by) => latest.current.turn(by),
    }
    const use = () => {
      decks.lastUsed = deck
    }
    // One listener for all decks, so that a key turns one of them.
    if (decks.all.size === 0) window.addEventListener('keydown', turnByKey)
    decks.all.add(deck)
    element.addEventListener('pointerdown', use)
    element.addEventListener('focusin', use)
    return () => {
      element.removeEventListener('pointerdown', use)
      element.removeEventListener('focusin', use)
      decks.all.delete(deck)
      if (decks.lastUsed === deck) decks.lastUsed = undefined
      if (decks.all.size === 0) window.removeEventListener('keydown', turnByKey)
    }
  }, [root, latest])
}
