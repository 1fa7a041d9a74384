import { cn } from '@quendal/design-system/cn'
import { offerAgain, saveFromStart, useFieldStart } from '@quendal/design-system/field-start'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { runReported } from '@quendal/design-system/press'
import { stopPropagation } from '@quendal/design-system/press/stop-propagation'
import { Spinner } from '@quendal/design-system/spinner'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, type MouseEvent, useLayoutEffect, useRef, useState } from 'react'

export interface EditableLabelProps {
  value: string
  onCommit: (value: string) => unknown
  /** "await" holds the field until the save has ended; else it closes at once. */
  commitMode?: 'optimistic' | 'await'
  /** Answers what is wrong with a name. */
  validate?: (value: string) => string | null | undefined
  /** Taken for a blank name, which else changes nothing. */
  emptyFallback?: string
  maxLength?: number
  activation?: 'click' | 'doubleClick' | 'controlled'
  editing?: boolean
  onEditingChange?: (editing: boolean) => void
  selectOnEdit?: boolean
  placeholder?: string
  ariaLabel?: string
  truncate?: boolean
  textSize?: 'control' | 'inherit'
  className?: string
  displayClassName?: string
  inputClassName?: string
  /** Names the field among all that can change elsewhere. */
  fieldKey?: string
  readCurrent?: () => Promise<string | undefined>
}

/** A name that is changed in its place. */
export function EditableLabel(props: EditableLabelProps) {
  const { value, activation = 'click', ariaLabel = 'Name', truncate = true, onEditingChange } = props
  const [ownEditing, setOwnEditing] = useState(false)
  const isControlled = activation === 'controlled'
  const editing = isControlled ? props.editing === true : (props.editing ?? ownEditing)
  const display = useRef<HTMLButtonElement>(null)
  const returnsKeyboard = useRef(false)
  const fieldId = props.fieldKey ?? `label:${ariaLabel}`
  const { started } = useFieldStart(fieldId, value, editing)
  const latest = useLatestRef(value)

  function setEditing(next: boolean): void {
    setOwnEditing(next)
    onEditingChange?.(next)
  }

  useLayoutEffect(() => {
    if (editing || !returnsKeyboard.current) return
    returnsKeyboard.current = false
    display.current?.focus()
  }, [editing])

  if (editing)
    return (
      <EditForm
        {...props}
        ariaLabel={ariaLabel}
        fieldId={fieldId}
        started={started}
        otherThan={(name) => (latest.current === name ? undefined : latest.current)}
        onEnd={(byKey) => {
          returnsKeyboard.current = byKey
          setEditing(false)
        }}
      />
    )
  if (isControlled) return null

  const isDouble = activation === 'doubleClick'
  function begin(event: MouseEvent): void {
    // The click of a key has no count.
    if (!isDouble || event.detail === 0) setEditing(true)
  }
  return (
    <button
      ref={display}
      type="button"
      title={isDouble ? 'Double-click to rename' : 'Click to rename'}
      aria-label={`Rename ${ariaLabel.toLowerCase()}: ${value}`}
      className={cn(
        'wrap-anywhere max-w-full rounded-sm text-start outline-ring hover:bg-accent/60 focus-visible:outline-2 focus-visible:outline-offset-2',
        truncate && 'truncate',
        props.className,
        props.displayClassName,
      )}
      onClick={begin}
      onDoubleClick={isDouble ? () => setEditing(true) : undefined}
    >
      {value || props.placeholder}
    </button>
  )
}

interface EditFormProps extends EditableLabelProps {
  ariaLabel: string
  fieldId: string
  started: () => string
  /** The name that stands there now; nothing when it is this one, since a page can go on showing what it could not save. */
  otherThan: (name: string) => string | undefined
  /** By a key the keyboard returns to the name; else it is already elsewhere. */
  onEnd: (byKey: boolean) => void
}

function EditForm(props: EditFormProps) {
  const { value, onCommit, commitMode = 'optimistic', validate, emptyFallback, selectOnEdit = true, onEnd } = props
  const [text, setText] = useState(value)
  const [error, setError] = useState<string | null>()
  const [saving, setSaving] = useState(false)
  const input = useRef<HTMLInputElement>(null)
  const hasEnded = useRef(false)

  useLayoutEffect(() => {
    if (saving) return
    input.current?.focus()
    if (selectOnEdit) input.current?.select()
  }, [saving, selectOnEdit])

  function end(byKey: boolean): void {
    hasEnded.current = true
    onEnd(byKey)
  }

  async function commit(byKey: boolean): Promise<void> {
    // A field that leaves the page loses the keyboard too.
    if (saving || hasEnded.current) return
    const name = text.trim() || emptyFallback
    if (!name) return end(byKey)
    const mistake = validate?.(name)
    if (mistake) return setError(mistake)

    const check = {
      ...{ id: props.fieldId, started: props.started(), current: value, mine: name },
      readNow: props.readCurrent ?? (async () => props.otherThan(name)),
      write: async () => onCommit(name),
    }
    const save = () => saveFromStart(check)
    if (commitMode === 'optimistic') {
      const work = save()
      end(byKey)
      await work.catch((reason: unknown) => offerAgain(check, reason))
      return
    }
    setSaving(true)
    try {
      await runReported(save)
      end(byKey)
    } catch {
      // It has been told, and the name can be tried again.
      setSaving(false)
    }
  }

  function onKeyDown(event: KeyboardEvent): void {
    if (event.key !== 'Enter' && event.key !== 'Escape' && event.key !== ' ') return
    event.stopPropagation()
    // The Enter that chose a word, or that opened the field and is still held, ends nothing.
    if (isImeKey(event) || event.key === ' ') return
    event.preventDefault()
    if (event.key === 'Escape') end(true)
    else if (!event.repeat) void commit(true)
  }

  return (
    <span className={cn('relative inline-flex max-w-full flex-col', props.className)}>
      <input
        ref={input}
        type="text"
        data-orvek-inline-edit=""
        data-text-size={props.textSize ?? 'control'}
        value={text}
        disabled={saving}
        placeholder={props.placeholder}
        maxLength={props.maxLength ?? 120}
        aria-label={props.ariaLabel}
        aria-invalid={error ? true : undefined}
        className={cn(
          'w-full min-w-0 rounded-sm bg-background px-1 outline-2 outline-ring aria-invalid:outline-destructive',
          (props.textSize ?? 'control') === 'control' && 'text-base md:text-sm',
          saving && 'pe-6',
          props.inputClassName,
        )}
        onChange={(event) => {
          setText(event.target.value)
          setError(null)
        }}
        onKeyDown={onKeyDown}
        onBlur={() => void commit(false)}
        onClick={stopPropagation}
        onDoubleClick={stopPropagation}
      />
      {saving && <Spinner size="compact" className="absolute end-1.5 top-1" />}
      {error && (
        <span role="alert" className="mt-1 text-destructive-ink text-xs">
          {error}
        </span>
      )}
    </span>
  )
}
