// The card's sentence, in which words are marked: one by one, by sweeping over them, or by dragging an end.
import { flag } from '@quendal/design-system/attributes'
import type { PointerEvent, RefObject } from 'react'
import type { Part } from './use-part'
import { pressWord } from './word-selection'

/** A space counts as the word after it. */
function wordAt(element: Element | null): number | undefined {
  // Looks upwards from the element, so a press on anything within a word counts. Handles and the
  // empty area give undefined.
  const word = element?.closest('[data-sd-w], [data-sd-sp]')
  const at = word?.getAttribute('data-sd-w') ?? word?.getAttribute('data-sd-sp')
  return at == null ? undefined : Number(at)
}

/**
 * The range is the one at the press and stays so for the whole gesture. Each move is worked out
 * from it, so a sweep can shrink again as well as grow.
 */
function startSweep(event: PointerEvent, { range: from, select }: Part): void {
  const { target, pointerId } = event
  if (event.button !== 0 || !(target instanceof Element)) return
  const handle = target.closest('[data-sd-handle]')?.getAttribute('data-sd-handle')
  const anchor = wordAt(target)
  // Neither a handle nor a word was hit, so there is nothing to sweep from.
  if (!handle && anchor === undefined) return
  event.preventDefault()
  let hasSwept = false
  const listening = new AbortController()
  const { signal } = listening
  const follow = (moved: globalThis.PointerEvent) => {
    // A second finger must neither steer the sweep nor end it.
    if (moved.pointerId !== pointerId) return
    // A touch keeps sending its moves to the element it began on, so the word under it is looked
    // up by position.
    const word = wordAt(document.elementFromPoint(moved.clientX, moved.clientY))
    if (word === undefined) return
    // The ends can't cross: with 2 to 5 marked, dragging the start to word 7 gives 5 to 5.
    if (handle === 's') select({ start: Math.min(word, from.end), end: from.end })
    else if (handle === 'e') select({ start: from.start, end: Math.max(word, from.start) })
    else if (anchor !== undefined && (hasSwept || word !== anchor)) {
      // Once another word was reached, coming back to the anchor marks the anchor alone, and
      // letting go no longer counts as a press.
      hasSwept = true
      select({ start: Math.min(anchor, word), end: Math.max(anchor, word) })
    }
  }
  const end = (ended: globalThis.PointerEvent) => {
    if (ended.pointerId !== pointerId) return
    // Takes off all three window listeners at once.
    listening.abort()
    // A press is known only at the release, when no sweep and no handle came between. A cancelled
    // pointer leaves the selection as it stands.
    if (ended.type === 'pointerup' && !handle && !hasSwept && anchor !== undefined) select(pressWord(from, anchor))
  }
  // On the window, so that the sweep goes on when the pointer leaves the sentence.
  window.addEventListener('pointermove', follow, { signal })
  window.addEventListener('pointerup', end, { signal })
  window.addEventListener('pointercancel', end, { signal })
}

interface SentenceProps {
  ref: RefObject<HTMLDivElement | null>
  part: Part
  /** The press that opened the screen has read nothing. */
  isGuarded(): boolean
}

/**
 * The part screen finds the first marked word and reads a word's index through the data attributes
 * set here, so they are more than styling hooks.
 */
export function Sentence({ ref, part, isGuarded }: SentenceProps) {
  const { words, range, asks } = part
  // Both ends count. With 2 to 4 marked, the spaces before 3 and 4 are marked too, but not those
  // before 2 and 5.
  const isSelected = (word: number) => word >= range.start && word <= range.end
  return (
    <div
      ref={ref}
      className="orvek-sd-sentence"
      data-sd-noswipe=""
      data-dim={flag(asks)}
      onPointerDown={(event) => !isGuarded() && !asks && startSweep(event, part)}
    >
      {words.map((word, at) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a word is its place in the text.
        <span key={at}>
          {at > 0 && (
            <span className="orvek-sd-space" data-sd-sp={at} data-sel={flag(isSelected(at) && isSelected(at - 1))}>
              {' '}
            </span>
          )}
          {!asks && at === range.start && <span className="orvek-sd-handle" data-sd-handle="s" aria-hidden />}
          {/* biome-ignore lint/a11y/useSemanticElements: a button's text would not wrap with the sentence. */}
          <span
            role="button"
            tabIndex={0}
            className="orvek-sd-word"
            aria-pressed={isSelected(at)}
            data-sd-w={at}
            data-sel={flag(isSelected(at))}
            data-first={flag(at === range.start)}
            data-last={flag(at === range.end)}
          >
            {word}
          </span>
          {!asks && at === range.end && <span className="orvek-sd-handle" data-sd-handle="e" aria-hidden />}
        </span>
      ))}
    </div>
  )
}
