/*
 * Reads a markdown checklist into rows of text and a tick, and writes them back line by line.
 * `readTasks` runs again in `serialize`, since a row's `source` is an index into its result for
 * the same text. `rewriteTasks` keeps the line of a task where nothing changed on it, and gives
 * new lines the marker of a task before them. The title is replaced last, in the text that the
 * rows have already changed.
 */
import { type BlockControlDefinition, type ControlModel, type ControlRow, rowsAt, sourceOf, textAt } from './definition'
import { linesIn, onOneLine, type RewrittenLine, rewriteLines } from './lines'
import { applySplices } from './positioned-json'

const TASK = /^([-*]\s+\[[ x]\]\s+)(?=\S)/
/** Indented, or with a star; the marker may be missing. */
const SUBTASK = /^((?: {2,}-\s+| *\*\s+| {2,})\[[ x]\]\s+)(?=\S)/
const HEADING = /^( {0,3}#{1,6}[ \t]+)(\S.*)$/
const BOLD = /^\*\*((?:(?!\*\*).)+)\*\*$/

interface Task {
  readonly start: number
  readonly end: number
  readonly line: string
  readonly level: 'task' | 'subtask'
  /** The line up to what the task says. */
  readonly prefix: string
  readonly done: boolean
  readonly text: string
  readonly isBold: boolean
  readonly isUnderHeading: boolean
}

function readTasks(source: string): Task[] {
  let isUnderHeading = false
  const tasks: Task[] = []
  for (const { start, end, text: line } of linesIn(source)) {
    if (line.startsWith('##')) isUnderHeading = true
    const task = TASK.exec(line)
    // An indented item counts once a heading of level two or deeper, or a task, stands above it; `
    // - [ ] a` on the first line is no item.
    const found = task ?? (isUnderHeading || tasks.length > 0 ? SUBTASK.exec(line) : null)
    if (!found) continue
    const [prefix] = found
    const body = line.slice(prefix.length).trim()
    const [, bold] = BOLD.exec(body) ?? []
    tasks.push({
      start,
      end,
      line,
      level: task ? 'task' : 'subtask',
      prefix,
      done: prefix.includes('[x]'),
      text: bold ?? body,
      isBold: bold !== undefined,
      isUnderHeading,
    })
  }
  return tasks
}

/** The only heading; of several, none is the list's title. */
function titleIn(source: string) {
  const [first, ...others] = linesIn(source).flatMap(({ start, text }) => {
    const [, marks = '', title] = HEADING.exec(text) ?? []
    // The range starts after the marks: for `## Plan` at 0 it is 3 to 7, so a new title leaves the
    // marks.
    return title === undefined ? [] : [{ start: start + marks.length, end: start + text.length, title: title.trim() }]
  })
  return others.length === 0 ? first : undefined
}

const withBox = (line: string, done: boolean) => line.replace(/\[[ x]\]/, done ? '[x]' : '[ ]')

/** Stars in the text may leave no room for those that would make it bold. */
const withBold = (text: string) => (BOLD.exec(`**${text}**`)?.[1] === text ? `**${text}**` : text)

function keptLine(task: Task, row: ControlRow): string {
  const text = onOneLine(textAt(row, 'text'))
  // A text that was emptied counts as unchanged, so the task keeps its old words.
  const isChanged = text !== '' && textAt(row, 'text') !== task.text
  const line = isChanged ? task.prefix + (task.isBold ? withBold(text) : text) : task.line
  // A tick alone changes the box and no other character of the line.
  return Boolean(row.done) === task.done ? line : withBox(line, Boolean(row.done))
}

function rewriteTasks(source: string, tasks: readonly Task[], rows: readonly ControlRow[]): string {
  const taskOf = (row: ControlRow) => tasks[sourceOf(row) ?? -1]
  // `firstKept` is first in the new order, `firstPlace` is the lowest place in the old text; the
  // two differ when rows were moved.
  const firstKept = rows.find(taskOf)
  const [firstPlace] = rows
    .filter(taskOf)
    .flatMap((row) => sourceOf(row) ?? [])
    .toSorted((one, other) => one - other)
  // Nothing stands above the first task that it could be a part of.
  const isFirstAlone = !tasks[firstPlace ?? 0]?.isUnderHeading
  // A new row takes the marker of the nearest kept task above it that has one, or `-` when there
  // is none.
  let marker = '-'
  const lines = rows.map((row): RewrittenLine => {
    const task = taskOf(row)
    if (!task) {
      const text = `${marker} [${row.done ? 'x' : ' '}] ${onOneLine(textAt(row, 'text')) || 'New task'}`
      return { source: undefined, text }
    }
    marker = /^\s*([-*])/.exec(task.prefix)?.[1] ?? marker
    const line = keptLine(task, row)
    // With no task or heading above, an indented line would no longer be read as a task. It is
    // moved out to the margin: `  * [ ] a` becomes `- [ ] a`.
    const isLost = row === firstKept && isFirstAlone && task.level === 'subtask'
    return { source: sourceOf(row), text: isLost ? line.replace(/^\s*(?:[-*]\s+)?/, '- ') : line }
  })
  // The first line decides which line end is handed on for the rewritten lines.
  const lineEnd = /^[^\n]*\r\n/.test(source) ? '\r\n' : '\n'
  return applySplices(source, rewriteLines(source, tasks, lines, lineEnd))
}

export const tasksControl: BlockControlDefinition = {
  type: 'tasks',
  parse: (source) => {
    const tasks = readTasks(source)
    if (tasks.length === 0) return { error: 'This checklist has no items to edit with controls.' }
    const title = titleIn(source)?.title
    const rows = tasks.map(({ text, done, level }, index) => ({ source: index, text, done, level }))
    return title === undefined ? { rows } : { title, rows }
  },
  fields: (model) => [
    ...(model.title === undefined ? [] : [{ kind: 'text', key: 'title', label: 'Title' } as const]),
    {
      kind: 'rows',
      key: 'rows',
      label: 'Tasks',
      minRows: 1,
      columns: [
        { kind: 'text', key: 'text', label: 'Task', inline: true },
        { kind: 'toggle', key: 'done', label: 'Done', inline: true },
      ],
      newRow: () => ({ text: 'New task', done: false, level: 'task' }),
    },
  ],
  serialize: (model: ControlModel, source: string) => {
    const tasks = readTasks(source)
    if (tasks.length === 0) return source
    const next = rewriteTasks(source, tasks, rowsAt(model, 'rows'))
    const title = onOneLine(textAt(model, 'title'))
    // The rows may have shifted the heading, so its place is looked up in the new text.
    const heading = title === '' ? undefined : titleIn(next)
    return heading && heading.title !== title ? next.slice(0, heading.start) + title + next.slice(heading.end) : next
  },
}
