import { heading, paragraphs } from '@quendal/rich-content/artifacts/markdown-parts'
import type { Fields } from '@quendal/rich-content/written-fields'
import { taskListTitle, tasksChecklistFrom } from './task-list-kind'

export function taskListInWords(value: Fields): string | undefined {
  const checklist = tasksChecklistFrom(value)
  return checklist === null ? undefined : paragraphs([heading(1, taskListTitle(value) ?? ''), checklist])
}
