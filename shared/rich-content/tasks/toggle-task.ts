import { type SourceBlock, scanContentSource } from '../source/scanner'
import { blockEdit, spliceSource } from '../source/splice'

export interface TaskTarget {
  /** What the task says, as the page shows it. */
  readonly text: string
  /** Its place among all tasks of the text. */
  readonly index: number
  readonly checked: boolean
}

interface Task {
  readonly block: SourceBlock
  /** Where the character in its brackets stands, from the block's start. */
  readonly box: number
  readonly text: string
}

const TASK_START = /^[ \t]*(?:[-*+]|\d+[.)])[ \t]+\[[ xX]\](?=\s|$)/
const LINK = /\[([^[\]]*)\]\([^()]*\)/g

/** What a task says without its markup, which the page doesn't show. */
const plainWords = (text: string) =>
  text
    .replace(/[*_~`=]|\[\[|\]\]/g, '')
    .replace(LINK, (_, label: string) => label)
    .replace(/\s+/g, ' ')
    .trim()
    .toLowerCase()

function tasksIn(block: SourceBlock): Task[] {
  let start = 0
  return block.raw.split('\n').flatMap((line) => {
    const lineStart = start
    start += line.length + 1
    const [head] = TASK_START.exec(line) ?? []
    return head ? [{ block, box: lineStart + head.length - 2, text: plainWords(line.slice(head.length)) }] : []
  })
}

/** The task at the place when it says so, else the nearest that does. */
function taskMeant(tasks: readonly Task[], { text, index }: TaskTarget): Task | undefined {
  const words = plainWords(text)
  const alike = tasks
    .map((task, place) => ({ task, away: Math.abs(place - index) }))
    .filter(({ task }) => task.text === words)
    .toSorted((one, other) => one.away - other.away)
  // A task of which only a picture shows has no words to be found by.
  return alike[0]?.task ?? (words === '' ? tasks[index] : undefined)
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
