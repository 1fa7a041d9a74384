/*
 * Draws a quiz run as a deck of cards and reports what the person does through the callbacks in
 * the props. The run stays the one source of truth: proposals, given answers and the card to
 * resume at are derived from it, and an attempt or a skip shows once the parent hands down a
 * changed run. Between deck and run, question ids travel as strings and choices as ids made of
 * their place, so both directions need the same order of options.
 */
import { AnswerDeck, type Choice, type Proposal } from '@quendal/design-system/answer-deck'
import { ChatClamp } from '@quendal/design-system/chat-clamp'
import { Button } from '@quendal/design-system/control-button'
import { textPx } from '@quendal/design-system/deck-card/fitting'
import { capitalize } from '@quendal/kit/capitalize'
import { useKindFullScreen } from '@quendal/rich-content/blocks/full-screen/state'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { type ReactNode, useMemo, useRef, useState } from 'react'
import { withoutLetters } from './choices'
import { plainQuestionText, QuestionText } from './question-text'
import { QuizEnd } from './quiz-end'
import { computeResults, type QuizState, type RandomizedQuestion } from './quiz-run'

/**
 * Stands both for the id of a choice and for the recorded answer of a skipped question, so it must
 * not look like "o" with digits.
 */
const SKIP = 'skip'
const SKIP_CHOICE: Choice = { id: SKIP, label: 'Skip', later: true }
/**
 * Shares its id with "Skip", so moving on from an open question is reported through `onSkip`.
 */
const NEXT_CHOICE: Choice = { id: SKIP, label: 'Next', later: true }
/**
 * By place: the first four choices get an edge, a fifth finds nothing here and goes without.
 */
const EDGES = ['up', 'right', 'down', 'left'] as const
const LONGEST_TITLE = 32
/** In pixels at the usual text size. */
const CLAMP_PX = 200

const answerIdOf = (place: number) => `o${place}`
/**
 * Undoes `answerIdOf`: "o2" gives 2, "skip" gives undefined. Place 0 is a real choice, so compare
 * the result with undefined instead of testing whether it is truthy.
 */
const placeOfAnswer = (id: string) => (/^o\d+$/.test(id) ? Number(id.slice(1)) : undefined)

/**
 * "multiple_choice" is read as "multiple choice" and "TRUE-FALSE" as "true or false", before the
 * capital is set.
 */
function typeInWords(type: string): string {
  const words = type.trim().replace(/[_-]+/g, ' ').toLowerCase()
  return capitalize(words === 'true false' ? 'true or false' : words)
}

/**
 * The deck gets plain strings here; `face` and `choice` below draw the same texts with their
 * formatting.
 */
function cardOf(question: RandomizedQuestion, namesType: boolean): Proposal {
  const { id, options, correctAnswerIndex, explanation, questionType } = question
  const card = {
    id: String(id),
    title: namesType && questionType ? typeInWords(questionType) : 'Question',
    titleMax: LONGEST_TITLE,
    value: plainQuestionText(question.question),
  }
  // Returns before `back` is set: the explanation of an open question waits in `BelowQuestion`
  // until the answer is revealed.
  if (options.length === 0) return { ...card, answers: [NEXT_CHOICE] }
  // A `correctAnswerIndex` of -1 leaves out `correct` altogether, since "o-1" would name no
  // choice.
  return {
    ...card,
    answers: withoutLetters(options).map((option, place) => ({
      id: answerIdOf(place),
      label: plainQuestionText(option),
      ...(EDGES[place] && { edge: EDGES[place] }),
    })),
    ...(correctAnswerIndex >= 0 && { correct: answerIdOf(correctAnswerIndex) }),
    ...(explanation && { back: { text: plainQuestionText(explanation) } }),
  }
}

/**
 * Answers are held by the place of the question in the run, skips by its id. With id 7 at place 0
 * and option 2 selected, the entry is "7": "o2". An answer wins over a skip, and a question with
 * neither gets no entry.
 */
function answersOf({ randomizedQuestions, progress }: QuizState): Record<string, string> {
  const { answers, skippedQuestionIds = [] } = progress
  return Object.fromEntries(
    randomizedQuestions.flatMap(({ id }, place) => {
      const answer = answers[place]
      if (answer) return [[String(id), answerIdOf(answer.selectedOptionIndex)]]
      return skippedQuestionIds.includes(id) ? [[String(id), SKIP]] : []
    }),
  )
}

interface QuizCardsProps {
  run: QuizState
  title: string
  isArriving: boolean
  menu: ReactNode
  /** Tells how many seconds the person took. */
  onAttempt(questionId: number, chosen: number, seconds: number): void
  onSkip(questionId: number): void
  onCurrent(questionId: number): void
  onDone(): void
  onRetake(kind: 'missed' | 'all'): void
}

/** The questions of one run as a deck of cards. */
export function QuizCards(props: QuizCardsProps) {
  const { run, title, isArriving, menu, onAttempt, onSkip, onCurrent, onDone, onRetake } = props
  const isUnified = useUnifiedBlocks()
  const isFullScreen = useKindFullScreen().active
  // The question shown last and when it came up. `show` writes it and `answer` reads it; as a ref
  // it can change without another render.
  const seen = useRef<{ readonly id: number; readonly since: number }>(undefined)

  // Cards come back from the deck with string ids; this map leads to the question and its numeric
  // id, which the callbacks take.
  const questions = useMemo(
    () => new Map(run.randomizedQuestions.map((question) => [String(question.id), question])),
    [run.randomizedQuestions],
  )
  const proposals = useMemo(
    () => run.randomizedQuestions.map((question) => cardOf(question, isUnified)),
    [run.randomizedQuestions, isUnified],
  )
  const answered = useMemo(() => answersOf(run), [run])
  // Undefined when the index points past the questions, and then `resumeAt` is undefined too.
  const current = run.randomizedQuestions[run.progress.currentQuestionIndex]

  // A repeated report of the same card changes nothing, so its clock runs on and `onCurrent` isn't
  // called twice in a row for it.
  function show(card: Proposal | null): void {
    const question = card && questions.get(card.id)
    if (!question || seen.current?.id === question.id) return
    seen.current = { id: question.id, since: Date.now() }
    onCurrent(question.id)
  }

  // An id with a place goes to `onAttempt` and "skip" to `onSkip`; an unknown question or any
  // other id has no effect.
  function answer({ id }: Proposal, answerId: string): undefined {
    const question = questions.get(id)
    const chosen = placeOfAnswer(answerId)
    if (!question) return
    if (chosen !== undefined) {
      // Time counts only when this question was the last one shown, otherwise 0 is reported. Part
      // seconds are dropped: 4900 ms become 4.
      const isTimed = seen.current?.id === question.id
      const seconds = isTimed ? Math.floor((Date.now() - (seen.current?.since ?? 0)) / 1000) : 0
      onAttempt(question.id, chosen, seconds)
    } else if (answerId === SKIP) onSkip(question.id)
  }

  const face = ({ id }: Proposal, side: 'front' | 'back') => {
    const question = questions.get(id)
    const text = side === 'front' ? question?.question : question?.explanation
    if (!text?.trim()) return null
    return (
      <ChatClamp maxHeight={textPx(CLAMP_PX)} expandLabel="More" collapseLabel="Less" toggleBelowText>
        <QuestionText text={text} />
      </ChatClamp>
    )
  }
  const choice = ({ id }: Proposal, { id: answerId, label }: Choice) => {
    // Letters are taken off the whole list again, as in `cardOf`, so that places and labels match.
    // "Skip" has no place and looks up -1, which finds nothing.
    const option = withoutLetters(questions.get(id)?.options ?? [])[placeOfAnswer(answerId) ?? -1]
    // The deck names the button by the words in it, unless something else is drawn there.
    return option === undefined || option === label ? undefined : <QuestionText text={option} links="text" />
  }
  const card = ({ id }: Proposal) => {
    const question = questions.get(id)
    return question && <BelowQuestion question={question} isArriving={isArriving} isUnified={isUnified} />
  }

  // Results are computed from the progress when the run holds none yet, and a round other than
  // "missed" is retaken as "all".
  return (
    <AnswerDeck
      look="quiz"
      place={isFullScreen ? 'page' : 'inline'}
      title={title}
      doneTitle={run.mode === 'retake' ? 'Retake complete' : 'Quiz complete'}
      source={{
        status: 'ready',
        proposals,
        answers: [SKIP_CHOICE],
        answered,
        final: true,
        // Else the deck would end between two questions of an answer that still arrives.
        dealing: isArriving,
        // When the next question takes long, "Try again" goes on waiting. Without this it would load the page anew.
        retry() {},
        resumeAt: current && String(current.id),
        onCurrent: show,
        answer,
      }}
      face={face}
      choice={choice}
      card={card}
      menu={menu}
      summary={() => <QuizEnd results={run.results ?? computeResults(run.randomizedQuestions, run.progress)} />}
      retake={{ onRound: (kind) => onRetake(kind === 'missed' ? 'missed' : 'all') }}
      onDone={onDone}
    />
  )
}

interface BelowQuestionProps {
  question: RandomizedQuestion
  isArriving: boolean
  isUnified: boolean
}

/** What a card says when its deck can't: that no choice is right, or the answer to an open question. */
function BelowQuestion({ question, isArriving, isUnified }: BelowQuestionProps) {
  const { options, correctAnswerIndex, answerText = '', explanation } = question
  const [isRevealed, setRevealed] = useState(false)
  const answer = answerText.trim()
  // While the quiz arrives, the right answer may still follow, so the notice waits until then.
  if (options.length > 0) {
    if (correctAnswerIndex >= 0 || isArriving) return null
    return (
      <p data-quiz-no-answer="" className="text-footnote text-label-secondary">
        {isUnified && answer ? `The answer "${answer}" matches no option` : 'The answer is not given'}
      </p>
    )
  }
  if (!answer) return null
  // The explanation is held back along with the answer, as it could give the answer away.
  if (!isRevealed) {
    return (
      <Button variant="quiet" onClick={() => setRevealed(true)}>
        Show answer
      </Button>
    )
  }
  return (
    <div className="flex flex-col gap-1 rounded-lg border border-border px-3 py-2 text-start">
      <p className="text-footnote text-label-secondary">Answer</p>
      <QuestionText text={answer} />
      {explanation?.trim() && <QuestionText text={explanation} className="text-footnote text-label-secondary" />}
    </div>
  )
}
