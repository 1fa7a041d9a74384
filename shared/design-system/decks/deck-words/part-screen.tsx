// Marks a stretch of a card's words, files it under categories, and answers it on its own like a small card.
import { flag } from '@quendal/design-system/attributes'
import { Input } from '@quendal/design-system/control-input'
import type { CategoryRow } from '@quendal/design-system/deck-answers/source'
import { CornerButton, EdgeButtons } from '@quendal/design-system/deck-card/buttons'
import { fitTitle, textPx, watchDeckLayout } from '@quendal/design-system/deck-card/fitting'
import { DeckWash, type WashHandle } from '@quendal/design-system/deck-card/wash'
import {
  attachDeckDrag,
  dragCard,
  type EdgeButtons as EdgeRefs,
  flyCardOut,
  lightEdge,
  restCard,
  returnCard,
} from '@quendal/design-system/deck-hand'
import { answerRecordOf, edgeOfAnswer } from '@quendal/design-system/deck-rules/answers'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import { markAnswer, overlaps, wordsOf } from '@quendal/design-system/deck-rules/marks'
import type { DeckItem, DeckRules, DeckState, EdgeMap, PartMark } from '@quendal/design-system/deck-rules/records'
import type { DeckLabels } from '@quendal/design-system/deck-rules/texts'
import { isEditableElement } from '@quendal/design-system/editable'
import { useEscapeLayer } from '@quendal/design-system/layers'
import { PlusGlyph, Trash2Glyph, XGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { FocusScope } from 'radix-ui/internal'
import { type KeyboardEvent, type PointerEvent, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { phraseOf, pressWord, type WordRange } from './word-selection'

const GUARD_MS = 350
const KEEP_ID = '__keep'
const ARROWS: Readonly<Record<string, Direction>> = {
  ArrowRight: 'right',
  ArrowLeft: 'left',
  ArrowUp: 'up',
  ArrowDown: 'down',
}

export interface PartScreenProps {
  item: DeckItem
  parts: readonly PartMark[]
  keyMap: EdgeMap
  state: DeckState
  rules: DeckRules
  labels: DeckLabels
  initial: WordRange
  categories: readonly string[]
  rows?: readonly CategoryRow[]
  allowNewCategories: boolean
  onPlace(mark: PartMark): void
  onForget(range: WordRange): void
  onCategoryAnswer(name: string, answer: string, row: string | undefined): void
  onClose(): void
  announce(text: string): void
}

interface NewCategory {
  readonly name: string
  readonly row: string | undefined
}

const sameList = (one: readonly string[], other: readonly string[]) =>
  one.length === other.length && one.every((value, at) => value === other[at])

interface ChipRow {
  readonly id: string | undefined
  readonly label?: string
  readonly categories: readonly string[]
}

function chipRows(
  rows: readonly CategoryRow[] | undefined,
  offered: readonly string[],
  added: readonly NewCategory[],
): ChipRow[] {
  const addedNames = added.map(({ name }) => name)
  if (!rows?.length) return [{ id: undefined, categories: [...new Set([...offered, ...addedNames])] }]
  const named = new Set(rows.flatMap(({ categories }) => categories))
  return rows.map(({ id, label, categories }, at) => {
    const unnamed = at === 0 ? offered.filter((name) => !named.has(name) && !addedNames.includes(name)) : []
    const own = added.filter(({ row }) => row === id).map(({ name }) => name)
    return { id, label, categories: [...new Set([...categories, ...unnamed, ...own])] }
  })
}

export function PartScreen(props: PartScreenProps) {
  const { item, parts, keyMap, state, rules, labels, initial } = props
  const words = wordsOf(item.text)
  const opened = parts.find(({ start, end }) => initial.start >= start && initial.start <= end)
  const [range, setRange] = useState<WordRange>(opened ?? initial)
  const [chosen, setChosen] = useState<readonly string[]>(opened?.categories ?? [])
  const [added, setAdded] = useState<readonly NewCategory[]>([])
  const [addingIn, setAddingIn] = useState<{ row: string | undefined } | null>(null)
  const [typed, setTyped] = useState('')
  const [answering, setAnswering] = useState<NewCategory | null>(null)
  /** The field for a new category was left by Escape; its blur adds nothing. */
  const isLeft = useRef(false)

  const frame = useRef<HTMLDivElement>(null)
  const sentence = useRef<HTMLDivElement>(null)
  const stage = useRef<HTMLDivElement>(null)
  const phraseElement = useRef<HTMLDivElement>(null)
  const wash = useRef<WashHandle>(null)
  const [edges] = useState<EdgeRefs>({})
  const busy = useRef(false)
  const openedAt = useRef(0)
  const isGuarded = () => performance.now() - openedAt.current < GUARD_MS

  const existing = parts.find(({ start, end }) => start === range.start && end === range.end)
  const mark: PartMark = {
    ...range,
    categories: chosen,
    suggested: existing?.suggested ?? null,
    answer: existing?.answer ?? null,
  }
  const applies = answerRecordOf(rules, item, markAnswer(mark, state))
  const phrase = answering?.name ?? phraseOf(words, range)
  const nowLine = existing && [applies?.label, ...existing.categories].filter(Boolean).join(' · ')
  const canForget = !answering && parts.some((part) => overlaps(part, range))

  useLayoutEffect(() => {
    openedAt.current = performance.now()
    const first = sentence.current?.querySelector<HTMLElement>('[data-first]')
    first?.scrollIntoView({ block: 'nearest' })
    first?.focus({ preventScroll: true })
  }, [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: another phrase is fitted anew.
  useLayoutEffect(() => {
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

  function keep() {
    const isSame = existing ? sameList(existing.categories, chosen) : chosen.length === 0
    if (!isSame) props.onPlace(mark)
    props.onClose()
  }

  /** Where every edge has an answer, this alone files words that get none. */
  const leavingKeeps = edgeOfAnswer(keyMap, KEEP_ID) === undefined
  function leave() {
    if (answering) setAnswering(null)
    else if (leavingKeeps) keep()
    else props.onClose()
  }
  useEscapeLayer(true, (event) => {
    event.preventDefault()
    leave()
  })

  function select(next: WordRange) {
    setRange(next)
    const same = parts.find(({ start, end }) => start === next.start && end === next.end)
    if (same) setChosen(same.categories)
  }

  async function answer(direction: Direction, speed = 0): Promise<void> {
    const given = keyMap[direction]
    if (!given || busy.current || isGuarded()) {
      returnCard(phraseElement.current)
      clearSigns()
      return
    }
    if (given.id === KEEP_ID) {
      returnCard(phraseElement.current)
      clearSigns()
      if (answering) setAnswering(null)
      else keep()
      return
    }
    busy.current = true
    wash.current?.show(given, direction, 1)
    lightEdge(edges, direction)
    await flyCardOut(phraseElement.current, direction, speed)
    busy.current = false
    props.announce(`${phrase}: ${given.label}`)
    if (!answering) {
      props.onPlace({ ...mark, answer: given.id })
      props.onClose()
      return
    }
    props.onCategoryAnswer(answering.name, given.id, answering.row)
    setAnswering(null)
    clearSigns()
    restCard(phraseElement.current)
  }

  const latest = useRef({ answer, keyMap })
  useLayoutEffect(() => {
    latest.current = { answer, keyMap }
  })
  useEffect(() => {
    if (!frame.current) return
    return attachDeckDrag(frame.current, {
      enabled: () => !busy.current && performance.now() - openedAt.current >= GUARD_MS,
      directions: () => latest.current.keyMap,
      move(dx, dy, direction, progress) {
        const aimed = direction && latest.current.keyMap[direction]
        dragCard(phraseElement.current, dx, dy)
        if (aimed) wash.current?.show(aimed, direction, progress)
        else wash.current?.hide()
        lightEdge(edges, aimed && progress >= 1 ? direction : null)
      },
      release() {
        returnCard(phraseElement.current)
        wash.current?.hide()
        lightEdge(edges)
      },
      commit: (direction, speed) => void latest.current.answer(direction, speed),
    })
  }, [edges])

  /** Sweeps over words, or drags one end of the selection. */
  function startSweep(event: PointerEvent) {
    const { target, pointerId } = event
    if (isGuarded() || answering || event.button !== 0 || !(target instanceof Element)) return
    const handle = target.closest('[data-sd-handle]')?.getAttribute('data-sd-handle')
    const anchor = wordAt(target)
    if (!handle && anchor === undefined) return
    event.preventDefault()
    const from = range
    let hasSwept = false
    const listening = new AbortController()
    const { signal } = listening
    const follow = (moved: globalThis.PointerEvent) => {
      if (moved.pointerId !== pointerId) return
      const word = wordAt(document.elementFromPoint(moved.clientX, moved.clientY))
      if (word === undefined) return
      if (handle === 's') select({ start: Math.min(word, from.end), end: from.end })
      else if (handle === 'e') select({ start: from.start, end: Math.max(word, from.start) })
      else if (anchor !== undefined && (hasSwept || word !== anchor)) {
        hasSwept = true
        select({ start: Math.min(anchor, word), end: Math.max(anchor, word) })
      }
    }
    const end = (ended: globalThis.PointerEvent) => {
      if (ended.pointerId !== pointerId) return
      listening.abort()
      if (ended.type === 'pointerup' && !handle && !hasSwept && anchor !== undefined) select(pressWord(from, anchor))
    }
    window.addEventListener('pointermove', follow, { signal })
    window.addEventListener('pointerup', end, { signal })
    window.addEventListener('pointercancel', end, { signal })
  }

  function press(event: KeyboardEvent) {
    const { key, target } = event
    const isModified = event.altKey || event.ctrlKey || event.metaKey
    if (isImeKey(event) || isModified || (target instanceof Element && isEditableElement(target))) return
    const direction = ARROWS[key]
    const word = target instanceof Element ? target.closest('.orvek-sd-word') : null
    if (direction) {
      if (!event.repeat) void answer(direction)
    } else if (word && (key === 'Enter' || key === ' ')) {
      if (!event.repeat && !answering) select(pressWord(range, Number(word.getAttribute('data-sd-w'))))
    } else return
    event.preventDefault()
    event.stopPropagation()
  }

  const rows = chipRows(props.rows, props.categories, added)
  const allNames = new Set(rows.flatMap(({ categories }) => categories))

  function addCategory() {
    if (isLeft.current) return
    const name = typed.trim()
    const row = addingIn?.row
    setAddingIn(null)
    setTyped('')
    if (!name) return
    if (!allNames.has(name)) setAdded([...added, { name, row }])
    if (!chosen.includes(name)) setChosen([...chosen, name])
    if (state.categories[name]?.answer == null) setAnswering({ name, row })
  }

  const toggle = (name: string) =>
    setChosen(chosen.includes(name) ? chosen.filter((other) => other !== name) : [...chosen, name])

  const isSelected = (word: number) => word >= range.start && word <= range.end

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
        <div
          ref={sentence}
          className="orvek-sd-sentence"
          data-sd-noswipe=""
          data-dim={flag(answering)}
          onPointerDown={startSweep}
        >
          {words.map((word, at) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: a word is its place in the text.
            <span key={at}>
              {at > 0 && (
                <span className="orvek-sd-space" data-sd-sp={at} data-sel={flag(isSelected(at) && isSelected(at - 1))}>
                  {' '}
                </span>
              )}
              {!answering && at === range.start && <span className="orvek-sd-handle" data-sd-handle="s" aria-hidden />}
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
              {!answering && at === range.end && <span className="orvek-sd-handle" data-sd-handle="e" aria-hidden />}
            </span>
          ))}
        </div>
        <div ref={stage} className="orvek-sd-phrase-stage">
          <div ref={phraseElement} className="orvek-sd-phrase">
            {answering && <span className="orvek-sd-kicker">{labels.category}</span>}
            <p className="orvek-sd-phrase-text" data-quoted={flag(!answering)}>
              {phrase}
            </p>
            {!answering && nowLine && (
              <span className="orvek-sd-now" data-tone={applies?.tone}>
                {nowLine}
              </span>
            )}
          </div>
        </div>
        <div className="orvek-sd-chip-rows" data-sd-noswipe="">
          {rows.map((row) => (
            // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout.
            <div key={row.id ?? ''} role="group" className="orvek-sd-chips" aria-label={row.label ?? labels.category}>
              {row.label && <span className="orvek-sd-label">{row.label}</span>}
              {row.categories.map((name) => {
                const answerId = state.categories[name]?.answer
                return (
                  <button
                    key={name}
                    type="button"
                    className="orvek-sd-chip"
                    aria-pressed={chosen.includes(name)}
                    data-tone={answerRecordOf(rules, item, answerId)?.tone}
                    data-dot={flag(answerId)}
                    disabled={answering !== null}
                    onClick={() => toggle(name)}
                  >
                    {name}
                  </button>
                )
              })}
              {props.allowNewCategories &&
                !answering &&
                (addingIn && addingIn.row === row.id ? (
                  <Input
                    autoFocus
                    aria-label={labels.newCategory}
                    enterKeyHint="done"
                    autoComplete="off"
                    value={typed}
                    onChange={({ target }) => setTyped(target.value)}
                    onBlur={addCategory}
                    onKeyDown={(event) => {
                      event.stopPropagation()
                      if (isImeKey(event)) return
                      if (event.key === 'Enter') event.currentTarget.blur()
                      if (event.key !== 'Escape') return
                      event.preventDefault()
                      isLeft.current = true
                      setTyped('')
                      setAddingIn(null)
                    }}
                  />
                ) : (
                  <button
                    type="button"
                    className="orvek-sd-chip"
                    data-add=""
                    aria-label={row.label ? `${labels.addCategory}: ${row.label}` : labels.addCategory}
                    title={labels.addCategory}
                    onClick={() => {
                      isLeft.current = false
                      setAddingIn({ row: row.id })
                    }}
                  >
                    <PlusGlyph aria-hidden />
                  </button>
                ))}
            </div>
          ))}
        </div>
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

/** A space counts as the word after it. */
function wordAt(element: Element | null): number | undefined {
  const word = element?.closest('[data-sd-w], [data-sd-sp]')
  const at = word?.getAttribute('data-sd-w') ?? word?.getAttribute('data-sd-sp')
  return at == null ? undefined : Number(at)
}
