// Checklists as they are written: sections, tasks, and tasks below them.

export interface ChecklistItem {
  readonly id: string
  readonly title: string
  readonly type: 'section' | 'task' | 'subtask'
  readonly bold?: boolean
  /** The box in the text is ticked. */
  readonly checked?: boolean
  readonly children: readonly ChecklistItem[]
}

interface OpenItem extends ChecklistItem {
  readonly children: OpenItem[]
}

const TASK = /^[-*]\s+\[([ x])\]\s+(\S.*)$/
/** A tab indents like several spaces. */
const SUBTASK = /^(?:(?:\s{2,}|\t)-\s+|\s*\*\s+|(?:\s{2,}|\t))\[([ x])\]\s+(\S.*)$/
const BOLD = /^\*\*([\s\S]*?)\*\*([\s\S]*)$/

export const slugOf = (title: string): string => title.replace(/[^a-z\d]/gi, '-')

function titleOf(text: string): { title: string; bold: boolean } {
  const [, inside, after = ''] = BOLD.exec(text.trim()) ?? []
  return inside === undefined ? { title: text.trim(), bold: false } : { title: (inside + after).trim(), bold: true }
}

function itemOf(type: 'task' | 'subtask', line: number, [, box, text = '']: RegExpExecArray): OpenItem {
  const { title, bold } = titleOf(text)
  return { id: `${type}-${line}-${slugOf(title)}`, title, type, bold, checked: box === 'x', children: [] }
}

export function parseChecklist(source: string): ChecklistItem[] {
  const items: OpenItem[] = []
  let section: OpenItem | undefined
  for (const [line, written] of source.split('\n').entries()) {
    const text = written.replace(/\r$/, '')
    if (text.startsWith('##')) {
      const title = text.replace(/^##\s+/, '').trim()
      section = { id: `section-${line}`, title, type: 'section', children: [] }
      items.push(section)
      continue
    }
    const task = TASK.exec(text)
    const subtask = task ? null : SUBTASK.exec(text)
    const list = section?.children ?? items
    if (task) list.push(itemOf('task', line, task))
    if (subtask) (list.at(-1)?.children ?? section?.children)?.push(itemOf('subtask', line, subtask))
  }
  return items
}

/** Every row, each before those below it. */
export const allItems = (items: readonly ChecklistItem[]): ChecklistItem[] =>
  items.flatMap((item) => [item, ...allItems(item.children)])

/** The title of the only section. Several sections show their titles themselves. */
export function checklistTitle(items: readonly ChecklistItem[]): string {
  const sections = items.filter(({ type }) => type === 'section')
  return (sections.length === 1 && sections[0]?.title) || 'Tasks'
}
