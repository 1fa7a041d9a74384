// Gives an answer with what a box has asked for: its option, its words or its confirmation.
import type { AnswerDetail, DeckItem } from '@quendal/design-system/deck-rules/records'
import { fillIn, quotedCard, wordsOn } from '@quendal/design-system/deck-rules/texts'
import { SEEN_AFTER_MS } from '@quendal/kit/presses/times'
import type { ChooserRow } from '../chooser'
import type { RunAnswering } from './answering'
import type { RunBoxes } from './boxes'
import type { RunDrafts } from './drafts'
import type { SharedRun } from './shared-run'
import type { RunSigns } from './signs'

/** The detail with these words in place of its own. */
function withWords(detail: AnswerDetail | null, words: string): AnswerDetail {
  // The old words are taken out first, so empty words leave no words key at all: { option: 'a',
  // words: 'x' } with '' becomes { option: 'a' }, and null becomes {}.
  const { words: _, ...others } = detail ?? {}
  return words ? { ...others, words } : others
}

interface Around {
  readonly signs: RunSigns
  readonly drafts: RunDrafts
  readonly boxes: RunBoxes
  readonly answering: RunAnswering
}

/**
 * Each handler checks the kind of box before it calls isOutdated, because that call closes the box
 * and shows a hint when the card no longer matches. The box read at the start stays usable after
 * closeBox, as it is held in a local constant.
 */
export function runCompleting({ parts, latest, patch }: SharedRun, { signs, drafts, boxes, answering }: Around) {
  const { closeBox } = boxes
  const typedFor = (id: string) => (latest.current.state.words[id] ?? '').trim()

  /** Whether somebody else has answered, removed or changed the card meanwhile: a yes to "Refund €50?" is none to €5,000. */
  function isOutdated(asked: DeckItem): boolean {
    const { item, props } = latest.current
    const { answeredElsewhere, changedElsewhere } = props.labels
    const now = item?.id === asked.id ? item : undefined
    // Compared by what wordsOn gives and not by object, so a newly loaded card with the same words
    // still takes the answer.
    if (now && wordsOn(now) === wordsOn(asked)) return false
    closeBox()
    parts.unseenUntil = performance.now() + SEEN_AFTER_MS
    signs.hint(fillIn(now ? changedElsewhere : answeredElsewhere, { card: quotedCard((now ?? asked).text) }))
    return true
  }

  function pickRow({ answer, option, dir }: ChooserRow): void {
    const { box } = latest.current.state
    if (box?.kind !== 'chooser' || isOutdated(box.item)) return
    closeBox()
    const detail = drafts.detailsOf(box.item.id)
    answering.answer(answer, dir, { direct: true }, option ? { ...detail, option: option.id } : detail)
  }

  function sendWords(): void {
    const { state, props } = latest.current
    const { box } = state
    if (box?.kind !== 'words' || isOutdated(box.item)) return
    const words = typedFor(box.item.id)
    const detail = withWords(box.detail, words)
    // Words come trimmed from typedFor, so spaces alone count as missing, but only where the
    // answer requires words.
    const isMissing = box.answer.words === 'required' && !words
    const problem = isMissing ? props.labels.needsWords : answering.problemWith(box.item, box.answer, detail)
    if (problem) {
      // The box stays open with the problem in it; the typed words live in state.words and are not
      // lost.
      patch({ box: { ...box, error: problem } })
      return
    }
    closeBox()
    // hasWords is set even when optional words were left empty: the person has been through the
    // box.
    answering.answer(box.answer, box.direction, { ...box.how, speed: 0, hasWords: true, direct: true }, detail)
  }

  /** On to the next question, or to the answer after the last one. */
  function confirmStep(): void {
    const { box } = latest.current.state
    if (box?.kind !== 'confirm' || isOutdated(box.item)) return
    // With two steps, at 0 moves on to 1, since 1 < 2; at 1 the test 2 < 2 fails and the answer is
    // given.
    if (box.at + 1 < box.steps.length) {
      patch({ box: { ...box, at: box.at + 1 } })
      return
    }
    closeBox()
    // Here box.at is the last step, so only that step's flag decides whether typed words replace
    // those in the detail.
    const asksWords = box.steps[box.at]?.words === true
    const detail = asksWords ? withWords(box.detail, typedFor(box.item.id)) : box.detail
    const how = { ...box.how, speed: 0, confirmed: true, direct: true, hasWords: box.how.hasWords || asksWords }
    answering.answer(box.answer, box.direction, how, detail)
  }

  return { pickRow, sendWords, confirmStep }
}
