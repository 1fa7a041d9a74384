/*
 * Turns a progress list written in Markdown into fields for its title, description, phases and
 * steps, and writes changed fields back into the same text. Reading yields stretches, which are
 * offsets into the source, so a tracker is only valid together with the very text it was read
 * from. Writing compares each field with what its stretch held and makes splices for the
 * differences alone, so untouched wording, spacing and marks survive. The same reading also serves
 * readWrittenTracker, which gives the list as plain data with its steps grouped by phase.
 */
import {
  type ControlField,
  type ControlModel,
  type ControlRefusal,
  type ControlRow,
  controlThatReads,
  rowsAt,
  sourceOf,
  textAt,
} from './definition'
import { linesIn, onOneLine, type RewrittenLine, rewriteLines, type TextLine } from './lines'
import { applySplices, applySplicesWithin, type Splice } from './positioned-json'

const NO_STEPS: ControlRefusal = { error: 'This progress tracker has no steps to edit with controls.' }

const PHASE = /^(\s*\*\*)([^*]+)\*\*/
/** The start of a phase, a step or a heading, all of which say more than what the tracker is about. */
const OTHER_LINE = /^\s*(?:\*\*|- |#)/
const STEP = /^(\s*- \[)([x ])\]\s*/

const PRIORITY = /\{(?:high|medium|low)\}/i
/**
 * Hours may have decimals, minutes may not: "(1.5h)" is a mark, while "(1.5 min)" stays part of
 * the step's text. None of these patterns has the g flag, so test and exec can share them without
 * a position carried over between calls.
 */
const HOURS = /\(\d+(?:\.\d+)?\s*(?:hours?|hs?)\)/i
const MINUTES = /\(\d+\s*(?:minutes?|mins?)\)/i
const OPTIONAL = /\[optional\]/i
const CATEGORY = /\[category:[^[\]]*\]/i

interface Stretch {
  readonly start: number
  readonly end: number
}

interface Step extends Stretch {
  readonly box: number
  /** All that follows the box, with its marks. */
  readonly body: Stretch
  readonly done: boolean
  readonly text: string
  readonly marks: string
  /** Where the text stands, unless marks cut it in pieces. */
  readonly words?: Stretch
}

interface ReadTracker {
  readonly title?: Stretch
  readonly about?: Stretch
  readonly phases: readonly Stretch[]
  readonly steps: readonly Step[]
}

/** The stretch without the white space at its ends. */
function trimmedStretch(text: string, start: number): Stretch {
  // The start is the offset of the text's first character: "  ab " at 10 gives 12 to 14. For
  // nothing but white space the trimmed end would fall before the start, so the maximum makes it
  // an empty stretch.
  const from = start + text.length - text.trimStart().length
  return { start: from, end: Math.max(from, start + text.trimEnd().length) }
}

function afterMarks({ start, text }: TextLine): Stretch {
  const marksEnd = text.indexOf('###') + 3
  return trimmedStretch(text.slice(marksEnd), start + marksEnd)
}

/** Priority, time and the like, in the order in which they stand. */
function marksIn(body: string): Stretch[] {
  // A step has one time at most. Where hours and minutes both stand, the hours are the mark and
  // the minutes remain in the text.
  const time = HOURS.test(body) ? HOURS : MINUTES
  const found = [PRIORITY, time, OPTIONAL, CATEGORY].flatMap((pattern) => {
    const mark = pattern.exec(body)
    return mark ? [{ start: mark.index, end: mark.index + mark[0].length }] : []
  })
  const sorted = found.toSorted((one, other) => one.start - other.start)
  // Drops a mark that begins before the one sorted ahead of it has ended, such as {high} in
  // "[category:{high}]".
  return sorted.filter(({ start }, index) => start >= (sorted[index - 1]?.end ?? 0))
}

/**
 * Reads one line as a step, or gives nothing if it has no box or no words besides marks. For "-
 * [x] Ship {high}" at offset 100 the box is at 103, the body runs from 106 to 117 and the words
 * from 106 to 110.
 */
function readStep({ start, end, text: line }: TextLine): Step | undefined {
  const [head, beforeBox = '', box] = STEP.exec(line) ?? []
  if (head === undefined) return undefined
  const body = line.slice(head.length).trimEnd()
  const bodyStart = start + head.length
  const marks = marksIn(body)
  // The empty mark at the end of the body makes the loop also take the piece after the last real
  // mark. "Ship {high} now" gives two pieces, so its text is "Ship now" and it has no single
  // stretch of words.
  const pieces = [...marks, { start: body.length, end: body.length }].flatMap((mark, index) => {
    const from = marks[index - 1]?.end ?? 0
    const piece = body.slice(from, mark.start)
    return piece.trim() === '' ? [] : [{ piece: piece.trim(), words: trimmedStretch(piece, bodyStart + from) }]
  })
  if (pieces.length === 0) return undefined
  return {
    start,
    end,
    box: start + beforeBox.length,
    body: { start: bodyStart, end: bodyStart + body.length },
    done: box === 'x',
    text: pieces.map(({ piece }) => piece.replace(/\s+/g, ' ')).join(' '),
    marks: marks.map((mark) => body.slice(mark.start, mark.end)).join(' '),
    words: pieces.length === 1 ? pieces[0]?.words : undefined,
  }
}

function readTracker(source: string): ReadTracker | ControlRefusal {
  const lines = linesIn(source)
  const isTitle = ({ text }: TextLine) => text.trimStart().startsWith('### ')
  const title = lines.findLast(isTitle)
  const about = lines.find((line) => line.text.trim() !== '' && !isTitle(line) && !OTHER_LINE.test(line.text))
  const phases = lines.flatMap(({ start, text }) => {
    const [, marks = '', name] = PHASE.exec(text) ?? []
    return name === undefined ? [] : [trimmedStretch(name, start + marks.length)]
  })
  // Steps above the first phase belong to none and are left out, so writing doesn't touch them.
  // Without phases the limit is -1, which lets in a step at offset 0.
  const steps = lines.flatMap((line) => readStep(line) ?? []).filter(({ start }) => start > (phases[0]?.start ?? -1))
  if (steps.length === 0) return NO_STEPS
  return {
    title: title && afterMarks(title),
    about: about && trimmedStretch(about.text, about.start),
    phases,
    steps,
  }
}

interface WrittenTracker {
  readonly title: string
  readonly description: string
  /** The first has no name when no phase is named at all. */
  readonly phases: readonly { readonly name: string; readonly steps: readonly WrittenStep[] }[]
}

interface WrittenStep {
  readonly text: string
  readonly completed: boolean
  readonly priority: string
  readonly optional: boolean
  readonly estimated_hours: number
}

function writtenStep({ text, done, marks }: Step): WrittenStep {
  // The slice takes off the bracket so that parseFloat meets the digits first. "(45 min)" has no
  // hours, so the amount falls through to 45 / 60 = 0.75; a step without a time gets 0.
  const amountOf = (time: RegExp) => Number.parseFloat(time.exec(marks)?.[0].slice(1) ?? '0')
  return {
    text,
    completed: done,
    priority: PRIORITY.exec(marks)?.[0].slice(1, -1).toLowerCase() ?? '',
    optional: OPTIONAL.test(marks),
    estimated_hours: amountOf(HOURS) || amountOf(MINUTES) / 60,
  }
}

/** What a tracker says that is written as a list; nothing when it has no steps. */
export function readWrittenTracker(source: string): WrittenTracker | undefined {
  const tracker = readTracker(source)
  if ('error' in tracker) return undefined
  const { title, about, phases, steps } = tracker
  // Without phases, one empty stretch at 0 stands in: its name reads as an empty text, and its
  // range takes in all steps.
  const starts = phases.length > 0 ? phases : [{ start: 0, end: 0 }]
  return {
    title: textOf(source, title),
    description: textOf(source, about),
    phases: starts.map((phase, index) => {
      const end = starts[index + 1]?.start ?? source.length
      return {
        name: textOf(source, phase),
        steps: steps.filter(({ start }) => start >= phase.start && start < end).map(writtenStep),
      }
    }),
  }
}

const textOf = (source: string, stretch: Stretch | undefined) =>
  stretch ? source.slice(stretch.start, stretch.end) : ''

function modelOf(source: string, { title, about, phases, steps }: ReadTracker): ControlModel {
  return {
    title: textOf(source, title),
    hasTitle: title !== undefined,
    description: textOf(source, about),
    hasDescription: about !== undefined,
    phaseCount: phases.length,
    ...Object.fromEntries(phases.map((phase, index) => [`phase${index}`, textOf(source, phase)])),
    steps: steps.map(({ text, done }, index) => ({ source: index, text, done })),
  }
}

/**
 * The flags say whether the source has the line at all, so a field that the user empties doesn't
 * disappear.
 */
function fieldsOf({ hasTitle, hasDescription, phaseCount }: ControlModel): ControlField[] {
  const phases = Array.from({ length: Number(phaseCount) }, (_, index) => ({
    kind: 'text' as const,
    key: `phase${index}`,
    label: phaseCount === 1 ? 'Phase' : `Phase ${index + 1}`,
  }))
  return [
    ...(hasTitle ? [{ kind: 'text', key: 'title', label: 'Title', inline: true } as const] : []),
    ...(hasDescription ? [{ kind: 'text', key: 'description', label: 'About' } as const] : []),
    ...phases,
    {
      kind: 'rows',
      key: 'steps',
      label: 'Steps',
      minRows: 1,
      columns: [
        { kind: 'text', key: 'text', label: 'Step' },
        { kind: 'toggle', key: 'done', label: 'Done' },
      ],
      newRow: ({ length }) => ({ text: `Step ${length + 1}`, done: false }),
    },
  ]
}

function keptLine(source: string, step: Step, row: ControlRow): string {
  const text = onOneLine(textAt(row, 'text'))
  const splices: Splice[] = []
  if (Boolean(row.done) !== step.done) splices.push({ start: step.box, end: step.box + 1, text: row.done ? 'x' : ' ' })
  // The raw field is compared with the text as read, so a step that nobody changed keeps its own
  // spacing, though its text was shown with single spaces.
  if (text !== '' && textAt(row, 'text') !== step.text) {
    // With one stretch of words the marks stay where they are. Otherwise the whole body is
    // replaced and the marks go to the end: "Ship {high} now" changed to "Send it" becomes "Send
    // it {high}".
    splices.push(step.words ? { ...step.words, text } : { ...step.body, text: `${text} ${step.marks}` })
  }
  const line = applySplicesWithin(source, step, splices)
  // Marks without a word beside them are no step.
  return readStep({ start: 0, end: line.length, text: line }) ? line : source.slice(step.start, step.end)
}

/** The lines of the steps; a new one is indented like the line beside which it comes to stand. */
function stepLines(source: string, steps: readonly Step[], rows: readonly ControlRow[]): RewrittenLine[] {
  const stepOf = (row: ControlRow) => steps[sourceOf(row) ?? -1]
  // Indentation goes with the place, not with the step. The slots are the kept steps in document
  // order, and a new row takes the indent of the slot reached by the kept rows above it, or of the
  // first slot if there are none.
  const slots = rows.flatMap((row) => stepOf(row) ?? []).toSorted((one, other) => one.start - other.start)
  let slot = -1
  return rows.map((row) => {
    const step = stepOf(row)
    if (step) {
      slot++
      return { source: sourceOf(row), text: keptLine(source, step, row) }
    }
    const [indent = ''] = /^\s*/.exec(textOf(source, slots[Math.max(slot, 0)] ?? steps[0])) ?? []
    // A box without words would not be read as a step again, so an empty row gets a word.
    const text = onOneLine(textAt(row, 'text')) || 'Step'
    return { source: undefined, text: `${indent}- [${row.done ? 'x' : ' '}] ${text}` }
  })
}

function write(model: ControlModel, source: string, tracker: ReadTracker): string {
  const { title, about, phases, steps } = tracker
  // An emptied field makes no splice and leaves the old wording, as an empty line could not be
  // found again as title, description or phase.
  const changed = (stretch: Stretch | undefined, key: string): Splice[] => {
    const text = onOneLine(textAt(model, key))
    return stretch && text !== '' && textAt(model, key) !== textOf(source, stretch) ? [{ ...stretch, text }] : []
  }
  const lineEnd = source.includes('\r\n') ? '\r\n' : '\n'
  // All splices hold offsets into the unchanged source, so they have to be applied together. A
  // description that starts like a phase, step or heading is dropped, since it would be read as
  // one next time.
  return applySplices(source, [
    ...changed(title, 'title'),
    ...changed(about, 'description').filter(({ text }) => !OTHER_LINE.test(text)),
    // A star would end the name early.
    ...phases.flatMap((phase, index) => changed(phase, `phase${index}`)).filter(({ text }) => !text.includes('*')),
    ...rewriteLines(source, steps, stepLines(source, steps, rowsAt(model, 'steps')), lineEnd),
  ])
}

export const progressTrackerControl = controlThatReads({
  type: 'progress_tracker',
  read: readTracker,
  modelOf,
  fields: fieldsOf,
  write,
})
