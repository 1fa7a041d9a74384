// The choices of a question, and which of them is the right one. Models write both in many ways.
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { type Fields, readFields, valueInWords } from '@quendal/rich-content/written-fields'

interface Choice {
  readonly text: string
  /** By which the answer may name it. */
  readonly names: readonly string[]
  readonly isRight: boolean
  /** What is to be said of it once somebody has answered. */
  readonly remark: string
}

const CHOICE_NAMES = {
  text: ['label', 'option', 'answer', 'choice', 'content', 'title', 'value'],
  isRight: ['is correct', 'correct', 'right'],
  remark: ['explanation', 'feedback', 'rationale'],
}

function choiceOf(option: unknown): Choice {
  if (!isRecord(option)) {
    const text = typeof option === 'string' ? option : valueInWords(option)
    return { text, names: [], isRight: false, remark: '' }
  }
  const { fields } = readFields(option, CHOICE_NAMES)
  const names = [option.id, option.key, option.letter, option.value].map(valueInWords).filter(Boolean)
  return {
    text: valueInWords(fields.text),
    names,
    isRight: fields.isRight === true,
    remark: valueInWords(fields.remark),
  }
}

/** They may stand in a list, or in a record under their letters. */
export function choicesIn(written: unknown): Choice[] {
  const options = isRecord(written)
    ? Object.entries(written).map(([id, option]) => ({ id, ...(isRecord(option) ? option : { text: option }) }))
    : written
  return (Array.isArray(options) ? options : []).map(choiceOf).filter(({ text }) => text !== '')
}

const LETTER = /^[a-p]$/i

/** The place of the answer among the choices: by its words, else by its letter. -1 when it is none of them. */
export function answerIndexOf(choices: readonly string[], written: string): number {
  const answer = written.trim()
  const index = choices.findIndex((choice) => choice.trim() === answer)
  if (index !== -1 || !LETTER.test(answer)) return index
  const place = answer.toLowerCase().charCodeAt(0) - 'a'.charCodeAt(0)
  return place < choices.length ? place : -1
}

/** "B) Canberra" and "(b) Canberra" begin with their letter. */
const LETTERED = /^(?:option\s+)?\(?([a-p])[).:]\s*/i
const plain = (text: string): string => text.trim().replace(LETTERED, '').toLowerCase()
const letterAt = (place: number): string => String.fromCharCode('a'.charCodeAt(0) + place)

/** Whether each choice names its place, so that the words around may speak of "B". A run may have moved them since. */
const isLettered = (choices: readonly string[]): boolean => {
  const letters = new Set(choices.map((choice) => LETTERED.exec(choice.trim())?.[1]?.toLowerCase()))
  return choices.length > 1 && choices.every((_, place) => letters.has(letterAt(place)))
}

/** The choices as they are shown beside letters of their own. A letter that is all of a choice stays. */
export function withoutLetters(choices: readonly string[]): readonly string[] {
  const bare = choices.map((choice) => choice.trim().replace(LETTERED, ''))
  return isLettered(choices) && bare.every(Boolean) ? bare : choices
}

const SPEAKS_OF_OTHERS = /\b(?:all|none|both|neither|any) of (?:the )?(?:above|these)\b/i

/** Whether the choices make sense in their own order alone. */
export const hasOwnOrder = (choices: readonly string[]): boolean =>
  isLettered(choices) || choices.some((choice) => SPEAKS_OF_OTHERS.test(choice))

/** The place of the right choice; -1 when none is known. A number that is no choice counts them from 0. */
export function rightPlace(choices: readonly Choice[], answer: unknown): number {
  const marked = choices.findIndex(({ isRight }) => isRight)
  const written = Array.isArray(answer) && answer.length === 1 ? answer[0] : answer
  const words = isFiniteNumber(written) || typeof written === 'string' ? String(written).trim() : valueInWords(written)
  if (words === '') return marked
  const texts = choices.map(({ text }) => text)
  const ways = [
    () => texts.findIndex((text) => text.trim() === words),
    () => choices.findIndex(({ names }) => names.includes(words)),
    () => answerIndexOf(texts, words),
    () => texts.findIndex((text) => plain(text) === plain(words)),
    () => answerIndexOf(texts, LETTERED.exec(words)?.[1] ?? ''),
    () => (/^\d+$/.test(words) && Number(words) < choices.length ? Number(words) : -1),
  ]
  for (const find of ways) {
    const place = find()
    if (place !== -1) return place
  }
  return marked
}

/** The places of the right choices, where the answer names several. */
export function rightPlaces(choices: readonly Choice[], answer: unknown): readonly number[] {
  const marked = choices.flatMap(({ isRight }, place) => (isRight ? [place] : []))
  const words = typeof answer === 'string' ? answer.split(/\s*(?:[,;&]|\band\b)\s*/) : answer
  if (!Array.isArray(words) || words.length < 2) return marked.length > 1 ? marked : []
  if (rightPlace(choices, answer) !== -1) return []
  const places = new Set(words.map((word) => rightPlace(choices, word)))
  return places.has(-1) || places.size < 2 ? [] : [...places].sort((one, other) => one - other)
}

const IS_TRUE_OR_FALSE = /true.{0,4}false/i

/** Whether a question wants to know if something is true, and leaves the two choices out. */
export const isTrueOrFalse = ({ type, question_type, questionType }: Fields): boolean =>
  IS_TRUE_OR_FALSE.test(valueInWords(type ?? question_type ?? questionType))
