// Checklists as they are written: sections, tasks, and tasks below them.

export interface ChecklistItem {
  readonly id: string
  /** Of a text, all that it says, in markdown. */
  readonly title: string
  /** A text is what else stands in the list. Nobody ticks it, and it doesn't count. */
  readonly type: 'section' | 'task' | 'subtask' | 'text'
  readonly bold?: boolean
  /** The box in the text is ticked. */
  readonly checked?: boolean
  readonly children: readonly ChecklistItem[]
}

interface OpenItem extends ChecklistItem {
  title: string
  readonly children: OpenItem[]
}

const NUMBER = String.raw`\d+[.)]`
const BOX = String.raw`\[([ xX]?)\]\s+(\S.*)$`
const TASK = new RegExp(String.raw`^(?: ?(?:[-+]|${NUMBER})\s+|\*\s+)?${BOX}`)
/** A tab indents like several spaces. */
const SUBTASK = new RegExp(String.raw`^(?:(?:\s{2,}|\t)(?:[-+]|${NUMBER})\s+|\s*\*\s+|(?:\s{2,}|\t))${BOX}`)
const BOLD = /^\*\*([\s\S]*?)\*\*([\s\S]*)$/
/** It says nothing: a box without words, or a line across. */
const SAYS_NOTHING = /^\s*(?:(?:[-*+]\s*)?\[[ xX]?\]|[-*_=]{3,}|[-*+])?\s*$/

export const slugOf = (title: string): string => title.replace(/[^a-z\d]/gi, '-')

function titleOf(text: string): { title: string; bold: boolean } {
  const [, inside, after = ''] = BOLD.exec(text.trim()) ?? []
  return inside === undefined ? { title: text.trim(), bold: false } : { title: (inside + after).trim(), bold: true }
}

function itemOf(type: 'task' | 'subtask', line: number, [, box = '', text = '']: RegExpExecArray): OpenItem {
  const { title, bold } = titleOf(text)
  return { id: `${type}-${line}-${slugOf(title)}`, title, type, bold, checked: box.toLowerCase() === 'x', children: [] }
}

function addText(list: OpenItem[], line: number, text: string): void {
  const last = list.at(-1)
  if (last?.type === 'text' && last.children.length === 0) last.title += `\n${text}`
  else if (!SAYS_NOTHING.test(text)) list.push({ id: `text-${line}`, title: text.trim(), type: 'text', children: [] })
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
    const last = list.at(-1)
    if (task) list.push(itemOf('task', line, task))
    else if (subtask) (last?.children ?? list).push(itemOf('subtask', line, subtask))
    else addText(last?.type === 'task' && /^\s{2}/.test(text) ? last.children : list, line, text)
  }
  return items
}

/** All that is drawn, each before what stands below it. */
export const allRows = (items: readonly ChecklistItem[]): ChecklistItem[] =>
  items.flatMap((item) => [item, ...allRows(item.children)])

/** Every row that can be ticked and every section, each before those below it. */
export const allItems = (items: readonly ChecklistItem[]): ChecklistItem[] =>
  allRows(items).filter(({ type }) => type !== 'text')

/** The same tree without its texts. */
export const withoutTexts = (items: readonly ChecklistItem[]): ChecklistItem[] =>
  items.flatMap((item) => {
    const children = withoutTexts(item.children)
    return item.type === 'text' ? children : [{ ...item, children }]
  })

/** The title of the only section. Several sections show their titles themselves. */
export function checklistTitle(items: readonly ChecklistItem[], title = 'Tasks'): string {
  const sections = items.filter(({ type }) => type === 'section')
  return (sections.length === 1 && sections[0]?.title) || title
}
