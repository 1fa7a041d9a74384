// The forms in which a task list comes, each as the text of a checklist.
import { applyDiscriminatorAliases } from '@quendal/content-ir/aliases'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { type Fields, readFields, valueInWords, withRest, withRestInLine } from '@quendal/rich-content/written-fields'
import { rowsOf } from '../guide/values'

const LIST_NAMES = { items: ['tasks', 'todos', 'checklist', 'sections', 'list'], title: ['name'] }
const ITEM_NAMES = {
  title: ['task', 'item', 'section', 'category', 'content'],
  checked: ['is completed', 'is done'],
  children: ['items', 'tasks', 'subtasks', 'steps'],
  bold: [],
  item_type: ['type'],
}

interface Item {
  readonly title: string
  readonly isChecked: boolean
  readonly isBold: boolean
  readonly isSection: boolean
  readonly children: readonly Item[]
  readonly rest: Fields
}

const oneLine = (value: unknown): string =>
  valueInWords(value)
    .replace(/\s*[\r\n]\s*/g, ' ')
    .trim()

const itemsOf = (value: unknown): Item[] =>
  rowsOf(value, 'title').map((written) => {
    const { fields, rest } = readFields(applyDiscriminatorAliases(written, 'checklist_item'), ITEM_NAMES)
    const isGroup = ['section', 'category'].some((name) => oneLine(written[name]) === oneLine(fields.title))
    return {
      title: oneLine(fields.title),
      isChecked: fields.checked === true,
      isBold: fields.bold === true,
      isSection: fields.item_type === 'section' || (isGroup && Array.isArray(fields.children)),
      children: itemsOf(fields.children),
      rest,
    }
  })

/** What else an item says stands below it, so that its own words stay those that its tick belongs to. */
function lineOf({ title, isChecked, isBold, rest }: Item, prefix: string): string[] {
  if (title === '') return []
  const more = oneLine(withRestInLine('', rest))
  return [
    `${prefix}- [${isChecked ? 'x' : ' '}] ${isBold ? `**${title}**` : title}`,
    ...(more ? [`${prefix}  ${more}`] : []),
  ]
}

/** Whatever its depth, what stands below a task is indented once. */
const linesBelow = (items: readonly Item[]): string[] =>
  items.flatMap((item) => [...lineOf(item, '  '), ...linesBelow(item.children)])

const linesOf = (items: readonly Item[]): string[] =>
  items.flatMap((item) => {
    const { title, children, isSection, rest } = item
    if (isSection) {
      const more = oneLine(withRestInLine('', rest))
      return [...(title ? ['', `## ${title}`] : []), ...(more ? [more] : []), ...linesOf(children)]
    }
    return title ? [...lineOf(item, ''), ...linesBelow(children)] : linesOf(children)
  })

export function taskListToMarkdown(list: Fields): string {
  const { fields, rest } = readFields(list, LIST_NAMES)
  const more = withRest('', rest)
  const lines = linesOf(itemsOf(fields.items))
  return [...lines, ...(more && lines.length > 0 ? ['', more] : [])].join('\n').replace(/^\n/, '')
}

const isTaskList = (value: unknown): value is Fields =>
  isRecord(value) &&
  (value[KIND_KEY] === 'task_list' ||
    (typeof value.content !== 'string' && Array.isArray(readFields(value, LIST_NAMES).fields.items)))

/** The checklist's text, where it stands in `content`: the application around puts it there, and so do we with ticks. */
const bridgedChecklistContent = (value: unknown): string | null => textFieldOf(value, 'content') || null

function parsedTaskList(text: string): Fields | undefined {
  const value = parseWrittenJson(text)
  return isTaskList(value) ? value : undefined
}

/** The checklist's text. Null where there is none: a plain text counts only inside a record. */
export function tasksChecklistFrom(value: unknown): string | null {
  const list = typeof value === 'string' ? parsedTaskList(value) : value
  return (isTaskList(list) && taskListToMarkdown(list)) || bridgedChecklistContent(list)
}

export function isEmptyTaskList(value: unknown): boolean {
  const list = typeof value === 'string' ? parsedTaskList(value) : value
  return isTaskList(list) && taskListToMarkdown(list) === ''
}

export function taskListTitle(value: unknown): string | undefined {
  const list = typeof value === 'string' ? parsedTaskList(value) : value
  return isTaskList(list) ? oneLine(readFields(list, LIST_NAMES).fields.title) || undefined : undefined
}
