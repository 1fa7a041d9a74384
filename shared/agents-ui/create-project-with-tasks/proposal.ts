/*
 * Turns loosely typed directive data into a typed proposal, dropping nameless tasks and subtasks
 * instead of failing. Projects, tasks and subtasks share one reader for name and description, so
 * an entry without a usable name is null at every level, and callers flatten those nulls away.
 */
import { isPlainRecord, isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'

interface NamedProposal {
  readonly name: string
  readonly description: string | null
}

export interface TaskProposal extends NamedProposal {
  readonly subtasks?: readonly NamedProposal[]
}

export interface ProjectProposal extends NamedProposal {
  readonly slug: string | null
  readonly start_date: string | null
  readonly end_date: string | null
  readonly tasks: readonly TaskProposal[]
}

/**
 * Blank text becomes null, but other text keeps its outer spaces: " a " stays as it is. Only names
 * are trimmed, by the reader below.
 */
const textOrNull = (value: unknown) => (stringOrEmpty(value).trim() ? stringOrEmpty(value) : null)

function readNamed(entry: unknown): NamedProposal | null {
  const name = isRecord(entry) && textOrNull(entry.name)
  return name ? { name: name.trim(), description: textOrNull(entry.description) } : null
}

function readTaskProposal(entry: unknown): TaskProposal | null {
  const task = isPlainRecord(entry) ? readNamed(entry) : null
  // The repeated check narrows the type of `entry` for the line below.
  if (!task || !isPlainRecord(entry)) return null
  const { subtasks } = entry
  // The field is absent when no list was given, and an empty list when none of its entries has a
  // name.
  return Array.isArray(subtasks) ? { ...task, subtasks: subtasks.flatMap((subtask) => readNamed(subtask) ?? []) } : task
}

/** The project that an item proposes; null for an item without a name. */
export function readProjectProposal(item: Readonly<Record<string, unknown>>): ProjectProposal | null {
  const project = readNamed(item)
  return (
    project && {
      ...project,
      slug: textOrNull(item.slug),
      start_date: textOrNull(item.start_date),
      end_date: textOrNull(item.end_date),
      tasks: Array.isArray(item.tasks) ? item.tasks.flatMap((task) => readTaskProposal(task) ?? []) : [],
    }
  )
}
