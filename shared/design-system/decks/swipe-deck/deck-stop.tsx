// The stop of the walk that is in front: a card, a group to pick from, or the end.
import { Button } from '@quendal/design-system/control-button'
import { CardFace } from '@quendal/design-system/deck-card/card-face'
import { DetailsPanel } from '@quendal/design-system/deck-card/details-panel'
import { HostPart } from '@quendal/design-system/deck-card/host-part'
import { hasFinePointer } from '@quendal/design-system/deck-hand'
import { degreeValueLabel } from '@quendal/design-system/deck-rules/degrees'
import { DECK_DIRECTIONS } from '@quendal/design-system/deck-rules/directions'
import { stepOfOps } from '@quendal/design-system/deck-rules/operations'
import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import { deckSummary, givenAnswer } from '@quendal/design-system/deck-rules/summary'
import { fillIn } from '@quendal/design-system/deck-rules/texts'
import { DOUBLE_PRESS_MS } from '@quendal/kit/presses/times'
import type { ReactNode } from 'react'
import { useMemo } from 'react'
import { reviewedAnswer } from './answer-words'
import { DeckEndScreen } from './end-screen'
import { OptionsList } from './options-list'
import type { CardContext } from './props'
import { cardsElsewhere, RefusalPanel } from './refusal-panel'
import type { DeckRun } from './run/use-deck-run'

/** The refusal that the person should read now: this card's, else one that belongs to no card in front. */
function refusalToShow({ view, item, walk }: DeckRun) {
  const shown = [...view.refusals.values()].filter(({ dismissed }) => !dismissed)
  const isUnreachable = (id: string | null) => !walk.steps.some((step) => step.id === `card:${id}`)
  return (
    shown.find(({ itemId }) => itemId === item?.id) ??
    shown.find(({ itemId, isUndo }) => itemId === null || isUndo || isUnreachable(itemId))
  )
}

export function DeckStop({ run }: { run: DeckRun }) {
  const { entry, state, props, view, rules, labels, parts, controller, item } = run
  const refusal = refusalToShow(run)
  const panel = refusal && (
    <RefusalPanel
      refusal={refusal}
      cards={cardsElsewhere(refusal, controller, item?.id ?? null)}
      labels={labels}
      place={props.study ? 'card' : props.refusal}
      onRetry={() => run.retry(refusal)}
      onDismiss={() => controller.dismissRefusal(refusal)}
    />
  )
  const result = useMemo(
    () => (entry?.kind === 'end' || state.reviews ? deckSummary(view.items, view.state, rules) : undefined),
    [entry?.kind, state.reviews, view.items, view.state, rules],
  )

  if (result) {
    const later = view.setAside.size
    const missed = result.entries.filter(({ right }) => right === false).length
    const skipped = result.entries.filter(
      ({ item, answer, shown }) => shown && !item.readOnly && (!answer || answer.meaning === 'skip'),
    ).length
    const startRound = (kind: 'missed' | 'skipped' | 'all') => {
      props.retake?.onRound(kind)
      const again = result.entries.filter(
        ({ right, answer }) =>
          kind === 'all' || (kind === 'missed' ? right === false : !answer || answer.meaning === 'skip'),
      )
      run.patch({
        round: state.round + 1,
        again: new Set(again.map(({ item }) => item.id)),
        touched: null,
        reviews: false,
      })
      parts.attempts.clear()
      parts.seenBacks.clear()
      if (kind !== 'missed') controller.askLaterAgain()
      controller.browse(null)
    }
    const actions = [
      later > 0 && !props.laterReturns && !props.retake && (
        <Button
          key="later"
          onClick={() => {
            controller.askLaterAgain()
            controller.browse(null)
          }}
        >
          {labels.laterAgain}
        </Button>
      ),
      props.retake && missed > 0 && (
        <Button key="missed" onClick={() => startRound('missed')}>
          {fillIn(labels.retakeMissed, { n: missed })}
        </Button>
      ),
      props.retake && skipped > 0 && (
        <Button key="skipped" onClick={() => startRound('skipped')}>
          {fillIn(labels.retakeSkipped, { n: skipped })}
        </Button>
      ),
      props.retake && (
        <Button key="all" onClick={() => startRound('all')}>
          {labels.newRound}
        </Button>
      ),
      props.onExit && (
        <Button key="exit" variant="primary" onClick={() => props.onExit?.()}>
          {labels.finishExit}
        </Button>
      ),
    ].filter(Boolean)
    return (
      <>
        {panel}
        <DeckEndScreen
          key={state.reviews ? 'review' : 'end'}
          result={result}
          rules={rules}
          labels={labels}
          groupLabels={props.groupLabels}
          layerRef={parts.layer}
          enterFrom={state.enterFrom}
          actions={actions.length > 0 ? actions : undefined}
          hostActions={props.endActions}
          body={props.renderEndBody && <HostPart what="summary" draw={() => props.renderEndBody?.(result)} />}
          onChange={({ id }) => run.browseTo(`card:${id}`)}
          onAgain={view.answerAgain && !props.retake ? run.answerAgain : undefined}
          reviewSwitch={props.reviewSwitch}
          onSwitch={(item, answer) => {
            const op = { kind: 'answer', itemId: item.id, answer } as const
            void controller.commit(stepOfOps(view.state, [op], () => item))
          }}
          review={state.reviews ? { onBack: () => run.patch({ reviews: false }) } : undefined}
          lateReceipts={view.lateReceipts}
          later={props.retake ? 0 : later}
          saving={view.saving}
        />
      </>
    )
  }
  if (entry?.kind === 'pick') {
    return (
      <OptionsList
        key={entry.id}
        step={entry}
        chosen={view.state.picks[entry.group]}
        label={props.groupLabels?.[entry.group] ?? labels.pick}
        labels={labels}
        layerRef={parts.layer}
        enterFrom={state.enterFrom}
        onPick={run.pick}
      />
    )
  }
  return item && <FrontCard key={`${item.id} ${state.serial}`} run={run} item={item} panel={panel} />
}

function FrontCard({ run, item, panel }: { run: DeckRun; item: DeckItem; panel: ReactNode }) {
  const { props, state, labels, parts, side, detail, revealed } = run
  const context: CardContext = {
    item,
    detail,
    setDetail: (detail) => run.setDetail(item.id, detail),
    answer(answerId, detail) {
      const answer = run.rules && [...Object.values(item.answers), ...item.more].find((each) => each?.id === answerId)
      const direction = DECK_DIRECTIONS.find((edge) => item.answers[edge]?.id === answerId) ?? null
      if (answer) run.answer(answer, direction, { direct: true }, detail ?? run.detailsOf(item.id))
    },
    lock: (locked) => run.patch({ locked }),
  }
  const host = (what: string, draw: (() => ReactNode) | undefined) =>
    draw && <HostPart key={item.id} what={what} draw={draw} />

  const hasFace = props.renderFace && (item.back || props.faceWithoutBack)
  const body = props.renderCardBody && host('card', () => props.renderCardBody?.(context))
  const predicted =
    item.predict &&
    degreeValueLabel(item.predict, { degree: detail?.predicted, band: detail?.predictedBand }, '{value}')
  const hint = state.hint?.id === item.id ? state.hint.text : undefined

  function tapCard(target: Element): void {
    if (target.closest('button, a, input, textarea, select, [data-sd-part], .orvek-sd-body, [role="dialog"]')) return
    clearTimeout(parts.wordTap)
    // Whatever a click on a word opens would take the second click of a double click, which marks the word.
    const mayBeDouble = props.editParts !== false && target.closest('[data-sd-t]') !== null
    if (mayBeDouble) parts.wordTap = setTimeout(open, DOUBLE_PRESS_MS)
    else open()

    function open(): void {
      if (item.back) {
        if (!window.getSelection()?.toString()) run.turn()
      } else if (props.clean) {
        target.closest('.orvek-sd-layer')?.querySelector<HTMLElement>("[data-testid='swipe-deck-details']")?.click()
      }
    }
  }

  const given = run.revealed === undefined && !state.again.has(item.id) && run.view.state.answers[item.id]
  const answer = given ? givenAnswer(run.rules, item, given) : undefined
  const givenText = answer && reviewedAnswer({ item, answer, detail: run.view.state.details[item.id] ?? null }, labels)

  return (
    <CardFace
      item={item}
      state={run.view.state}
      rules={run.rules}
      labels={labels}
      keys={props.keyboard !== false}
      clean={props.clean}
      showChoices={item.choicesOnCard ?? props.choicesOnCard}
      choiceIdentity={props.choiceIdentity}
      drawChoice={props.renderChoice && ((answer) => props.renderChoice?.(item, answer))}
      reveal={
        revealed === undefined
          ? undefined
          : {
              chosen: revealed,
              correct: [item.correct ?? []].flat(),
              explanation: host('explanation', () => props.revealAttempt?.explanation(item)),
              onNext: run.next,
            }
      }
      onPrevious={run.previous()}
      onChoose={(answer, direction) => run.answer(answer, direction, { direct: true }, run.detailsOf(item.id))}
      titleSize={props.titleSize}
      mediaLayout={
        (item.mediaLayout ?? props.mediaLayout ?? (body ? 'thumb' : 'stage')) === 'thumb' ? 'thumb' : 'stage'
      }
      photoYields={props.photoYields}
      detail={detail}
      onDetail={(next) => run.setDetail(item.id, next)}
      degree={props.quietScale || run.mustTurn ? undefined : run.grades}
      scaleEnds={props.scaleEnds}
      onDegree={(value, band) => run.answerValue(value, null, { direct: true }, band)}
      predict={run.predict || undefined}
      onPredict={(value, band) => run.setDetail(item.id, { ...detail, predicted: value, predictedBand: band })}
      askPredict={run.asksPredict}
      predicted={predicted ? fillIn(labels.predicted, { value: predicted }) : undefined}
      side={side}
      turnLabel={side === 'back' ? labels.turnBack : labels.turn}
      onTurn={() => run.turn()}
      face={hasFace ? host('face', () => props.renderFace?.(item, side ?? 'front')) : undefined}
      body={body}
      onBodyLeft={() => state.locked && run.patch({ locked: false })}
      actions={props.renderCardActions && host('card actions', () => props.renderCardActions?.(context))}
      info={props.renderCardInfo && host('card information', () => props.renderCardInfo?.(item))}
      tools={props.renderCardTools?.(item)}
      details={
        <DetailsPanel
          item={item}
          section={props.details && host('details', () => props.details?.(item))}
          label={labels.details}
          suggestionLabel={labels.suggestion}
          reasonLabel={labels.reason}
          clean={props.clean}
          open={state.detailsOpen}
          onOpenChange={(detailsOpen) => run.patch({ detailsOpen })}
          onAnswer={(answer, direction, option) => {
            const detail = run.detailsOf(item.id)
            run.answer(answer, direction, { direct: true }, option ? { ...detail, option: option.id } : detail)
          }}
        />
      }
      notice={
        (panel || hint || props.notice || givenText) && (
          <>
            {props.notice}
            {panel}
            {givenText && (
              <p className="orvek-sd-hint" data-testid="swipe-deck-given">{`${labels.answered}: ${givenText}`}</p>
            )}
            {hint && <p className="orvek-sd-hint">{hint}</p>}
          </>
        )
      }
      onClick={tapCard}
      onDoubleClickWord={props.editParts === false ? undefined : run.openPart}
      onOpenPart={run.openPart}
      markHint={props.editParts === false ? undefined : hasFinePointer() ? labels.clickHint : labels.holdHint}
      layerRef={parts.layer}
      onMounted={(layer) => run.cardCame(layer, item.id)}
    />
  )
}
