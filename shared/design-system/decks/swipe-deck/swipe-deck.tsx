// The card deck: one card at a time, with all that answers it around it.
import { flag } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/control-button'
import { buttonMode, COMPACT_QUERY, EdgeButtons } from '@quendal/design-system/deck-card/buttons'
import { DeckTextContext } from '@quendal/design-system/deck-card/text-slot'
import { DeckWash } from '@quendal/design-system/deck-card/wash'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { EdgeMap } from '@quendal/design-system/deck-rules/records'
import { ErrorBox } from '@quendal/design-system/errors'
import { useEscapeLayer, useLayersOpenedAbove } from '@quendal/design-system/layers'
import { Spinner } from '@quendal/design-system/spinner'
import { useMediaQuery } from '@quendal/kit/media-query'
import { useContext, useEffect, useLayoutEffect, useRef } from 'react'
import { BottomBar, TopBar } from './deck-bars'
import { pressDeckKey } from './deck-keys'
import { DeckStop } from './deck-stop'
import { runDemo } from './demo'
import { DeckEmptyScreen } from './end-screen'
import { PinnedJumpList } from './jump-list'
import { OpenBoxes } from './open-boxes'
import type { SwipeDeckProps } from './props'
import { type DeckRun, useDeckRun } from './run/use-deck-run'
import { markTourSeen, TOUR_KEY, tourSeen } from './tour'
import { useDeckPointer } from './use-deck-pointer'
import { useDictation } from './use-dictation'
import { useTimeLimit } from './use-time-limit'

/**
 * Holds together what surrounds a run: useDeckRun owns the state and the acts, while this
 * component connects keys, pointer, time limit, dictation and demo to them and chooses which
 * screen to draw.
 */
export function SwipeDeck(props: SwipeDeckProps) {
  const run = useDeckRun(props)
  const { parts, state, entry, item, view, labels } = run
  const readout = useRef<HTMLDivElement>(null)
  const finger = useRef<HTMLDivElement>(null)
  const demoLabel = useRef<HTMLDivElement>(null)
  const ripple = useRef<HTMLDivElement>(null)
  // Long-lived listeners read the run through this ref, so they see the newest state without being
  // attached again on each render.
  const latest = useRef(run)
  useLayoutEffect(() => {
    latest.current = run
  })
  useDeckPointer(latest, readout)

  const isCovered = useLayersOpenedAbove(true) > 0
  // The key listener outlives renders, so it reads from a ref whether another layer lies over the
  // deck.
  const covered = useRef(isCovered)
  useLayoutEffect(() => {
    covered.current = isCovered
  })
  const { keyScope, keyboard, layout, onExit, onComplete, tourKey } = props
  useEffect(() => {
    const root = latest.current.parts.root.current
    // With page scope the keys work wherever the focus is; otherwise only key presses from inside
    // the deck reach the listener. The keyboard prop turns this off only when it is false.
    const scope = keyScope === 'page' ? window : root
    if (keyboard === false || !scope) return
    const press = (event: Event) => {
      // The details lie over the deck but are a part of it, so undo works there too.
      if (!covered.current || latest.current.state.detailsOpen)
        pressDeckKey(latest.current, event as globalThis.KeyboardEvent)
    }
    scope.addEventListener('keydown', press)
    return () => scope.removeEventListener('keydown', press)
  }, [keyScope, keyboard])
  // Escape is taken only by a fullscreen deck that has a way out; in any other layout it is left
  // to others.
  useEscapeLayer(layout === 'fullscreen' && onExit !== undefined, (event) => {
    event.preventDefault()
    onExit?.()
  })

  const seconds = useTimeLimit(run, isCovered)
  const dictation = useDictation(run)
  const renderer = useContext(DeckTextContext)
  useEffect(() => void renderer?.prepare?.(), [renderer])

  // A deck without items has the empty screen instead and never counts as ended.
  const isEnd = entry?.kind === 'end' && view.status === 'ready' && view.items.length > 0
  // An answer still being saved or a refusal still in the view holds onComplete back, even with
  // the end on screen.
  const isSaved = !view.answering && view.refusals.size === 0
  // Lets onComplete run once for each arrival at the end. Renders while the end stays in front do
  // not repeat it, but an undo that leads back to a card clears the flag, and the next arrival
  // calls it again.
  const ended = useRef(false)
  useEffect(() => {
    if (!isEnd) ended.current = false
    if (!isEnd || !isSaved || ended.current) return
    ended.current = true
    onComplete?.()
  }, [isEnd, isSaved, onComplete])

  const { goTo } = props
  // Depends on the object, not on its id: a new goTo object with the same id goes to that card
  // again.
  useEffect(() => {
    if (goTo) latest.current.browseTo(`card:${goTo.id}`)
  }, [goTo])

  const showMoves = () =>
    void runDemo(latest.current, { finger: finger.current, label: demoLabel.current, ripple: ripple.current })
  // Keeps the function of the first render. That is enough, because it reads the run and the
  // elements from refs at the time it is called.
  const showsMoves = useRef(showMoves)
  const hasCard = item !== null && view.status === 'ready'
  useEffect(() => {
    // A string keeps a tour of its own, so "intro" is stored under "orvek.swipe-deck.tour.intro";
    // any other value that is not false or undefined shares the common key.
    const key = typeof tourKey === 'string' ? `${TOUR_KEY}.${tourKey}` : TOUR_KEY
    if (tourKey === undefined || tourKey === false || !hasCard || tourSeen(key)) return
    markTourSeen(key)
    // After the card has come in.
    const timer = setTimeout(() => showsMoves.current(), 500)
    // A deck that closes or loses its card within the half second starts no demo.
    return () => clearTimeout(timer)
  }, [tourKey, hasCard])

  const compact = useMediaQuery(COMPACT_QUERY)
  const mode = buttonMode(props.edgeButtons, compact)
  const keyMap = item?.answers
  // What came of the last card can be read while the next one is awaited.
  const status = run.revealed === undefined ? view.status : 'ready'
  const isEmpty = status === 'ready' && view.items.length === 0
  // The card's own setting goes before the deck's, even when it is false.
  const showsChoices = item?.choicesOnCard ?? props.choicesOnCard ?? false
  const isPlaying = hasCard && !state.reviews
  const vertical = Boolean(keyMap?.up || keyMap?.down || item?.degree)
  // Built once and placed either above the frame or inside the bottom bar, depending on
  // toolsBelow.
  const tools = <TopBar run={run} onHelp={() => run.patch({ box: { kind: 'help' } })} />

  return (
    <div
      ref={parts.root}
      className="orvek-sd"
      data-layout={layout}
      data-sides={props.cardTakesSides || showsChoices ? 'card' : undefined}
      data-buttons={mode}
      data-choices={flag(showsChoices)}
      data-sizes-itself={flag(props.sizesItself)}
      // A finger scrolls the page where the card has no answer up or down.
      data-sd-pan={vertical || !isPlaying ? undefined : 'y'}
      data-look-through={flag(state.looksThrough)}
      data-demo={flag(state.demo)}
      tabIndex={-1}
      onFocusCapture={() => {
        // Remembered because a focused control can vanish with its card; useDeckRun then moves the
        // focus to the new layer.
        parts.hadKeyboard = true
      }}
      onBlurCapture={({ relatedTarget, currentTarget }) => {
        // When its control is gone, nothing takes the keyboard over.
        if (relatedTarget && !currentTarget.contains(relatedTarget)) parts.hadKeyboard = false
      }}
      onPointerDownCapture={({ target }) => {
        // The target may be something other than an Element, which has no closest method.
        const isInBody = target instanceof Element && target.closest('.orvek-sd-body') !== null
        // A press anywhere outside the card's body lifts the lock, while a press inside it leaves
        // the lock in place.
        if (state.locked && !isInBody) run.patch({ locked: false })
        if (item && target instanceof Element && target.closest('.orvek-sd-layer')) run.touch()
      }}
    >
      {!props.toolsBelow && tools}
      <div className="orvek-sd-frame">
        <div className="orvek-sd-stage">
          {status === 'loading' && (
            <div className="orvek-sd-waiting" aria-busy="true">
              <Spinner />
            </div>
          )}
          {status === 'error' && <ReadFailure run={run} />}
          {isEmpty && (
            <DeckEmptyScreen {...props.empty} title={props.empty?.title ?? labels.emptyTitle} layerRef={parts.layer} />
          )}
          {status === 'ready' && !isEmpty && <DeckStop run={run} />}
        </div>
        {isPlaying && keyMap && !showsChoices && !state.looksThrough && (
          <EdgeButtons
            keyMap={keyMap}
            suggested={run.suggestedEdge}
            refs={parts.edges}
            suggestionLabel={labels.suggestion}
            mode={mode}
            onAnswer={(direction) => pressEdge(run, direction)}
          />
        )}
      </div>
      <DeckWash ref={parts.wash} keyMap={keyMap ?? NO_KEYS} />
      <BottomBar run={run} seconds={seconds}>
        {props.toolsBelow && tools}
      </BottomBar>
      {props.browse?.jump === 'pinned' && (
        <PinnedJumpList
          steps={run.walk.steps}
          currentId={entry?.id}
          state={view.state}
          rules={run.rules}
          labels={labels}
          isDone={run.walk.isDone}
          onPick={run.browseTo}
        />
      )}
      <div ref={readout} className="orvek-sd-readout" aria-hidden />
      <div className="orvek-sd-bubble" aria-hidden />
      <div ref={finger} className="orvek-sd-finger" aria-hidden />
      <div ref={ripple} className="orvek-sd-ripple" aria-hidden />
      <div ref={demoLabel} className="orvek-sd-demo-label" aria-hidden />
      <div ref={parts.live} className="orvek-sd-sr" role="status" aria-live="polite" />
      <OpenBoxes run={run} dictation={dictation} onShowMoves={showMoves} />
    </div>
  )
}

/**
 * One constant object, so the wash gets the same map on each render without a card.
 */
const NO_KEYS: EdgeMap = { up: null, left: null, right: null, down: null }

/**
 * Answers from a button at the edge. An edge without an answer does nothing. A card that must be
 * turned first, or that is graded in study, goes through answerDirection; any other is answered
 * straight away with the details gathered for it.
 */
function pressEdge(run: DeckRun, direction: Direction): void {
  const answer = run.item?.answers[direction]
  if (!answer) return
  if (run.mustTurn || (run.grades && run.props.study)) run.answerDirection(direction, { direct: true })
  else run.answer(answer, direction, { direct: true }, run.detailsOf(run.item?.id ?? ''))
}

function ReadFailure({ run }: { run: DeckRun }) {
  const { view, labels, controller } = run
  return (
    <div className="orvek-sd-waiting">
      <ErrorBox
        className="orvek-sd-error"
        error={view.readError}
        details={view.readErrorDetails}
        operation="Read the list"
        origin="design-system/SwipeDeck"
      />
      <Button onClick={() => controller.binding.retry()}>{labels.tryAgain}</Button>
    </div>
  )
}
