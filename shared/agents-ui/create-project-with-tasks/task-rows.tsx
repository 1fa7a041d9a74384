/*
 * Draws the rows of the card's task list: a dashed, numbered row for a proposed task, and a
 * pressable one for a task that exists. Both share their layout, their fade and the block with
 * title and description, so the list keeps its look when real tasks replace the proposed ones.
 */
import { Badge } from '@quendal/design-system/badge'
import { ChevronRightGlyph } from '@quendal/icons/glyphs'
import { humanizeLabel } from '@quendal/kit/format'
import { RichContentInline } from '@quendal/rich-content/rich-content/rich-content-inline'
import { referenceGlyph } from '../reference/glyphs'
import type { CreatedTask } from './find-created-project'
import type { TaskProposal } from './proposal'

const TaskGlyph = referenceGlyph('task')

const ROW = 'flex w-full min-w-0 items-start gap-2 rounded-lg px-2.5 py-2 text-start text-callout'

/** Fades in as the list changes. */
const APPEARS = 'transition-opacity duration-200 ease-out starting:opacity-0 motion-reduce:transition-none'

/**
 * Built from spans only, because it also sits inside a button, where block elements aren't
 * allowed. Links are drawn as text for the same reason.
 */
function TaskText({ title, description }: { title: string; description: string | null }) {
  return (
    <span className="wrap-anywhere flex min-w-0 flex-1 flex-col">
      <RichContentInline source={title} links="text" />
      {description && (
        <span className="line-clamp-2 text-muted-foreground">
          <RichContentInline source={description} links="text" />
        </span>
      )}
    </span>
  )
}

export function ProposedTaskRow({ task, index }: { task: TaskProposal; index: number }) {
  // Subtasks are only counted, not listed. A missing list and an empty one both give 0 and show no
  // line.
  const queued = task.subtasks?.length ?? 0
  // The index starts at zero, so the first row reads "#1".
  return (
    <li className={`${ROW} ${APPEARS} border border-border border-dashed text-muted-foreground`}>
      <TaskGlyph className="mt-0.5 size-3.5 shrink-0" />
      <span className="flex min-w-0 flex-1 flex-col">
        <TaskText title={task.name} description={task.description} />
        {queued > 0 && <span>{`${queued} ${queued === 1 ? 'subtask' : 'subtasks'} queued`}</span>}
      </span>
      <span className="shrink-0 tabular-nums">#{index + 1}</span>
    </li>
  )
}

interface CreatedTaskRowProps {
  task: CreatedTask
  /** Without it the row opens nothing. */
  onOpen?(taskId: string): unknown
}

export function CreatedTaskRow({ task, onOpen }: CreatedTaskRowProps) {
  // The fade sits on the list item and the row's layout on the button, so the whole row can be
  // pressed. Without `onOpen` the button is disabled and shows neither hover colour nor chevron. A
  // status reads as words, "in_progress" as "In Progress", and falls back to its raw text if that
  // yields nothing.
  return (
    <li className={APPEARS}>
      <button
        type="button"
        disabled={!onOpen}
        className={`${ROW} focus-ring group/task border border-border enabled:hover:bg-accent`}
        onClick={() => onOpen?.(task.id)}
      >
        <TaskGlyph className="mt-0.5 size-3.5 shrink-0 text-success-ink" />
        <TaskText title={task.title} description={task.description} />
        {task.status && <Badge variant="neutral">{humanizeLabel(task.status) || task.status}</Badge>}
        {onOpen && (
          <ChevronRightGlyph className="mt-0.5 size-3.5 shrink-0 text-muted-foreground opacity-0 group-hover/task:opacity-100" />
        )}
      </button>
    </li>
  )
}
