// Whatever dialog a deck has open.
import { Button } from '@quendal/design-system/control-button'
import { DECK_DIRECTIONS } from '@quendal/design-system/deck-rules/directions'
import { marksOf, overlaps, withMark } from '@quendal/design-system/deck-rules/marks'
import { stepOfOps } from '@quendal/design-system/deck-rules/operations'
import type { CardChoice } from '@quendal/design-system/deck-rules/records'
import { lazyWithRecovery } from '@quendal/kit/lazy'
import { Suspense } from 'react'
import { DeckChooser } from './chooser'
import { DeckBox } from './deck-box'
import { JumpPanel } from './jump-list'
import type { DeckRun } from './run/use-deck-run'
import { type DeckKey, DeckKeyList, studyKeys } from './study-menu'
import type { useDictation } from './use-dictation'
import { ConfirmBox, WordsBox } from './words-box'

/**
 * Loaded only when a part box is first drawn. The named export is wrapped as `default`, the shape
 * that a lazy component must resolve to.
 */
const PartScreen = lazyWithRecovery(async () => ({
  default: (await import('@quendal/design-system/deck-words/part-screen')).PartScreen,
}))

/**
 * Stands on an edge that the card leaves free in the part screen. The empty label is replaced by
 * the one from `labels` when it is used.
 */
const KEEP: CardChoice = { id: '__keep', label: '', tone: 'neutral' }

interface OpenBoxesProps {
  run: DeckRun
  dictation: ReturnType<typeof useDictation>
  onShowMoves(): void
}

/**
 * `state.box` holds at most one box, and its `kind` picks the dialog, so two can never be open
 * together. Without a box nothing is drawn.
 */
export function OpenBoxes({ run, dictation, onShowMoves }: OpenBoxesProps) {
  const { state, labels, props, view, rules, controller } = run
  const { box } = state
  switch (box?.kind) {
    case 'words': {
      // The text lives in `state.words` under the item's id and not in the box. The confirm box
      // reads and writes the same entry. Sending is ignored while dictation is listening, as the
      // text may still change.
      const { id } = box.item
      return (
        <WordsBox
          label={box.answer.label}
          tone={box.answer.tone}
          value={state.words[id] ?? ''}
          error={box.error}
          labels={labels}
          secret={box.answer.wordsKind === 'secret'}
          speak={dictation && { ...dictation, run: () => void dictation.listen(id) }}
          onChange={(words) => {
            run.setWords(id, words)
            // The first change after an error takes the message away, and the box stays open.
            if (box.error) run.patch({ box: { ...box, error: undefined } })
          }}
          onClose={() => {
            // Dictation ends first, so that it does not go on listening for a box that has closed.
            dictation?.stop()
            run.closeBox()
          }}
          onSend={() => !dictation?.listening && run.sendWords()}
        />
      )
    }
    case 'confirm': {
      // `at` walks through the steps, and past the last one there is no step and nothing is drawn.
      // The key on `at` mounts a fresh box for each step, so no inner state carries over from the
      // one before.
      const step = box.steps[box.at]
      const { id } = box.item
      return (
        step && (
          <ConfirmBox
            key={box.at}
            step={step}
            answerLabel={box.answer.label}
            labels={labels}
            words={
              step.words
                ? {
                    required: box.answer.words === 'required',
                    value: state.words[id] ?? '',
                    onChange: (words) => run.setWords(id, words),
                  }
                : undefined
            }
            onCancel={run.closeBox}
            onConfirm={run.confirmStep}
          />
        )
      )
    }
    case 'chooser':
      return (
        <DeckChooser
          title={box.title}
          rows={box.rows}
          start={box.start}
          filterLabel={labels.filter}
          closeLabel={labels.close}
          onPick={run.pickRow}
          onClose={run.closeBox}
        />
      )
    // `browseTo` gets the id of a step, and `isDone` comes from the same walk as the steps, so
    // tiles and random choice agree with the deck's own order.
    case 'jump':
      return (
        <JumpPanel
          steps={run.walk.steps}
          currentId={run.entry?.id}
          state={view.state}
          rules={rules}
          labels={labels}
          isDone={run.walk.isDone}
          onPick={run.browseTo}
          onClose={run.closeBox}
        />
      )
    case 'help':
      return (
        <DeckBox
          label={labels.help}
          testId="swipe-deck-help"
          panelClassName="orvek-sd-help"
          onClose={run.closeBox}
          closesBeside
        >
          <p className="orvek-sd-words-title">{labels.help}</p>
          <DeckKeyList entries={helpKeys(run)} />
          <div className="orvek-sd-words-actions">
            <Button touchBox onClick={run.closeBox}>
              {labels.close}
            </Button>
            {run.item && (
              <Button
                touchBox
                variant="primary"
                onClick={() => {
                  // `runDemo` refuses to start while a box is in the state, so the closing has to
                  // come before the showing. The button itself needs a card in front.
                  run.closeBox()
                  // When the box has gone from the card.
                  setTimeout(onShowMoves, 50)
                }}
              >
                Show me
              </Button>
            )}
          </div>
        </DeckBox>
      )
    case 'part': {
      const { item } = box
      // `changeParts` takes the whole new list and not a difference. Placing a mark therefore goes
      // through `withMark`, and forgetting a range keeps just the marks that do not overlap it.
      const marks = marksOf(view.state, item)
      // The last direction without an answer becomes the "keep" edge. When every direction is
      // taken, the card's answers are used as they are and there is no such edge.
      const free = DECK_DIRECTIONS.findLast((direction) => !item.answers[direction])
      const edges = free ? { ...item.answers, [free]: { ...KEEP, label: labels.keep } } : item.answers
      return (
        <Suspense fallback={null}>
          <PartScreen
            item={item}
            parts={marks}
            keyMap={edges}
            state={view.state}
            rules={rules}
            labels={labels}
            initial={{ start: box.start, end: box.end }}
            categories={Object.keys(view.state.categories)}
            rows={props.categoryRows}
            allowNewCategories={props.allowNewCategories === true}
            onPlace={(mark) => run.changeParts(item, withMark(marks, mark))}
            onForget={(range) =>
              run.changeParts(
                item,
                marks.filter((mark) => !overlaps(mark, range)),
              )
            }
            onCategoryAnswer={(name, answer, row) => {
              // `row` is added only when there is one, so the operation never carries a `row` key
              // set to undefined. The commit is not awaited here.
              const op = { kind: 'category', name, answer, ...(row && { row }) } as const
              void controller.commit(stepOfOps(view.state, [op], () => item))
            }}
            onClose={run.closeBox}
            announce={run.say}
          />
        </Suspense>
      )
    }
    default:
      return null
  }
}

/**
 * Lists the keys that work for the card in front. In study mode the list depends on the number of
 * grade bands, taken as two when none are known.
 */
function helpKeys({ props, item, grades, labels }: DeckRun): DeckKey[] {
  if (props.study) return studyKeys(grades?.bands?.length ?? 2)
  const ofAnswers = DECK_DIRECTIONS.flatMap((direction) => {
    const answer = item?.answers[direction]
    // An answer on the left with the shortcut "n" is listed as "← N", and without a shortcut as
    // "←" alone. Directions without an answer add no line.
    const arrow = { up: '↑', left: '←', right: '→', down: '↓' }[direction]
    return answer
      ? [{ keys: [arrow, answer.shortcut?.toUpperCase()].filter(Boolean).join(' '), does: answer.label }]
      : []
  })
  // Space is listed only for a card with a back, and K and J only when browsing is on. Undo is
  // always there outside study mode, even with no card in front.
  return [
    ...ofAnswers,
    ...(item?.back ? [{ keys: 'Space', does: labels.turn }] : []),
    ...(props.browse ? [{ keys: 'K J', does: 'Move' }] : []),
    { keys: 'Z', does: labels.undo },
  ]
}
