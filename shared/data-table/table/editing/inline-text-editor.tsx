/*
 * Edits a text in an input at the place of the cell. `useEditorText` keeps the text and the
 * refusal, and its `finish` is called on blur and, through `finishRef`, by `CellEditor` when the
 * page is left.
 */
import type { ColumnAlign } from '@quendal/data-table/rules/columns/column'
import { cn } from '@quendal/design-system/cn'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { useId, useImperativeHandle } from 'react'
import type { EditorProps } from './editor-props'
import { focusAtEnd } from './focus-at-end'
import { useEditorText } from './use-editor-text'

/** A text is edited where it stands. */
export function InlineTextEditor(props: EditorProps & { align: ColumnAlign }) {
  const { label, align } = props
  const { text, refusal, finish, type, onKeyDown } = useEditorText(props, cellText(props.value))
  const refusalId = useId()
  // Without a dependency list the handle is renewed with each render, so a caller from outside
  // gets the latest `finish`.
  useImperativeHandle(props.finishRef, () => finish)
  // `focusAtEnd` is passed as the ref itself because it is the same function in each render. An
  // inline arrow would run again with every letter and throw the caret to the end.
  return (
    <>
      <input
        ref={focusAtEnd}
        type="text"
        data-orvek-cell-field=""
        aria-label={label}
        aria-invalid={refusal !== undefined}
        aria-describedby={refusal && refusalId}
        autoComplete="off"
        enterKeyHint="done"
        value={text}
        className={cn(align === 'right' && 'text-end')}
        onChange={({ target }) => type(target.value)}
        onKeyDown={onKeyDown}
        onBlur={() => {
          // Another window has come to the front, and this one will go on where it was.
          if (document.hasFocus()) finish('stay', 'pointer')
        }}
      />
      {refusal && (
        <span id={refusalId} role="alert" data-orvek-cell-refusal="">
          {refusal}
        </span>
      )}
    </>
  )
}
