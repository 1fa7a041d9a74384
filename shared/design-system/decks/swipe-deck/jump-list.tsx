// Every card of the deck as a numbered tile, to go to.
import { Button } from '@quendal/design-system/control-button'
import type { DeckItem, DeckRules, DeckState } from '@quendal/design-system/deck-rules/records'
import type { SequenceStep } from '@quendal/design-system/deck-rules/steps'
import { givenAnswer } from '@quendal/design-system/deck-rules/summary'
import type { DeckLabels } from '@quendal/design-system/deck-rules/texts'
import { XGlyph } from '@quendal/icons/glyphs'
import { type KeyboardEvent, memo, useCallback, useId, useLayoutEffect, useRef } from 'react'
import { DeckBox } from './deck-box'

/**
 * Narrows the steps to those that carry a card, so `item` can be read without a cast.
 */
type CardStep = Extract<SequenceStep, { kind: 'card' }>

/**
 * `currentId` and `onPick` deal in step ids, while answers are looked up by the id of the item.
 * The two must not be mixed up.
 */
interface JumpListProps {
  steps: readonly SequenceStep[]
  currentId?: string
  state: DeckState
  rules: DeckRules
  labels: DeckLabels
  isDone(step: SequenceStep): boolean
  onPick(stepId: string): void
}

interface JumpTileProps {
  number: number
  item: DeckItem
  stepId: string
  isCurrent: boolean
  answerLabel?: string
  tone?: string
  onPick(stepId: string): void
}

/** Kept as it is while its own card does not change: a deck may have a thousand. */
const JumpTile = memo(({ number, item, stepId, isCurrent, answerLabel, tone, onPick }: JumpTileProps) => (
  <button
    type="button"
    className="orvek-sd-jump-tile"
    data-sd-jump=""
    data-tone={tone}
    aria-current={isCurrent || undefined}
    aria-label={`${number}. ${item.text}${answerLabel ? `, ${answerLabel}` : ''}`}
    onClick={() => onPick(stepId)}
  >
    <b>{number}.</b> <span className="orvek-sd-jump-text">{item.text}</span>
    {answerLabel && <span className="orvek-sd-jump-dot" />}
  </button>
))

/**
 * Shared by the panel and the pinned list. Steps of other kinds are left out before numbering, so
 * the tiles count 1, 2, 3 without gaps.
 */
function JumpList({ steps, currentId, state, rules, labels, isDone, onPick }: JumpListProps) {
  const cards = steps.filter((step): step is CardStep => step.kind === 'card')
  // The random button draws from these: neither the current card nor one already done. With none
  // left it is disabled.
  const others = cards.filter((step) => step.id !== currentId && !isDone(step))
  // Holds the newest `onPick` while `pick` keeps its identity. A fresh function in each render
  // would defeat the memo and draw every tile again. The ref is set once the render is committed,
  // before anyone can press.
  const latest = useRef(onPick)
  useLayoutEffect(() => {
    latest.current = onPick
  })
  const pick = useCallback((stepId: string) => latest.current(stepId), [])
  // An empty deck has neither a first nor a last card, so both buttons are disabled. With a single
  // card both lead to it.
  const end = (step: CardStep | undefined, label: string) => (
    <Button size="sm" disabled={!step} onClick={() => step && onPick(step.id)}>
      {label}
    </Button>
  )
  return (
    <>
      <div className="orvek-sd-jump-ends">
        {end(cards[0], labels.jumpFirst)}
        {end(cards.at(-1), labels.jumpLast)}
        <Button
          size="sm"
          data-testid="swipe-deck-jump-random"
          disabled={others.length === 0}
          onClick={() => {
            // `Math.random` stays below 1, so the index never reaches the length: 0.7 with 4 cards
            // gives 2.
            const step = others[Math.floor(Math.random() * others.length)]
            if (step) onPick(step.id)
          }}
        >
          {labels.jumpRandom}
        </Button>
      </div>
      <div className="orvek-sd-jump-tiles">
        {cards.map(({ id, item }, at) => {
          // Looked up here so that a tile gets only plain label and tone values, which compare
          // equal until its own answer changes.
          const answer = givenAnswer(rules, item, state.answers[item.id])
          return (
            <JumpTile
              key={id}
              number={at + 1}
              item={item}
              stepId={id}
              isCurrent={id === currentId}
              answerLabel={answer?.label}
              tone={answer?.tone}
              onPick={pick}
            />
          )
        })}
      </div>
    </>
  )
}

/**
 * Up and down also go one tile back or on, in reading order, and not one row.
 */
const TILE_MOVES: Readonly<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/** The arrows move between the tiles, and stop at both ends. */
function moveJumpFocus(event: KeyboardEvent): void {
  // Undefined for every other key, which then passes on untouched, as do arrows pressed while
  // focus is not on a tile.
  const by = TILE_MOVES[event.key]
  const tiles = [...event.currentTarget.querySelectorAll<HTMLElement>('[data-sd-jump]')]
  const at = tiles.indexOf(document.activeElement as HTMLElement)
  if (by === undefined || at < 0) return
  // Keeps the arrow from scrolling and from handlers further up. This holds at both ends too,
  // where `tiles[at + by]` is undefined and focus stays put.
  event.preventDefault()
  event.stopPropagation()
  tiles[at + by]?.focus()
}

/**
 * Falls back to the first tile when none is current, and to nothing when there are no tiles.
 */
const currentTile = (within: Element | null) =>
  within?.querySelector<HTMLElement>('[data-sd-jump][aria-current]') ??
  within?.querySelector<HTMLElement>('[data-sd-jump]')

/**
 * Opens on the current tile: `focusFirst` scrolls it into view and returns it to the box as the
 * element to focus.
 */
export function JumpPanel({ onClose, ...list }: JumpListProps & { onClose(): void }) {
  const { labels } = list
  return (
    <DeckBox
      label={labels.jump}
      testId="swipe-deck-jump-panel"
      panelClassName="orvek-sd-jump"
      onClose={onClose}
      closesBeside
      onKeyDown={moveJumpFocus}
      focusFirst={(panel) => {
        const tile = currentTile(panel)
        tile?.scrollIntoView({ block: 'nearest', inline: 'center' })
        return tile
      }}
    >
      <div className="orvek-sd-chooser-head">
        <span className="orvek-sd-chooser-title">{labels.jump}</span>
        <button type="button" className="orvek-sd-chooser-close" aria-label={labels.close} onClick={onClose}>
          <XGlyph aria-hidden />
        </button>
      </div>
      <JumpList {...list} />
    </DeckBox>
  )
}

/**
 * The same list, standing open beside the deck. It follows the current card by scrolling only and
 * leaves the focus where it is.
 */
export function PinnedJumpList(list: JumpListProps) {
  const id = useId()
  const region = useRef<HTMLElement>(null)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another current card comes into view.
  useLayoutEffect(() => {
    // Scrolls no further than needed. For a tile at 500, 40 high, in a box 300 high: a scroll of 0
    // becomes 240, which puts the tile at the bottom edge; 600 becomes 500, which puts it at the
    // top; 300 stays, as the tile is already in view. This relies on the scrolling box being the
    // tile's `offsetParent`.
    const tile = currentTile(region.current)
    const box = tile?.offsetParent
    // Not `scrollIntoView`, which would scroll the page too.
    if (tile && box)
      box.scrollTop = Math.min(
        tile.offsetTop,
        Math.max(box.scrollTop, tile.offsetTop - box.clientHeight + tile.offsetHeight),
      )
  }, [list.currentId])
  return (
    <nav
      ref={region}
      className="orvek-sd-pinned"
      data-testid="swipe-deck-jump-pinned"
      aria-labelledby={id}
      onKeyDown={moveJumpFocus}
    >
      <p id={id} className="orvek-sd-pinned-title">
        {list.labels.jump}
      </p>
      <JumpList {...list} />
    </nav>
  )
}
