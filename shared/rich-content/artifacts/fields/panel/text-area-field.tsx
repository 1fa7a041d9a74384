/*
 * Edits a longer text in a draft that goes out on a pause, on leaving the field, or on Ctrl or Cmd
 * with Enter. Escape gives the draft up. One timer serves all of these, so each way of ending the
 * draft has to clear it.
 */
import { Textarea } from '@quendal/design-system/control-textarea'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useEffect, useId, useRef } from 'react'
import { usePendingText } from './pending-text'

const COMMIT_AFTER_MS = 800

interface TextAreaFieldProps {
  fieldKey: string
  label: string
  value: string
  onCommit(value: string): void
}

/** A source text that is committed whenever its writer pauses. */
export function TextAreaField({ fieldKey, label, value, onCommit }: TextAreaFieldProps) {
  const pending = usePendingText(value, onCommit)
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const id = useId()
  // A timer left running would still commit after the field is gone.
  useEffect(() => () => clearTimeout(timer.current), [])

  function commit(): void {
    clearTimeout(timer.current)
    pending.send()
  }
  function onKeyDown(event: KeyboardEvent): void {
    if (isImeKey(event)) return
    if (event.key === 'Enter' && (event.ctrlKey || event.metaKey)) {
      event.preventDefault()
      commit()
    }
    if (event.key === 'Escape' && pending.isTyped) {
      // Only an Escape that drops typed text is kept here; otherwise it goes on to whatever is
      // around the field.
      event.stopPropagation()
      clearTimeout(timer.current)
      pending.drop()
    }
  }
  return (
    <div data-control-text={fieldKey} className="flex flex-col gap-1">
      <label htmlFor={id} className="text-callout text-label-secondary">
        {label}
      </label>
      <Textarea
        id={id}
        mono
        spellCheck={false}
        rows={8}
        wrap="off"
        className="max-h-64 w-full"
        value={pending.text}
        data-control-input={fieldKey}
        onChange={(event) => {
          pending.type(event.target.value)
          // Each change starts the wait again: typing at 0 and at 500 ms commits once, at 1300.
          clearTimeout(timer.current)
          timer.current = setTimeout(commit, COMMIT_AFTER_MS)
        }}
        onBlur={() => {
          commit()
          pending.drop()
        }}
        onKeyDown={onKeyDown}
      />
    </div>
  )
}
