import type { EndDirection } from '@quendal/data-table/model/grid/grid-controller'
import { tableZone } from '@quendal/data-table/rules/columns/moments'
import type { ValueEditorProps } from '@quendal/data-table/table/editing/editor-props'
import { focusAtEnd } from '@quendal/data-table/table/editing/focus-at-end'
import { wayOfEnter } from '@quendal/data-table/table/editing/way-out'
import { DateField, type DateFieldProps } from '@quendal/design-system/date-field'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { wallTimeOf } from '@quendal/kit/format-time/wall-time'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useCallback, useImperativeHandle, useRef, useState } from 'react'

const DAY_LENGTH = 10
const MINUTE_LENGTH = 16

/** The day, or what a clock on the wall showed at the moment. */
function shownDate(value: unknown, isDateTime: boolean): string {
  const text = cellText(value)
  const moment = isDateTime ? Date.parse(text) : Number.NaN
  if (Number.isNaN(moment)) return text.slice(0, DAY_LENGTH)
  return new Date(wallTimeOf(tableZone(), moment)).toISOString().slice(0, MINUTE_LENGTH)
}

export function DateValueEditor(props: ValueEditorProps) {
  const { value, isDateTime, label, seed, read, onCommit, onClose, finishRef } = props
  const [start] = useState(() => shownDate(value, isDateTime))
  const [shown, setShown] = useState<string | null>(start || null)
  const [refusal, setRefusal] = useState<string | null>(null)
  /** What stands in the field as soon as it has been read, before the next draw. */
  const latest = useRef(shown)
  const commitRef: DateFieldProps['commitRef'] = useRef(undefined)

  const finish = (direction: EndDirection = 'stay', by?: 'keyboard' | 'pointer') => {
    // The field has a place of its own for the time. Who types "04.01.2027 14:30" at once is read like a pasted cell.
    const unread = commitRef.current?.()
    const next = unread ?? latest.current ?? ''
    // An emptied field doesn't mean that there is no date.
    if (!next || next === start) {
      onClose(direction, by)
      return
    }
    const typed = read(next)
    if ('refusal' in typed) setRefusal(typed.refusal)
    else if (onCommit(typed.value) === undefined) onClose(direction, by)
  }
  useImperativeHandle(finishRef, () => finish)

  const box = useCallback(
    (element: HTMLElement | null) => {
      const field = element?.querySelector('input')
      if (seed) focusAtEnd(field)
      else field?.focus()
    },
    [seed],
  )
  const pressKey = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.repeat || isImeKey(event)) return
    // The field has read the text by now, or says why it can't.
    queueMicrotask(() => finish(wayOfEnter(event)))
  }
  return (
    <>
      <DateField
        ref={box}
        mode={isDateTime ? 'datetime' : 'date'}
        aria-label={label}
        className="w-full"
        clearable={false}
        begunText={seed}
        commitRef={commitRef}
        value={shown}
        onValueChange={(next) => {
          latest.current = next
          setShown(next)
        }}
        onInvalidChange={(reason) => setRefusal((told) => reason && (told ?? reason))}
        onKeyDown={pressKey}
      />
      {refusal && (
        <p role="alert" className="pt-1.5 text-footnote text-warning-ink">
          {refusal}
        </p>
      )}
    </>
  )
}
