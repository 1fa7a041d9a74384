import { type ArtifactProps, isArtifactUuid } from '@quendal/rich-content/artifacts/data'
import { UnreadText } from '../unread-text'
import { KeptTaskChecklist } from './kept-checklist'
import { NoTasksFace } from './no-tasks'
import { SavedTaskChecklist } from './saved-checklist'
import { isEmptyTaskList, taskListTitle, tasksChecklistFrom } from './task-list-kind'

export default function TasksArtifact(props: ArtifactProps) {
  const { raw, data, serverData, isStreamActive = false, artifactId, conversationId } = props
  const sources = [serverData, data, raw]
  const text = sources.map(tasksChecklistFrom).find((found) => found !== null)
  if (artifactId && isArtifactUuid(artifactId)) {
    return <SavedTaskChecklist id={artifactId.trim()} fallback={text} {...{ raw, conversationId }} />
  }
  const title = sources.map(taskListTitle).find(Boolean)
  if (text !== undefined) return <KeptTaskChecklist {...{ text, title, raw }} makeTasks />
  if (sources.some(isEmptyTaskList)) return <NoTasksFace />
  return isStreamActive ? null : <UnreadText {...{ raw, data, serverData }} canvasType="tasks" />
}
