// What a block holds, as tasks.
import { ownValue } from '@quendal/kit/own-value'
import { fieldOf, textFieldOf, textOf } from '@quendal/kit/unknown-value'

export interface TaskTreeItem {
  readonly id: string
  /** It may hold markdown. */
  readonly title: string
  /** A section only groups others. Whatever stands under a task becomes its subtask. */
  readonly type?: 'section' | 'task' | 'subtask'
  readonly bold?: boolean
  readonly checked?: boolean
  readonly children?: readonly TaskTreeItem[]
}

export interface ImportSource {
  readonly kind: string
  readonly title: string
  readonly data: unknown
}

const listIn = (value: unknown, name?: string): readonly unknown[] => {
  const list = name === undefined ? value : fieldOf(value, name)
  return Array.isArray(list) ? list : []
}

const idOf = (value: unknown): string => textOf(fieldOf(value, 'id') ?? '')

const ofPhase = (phase: unknown, at: number): TaskTreeItem => {
  const steps = listIn(phase, 'steps')
  return {
    id: `task-${at}-${idOf(phase)}`,
    title: textFieldOf(phase, 'name'),
    type: 'task',
    bold: true,
    checked: steps.every((step) => fieldOf(step, 'completed') === true),
    children: steps.map((step, index) => ({
      id: `subtask-${at}-${index}-${idOf(step)}`,
      title: `${textFieldOf(step, 'text')}${fieldOf(step, 'optional') ? ' (optional)' : ''}`,
      type: 'subtask',
      checked: fieldOf(step, 'completed') === true,
    })),
  }
}

const ofPeriod = (period: unknown, at: number): TaskTreeItem => ({
  id: `section-${at}`,
  title: textFieldOf(period, 'period'),
  type: 'section',
  children: listIn(period, 'events').map((event, index) => {
    const [date, description] = [textFieldOf(event, 'date'), textFieldOf(event, 'description')]
    return {
      id: `task-${at}-${index}-${idOf(event)}`,
      title: `${textFieldOf(event, 'title')}${date ? ` (${date})` : ''}`,
      type: 'task',
      checked: fieldOf(event, 'status') === 'completed',
      ...(description && {
        children: [{ id: `subtask-${at}-${index}-desc`, title: description, type: 'subtask', checked: false }],
      }),
    }
  }),
})

const ofIssue = (issue: unknown, at: number): TaskTreeItem[] =>
  listIn(issue, 'solutions').map((solution, index) => ({
    id: `task-${at}-${index}-${idOf(solution)}`,
    title: `${textFieldOf(solution, 'title')} (${textFieldOf(issue, 'symptom')})`,
    type: 'task',
    bold: true,
    children: listIn(solution, 'steps').map((step, place) => ({
      id: `subtask-${at}-${index}-${place}-${idOf(step)}`,
      title: textFieldOf(step, 'title'),
      type: 'subtask',
    })),
  }))

export function taskTreeOf({ kind, data }: ImportSource): readonly TaskTreeItem[] {
  if (kind === 'progress') return listIn(data).map(ofPhase)
  if (kind === 'timeline') return listIn(data).map(ofPeriod)
  if (kind === 'troubleshooting') return listIn(data).flatMap(ofIssue)
  return listIn(data) as readonly TaskTreeItem[]
}

/** A tick that a person has set or taken away goes before what was written. */
export const isTicked = (item: TaskTreeItem, ticks: Readonly<Record<string, boolean>> = {}): boolean =>
  ownValue(ticks, item.id) ?? item.checked === true

/** The ids of the items that a person has left out. */
export type LeftOut = ReadonlySet<string>

const withDescendants = (item: TaskTreeItem): string[] => [item.id, ...(item.children ?? []).flatMap(withDescendants)]

export function toggled(leftOut: LeftOut, item: TaskTreeItem): LeftOut {
  const ids = new Set(withDescendants(item))
  return leftOut.has(item.id) ? leftOut.difference(ids) : leftOut.union(ids)
}

/** Whether the item becomes a task, if the one above it does. */
export const isWanted = (item: TaskTreeItem, leftOut: LeftOut): boolean =>
  !leftOut.has(item.id) && item.title.trim() !== ''

/** How many tasks an import makes, besides those that are there already. */
export function countTasks(
  items: readonly TaskTreeItem[],
  leftOut: LeftOut,
  made: { has(id: string): boolean } = new Set(),
): number {
  return items.reduce((sum, item) => {
    const below = () => countTasks(item.children ?? [], leftOut, made)
    if (item.type === 'section') return sum + below()
    return isWanted(item, leftOut) ? sum + (made.has(item.id) ? 0 : 1) + below() : sum
  }, 0)
}
