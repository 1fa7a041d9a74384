import { OrvekMiniLoader } from '@quendal/design-system/loaders'
import { useEffect, useEffectEvent, useMemo, useRef } from 'react'
import { useKeptState } from '../kept-state'
import { parseChecklist } from './checklist'
import { type CheckboxState, changedBoxes, followRows, readKeptMarks, withMarks } from './marks'
import { TaskChecklist } from './task-checklist'

interface KeptTaskChecklistProps {
  text: string
  /** As the answer has written it, which may be a value. */
  raw?: string
  /** What the answer has written, where a saved list is shown in its place. */
  inPlaceOf?: string
  title?: string
  makeTasks?: boolean
}

/** A checklist whose ticks are kept with its block. */
export function KeptTaskChecklist({ text, raw = '', inPlaceOf, title, makeTasks }: KeptTaskChecklistProps) {
  const { ready, state, change, saveError } = useKeptState(readKeptMarks, { data: { content: text } })
  const items = useMemo(() => parseChecklist(text), [text])
  const marks = useMemo(() => followRows(state, items).checkboxState, [state, items])
  const written = /^\s*\{/.test(raw) ? raw : text
  const asWritten = (marked: string) => {
    if (inPlaceOf !== undefined || written === text) return marked
    return marked === text ? written : JSON.stringify({ __kind: 'task_list', title, content: marked })
  }
  const mark = (changes: CheckboxState) => change((now) => ({ ...withMarks(now, items, changes) }))

  const drawn = useRef(items)
  const followText = useEffectEvent(() => {
    const changes = changedBoxes(drawn.current, items)
    drawn.current = items
    if (Object.keys(changes).some((key) => marks[key] !== undefined)) mark(changes)
  })
  // biome-ignore lint/correctness/useExhaustiveDependencies: it runs for each new text.
  useEffect(() => followText(), [items])

  if (!ready) return <OrvekMiniLoader />
  return (
    <TaskChecklist
      content={text}
      title={title}
      marks={marks}
      onMark={mark}
      saveError={saveError}
      makeTasks={makeTasks}
      written={inPlaceOf ?? written}
      asWritten={asWritten}
    />
  )
}
