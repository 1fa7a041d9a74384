/*
 * Draws the box of a markdown task and, where a `TaskWriter` is in the context, writes a click
 * into the source text. The choice shows at once and covers the `checked` prop until that prop
 * changes. If the writer doesn't find the task or the save fails, the choice is taken back and a
 * toast says why. Without a writer the box is only a labelled picture.
 */
import { Checkbox } from '@quendal/design-system/checkbox'
import { cn } from '@quendal/design-system/cn'
import { CheckIcon15 } from '@quendal/icons/icons-15'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { toast } from '@quendal/kit/notify'
import { useState } from 'react'
import { useTaskWriter } from './task-source'

export interface TaskCheckboxProps {
  checked: boolean
  'data-task-text'?: string
  'data-task-index'?: number
  'data-task-alike-place'?: number
  'data-task-alike-count'?: number
}

/** The box of a task. Where the text can be saved, it can be ticked. */
export function TaskCheckbox({ checked, ...task }: TaskCheckboxProps) {
  const { 'data-task-text': text = '', 'data-task-index': index = 0 } = task
  const { 'data-task-alike-place': place, 'data-task-alike-count': count } = task
  // Place and count only mean something together, so one without the other gives `undefined`.
  // `Number` also takes attributes that arrive as strings: "2" becomes 2.
  const alike = place === undefined || count === undefined ? undefined : { place: Number(place), count: Number(count) }
  const writer = useTaskWriter()
  const [isBusy, setIsBusy] = useState(false)
  /** What was chosen, until the text says it too. */
  const [chosen, setChosen] = useState<boolean>()
  const [drawn, setDrawn] = useState(checked)
  // Setting state while rendering makes React start over before it draws the children, so an old
  // choice never covers a new `checked`.
  if (drawn !== checked) {
    setDrawn(checked)
    setChosen(undefined)
  }
  const isDone = chosen ?? checked

  if (!writer) {
    return (
      <span
        role="img"
        aria-label={isDone ? 'Done' : 'Not done'}
        data-task-readonly=""
        className={cn(
          'me-2 inline-grid size-4 place-content-center rounded-sm border align-[-0.15em]',
          isDone ? 'border-primary bg-primary text-primary-foreground' : 'border-label-tertiary',
        )}
      >
        {isDone && <CheckIcon15 aria-hidden className="size-3.5 stroke-[0.6] stroke-current" />}
      </span>
    )
  }

  async function toggle() {
    // A click during a save is dropped, not queued.
    if (isBusy || !writer) return
    setIsBusy(true)
    setChosen(!isDone)
    try {
      // `false` means that the task wasn't found, while a failed save rejects and lands in
      // `catch`.
      if (!(await writer.toggle({ text, index: Number(index), alike, checked: !isDone }))) {
        setChosen(undefined)
        toast.error('Task not found', { description: 'Nothing changed. Edit the source.' })
      }
    } catch (error) {
      setChosen(undefined)
      toast.error('Task not saved', { description: peopleErrorSentence(error, undefined, { card: true }) })
    } finally {
      setIsBusy(false)
    }
  }

  return (
    <Checkbox
      checked={isDone}
      onCheckedChange={() => void toggle()}
      aria-label={isDone ? 'Mark as not done' : 'Mark as done'}
      aria-busy={isBusy}
      data-task-interactive=""
      className="me-2 align-[-0.15em]"
    />
  )
}
