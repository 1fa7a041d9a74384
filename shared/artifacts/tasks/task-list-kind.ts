// The forms in which a task list comes, each as the text of a checklist.
import { applyDiscriminatorAliases } from '@quendal/content-ir/aliases'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isRecord, stringOrEmpty, textFieldOf } from '@quendal/kit/unknown-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'

type Fields = Readonly<Record<string, unknown>>

const isTaskList = (value: unknown): value is Fields => isRecord(value) && value[KIND_KEY] === 'task_list'

const itemsOf = (value: unknown): Fields[] =>
  Array.isArray(value) ? value.filter(isRecord).map((item) => applyDiscriminatorAliases(item, 'checklist_item')) : []

const titleOf = ({ title }: Fields): string =>
  stringOrEmpty(title)
    .replace(/\s*[\r\n]\s*/g, ' ')
    .trim()

function lineOf(item: Fields, prefix: string): string[] {
  const title = titleOf(item)
  if (title === '') return []
  return [`${prefix}- [${item.checked === true ? 'x' : ' '}] ${item.bold === true ? `**${title}**` : title}`]
}

/** Whatever its depth, what stands below a task is indented once. */
const linesBelow = (items: readonly Fields[]): string[] =>
  items.flatMap((item) => [...lineOf(item, '  '), ...linesBelow(itemsOf(item.children))])

function linesOf(items: readonly Fields[]): string[] {
  return items.flatMap((item) => {
    const [title, children] = [titleOf(item), itemsOf(item.children)]
    if (item.item_type === 'section') return [...(title ? ['', `## ${title}`] : []), ...linesOf(children)]
    return title ? [...lineOf(item, ''), ...linesBelow(children)] : linesOf(children)
  })
}

export const taskListToMarkdown = ({ items }: Fields): string => linesOf(itemsOf(items)).join('\n').replace(/^\n/, '')

/** The checklist's text, where the application around has put it into `content`. */
const bridgedChecklistContent = (value: unknown): string | null => textFieldOf(value, 'content') || null

function parsedTaskList(text: string): Fields | undefined {
  const value = text.trimStart().startsWith('{') ? nullIfThrown(() => JSON.parse(text)) : undefined
  return isTaskList(value) ? value : undefined
}

/** The checklist's text. Null where there is none: a plain text counts only inside a record. */
export function tasksChecklistFrom(value: unknown): string | null {
  const list = typeof value === 'string' ? parsedTaskList(value) : value
  return isTaskList(list) ? taskListToMarkdown(list) || null : bridgedChecklistContent(list)
}

export function isEmptyTaskList(value: unknown): boolean {
  const list = typeof value === 'string' ? parsedTaskList(value) : value
  return isTaskList(list) && taskListToMarkdown(list) === ''
}
