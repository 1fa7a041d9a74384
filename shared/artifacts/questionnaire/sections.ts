// Questionnaires are written as markdown, as a value with questions, or as sections. All of them are read as sections.
import { fieldOf, isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { type Fields, readFields, valueInWords, withRestInLine } from '@quendal/rich-content/written-fields'
import { parseArrivedJson } from '../arrived-value'
import { rowsOf, textsOf } from '../guide/values'
import { parseQuestionnaireMarkdown } from './markdown'
import { typeLabelOf } from './question-types'
import { questionTitle } from './questions'
import type { QuestionnaireSection, QuestionnaireSections, SectionItem } from './section-shape'

const QUESTIONS = ['items', 'fields']
const GROUPS = ['sections', 'groups', 'pages', 'parts']

/**
 * A value that is not a string is taken as empty here, so callers put numbers and records through
 * valueInWords first.
 */
const isBlank = (value: unknown): boolean => stringOrEmpty(value).trim() === ''

const OPTION_NAMES = { name: ['label', 'text', 'title', 'option', 'value'] }
/**
 * Only names listed here are read as fields. Whatever else a question carries comes back as rest
 * and is written into its intro, so a key with an empty list is there to keep it out of those
 * words.
 */
const QUESTION_NAMES = {
  question: ['text', 'title', 'label', 'prompt'],
  description: ['help', 'help text', 'hint', 'subtitle'],
  type: ['question type', 'input type', 'kind'],
  options: ['choices', 'answers', 'items'],
  min: ['minimum', 'min value', 'from'],
  max: ['maximum', 'max value', 'to'],
  minLabel: ['low label', 'left label', 'start label', 'min text'],
  maxLabel: ['high label', 'right label', 'end label', 'max text'],
  name: [],
  // The form begins empty, and its fields grow by themselves.
  default: [],
  rows: [],
}

/**
 * Reads both written options and the items of sections that were read before, since the latter are
 * records with a name as well. Anything but a list gives no items, blank names are dropped, and
 * children are not carried over.
 */
function itemsOf(options: unknown): SectionItem[] {
  const named = (option: unknown) =>
    valueInWords(isRecord(option) ? readFields(option, OPTION_NAMES).fields.name : option)
  return Array.isArray(options)
    ? options.map((option) => ({ name: named(option) })).filter(({ name }) => !isBlank(name))
    : []
}

/**
 * Writes a question as the words that questionsOf later takes apart again, so "Type:" and "Range:"
 * must keep this spelling and order. A slider from 1 to 7 with the description "How often?"
 * becomes "How often? Type: Slider Range: 1 - 7".
 */
function sectionOf(question: Fields, index: number): QuestionnaireSection {
  const { fields, rest } = readFields(question, QUESTION_NAMES)
  const type = stringOrEmpty(fields.type)
  const label = typeLabelOf(isBlank(type) ? 'text' : type)
  // Number(null) is 0, so a missing end has to become NaN first. Otherwise a slider with only a
  // maximum of 10 would seem to run from 0.
  const ends = [fields.min, fields.max].map((end) => (end == null ? Number.NaN : Number(end)))
  // Both ends must be whole numbers, because the pattern that reads the range back knows only
  // digits and a minus. Without them a rating gets 1 to 5. Another slider gets no range here,
  // which sliderRange takes as 0 to 100 unless the intro itself gives one.
  const range =
    label !== 'Slider' ? '' : ends.every(Number.isInteger) ? ends.join(' - ') : /rating/i.test(type) && '1 - 5'
  // A label stands behind the number of its end where that is known: with 1 and 7 they read "1:
  // Never · 7: Always", without numbers "Never · Always". They join the description because a
  // section has no field for them.
  const endLabels = [fields.minLabel, fields.maxLabel]
    .map((written, place) => [valueInWords(written), ends[place]] as const)
    .flatMap(([words, end]) => (words === '' ? [] : Number.isInteger(end) ? `${end}: ${words}` : words))
  const description = [stringOrEmpty(fields.description), ...endLabels].filter((part) => !isBlank(part)).join(' · ')
  return {
    title: questionTitle(stringOrEmpty(fields.question), index),
    intro: [withRestInLine(description, rest), `Type: ${label}`, range && `Range: ${range}`]
      .filter((part) => !isBlank(part))
      .join(' '),
    items: itemsOf(fields.options),
    outro: '',
  }
}

const FORM_NAMES = { title: ['name'], description: ['intro'], questions: QUESTIONS, groups: GROUPS }
const GROUP_NAMES = { title: ['name', 'label', 'heading'], description: ['intro'], questions: QUESTIONS }

/**
 * Questions without words are dropped before they are numbered, so the numbers have no gaps.
 */
const usableOf = (questions: unknown): readonly Fields[] =>
  rowsOf(questions, 'question').filter((question) => !isBlank(readFields(question, QUESTION_NAMES).fields.question))

/** Nothing when no question can be used. */
function questionnaireFromKindValue(value: Fields): QuestionnaireSections | undefined {
  const { fields, rest } = readFields(value, FORM_NAMES)
  // One count runs through the form's own questions and then through those of its groups: after
  // two questions of its own, the first group begins with Q3. The own ones must therefore be read
  // first.
  let count = 0
  const asked = (questions: unknown) => usableOf(questions).map((question) => sectionOf(question, count++))
  const own = asked(fields.questions)
  const grouped = rowsOf(fields.groups, 'title').flatMap((written) => {
    const { fields: group, rest: others } = readFields(written, GROUP_NAMES)
    const said = [valueInWords(group.title), withRestInLine(valueInWords(group.description), others)]
    const [first, ...further] = asked(group.questions)
    if (!first) return []
    // What a group is called stands with its first question, where it begins.
    const words = said.filter(Boolean).join(' · ')
    // The group's words need a dot only before a description. "About you" gives "About you Type:
    // …" before a bare type, and "About you · Pick one Type: …" before a described one.
    const between = words && (first.intro.startsWith('Type:') ? ' ' : ' · ')
    return [{ ...first, intro: words + between + first.intro }, ...further]
  })
  if (count === 0) return undefined
  const title = valueInWords(fields.title)
  // The title goes on a line of its own behind "# ", which is how questionnaireHeader tells it
  // from the description.
  const intro = [title && `# ${title}`, withRestInLine(valueInWords(fields.description), rest)].filter(Boolean)
  return { sections: [...own, ...grouped], ...(intro.length > 0 && { intro: intro.join('\n') }) }
}

/** A value in no known shape stays as it is. */
export function normalizeQuestionnaire(value: unknown): unknown {
  if (typeof value === 'string') {
    // Only text that opens with a brace is tried as JSON. If no record comes of it, the whole text
    // is read as markdown.
    const parsed = value.trim().startsWith('{') ? parseArrivedJson(value) : undefined
    return isRecord(parsed) ? normalizeQuestionnaire(parsed) : parseQuestionnaireMarkdown(value)
  }
  if (!isRecord(value)) return value
  if (isRecord(value.questionnaire)) return normalizeQuestionnaire(value.questionnaire)
  // Sections that were read before have their types among their words.
  const isRead = Array.isArray(value.sections) && value.sections.some((one) => stringOrEmpty(fieldOf(one, 'intro')))
  return (isRead ? undefined : questionnaireFromKindValue(value)) ?? value
}

/** The sections of whatever an artifact was given; nothing without any. */
export function readQuestionnaire(value: unknown): QuestionnaireSections | undefined {
  // The normal form may still be a value of any shape, so each field is checked again here.
  // Entries of sections that are no records are left out, and code and JSON blocks are not passed
  // on.
  const normal = normalizeQuestionnaire(value)
  if (!isRecord(normal) || !Array.isArray(normal.sections)) return undefined
  return {
    intro: stringOrEmpty(normal.intro),
    outro: stringOrEmpty(normal.outro),
    sections: normal.sections.filter(isRecord).map((section) => ({
      title: stringOrEmpty(section.title),
      intro: stringOrEmpty(section.intro),
      items: itemsOf(section.items),
      outro: stringOrEmpty(section.outro),
      tables: textsOf(section.tables),
    })),
  }
}

interface QuestionnaireHeader {
  readonly title: string
  readonly description: string
}

export function questionnaireHeader({ intro = '', sections }: QuestionnaireSections): QuestionnaireHeader {
  const lines = intro.split('\n').map((line) => line.trim())
  const isTitle = (line: string) => line.startsWith('# ')
  // Headings from the second level down and a line that says only "Introduction" are not part of
  // the description.
  const isDescription = (line: string) => line !== '' && !isTitle(line) && !/^(?:##|introduction$)/i.test(line)
  const [first] = sections
  const introduction = first?.title === 'Introduction' ? first.intro : ''
  // Used when the intro has no "# " line. Only the first three sections are searched, so that a
  // later question that mentions planning does not become the title.
  const named = sections.slice(0, 3).find(({ title }) => /Questionnaire|Planning/.test(title))
  return {
    title: lines.findLast(isTitle)?.slice(2).trim() || (named?.title.replace(/^[#\s]+/, '') ?? ''),
    description: introduction || lines.filter(isDescription).join(' '),
  }
}
