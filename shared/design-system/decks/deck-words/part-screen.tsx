// Marks a stretch of a card's words, files it under categories, and answers it on its own like a small card.
import { flag } from '@quendal/design-system/attributes'
import { CornerButton, EdgeButtons } from '@quendal/design-system/deck-card/buttons'
import { fitTitle, textPx, watchDeckLayout } from '@quendal/design-system/deck-card/fitting'
import { DeckWash, type WashHandle } from '@quendal/design-system/deck-card/wash'
import {
  type EdgeButtons as EdgeRefs,
  flyCardOut,
  lightEdge,
  restCard,
  returnCard,
} from '@quendal/design-system/deck-hand'
import { edgeOfAnswer } from '@quendal/design-system/deck-rules/answers'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import { markAnswer, overlaps } from '@quendal/design-system/deck-rules/marks'
import { useEscapeLayer } from '@quendal/design-system/layers'
import { Trash2Glyph, XGlyph } from '@quendal/icons/glyphs'
import { isEditableElement } from '@quendal/kit/editable'
import { isImeKey } from '@quendal/kit/keys'
import { FocusScope } from 'radix-ui/internal'
import { type KeyboardEvent, useLayoutEffect, useRef, useState } from 'react'
import { CategoryChips } from './category-chips'
import type { PartScreenProps } from './props'
import { Sentence } from './sentence'
import { usePart } from './use-part'
import { usePartDrag } from './use-part-drag'
import { pressWord } from './word-selection'

/**
 * For this long after opening, answers, drags, pointer presses on words and the forget button do
 * nothing, so that the press that opened the screen can't act in it as well.
 */
const GUARD_MS = 350
/**
 * An edge whose answer has this id files the words under their categories without giving them an
 * answer.
 */
const KEEP_ID = '__keep'
const ARROWS: Readonly<Record<string, Direction>> = {
  ArrowRight: 'right',
  ArrowLeft: 'left',
  ArrowUp: 'up',
  ArrowDown: 'down',
}

/**
 * usePart holds the selection and the choices; this component turns keys, drags and buttons into
 * calls to the host. While asks is set, the phrase shown is the new category and an answer goes to
 * that category instead of the words.
 */
export function PartScreen(props: PartScreenProps) {
  const { parts, keyMap, state, labels } = props
  const part = usePart(props)
  const { range, mark, asks, applies, phrase, nowLine } = part

  const frame = useRef<HTMLDivElement>(null)
  const sentence = useRef<HTMLDivElement>(null)
  const stage = useRef<HTMLDivElement>(null)
  const phraseElement = useRef<HTMLDivElement>(null)
  const wash = useRef<WashHandle>(null)
  // One object for the life of the screen. A new one at each render would make usePartDrag attach
  // its listeners again.
  const [edges] = useState<EdgeRefs>({})
  // True while the phrase flies out. A ref, so that a second key or swipe sees it before any
  // render.
  const busy = useRef(false)
  const openedAt = useRef(0)
  const isGuarded = () => performance.now() - openedAt.current < GUARD_MS

  // A range that only overlaps a part can be forgotten too; it need not match its ends.
  const canForget = !asks && parts.some((other) => overlaps(other, range))

  useLayoutEffect(() => {
    openedAt.current = performance.now()
    // Scrolling comes first and the focus is told not to scroll, so the view moves once and no
    // further than needed. The focus scope's own first focus is prevented below, or it would take
    // the focus from this word.
    const first = sentence.current?.querySelector<HTMLElement>('[data-first]')
    first?.scrollIntoView({ block: 'nearest' })
    first?.focus({ preventScroll: true })
  }, [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another phrase is fitted anew.
  useLayoutEffect(() => {
    // The larger size is 84 in a window narrower than 1024 and 120 otherwise. The width is read
    // inside the callback, so a resize across that border counts.
    const [outer, block] = [stage.current, phraseElement.current]
    const text = block?.querySelector<HTMLElement>('.orvek-sd-phrase-text')
    if (!outer || !block || !text) return
    return watchDeckLayout(outer, () =>
      fitTitle(outer, block, text, textPx(22), textPx(window.innerWidth < 1024 ? 84 : 120)),
    )
  }, [phrase, nowLine])

  function clearSigns() {
    wash.current?.hide()
    lightEdge(edges)
  }

  // Unchanged categories cause no onPlace. The mark carries along an answer that the words have
  // already.
  function keep() {
    if (part.isChanged) props.onPlace(mark)
    props.onClose()
  }

  /** Where every edge has an answer, this alone files words that get none. */
  const leavingKeeps = edgeOfAnswer(keyMap, KEEP_ID) === undefined
  // Shared by Escape and the corner button. It goes back one step at a time: during a question
  // only the question ends, and the category stays chosen without an answer.
  function leave() {
    if (asks) part.endAsking()
    else if (leavingKeeps) keep()
    else props.onClose()
  }
  useEscapeLayer(true, (event) => {
    event.preventDefault()
    leave()
  })

  // Arrow keys, edge buttons and swipes all end here; only a swipe brings a speed.
  async function answer(direction: Direction, speed = 0): Promise<void> {
    const given = keyMap[direction]
    // A swipe may have moved the phrase and lit an edge before the answer is refused, so both are
    // undone.
    if (!given || busy.current || isGuarded()) {
      returnCard(phraseElement.current)
      clearSigns()
      return
    }
    // Nothing flies out here, as no answer is given. During a question this ends the question and
    // leaves the words open.
    if (given.id === KEEP_ID) {
      returnCard(phraseElement.current)
      clearSigns()
      if (asks) part.endAsking()
      else keep()
      return
    }
    // Has to be set before the wait, or a second arrow key during the flight would answer twice.
    busy.current = true
    wash.current?.show(given, direction, 1)
    lightEdge(edges, direction)
    await flyCardOut(phraseElement.current, direction, speed)
    busy.current = false
    props.announce(`${phrase}: ${given.label}`)
    // After the flight, mark, asks and phrase are still the values of the render in which the
    // answer was given.
    if (!asks) {
      // The given answer replaces the one in the mark; the chosen categories are filed in the same
      // call.
      props.onPlace({ ...mark, answer: given.id })
      props.onClose()
      return
    }
    // The screen stays open, since the words themselves have not been placed yet.
    props.onCategoryAnswer(asks.name, given.id, asks.row)
    part.endAsking()
    clearSigns()
    // The same element shows the words next, so it must come back from where it flew.
    restCard(phraseElement.current)
  }

  usePartDrag({
    frame,
    phrase: phraseElement,
    wash,
    edges,
    keyMap,
    isFree: () => !busy.current && !isGuarded(),
    answer: (direction, speed) => void answer(direction, speed),
  })

  function press(event: KeyboardEvent) {
    const { key, target } = event
    const isModified = event.altKey || event.ctrlKey || event.metaKey
    // In the field for a new category, arrows and Enter belong to the text.
    if (isImeKey(event) || isModified || isEditableElement(target)) return
    const direction = ARROWS[key]
    const word = target instanceof Element ? target.closest('.orvek-sd-word') : null
    if (direction) {
      // A held key answers once. Its repeats are still swallowed below, so they don't scroll the
      // page.
      if (!event.repeat) void answer(direction)
    } else if (word && (key === 'Enter' || key === ' ')) {
      // With words 2 to 4 marked, Enter on word 6 marks 2 to 6.
      if (!event.repeat && !asks) part.select(pressWord(range, Number(word.getAttribute('data-sd-w'))))
    } else return
    event.preventDefault()
    event.stopPropagation()
  }

  return (
    <FocusScope.Root asChild trapped loop onMountAutoFocus={(event) => event.preventDefault()}>
      <div
        ref={frame}
        className="orvek-sd-frame orvek-sd-partscreen"
        role="dialog"
        aria-modal
        aria-label={labels.part}
        tabIndex={-1}
        onKeyDown={press}
        onPointerDown={(event) => event.stopPropagation()}
      >
        <div className="orvek-sd-top">
          <CornerButton corner="tl" label={labels.keep} shortcut="Escape" onClick={leave}>
            <XGlyph aria-hidden />
          </CornerButton>
          <span className="orvek-sd-corner-slot" />
          {canForget && (
            <CornerButton
              corner="br"
              label={labels.forget}
              onClick={() => {
                if (isGuarded()) return
                props.onForget(range)
                props.announce(labels.forgotten)
                props.onClose()
              }}
            >
              <Trash2Glyph aria-hidden />
            </CornerButton>
          )}
        </div>
        <Sentence ref={sentence} part={part} isGuarded={isGuarded} />
        <div ref={stage} className="orvek-sd-phrase-stage">
          <div ref={phraseElement} className="orvek-sd-phrase">
            {asks && <span className="orvek-sd-kicker">{labels.category}</span>}
            <p className="orvek-sd-phrase-text" data-quoted={flag(!asks)}>
              {phrase}
            </p>
            {!asks && nowLine && (
              <span className="orvek-sd-now" data-tone={applies?.tone}>
                {nowLine}
              </span>
            )}
          </div>
        </div>
        <CategoryChips part={part} screen={props} />
        <EdgeButtons
          keyMap={keyMap}
          refs={edges}
          suggested={edgeOfAnswer(keyMap, markAnswer(mark, state))}
          suggestionLabel={labels.suggestion}
          mode="both"
          onAnswer={(direction) => void answer(direction)}
        />
        <DeckWash ref={wash} keyMap={keyMap} />
      </div>
    </FocusScope.Root>
  )
}
