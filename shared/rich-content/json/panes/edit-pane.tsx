/*
 * Lets a value be edited as JSON text, with buttons that lay it out, reset it and, where the
 * options allow it, apply it. The field holds the text itself and gets only a first value as a
 * prop; later texts are written through its handle. Typing goes to the written-text hook, which
 * keeps the text and the result of its check, and the status, the mistake line and the buttons
 * read from there. Layouts of long texts run in slices, so a change, a reset or another layout
 * first stops the one still running.
 */
import { cn } from '@quendal/design-system/cn'
import { type KeyboardEvent, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { atOnce, type JsonForm, writeJsonFormInSlices } from '../../source/json-text/format'
import { CodeField, type CodeFieldHandle } from '../code-field'
import { withEditorBreaks } from '../code-field/text-change'
import { bodyStyle, JsonSubbar, SubbarButton } from '../viewer/bars'
import { SaveNote } from '../viewer/code-pane'
import type { JsonViewContext } from '../viewer/context'
import { READ_AT_ONCE_CHARS, sameJson } from '../viewer/document'
import { runInSlices } from '../viewer/run-in-slices'
import { useLaidOut } from '../viewer/use-document'
import { JsonViewModes } from '../viewer/view-modes'
import { cutText } from './cut-text'
import { useWrittenText, type WrittenText } from './use-written-text'

const LAYOUTS = [
  { form: 'expanded', label: 'Format', title: 'Re-indent' },
  { form: 'condensed', label: 'Condense', title: 'Short objects on one line' },
  { form: 'minified', label: 'Minify', title: 'One line' },
] as const satisfies readonly { form: JsonForm; label: string; title: string }[]

const LEAST_ROWS = 4
/** So many that the viewer's height decides. */
const MOST_ROWS = 100_000

/** Lets a person change the value as text. */
export function JsonEditPane({ ctx }: { ctx: JsonViewContext }) {
  const { editOptions, editable, edited, resets, resetBy, fill } = ctx
  const field = useRef<CodeFieldHandle>(null)
  const { written, change, check, takeAfresh } = useWrittenText(ctx)
  // Kept from the first draw on, so that later changes of the text don't come back into the field
  // as a new value.
  const [firstText] = useState(written.text)
  const form = useRef<JsonForm>('expanded')
  const { checked } = written
  const isWrong = checked?.error !== undefined

  /** Gives up the layout of a long text, which would replace whatever was written since. */
  const stopLayingOut = useRef<() => void>(undefined)
  // Once the pane is gone, a layout still running would go on and report its text through change.
  useEffect(() => () => stopLayingOut.current?.(), [])

  // The count of resets that the field already shows. It lags behind ctx.resets until the new text
  // has been written, and that gap is what marks a reset as pending.
  const seenResets = useRef(resets)
  const isReset = seenResets.current !== resets
  const isLaidOut = useLaidOut(ctx.document, undefined, isReset)
  // Has no dependency list, since a reset may have to wait several draws until the document is
  // laid out. Until then the count stays unseen and the effect returns early; afterwards the text
  // is written once, and takeAfresh follows the write. Only a reset by a person is written so that
  // it can be undone.
  useLayoutEffect(() => {
    if (seenResets.current === resets) return
    stopLayingOut.current?.()
    if (!isLaidOut) return
    seenResets.current = resets
    field.current?.write(ctx.prettyText, { canUndo: resetBy === 'person' })
    takeAfresh()
  })

  /** What was typed last counts too, also while its check still waits. */
  function checkNow() {
    // Flushing comes first, or the check would read a text without the last keystrokes.
    field.current?.flush()
    return check()
  }

  function layOut(next: JsonForm): void {
    // Remembered even if the text turns out wrong, since leaving the field may lay it out in the
    // form picked last.
    form.current = next
    stopLayingOut.current?.()
    const { edit } = checkNow()
    if (!edit) return
    const write = (text: string) => {
      // A text already in this form is left alone, so that a layout on blur doesn't count as a
      // change.
      if (text === edit.text) return
      field.current?.write(text)
      change(text)
    }
    const work = writeJsonFormInSlices(edit.document.json, next)
    // Up to READ_AT_ONCE_CHARS the work is run to its end here. A longer text is worked on in
    // slices, and the function that stops them is kept for the next change.
    if (edit.text.length > READ_AT_ONCE_CHARS) stopLayingOut.current = runInSlices(work, write)
    else write(atOnce(work))
  }

  function apply(): void {
    if (checkNow().edit) editOptions.apply?.()
  }

  // Bound to the capture phase of the div around the field, so it sees the key before the editor
  // does. Without an apply option the key is left to the editor.
  function applyByKey(event: KeyboardEvent): void {
    if (event.key !== 'Enter' || !(event.ctrlKey || event.metaKey) || !editOptions.apply) return
    // The editor would add a line.
    event.preventDefault()
    event.stopPropagation()
    // A key held down is still swallowed, but applies just once.
    if (!event.repeat) apply()
  }

  // An editable value counts as saved when its checked content equals the document, and not while
  // there is no check result. Otherwise the texts are compared, also with the line breaks that the
  // editor would use, as those alone are no change.
  const isAsSaved = editable
    ? checked?.edit !== undefined && sameJson(checked.edit.document, ctx.document)
    : !edited && (written.text === ctx.prettyText || written.text === withEditorBreaks(ctx.prettyText))
  return (
    <div className={cn('flex min-w-0 flex-col', fill && 'min-h-0 flex-1')} onKeyDownCapture={applyByKey}>
      <JsonSubbar end={<EditStatus ctx={ctx} written={written} />}>
        {LAYOUTS.map(({ form: target, label, title }) => (
          <SubbarButton key={target} title={title} disabled={isWrong} onClick={() => layOut(target)}>
            {label}
          </SubbarButton>
        ))}
        <SubbarButton
          title={editable ? 'Back to the saved value' : 'Back to the original'}
          // Its own press switches it off, and the keyboard stays on it.
          aria-disabled={isAsSaved}
          onClick={ctx.reset}
        >
          Reset
        </SubbarButton>
        {editOptions.apply && (
          <SubbarButton
            title="Ctrl/⌘+Enter"
            aria-disabled={isWrong || (checked !== undefined && !edited) || editOptions.applying}
            onClick={apply}
          >
            {editOptions.applyLabel || 'Apply'}
          </SubbarButton>
        )}
        <JsonViewModes ctx={ctx} />
      </JsonSubbar>
      <div
        style={bodyStyle({ fill, maxHeight: ctx.bodyHeight })}
        className={cn('flex flex-col bg-background', fill && 'min-h-0 flex-1')}
      >
        <CodeField
          ref={field}
          bare
          fill
          value={firstText}
          onChange={(text) => {
            // A layout started earlier was worked out from the text before this change.
            stopLayingOut.current?.()
            change(text)
          }}
          onTyping={() => {
            stopLayingOut.current?.()
            editOptions.onTyping()
          }}
          onBlur={() => editOptions.formatOnBlur && layOut(form.current)}
          language="json"
          placeholder={editOptions.editPlaceholder}
          tabIndents={editOptions.tabIndents}
          minRows={LEAST_ROWS}
          maxRows={MOST_ROWS}
          ariaLabel={`Edit ${ctx.label}`}
          error={mistakeIn(written)}
          errorOffset={checked?.offset}
        />
      </div>
    </div>
  )
}

/** The mistake that the line under the field names. A blank text is none: nobody has written it yet. */
function mistakeIn({ text, checked }: WrittenText): string | null {
  if (checked?.error === undefined || text.trim() === '') return null
  // Only a mistake with a known place in the text is called a JSON error; one without an offset
  // shows its own words.
  return checked.offset === undefined ? checked.error : `JSON error: ${checked.error}`
}

function EditStatus({ ctx, written }: { ctx: JsonViewContext; written: WrittenText }): ReactNode {
  const { editable, edited, editOptions } = ctx
  const { applyError, changedElsewhere, applying, apply } = editOptions
  const { checked } = written
  // The first state that holds wins: a waiting check, a mistake, trouble with saving, and last the
  // state of a valid text.
  if (!checked) return 'Checking'
  if (checked.error !== undefined) {
    return (
      <span className="truncate text-warning-ink" title={cutText(checked.error)}>
        {cutText(checked.error)}
      </span>
    )
  }
  if (applyError !== undefined || changedElsewhere) {
    return <SaveNote applyError={applyError} changedElsewhere={changedElsewhere} />
  }
  if (editable) return <span className="truncate text-success-ink">Valid · saved as you type</span>
  return <span className="truncate text-warning-ink">{words()}</span>

  function words(): string {
    if (applying) return 'Saving'
    if (apply) return edited ? 'Valid · not applied' : 'Valid'
    return edited ? 'Valid · your own copy' : 'Edits stay in your own copy'
  }
}
