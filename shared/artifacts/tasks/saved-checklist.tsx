import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { fieldOf } from '@quendal/kit/unknown-value'
import { artifactCanvasRenderers } from '@quendal/rich-content/artifacts/shell'
import { ArtifactTasksTracker } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import { useSavedArtifact } from '@quendal/rich-content/canvas'
import { useMemo, useState } from 'react'
import { parseChecklist, withoutTexts } from './checklist'
import { KeptTaskChecklist } from './kept-checklist'
import type { CheckboxState } from './marks'
import { NoTasksFace } from './no-tasks'
import { TaskChecklist } from './task-checklist'
import { isEmptyTaskList, tasksChecklistFrom } from './task-list-kind'

interface SavedTaskChecklistProps {
  /** The id of the saved artifact. */
  id: string
  /** The block's own text, for when the saved one can't be read. */
  fallback: string | undefined
  /** The same as it is written. */
  raw: string | undefined
  conversationId: string | undefined
}

/** The newest version of a saved checklist. */
export function SavedTaskChecklist({ id, fallback, raw, conversationId }: SavedTaskChecklistProps) {
  const [useItem] = useState(() => artifactCanvasRenderers().useCanvasItem ?? useSavedArtifact)
  const { row, loading } = useItem(id, { resolve: 'latest' })
  const hasTracker = useHasAppBinding('ArtifactTasksTracker')
  const content = fieldOf(row?.content, 'data') ?? row?.content
  const saved = tasksChecklistFrom(content)
  const text = saved ?? fallback

  if (loading && !row) return <OrvekMiniLoader />
  if (text === undefined) return isEmptyTaskList(content) ? <NoTasksFace /> : null
  if (!hasTracker) return <KeptTaskChecklist {...{ text, raw }} inPlaceOf={saved === null ? undefined : raw} />
  return <TrackedChecklist {...{ id, text, conversationId }} />
}

/** The application around follows the tasks, so that ticks here last only as long as the view. */
function TrackedChecklist({
  id,
  text,
  conversationId,
}: Omit<SavedTaskChecklistProps, 'fallback' | 'raw'> & { text: string }) {
  const [marks, setMarks] = useState<CheckboxState>({})
  const parsedItems = useMemo(() => withoutTexts(parseChecklist(text)), [text])
  return (
    <>
      <TaskChecklist content={text} marks={marks} onMark={(changes) => setMarks((now) => ({ ...now, ...changes }))} />
      <ArtifactTasksTracker canvasItemId={id} {...{ conversationId, parsedItems }} />
    </>
  )
}
