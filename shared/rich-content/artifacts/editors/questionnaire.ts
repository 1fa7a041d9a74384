/*
 * Reads questions from Markdown, each a heading or bold line with a Type: line below it, and
 * offers their titles and types as rows. Reading gives offsets into the source, and saving reads
 * the same source again so that a row's index leads back to its question. When the rows are still
 * as read, each block is spliced in its own place. Otherwise everything from the first question to
 * the last is joined anew, with renumbered titles and with the text between questions preserved.
 * What stands before and after that range is not touched.
 */
import {
  areAsRead,
  type BlockControlDefinition,
  type ControlRefusal,
  type ControlRow,
  rowsAt,
  sourceOf,
  textAt,
} from './definition'
import { linesIn, onOneLine, type TextLine } from './lines'
import { applySplices, applySplicesWithin, type Splice } from './positioned-json'

const WITH_CODE: ControlRefusal = { error: 'A question with a code block cannot be edited with controls.' }
const NO_QUESTIONS: ControlRefusal = { error: 'No questions (a heading with a Type: line) to edit with controls.' }

/** Any run counts, also one that other readers take for inline code: questions with code are left alone. */
const FENCE = /^\s*(?:```|~~~)/
/**
 * HEADING and BOLD both capture the marks first and the title second, so the callers of titleOf
 * can treat either match alike.
 */
const HEADING = /^(#{1,3}\s+)(.*)$/
const BOLD = /^(\*\*)([^*]+)\*\*\s*$/
const RULE = /^\s*(?:={3,}|-{3,}|\*{3,}|_{3,})\s*$/
const TAG = /^\s*<\/?questionnaire(?:\s[^>]*)?>\s*$/i
const LIST_ITEM = /^\s*(?:[*-]|\d+\.)\s/
/** Also with bold marks, of which the colon may stand on either side. */
const TYPE = /Type(?::\*\*(?=\s|$)|\*\*:|:)[ \t]*/
/**
 * "Question: " is a prefix kept out of the title, but it is no number and so is never renumbered.
 */
const NUMBER = /^Q\d*:\s+/i
const PREFIX = /^(?:Q\d*|Question):\s+/i

interface Stretch {
  readonly start: number
  readonly end: number
}

interface Question extends Stretch {
  readonly title: Stretch
  readonly isBold: boolean
  /** The "Q1: " before the title. */
  readonly number?: Stretch
  readonly type: Stretch
}

const titleOf = (line: string) => HEADING.exec(line) ?? BOLD.exec(line)

const isBlankOrRule = ({ text }: TextLine) => text.trim() === '' || RULE.test(text)

/** The title of a section that belongs to the question before it. */
const OPTIONS = 'Options:'

/** Whether the next section lists the choices of the question before it. */
function areOptionsNext(lines: readonly TextLine[], index: number): boolean {
  let next = index
  while (lines[next] && isBlankOrRule(lines[next] as TextLine)) next++
  return titleOf(lines[next]?.text ?? '')?.[2]?.trim() === OPTIONS
}

function readQuestion(heading: TextLine, block: readonly TextLine[]): Question | undefined {
  const [, marks = '', text = ''] = titleOf(heading.text) ?? []
  // An option such as "- Type: serif" is a choice, not the type of the question.
  const typeLine = block.find((line) => !LIST_ITEM.test(line.text) && TYPE.test(line.text))
  const last = block.at(-1)
  if (!typeLine || !last) return undefined
  const titleStart = heading.start + marks.length
  // In "Q1: " with no title after it, the prefix has 4 characters but the trimmed text only 3; the
  // maximum below keeps the title's end from falling before its start.
  const [prefix = ''] = PREFIX.exec(text) ?? []
  // The match takes in closing bold marks and spaces, so its end is where the value starts: in
  // "**Type:** Input" that is the I.
  const type = TYPE.exec(typeLine.text)
  return {
    start: heading.start,
    end: last.end,
    title: { start: titleStart + prefix.length, end: titleStart + Math.max(prefix.length, text.trimEnd().length) },
    isBold: marks === '**',
    number: NUMBER.test(text) ? { start: titleStart, end: titleStart + prefix.length } : undefined,
    type: { start: typeLine.start + (type ? type.index + type[0].length : 0), end: typeLine.end },
  }
}

function readQuestions(source: string): Question[] | ControlRefusal {
  const lines = linesIn(source)
  const questions: Question[] = []
  let isInFence = false
  for (let index = 0; index < lines.length; index++) {
    const heading = lines[index]
    if (!heading) break
    if (FENCE.test(heading.text)) isInFence = !isInFence
    if (isInFence || !titleOf(heading.text)) continue
    const first = index + 1
    let isInBlockFence = false
    // Moves the index to the last line of the block, so the outer loop goes on with the title or
    // rule that ended it. Titles and rules inside a fence end nothing.
    while (index + 1 < lines.length) {
      const next = lines[index + 1]?.text ?? ''
      if (FENCE.test(next)) isInBlockFence = !isInBlockFence
      else if (!isInBlockFence && (titleOf(next) || RULE.test(next)) && !areOptionsNext(lines, index + 1)) break
      index++
    }
    const block = lines.slice(first, index + 1).filter(({ text }) => text.trim() !== '' && !TAG.test(text))
    const question = readQuestion(heading, block)
    // One question with code refuses the whole source, while code under a heading that has no type
    // does no harm.
    if (question && block.some(({ text }) => FENCE.test(text))) return WITH_CODE
    if (question) questions.push(question)
  }
  return questions.length > 0 ? questions : NO_QUESTIONS
}

const textIn = (source: string, { start, end }: Stretch) => source.slice(start, end).trim()

/**
 * Changes only the title, type and number that differ, so options and other lines of the block
 * stay. The number is undefined while the order is unchanged, which leaves even gaps in the
 * numbering alone.
 */
function keptBlock(source: string, question: Question, row: ControlRow, number: string | undefined): string {
  const splices: Splice[] = []
  const title = onOneLine(textAt(row, 'question'))
  // Without a title, with that of options, or with a star in a bold one, the line would start no question any more.
  const isTitle = title !== '' && title !== OPTIONS && !(question.isBold && title.includes('*'))
  if (isTitle && textAt(row, 'question') !== textIn(source, question.title))
    splices.push({ ...question.title, text: title })
  const type = textAt(row, 'type')
  if (type !== textIn(source, question.type)) splices.push({ ...question.type, text: onOneLine(type) })
  const old = question.number
  if (old && number && !textIn(source, old).toUpperCase().startsWith(number))
    splices.push({ ...old, text: `${number} ` })
  return applySplicesWithin(source, question, splices)
}

/**
 * Sets the blocks one after another. Blank lines and rules between questions only part them; whatever else stands there
 * stays, once, also when a question beside it goes.
 */
function joinBlocks(
  blocks: readonly { readonly text: string; readonly place: number | undefined }[],
  between: readonly string[],
  lineBreaks: string,
): string {
  const isSeparator = (text: string) => linesIn(text).every(isBlankOrRule)
  // Used where no gap of the source fits: past the last gap, or where the gap at that position
  // holds text of its own.
  const further = between.findLast(isSeparator) ?? lineBreaks
  const textsIn = (start: number, end?: number) =>
    between
      .slice(start, end)
      .filter((text) => !isSeparator(text))
      .join('')
  let joined = ''
  let reached = 0
  // Gap n lies between questions n and n + 1. With the middle one of three removed, the places are
  // 0 and 2, so the second block is preceded by the text of gaps 0 and 1. A new block takes the
  // place already reached and so brings no text with it.
  for (const [index, { text, place = reached }] of blocks.entries()) {
    const kept = textsIn(reached, place)
    reached = place
    const separator = between[index - 1] ?? further
    if (index === 0) joined += kept.replace(/^[\r\n]+/, '')
    else joined += kept || (isSeparator(separator) ? separator : further)
    joined += text
  }
  // Text from gaps after the last place reached would otherwise be lost with the questions that
  // were removed.
  return joined + textsIn(reached).trimEnd()
}

function serialize(rows: readonly ControlRow[], source: string): string {
  const questions = readQuestions(source)
  if ('error' in questions) return source
  const lineEnd = source.includes('\r\n') ? '\r\n' : '\n'
  const areInOrder = areAsRead(rows, questions.length)
  const last = questions.at(-1)
  const blocks = rows.map((row, index) => {
    const number = `Q${index + 1}:`
    const question = questions[sourceOf(row) ?? -1]
    if (question) return keptBlock(source, question, row, areInOrder ? undefined : number)
    const title = onOneLine(textAt(row, 'question'))
    // A new question is numbered only if the last one in the source is.
    return `## ${last?.number ? `${number} ` : ''}${title}${lineEnd}Type: ${onOneLine(textAt(row, 'type'))}`
  })
  if (areInOrder) {
    return applySplices(
      source,
      questions.map(({ start, end }, index) => ({ start, end, text: blocks[index] ?? '' })),
    )
  }
  const between = questions.slice(1).map(({ start }, index) => source.slice(questions[index]?.end, start))
  const isKept = rows.map((row) => questions[sourceOf(row) ?? -1] !== undefined)
  const places = rows.flatMap((row, index) => (isKept[index] ? (sourceOf(row) ?? []) : []))
  // The kept blocks get the places in rising order, whichever question each holds: rows 2, 0
  // receive places 0, 2. joinBlocks needs this, as it only moves forward through the gaps and
  // would otherwise repeat or skip text.
  places.sort((one, other) => one - other)
  const entries = blocks.map((text, index) => ({ text, place: isKept[index] ? places.shift() : undefined }))
  const joined = joinBlocks(entries, between, lineEnd + lineEnd)
  return source.slice(0, questions[0]?.start) + joined + source.slice(last?.end)
}

export const questionnaireControl: BlockControlDefinition = {
  type: 'questionnaire',
  parse: (source) => {
    const questions = readQuestions(source)
    if ('error' in questions) return questions
    return {
      rows: questions.map(({ title, type }, index) => ({
        source: index,
        question: textIn(source, title),
        type: textIn(source, type),
      })),
    }
  },
  fields: () => [
    {
      kind: 'rows',
      key: 'rows',
      label: 'Questions',
      minRows: 1,
      columns: [
        { kind: 'text', key: 'question', label: 'Question' },
        { kind: 'text', key: 'type', label: 'Type' },
      ],
      newRow: ({ length }) => ({ question: `Question ${length + 1}`, type: 'Input' }),
    },
  ],
  serialize: (model, source) => serialize(rowsAt(model, 'rows'), source),
}
