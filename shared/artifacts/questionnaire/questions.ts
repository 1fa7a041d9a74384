// Which sections are questions, and what each of them asks.
import { type QuestionFamily, questionTypeFamily } from './question-types'
import type { QuestionnaireSection, QuestionnaireSections } from './section-shape'

interface SliderRange {
  readonly min: number
  readonly max: number
}

export interface QuestionnaireQuestion {
  /** The question's title with its number. Its answer is stored under this key, so no other question has the same. */
  readonly key: string
  readonly typeText: string
  readonly family: QuestionFamily
  readonly options: readonly string[]
  readonly description: string
  readonly range: SliderRange | undefined
  readonly intro: string
}

/** The choice that lets people write their own. */
export const OTHER = 'Other'

const TYPE = 'Type:'
const OPTIONS_TITLE = 'Options:'

export const questionTitle = (title: string, index: number): string =>
  /^Q\d+:/i.test(title) ? title : `Q${index + 1}: ${title.replace(/^Question:\s*/i, '')}`

interface TypePart {
  readonly text: string
  readonly start: number
  readonly end: number
}

/**
 * Finds the words that name the question's type. They end with the line, or with the brackets around them; a remark in
 * brackets belongs to them.
 */
function typePartOf(intro: string): TypePart | undefined {
  const at = intro.indexOf(TYPE)
  if (at === -1) return undefined
  let end = at + TYPE.length
  for (let depth = 0; end < intro.length && intro[end] !== '\n'; end++) {
    if (intro[end] === '(') depth++
    if (intro[end] === ')' && --depth < 0) break
  }
  const text = intro.slice(at + TYPE.length, end).trim()
  const before = intro.slice(0, at).trimEnd()
  const isInBrackets = before.endsWith('(') && intro[end] === ')'
  return isInBrackets ? { text, start: before.length - 1, end: end + 1 } : { text, start: at, end }
}

const questionTypeText = (intro: string): string => typePartOf(intro)?.text ?? ''

/** The remarks in brackets say what the ends mean. Between these, models often write a dash for the hyphen. */
const RANGE = /Range:\s*(-?\d+)\s*(?:\([^()]*\)\s*)?[-–]\s*(-?\d+)(?:\s*\([^()]*\))?/

function questionDescription(intro: string): string {
  const { start = 0, end = 0 } = typePartOf(intro) ?? {}
  return (intro.slice(0, start) + intro.slice(end)).replace(RANGE, '').trim()
}

/** As in "Slider (1-7)" or "Rating from 1 to 5". */
const RANGE_IN_TYPE = /(-?\d+)\s*(?:[-–]|to|bis)\s*(-?\d+)/i
/** What people rate without a range has as many stars. */
const STARS = ['', '1', '5']

function sliderRange(intro: string, typeText: string): SliderRange | undefined {
  const isSlider = intro.includes('Type: Slider')
  const inType = RANGE_IN_TYPE.exec(typeText.replace(RANGE, '')) ?? (/^rating$/i.test(typeText) ? STARS : null)
  const found = (isSlider ? RANGE.exec(intro) : null) ?? inType
  if (!isSlider && !found) return undefined
  const [, from = 0, to = 100] = found ?? []
  const ends = [Number(from), Number(to)]
  return { min: Math.min(...ends), max: Math.max(...ends) }
}

/** Whoever is given choices must be able to see and choose them. */
function familyOf(typeText: string, options: readonly string[], range: SliderRange | undefined): QuestionFamily {
  const family = questionTypeFamily(typeText)
  const showsNone = family === 'TEXT' || family === 'INPUT' || (family === 'SLIDER' && !range)
  const hidesSome = family === 'TOGGLE' && options.length > 1
  return (showsNone && options.length > 0) || hidesSome ? 'RADIO' : family
}

const isOtherOption = (option: string): boolean => /^other(?::|$)/i.test(option.trim())

function optionsWithOther(options: readonly string[], intro: string): readonly string[] {
  if (options.length === 0) return options
  const family = questionTypeFamily(questionTypeText(intro))
  const isAsked = options.some(isOtherOption) || /with other/i.test(intro)
  const takesOther = family === 'CHECKBOX' || family === 'DROPDOWN' || (family === 'RADIO' && isAsked)
  const listed = options.filter((option) => !isOtherOption(option))
  return [...new Set(listed), ...(takesOther ? [OTHER] : [])]
}

const isQuestion = ({ intro }: QuestionnaireSection): boolean => intro.includes(TYPE)

/** The options of the question's own section, else those that the next section lists for it. */
function questionOptions(sections: readonly QuestionnaireSection[], index: number): readonly string[] {
  const [own, next] = [sections[index], sections[index + 1]]
  const items = own?.items.length ? own.items : next?.title === OPTIONS_TITLE ? next.items : []
  return items.map(({ name }) => name)
}

export function questionsOf({ sections }: QuestionnaireSections): readonly QuestionnaireQuestion[] {
  const keys = new Set<string>()
  const ownKey = (title: string) => {
    let key = title
    for (let count = 2; keys.has(key); count++) key = `${title} (${count})`
    keys.add(key)
    return key
  }
  let count = 0
  return sections.flatMap((section, index) => {
    if (!isQuestion(section)) return []
    const { title, intro } = section
    const key = ownKey(questionTitle(title, count++))
    if (title === 'Introduction' || title === OPTIONS_TITLE) return []
    const typeText = questionTypeText(intro)
    const options = optionsWithOther(questionOptions(sections, index), intro)
    const range = questionTypeFamily(typeText) === 'SLIDER' ? sliderRange(intro, typeText) : undefined
    return {
      key,
      typeText,
      family: familyOf(typeText, options, range),
      options,
      description: questionDescription(intro),
      range,
      intro,
    }
  })
}

/** In markdown, what the questionnaire says besides its header and its questions. */
export function otherWords({ sections, outro = '' }: QuestionnaireSections): string {
  const told = sections.flatMap((section, index) => {
    const { title, intro, items, outro: end, tables = [] } = section
    const isShown = isQuestion(section) || (index === 0 && title === 'Introduction')
    const isListed = title === OPTIONS_TITLE && sections[index - 1] !== undefined
    const own =
      isShown || isListed ? [] : [title && `**${title}**`, intro, items.map(({ name }) => `- ${name}`).join('\n')]
    return [...own, end, ...tables]
  })
  return [...told, outro].filter(Boolean).join('\n\n')
}
