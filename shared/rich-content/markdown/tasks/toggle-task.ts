import { type SourceBlock, scanContentSource } from '@quendal/rich-content/scanner'
import { blockEdit, spliceSource } from '@quendal/rich-content/splice'
import { plainWords } from './task-words'

export interface TaskTarget {
  /** What the task says, as the page shows it. */
  readonly text: string
  /** Its place among all tasks of the text. */
  readonly index: number
  /** Its place among the tasks that the page shows with the same words, and how many those are. */
  readonly alike?: { readonly place: number; readonly count: number }
  readonly checked: boolean
}

interface Task {
  readonly block: SourceBlock
  /** Where the character in its brackets stands, from the block's start. */
  readonly box: number
  readonly text: string
}

const TASK_START = /^[ \t]*(?:[-*+]|\d+[.)])[ \t]+\[[ xX]\](?=\s|$)/

function tasksIn(block: SourceBlock): Task[] {
  let start = 0
  return block.raw.split('\n').flatMap((line) => {
    const lineStart = start
    start += line.length + 1
    const [head] = TASK_START.exec(line) ?? []
    return head ? [{ block, box: lineStart + head.length - 2, text: plainWords(line.slice(head.length)) }] : []
  })
}

/**
 * The page counts tasks as markdown does, and some that it shows, as those in quotes, aren't found here. So among tasks that
 * say the same the place holds only where both count as many; else none is meant rather than a wrong one. A caller
 * without that count gets the task at the index when it says so, else the nearest that does.
 */
function taskMeant(tasks: readonly Task[], { text, index, alike }: TaskTarget): Task | undefined {
  const words = plainWords(text)
  const same = tasks
    .map((task, place) => ({ task, away: Math.abs(place - index) }))
    .filter(({ task }) => task.text === words)
  if (alike) return same.length === alike.count ? same[alike.place]?.task : undefined
  // A task of which only a picture shows has no words to be found by.
  return same.toSorted((one, other) => one.away - other.away)[0]?.task ?? (words === '' ? tasks[index] : undefined)
}

/**
 * Ticks or clears the box of one task. Nothing else in the text moves. Null when no task is meant; a
 * `SourceSpliceError` when the change would reach further.
 */
export function toggleTaskInSource(source: string, target: TaskTarget): string | null {
  const blocks = scanContentSource(source)
  const tasks = blocks.filter(({ kind }) => kind === 'prose').flatMap(tasksIn)
  const task = taskMeant(tasks, target)
  if (!task) return null
  const { block, box } = task
  const raw = block.raw.slice(0, box) + (target.checked ? 'x' : ' ') + block.raw.slice(box + 1)
  if (raw === block.raw) return source
  return spliceSource(source, [blockEdit(block, raw)], { blocks, requireIntegrity: true }).text
}
