// A button does not look busy while the person is being asked something, nor done after they declined.
import { globalSlot } from '@quendal/kit/global-slot'

const questions = () =>
  globalSlot('quendal.design-system.open-questions', () => ({ opened: 0, open: 0, listeners: new Set<() => void>() }))

const declined = () => globalSlot('quendal.design-system.declined-count', () => ({ count: 0 }))

function tellListeners(): void {
  for (const listener of questions().listeners) listener()
}

export function questionOpened(): void {
  questions().opened += 1
  questions().open += 1
  tellListeners()
}

export function questionClosed(): void {
  questions().open = Math.max(0, questions().open - 1)
  tellListeners()
}

export function countDeclined(): void {
  declined().count += 1
  tellListeners()
}

export const declinedCount = (): number => declined().count

export function subscribeQuestions(listener: () => void): () => void {
  questions().listeners.add(listener)
  return () => void questions().listeners.delete(listener)
}

/** The counts at the moment of a press. */
export interface QuestionMarks {
  readonly opened: number
  readonly declined: number
}

export const questionMarks = (): QuestionMarks => ({ opened: questions().opened, declined: declinedCount() })

/** Whether a question opened since then is still open, or one was declined since. */
export function askedSince(marks: QuestionMarks): boolean {
  const { open, opened } = questions()
  return (open > 0 && opened > marks.opened) || declinedCount() > marks.declined
}
