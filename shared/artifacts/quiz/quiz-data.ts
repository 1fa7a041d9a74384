import { sha256Of } from '@quendal/kit/sha-256'
import { fieldOf, isFiniteNumber, isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'

export interface QuizQuestion {
  /** The questions are ordered by it, and a run knows them by it. */
  readonly id: number
  readonly question: string
  /** None for an open question. */
  readonly options: readonly string[]
  /** The place of the right one; -1 or nothing where none is known. */
  readonly correctAnswer?: number
  readonly explanation?: string
  /** The right answer as it was written. */
  readonly answerText?: string
  /** As in "multiple_choice". */
  readonly questionType?: string
}

export interface QuizData {
  readonly quizTitle: string
  readonly category?: string
  readonly description?: string
  readonly multipleChoice: readonly QuizQuestion[]
}

export interface PreparedQuiz {
  readonly questions: readonly QuizQuestion[]
  readonly title: string
  readonly category?: string
  readonly description?: string
}

type Fields = Readonly<Record<string, unknown>>

const isFilled = (text: unknown): text is string => typeof text === 'string' && text.trim() !== ''

export function categoryOf(record: Fields): string | undefined {
  const own = stringOrEmpty(record.category) || stringOrEmpty(fieldOf(record.additionalDetails, 'category'))
  return own || undefined
}

const questionTypeOf = ({ questionType, type, question_type }: Fields): string | undefined =>
  [questionType, type, question_type].find(isFilled)

const LETTER = /^[a-p]$/i

/** The place of the answer among the choices: by its words, else by its letter. -1 when it is none of them. */
export function answerIndexOf(choices: readonly string[], written: string): number {
  const answer = written.trim()
  const index = choices.findIndex((choice) => choice.trim() === answer)
  if (index !== -1 || !LETTER.test(answer)) return index
  const place = answer.toLowerCase().charCodeAt(0) - 'a'.charCodeAt(0)
  return place < choices.length ? place : -1
}

/** The two ways of writing a quiz differ in the names of their fields. */
export function quizDataOf(value: unknown, isUnified: boolean): QuizData | undefined {
  if (!isRecord(value)) return undefined
  const isKind = value[KIND_KEY] === 'quiz_set' || (Array.isArray(value.questions) && value.multipleChoice == null)
  if (isKind) return readQuizSet(value)
  return quizOf(value, value.quizTitle, numbered(value.multipleChoice, isUnified ? readAnsweredItem : readItem))
}

const readQuizSet = (record: Fields): QuizData | undefined =>
  quizOf(record, record.title, numbered(record.questions, readEntry))

function quizOf(record: Fields, title: unknown, questions: readonly QuizQuestion[]): QuizData | undefined {
  if (typeof title !== 'string' || title === '' || questions.length === 0) return undefined
  const category = categoryOf(record)
  return {
    quizTitle: title,
    ...(category && { category }),
    ...(isFilled(record.description) && { description: record.description }),
    multipleChoice: questions,
  }
}

type Unnumbered = Omit<QuizQuestion, 'id'> & { readonly id?: unknown }

/** A missing or repeated id gives way to the question's place, or the next free number after it. */
function numbered(items: unknown, read: (item: Fields) => Unnumbered | undefined): QuizQuestion[] {
  const taken = new Set<number>()
  return (Array.isArray(items) ? items : []).flatMap((item: unknown, index) => {
    const question = isRecord(item) && isFilled(item.question) ? read(item) : undefined
    if (!question) return []
    let id = isFiniteNumber(question.id) && !taken.has(question.id) ? question.id : index + 1
    while (taken.has(id)) id++
    taken.add(id)
    return [{ ...question, id }]
  })
}

const withType = (item: Fields) => {
  const questionType = questionTypeOf(item)
  return questionType ? { questionType } : {}
}

function readEntry(item: Fields): Unnumbered {
  const options = (Array.isArray(item.options) ? item.options : []).filter((option) => typeof option === 'string')
  const answerText = stringOrEmpty(item.correct_answer).trim()
  return {
    question: String(item.question),
    options,
    correctAnswer: answerText ? answerIndexOf(options, answerText) : -1,
    explanation: stringOrEmpty(item.explanation),
    ...(answerText && { answerText }),
    ...withType(item),
  }
}

/** The choices in their places, since the right one is named by its place. Nothing when one of them can't be shown. */
function choicesOf(options: unknown): string[] | undefined {
  if (options == null) return []
  if (!Array.isArray(options)) return undefined
  const isChoice = (option: unknown) => typeof option === 'string' || isFiniteNumber(option)
  return options.every(isChoice) ? options.map(String) : undefined
}

function readItem(item: Fields): Unnumbered | undefined {
  const options = choicesOf(item.options)
  if (!options) return undefined
  const { correctAnswer, answerText, questionType: _, ...others } = item
  return {
    ...others,
    question: String(item.question),
    options,
    ...(isFiniteNumber(correctAnswer) && { correctAnswer }),
    explanation: stringOrEmpty(item.explanation),
    ...(typeof answerText === 'string' && answerText !== '' && { answerText }),
    ...withType(item),
  }
}

/** Reads a question whose right answer may stand in `correct_answer`. */
function readAnsweredItem(item: Fields): Unnumbered | undefined {
  const question = readItem(item)
  if (!question) return undefined
  const written = item.correct_answer
  const answer = stringOrEmpty(written).trim()
  const correctAnswer =
    question.correctAnswer ??
    (isFiniteNumber(written) ? written : answer ? answerIndexOf(question.options, answer) : undefined)
  return {
    ...question,
    ...(correctAnswer !== undefined && { correctAnswer }),
    ...(question.answerText === undefined && answer && { answerText: answer }),
  }
}

const byId = (one: QuizQuestion, other: QuizQuestion) => one.id - other.id

export function prepareQuiz({ quizTitle, multipleChoice, ...others }: QuizData): PreparedQuiz {
  return { ...others, title: quizTitle, questions: multipleChoice.toSorted(byId) }
}

const plain = (text: string) => text.trim().toLowerCase()

/**
 * Names the quiz by its questions and right answers. Decks are stored under this name, so it must never be made in
 * another way.
 */
export function quizContentHash(questions: readonly QuizQuestion[]): Promise<string> {
  const content = questions.toSorted(byId).map(({ question, options, correctAnswer }) => ({
    question: plain(question),
    options: options.map(plain).sort(),
    correctAnswer,
  }))
  return sha256Of(JSON.stringify(content))
}
