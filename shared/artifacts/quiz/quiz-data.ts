import { sha256Of } from '@quendal/kit/sha-256'
import { fieldOf, isFiniteNumber, isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { type Fields, readFields, valueInWords, withRest, withRestInLine } from '@quendal/rich-content/written-fields'
import { choicesIn, isTrueOrFalse, rightPlace, rightPlaces } from './choices'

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

const isFilled = (text: unknown): text is string => typeof text === 'string' && text.trim() !== ''

export function categoryOf(record: Fields): string | undefined {
  const own = stringOrEmpty(record.category) || stringOrEmpty(fieldOf(record.additionalDetails, 'category'))
  return own || undefined
}

const questionTypeOf = ({ questionType, type, question_type }: Fields): string | undefined =>
  [questionType, type, question_type].find(isFilled)

/** The two ways of writing a quiz differ in the names of their fields. */
export function quizDataOf(value: unknown, isUnified: boolean): QuizData | undefined {
  const quiz = Array.isArray(value)
    ? { questions: value }
    : isRecord(value) && isRecord(value.quiz)
      ? value.quiz
      : value
  if (!isRecord(quiz)) return undefined
  if (quiz.multipleChoice != null && quiz[KIND_KEY] !== 'quiz_set')
    return quizOf(quiz, quiz.quizTitle, numbered(quiz.multipleChoice, isUnified ? readAnsweredItem : readItem))
  const { fields, rest } = readFields(quiz, QUIZ_NAMES)
  const lists = Object.entries(rest).filter(([, list]) => holdsQuestions(list))
  const items = [...itemsOf(fields.questions), ...lists.flatMap(([type, list]) => itemsOf(list, type))]
  const said = Object.fromEntries(Object.entries(rest).filter(([, value]) => !holdsQuestions(value)))
  const description = withRestInLine(valueInWords(fields.description), said)
  return quizOf({ ...quiz, description }, fields.title, numbered(items, readEntry))
}

const QUIZ_NAMES = {
  title: ['quiz title', 'name', 'topic'],
  questions: ['items', 'quiz'],
  description: ['instructions', 'intro'],
  category: [],
}

/** Sources and goals may have a text as well, but neither choices nor an answer. */
function isQuestion(item: unknown): boolean {
  if (!isRecord(item)) return false
  const { question, options, correct_answer: answer } = readFields(item, ENTRY_NAMES).fields
  return isFilled(item.question) || (isFilled(question) && (options != null || answer != null))
}

const holdsQuestions = (value: unknown): boolean => Array.isArray(value) && value.some(isQuestion)

/** A quiz may have a list for each type of question, which is called like the type. */
const itemsOf = (list: unknown, type?: string): Fields[] =>
  (Array.isArray(list) ? list : []).map((item: unknown) => ({
    ...(type && { type }),
    ...(isRecord(item) ? item : { question: item }),
  }))

function quizOf(record: Fields, title: unknown, questions: readonly QuizQuestion[]): QuizData | undefined {
  if (questions.length === 0) return undefined
  const category = categoryOf(record)
  return {
    quizTitle: isFilled(title) ? title : 'Quiz',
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
    const written = isRecord(item) ? questionIn(item) : undefined
    const question = isRecord(item) && isFilled(written) ? read({ ...item, question: written }) : undefined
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

const ENTRY_NAMES = {
  question: ['text', 'prompt', 'question text', 'q'],
  options: ['choices', 'answers', 'answer options'],
  correct_answer: [
    'correct answers',
    'answer',
    'correct',
    'correct option',
    'correct index',
    'answer index',
    'solution',
  ],
  explanation: ['rationale', 'reason', 'feedback'],
  type: ['question type'],
  category: [],
}

const questionIn = (item: Fields): unknown => readFields(item, { question: ENTRY_NAMES.question }).fields.question

function readEntry(item: Fields): Unnumbered {
  const { fields, rest } = readFields(item, ENTRY_NAMES)
  const written = choicesIn(fields.options)
  const isStatement = written.length === 0 && isTrueOrFalse(item)
  const choices = isStatement ? choicesIn(['True', 'False']) : written
  const { correct_answer: answer } = fields
  const remarks = choices.flatMap(({ text, remark }) => (remark ? [`${text}: ${remark}`] : []))
  const several = rightPlaces(written, answer).map((place) => choices[place]?.text ?? '')
  const answerText = isStatement && typeof answer === 'boolean' ? (answer ? 'True' : 'False') : valueInWords(answer)
  const explanation = withRest([stringOrEmpty(fields.explanation), ...remarks].filter(Boolean).join('\n'), rest)
  const question = { id: item.id, question: String(item.question), explanation, ...withType(item) }
  if (several.length > 0) {
    // A run takes one choice for each question, so whoever has to find several compares them with the answer.
    const offered = choices.map(({ text }) => text).join(' · ')
    return { ...question, question: `${question.question} – ${offered}`, options: [], answerText: several.join(', ') }
  }
  return {
    ...question,
    options: choices.map(({ text }) => text),
    correctAnswer: rightPlace(choices, isStatement ? answerText : answer),
    ...(answerText && { answerText }),
  }
}

/** The choices in their places, since the right one is named by its place. Nothing when one of them can't be shown. */
function choicesOf(options: unknown): string[] | undefined {
  const choices = choicesIn(options)
  return Array.isArray(options) && choices.length < options.length ? undefined : choices.map(({ text }) => text)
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
  const isWritten = isFiniteNumber(written) || answer !== ''
  const correctAnswer = question.correctAnswer ?? (isWritten ? rightPlace(choicesIn(item.options), written) : undefined)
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
