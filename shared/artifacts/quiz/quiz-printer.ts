/*
 * Describes to the print dialog how a quiz can be printed, and turns unknown data into a quiz
 * before handing it to the page code, which is loaded on demand.
 */
import { loadChunk } from '@quendal/kit/chunk-loading'
import type { Printer, PrintHtml } from '@quendal/print/options/printer'
import type { PrintOutcome } from '@quendal/print/page'
import { isUnifiedBlocksOn } from '@quendal/rich-content/contexts/unified-blocks'
import { type QuizData, quizDataOf } from './quiz-data'

const loadPage = () => loadChunk(() => import('./quiz-page'))

/**
 * The setting is read at each call, so a change counts from the next print on.
 */
const readQuiz = (value: unknown): QuizData | undefined => quizDataOf(value, isUnifiedBlocksOn())

/** It prints a quiz in either of the two ways of writing one. */
export const QUIZ_PRINTER: Required<Omit<Printer<unknown, PrintOutcome>, 'settings'>> = {
  label: 'Print quiz',
  variants: [
    { id: 'blank', label: 'Student version', description: 'Questions and choices — no answers marked' },
    {
      id: 'with-answers',
      label: 'With answers & explanations',
      description: 'Correct answers highlighted, explanations shown',
    },
    {
      id: 'answer-key',
      label: 'Answer key only',
      description: 'Compact list of correct answers with explanations',
    },
  ],
  // The data may turn out to be no quiz; printQuiz then gets undefined and prints a message.
  async print(data, variant = 'blank') {
    const { printQuiz } = await loadPage()
    return printQuiz(readQuiz(data), variant)
  },
  async toPrintHtml(data): Promise<PrintHtml | undefined> {
    const quiz = readQuiz(data)
    // Checked before loading, so data that is no quiz costs no download of the page code.
    if (!quiz) return undefined
    const { QUIZ_STYLES, quizBody } = await loadPage()
    return { html: `<style>${QUIZ_STYLES}</style>${quizBody(quiz, 'blank')}`, css: QUIZ_STYLES }
  },
}
