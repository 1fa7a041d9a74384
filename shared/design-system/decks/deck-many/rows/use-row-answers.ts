// Gives answers at their rows, with the words and options that they ask for.
import { buzz } from '@quendal/design-system/deck-hand'
import { findAnswer } from '@quendal/design-system/deck-rules/answers'
import { stepOfAnswer, stepOfOps } from '@quendal/design-system/deck-rules/operations'
import type { AnswerDetail, CardChoice, DeckItem } from '@quendal/design-system/deck-rules/records'
import { DECK_TEXTS } from '@quendal/design-system/deck-rules/texts'
import { useState } from 'react'
import type { ProposalRowsProps } from './props'

interface Editing {
  readonly id: string
  readonly answer: CardChoice
}

interface Moves {
  /** The person has turned to this row. */
  onTurnTo(id: string): void
  /**
   * Called as soon as an answer is passed on, before the controller has settled it.
   */
  onGiven(id: string): void
  /** Its box has closed, and the keyboard is the list's again. */
  onClosed(): void
}

export const recordOf = (item: DeckItem, id: string | null | undefined) => findAnswer(item.answers, id, item.more)

function without<Value>(all: Readonly<Record<string, Value>>, id: string): Readonly<Record<string, Value>> {
  const { [id]: _, ...others } = all
  return others
}

export function useRowAnswers({ controller, view, answerNeeds }: ProposalRowsProps, moves: Moves) {
  const [words, setWords] = useState<Editing | null>(null)
  const [options, setOptions] = useState<Editing | null>(null)
  // Kept by row id, so a draft outlives its box: cancelling leaves it, and it goes once the words
  // are given.
  const [typed, setTyped] = useState<Readonly<Record<string, string>>>({})
  const [extras, setExtras] = useState<Readonly<Record<string, AnswerDetail>>>({})
  const [wordsError, setWordsError] = useState<string>()
  const [refused, setRefused] = useState<{ id: string; text: string } | null>(null)
  /** Rows that were put off show so until the next batch, although they stay open. */
  const [putOff, setPutOff] = useState<Readonly<Record<string, string>>>({})
  const [touched, setTouched] = useState<string>()

  // An answer in the view wins over a put-off one. With nothing in the view and 'later' in putOff,
  // the row counts as answered with 'later'.
  const answerOf = ({ id }: DeckItem): string | undefined => view.state.answers[id] ?? putOff[id]
  const isFinal = (row: DeckItem) => recordOf(row, answerOf(row))?.final === true

  function closeWords(): void {
    setWords(null)
    setWordsError(undefined)
    moves.onClosed()
  }
  function closeOptions(): void {
    setOptions(null)
    moves.onClosed()
  }

  /** Answers whether it could be given. */
  function give(row: DeckItem, answer: CardChoice, detail?: AnswerDetail): boolean {
    const { id } = row
    if (isFinal(row)) return false
    // The host's check comes before the answer changes anything: a problem leaves it ungiven, and
    // a pass clears the last refusal, whichever row it was at.
    const problem = answerNeeds?.(row, answer.id, detail ?? null)
    setRefused(problem ? { id, text: problem } : null)
    if (problem) return false
    setTouched(id)
    moves.onGiven(id)
    setPutOff((all) => (answer.requeue ? { ...all, [id]: answer.id } : without(all, id)))
    buzz(8)
    // The row shows its new state at once and does not wait for this. If the controller then holds
    // a refusal, the put-off mark is dropped again, as nothing was put off.
    void controller.commit(stepOfAnswer(view.state, row, answer, detail)).then(() => {
      if (controller.refusalOf(id)) setPutOff((all) => without(all, id))
    })
    return true
  }

  function press(row: DeckItem, answerId: string): void {
    const answer = recordOf(row, answerId)
    if (!answer || isFinal(row)) return
    moves.onTurnTo(row.id)
    // Words come before options when an answer has both. An answer with neither is given at once,
    // unless the row has it already.
    if (answer.words) {
      const kept = controller.refusalOf(row.id)?.op
      const before = view.state.details[row.id]?.words ?? (kept?.kind === 'answer' ? kept.detail?.words : undefined)
      // Empty strings fall through here: a draft '' with earlier words 'Too long' starts with 'Too
      // long'. After the draft come the words in the view or those of a refused answer, then the
      // answer's own start.
      setTyped((all) => ({ ...all, [row.id]: all[row.id] || before || answer.wordsStart || '' }))
      setWordsError(undefined)
      setOptions(null)
      setWords({ id: row.id, answer })
    } else if (answer.options) {
      setWords(null)
      setOptions({ id: row.id, answer })
    } else if (answerOf(row) !== answer.id) give(row, answer)
  }

  function sendWords(row: DeckItem): void {
    if (words?.id !== row.id) return
    const text = (typed[row.id] ?? '').trim()
    if (words.answer.words === 'required' && !text) {
      setWordsError(DECK_TEXTS.needsWords)
      return
    }
    // Blank optional words add nothing: spaces are trimmed to '' and no words key is set. Without
    // extra fields either, give gets no detail at all.
    const detail = { ...extras[row.id], ...(text && { words: text }) }
    // A refusal by give keeps the text and the box, so that the words can be changed and sent
    // again.
    if (give(row, words.answer, Object.keys(detail).length > 0 ? detail : undefined)) {
      setTyped((all) => without(all, row.id))
      closeWords()
    }
  }

  function noteTakenBack(id: string): void {
    setTouched(id)
    moves.onTurnTo(id)
    setPutOff((all) => without(all, id))
  }

  function takeBack(row: DeckItem): void {
    if (isFinal(row) || !controller.canTakeBack(row.id)) return
    // An answer of null is what takes the old one back.
    void controller.commit(stepOfOps(view.state, [{ kind: 'answer', itemId: row.id, answer: null }], () => row))
    noteTakenBack(row.id)
  }

  function undo(): void {
    // undo may find nothing, or a step without an answer; then no row is turned to.
    const op = controller.undo()?.ops.find(({ kind }) => kind === 'answer')
    if (op?.kind === 'answer') noteTakenBack(op.itemId)
  }

  return {
    answerOf,
    give,
    press,
    takeBack,
    undo,
    /** The row whose answer was changed last shows what became of it. */
    touched,
    touch: setTouched,
    refused,
    words,
    wordsError,
    setWordsError,
    typedAt: (id: string) => typed[id] ?? '',
    type(id: string, text: string): void {
      setTyped((all) => ({ ...all, [id]: text }))
      setWordsError(undefined)
    },
    // Merged field by field, so a later call replaces the fields it names and leaves the row's
    // others as they were.
    addExtra: (id: string, fields: AnswerDetail) => setExtras((all) => ({ ...all, [id]: { ...all[id], ...fields } })),
    sendWords,
    closeWords,
    options,
    closeOptions,
    // Rows put off in the last batch show as unanswered again; typed drafts are kept.
    startBatch(): void {
      setPutOff({})
      setWords(null)
      setRefused(null)
    },
  }
}
