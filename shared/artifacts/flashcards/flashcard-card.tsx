/*
 * Draws one card as two faces in the same grid cell and turns from one to the other on a press,
 * Enter or Space. `useTurn` gets the ref to the element around both faces and says which side
 * shows and whether a turn is under way; each `Face` works out its own look from that. Both faces
 * stay in the document, so the hidden one has to be kept from focus and from screen readers. Where
 * the application offers windows, the back can also open the deeper cards, and that press must not
 * turn the card.
 */
import { Chip } from '@quendal/design-system/chip'
import { cn } from '@quendal/design-system/cn'
import { LayersGlyph } from '@quendal/icons/glyphs'
import { countedNoun } from '@quendal/kit/format'
import { wholeStart } from '@quendal/kit/whole-characters'
import { useFlashcardWindows } from '@quendal/rich-content/blocks/app-bindings/learning'
import { KindScopeCard } from '@quendal/rich-content/contexts/kind-scope'
import { TapTargetToolButton } from '@quendal/tap-target'
import { type KeyboardEvent, type MouseEvent, type ReactNode, useId, useRef } from 'react'
import { ConfigurableMarkdownContent } from './configurable-markdown-content'
import { faceSize } from './face-size'
import type { Flashcard } from './flashcard-set'
import { type Side, useTurn } from './use-turn'

/**
 * Changes nothing in how the card itself is drawn here; it is just handed on to the window that
 * shows a single card.
 */
export type Layout = 'grid' | 'list'

interface FlashcardCardProps {
  card: Flashcard
  /** The card's place in its list. */
  index: number
  layout: Layout
}

/**
 * The chip and the window button on the card are buttons too, so this list also keeps their
 * presses from turning it.
 */
const ACTS_ALONE = 'a, button, input, select, textarea, summary, [role="button"], [role="link"]'

/** Whether the press belongs to something on the card, such as a link. */
const isOnControl = ({ target, currentTarget }: MouseEvent<HTMLElement>): boolean => {
  // `closest` climbs from the pressed element and may go past the card, so what it finds still has
  // to be checked against the card.
  const control = target instanceof Element && target.closest(ACTS_ALONE)
  // A control around the card doesn't count, hence `contains`. That is also true of the card
  // itself, which is why it is ruled out by name.
  return Boolean(control && control !== currentTarget && currentTarget.contains(control))
}

function selectsTextIn(card: HTMLElement): boolean {
  // Dragging over text ends in a click, which would turn the card away from under the selection.
  // Selected blanks don't count, and only the place where the selection began is looked at.
  const selection = window.getSelection()
  return Boolean(selection?.toString().trim() && card.contains(selection.anchorNode))
}

/** A card with two sides. A press or a key turns it. */
export function FlashcardCard({ card, index, layout }: FlashcardCardProps) {
  const { front, back, subcards } = card
  const pair = useRef<HTMLDivElement>(null)
  const { side, isTurning, flip } = useTurn(pair)
  const shownId = useId()
  const windows = useFlashcardWindows()
  // A back that hasn't arrived is undefined and counts as one line, so the loading words are
  // centred.
  const isMultiLine = back?.includes('\n') === true
  // Decides both the chip and the room kept for it under the text. Without windows there would be
  // nothing for the chip to open.
  const hasDeeper = subcards.length > 0 && windows != null

  const press = (event: MouseEvent<HTMLElement>) => {
    if (!isOnControl(event) && !selectsTextIn(event.currentTarget)) flip()
  }
  const pressKey = (event: KeyboardEvent<HTMLElement>) => {
    // Keys pressed on a link or chip inside bubble up to here. They belong to that element, so the
    // card answers only while it has the focus itself.
    if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return
    // Space would scroll the page. This stands before the check for repeats, so that a held key
    // doesn't scroll either.
    event.preventDefault()
    // A held key would turn the card to and fro.
    if (!event.repeat) flip()
  }
  const face = { shown: side, shownId, isTurning }
  return (
    // biome-ignore lint/a11y/useSemanticElements: a card may hold links, which no button may.
    <div
      role="group"
      // biome-ignore lint/a11y/noNoninteractiveTabindex: Enter and Space turn it.
      tabIndex={0}
      aria-label={`Flashcard ${index + 1}. Click to flip. Showing ${side}`}
      aria-describedby={shownId}
      data-flashcard-card=""
      className="group/flashcard focus-ring relative min-w-0 cursor-pointer rounded-lg transition-opacity duration-180 motion-reduce:transition-none starting:opacity-0"
      onClick={press}
      onKeyDown={pressKey}
    >
      <div ref={pair} className={cn('grid h-full', isTurning && 'transform-3d')}>
        <Face {...face} side="front">
          <ConfigurableMarkdownContent content={front} fontSize={faceSize(front, false)} isCentred />
        </Face>
        <Face {...face} side="back" hasFoot={hasDeeper}>
          <ConfigurableMarkdownContent
            content={back ?? '_Loading…_'}
            isStreamActive={back === undefined}
            fontSize={faceSize(back ?? '', isMultiLine)}
            isCentred={!isMultiLine}
          />
          {hasDeeper && <GoDeeper card={card} onOpen={(options) => windows.open({ window: 'subcards', options })} />}
        </Face>
      </div>
      {windows?.devWindows === true && (
        <span className="absolute start-2 top-2">
          <TapTargetToolButton
            variant="solid"
            ariaLabel="[DEV] Open flashcard in window panel"
            tooltip="[DEV] Open flashcard in window panel"
            onClick={() => windows.open({ window: 'item', options: itemOptions({ card, index, layout }) })}
          />
        </span>
      )}
    </div>
  )
}

/**
 * `index` goes out counted from zero, while the title counts from one: index 0 is "Flashcard 1".
 */
const itemOptions = ({ card, index, layout }: FlashcardCardProps) => ({
  front: card.front,
  back: card.back,
  index,
  layout,
  details: card.additionalDetails ?? null,
  lastResult: null,
  frontImage: null,
  backImage: null,
  title: `Flashcard ${index + 1}`,
})

interface FaceProps {
  side: Side
  shown: Side
  /** The id of the side that shows. */
  shownId: string
  /**
   * While this is true neither face may be `invisible`, since both are seen during the turn.
   * Hidden backsides then do that work, with the back face set half a turn round.
   */
  isTurning: boolean
  /** Something stands below the text. */
  hasFoot?: boolean
  children: ReactNode
}

/** Both sides lie in one place, so that a card is as high as the higher one and nothing moves when it turns. */
function Face({ side, shown, shownId, isTurning, hasFoot = false, children }: FaceProps) {
  // The id moves with this, so the card's `aria-describedby` points to the side that shows and no
  // id occurs twice.
  const isShown = side === shown
  return (
    <KindScopeCard
      id={isShown ? shownId : undefined}
      data-flip-face={isShown ? 'shown' : 'hidden'}
      // Else the keyboard and a screen reader would come upon the answer.
      inert={!isShown}
      className={cn(
        'relative col-start-1 row-start-1 flex min-h-44 items-center justify-center px-5 py-6 md:min-h-56',
        side === 'front' ? 'border-info/50' : 'border-success/50',
        hasFoot && 'pb-12',
        isTurning ? 'backface-hidden' : !isShown && 'invisible',
        isTurning && side === 'back' && 'rotate-y-180',
      )}
    >
      {children}
      <span
        aria-hidden
        className="absolute end-3 bottom-2 text-caption text-label-secondary opacity-0 group-hover/flashcard:opacity-100 group-focus-visible/flashcard:opacity-100 pointer-coarse:opacity-100"
      >
        click to flip
      </span>
    </KindScopeCard>
  )
}

const LONGEST_TITLE = 48

/**
 * A front of exactly 48 characters stays whole; from 49 on it is cut and gets an ellipsis. A front
 * of nothing but blanks gives "Go deeper" before the count.
 */
function deeperTitle({ front, subcards }: Flashcard): string {
  const text = front.trim()
  const start = text.length > LONGEST_TITLE ? `${wholeStart(text, LONGEST_TITLE)}…` : text
  return `${start || 'Go deeper'} · ${countedNoun(subcards.length, 'card')}`
}

/**
 * The parent's front is passed in full beside the title, which may have been cut.
 */
function GoDeeper({ card, onOpen }: { card: Flashcard; onOpen(options: object): void }) {
  return (
    <Chip
      asChild
      tone="emerald"
      icon={<LayersGlyph />}
      label="Go deeper"
      title={`Explore ${countedNoun(card.subcards.length, 'deeper card')}`}
      className="absolute start-3 bottom-2"
      onClick={() => onOpen({ subcards: card.subcards, title: deeperTitle(card), parentFront: card.front })}
    >
      <button type="button" />
    </Chip>
  )
}
