import { useLatestRef } from '@quendal/design-system/layers'
import { warnOnce } from '@quendal/kit/warn-once'
import { useCallback, useEffect, useState } from 'react'
import { useKeptState } from '../kept-state'
import { mergeQuestions } from './merge-questions'
import type { PreparedQuiz } from './quiz-data'
import { joinedRun, newQuizState, type QuizState } from './quiz-run'
import { isRestorableQuizState } from './restorable-run'

function readRun({ quizState }: Readonly<Record<string, unknown>>): QuizState | undefined {
  if (quizState == null || isRestorableQuizState(quizState)) return quizState ?? undefined
  warnOnce(`[quiz] the saved session is incomplete, so the quiz starts fresh: ${Object.keys(quizState).join(', ')}`)
  return undefined
}

const entriesOf = (run: QuizState) => ({ quizState: run, results: run.results })

type QuizStep = (run: QuizState) => QuizState

/** The run that the person is in. What is done in another window is followed. */
export function useQuizRun({ title, questions }: PreparedQuiz) {
  const { ready, state: kept, change, saveError } = useKeptState(readRun, { title })
  // Nothing is stored before the person has done something.
  const [fresh, setFresh] = useState(() => newQuizState(questions))
  const [known, setKnown] = useState(questions)
  if (known !== questions) {
    setKnown(questions)
    setFresh(mergeQuestions(fresh, questions))
  }
  // Merged only when the quiz has changed: a run that was loaded from a file may have questions of its own.
  const [merged, setMerged] = useState(questions)
  // Drawn at once, since a deck without the new questions would be at its end.
  const run = kept && merged !== questions ? mergeQuestions(kept, questions) : (kept ?? fresh)
  // The newest run, which may not be drawn yet: an event that comes twice between two draws must change it only once.
  const latest = useLatestRef(run)

  /** Runs the step, and answers the new run; nothing when the step changes nothing. */
  const take = useCallback(
    (step: QuizStep): QuizState | undefined => {
      const own = latest.current
      const next = step(own)
      if (next === own) return undefined
      latest.current = next
      change((now) => entriesOf(step(joinedRun(own, now))))
      return next
    },
    [change, latest],
  )
  const begin = useCallback(
    (next: QuizState) => {
      latest.current = next
      change(() => entriesOf(next))
    },
    [change, latest],
  )

  useEffect(() => {
    if (merged === questions) return
    setMerged(questions)
    if (kept && run !== kept) change((now) => entriesOf(mergeQuestions(joinedRun(run, now), questions)))
  }, [questions, merged, kept, run, change])

  return { ready, run, take, begin, saveError }
}
