import { numberToTypeFor } from '@quendal/data-table/rules/paste/typed-cell'
import type { ValueEditorProps } from '@quendal/data-table/table/editing/editor-props'
import { focusAtEnd } from '@quendal/data-table/table/editing/focus-at-end'
import { useEditorText } from '@quendal/data-table/table/editing/use-editor-text'
import { Input } from '@quendal/design-system/control-input'
import { cellText } from '@quendal/design-system/rows/cell-text'
import { useImperativeHandle } from 'react'
import { EditorEnds } from './editor-ends'

export function NumberValueEditor(props: ValueEditorProps) {
  const { value, read } = props
  const start = typeof value === 'number' ? numberToTypeFor(value, read) : cellText(value)
  const { text, refusal, type, finish, close, onKeyDown } = useEditorText(props, start)
  useImperativeHandle(props.finishRef, () => finish)
  return (
    <>
      <div className="flex items-center gap-1">
        <Input
          ref={focusAtEnd}
          mono
          inputMode="decimal"
          autoComplete="off"
          aria-label={props.label}
          mark={refusal === undefined ? undefined : 'invalid'}
          value={text}
          className="min-w-0 flex-1 text-[1rem]"
          onChange={({ target }) => type(target.value)}
          onKeyDown={onKeyDown}
        />
        <EditorEnds what="value" apply={() => finish('stay')} cancel={() => close('stay')} />
      </div>
      {refusal && (
        <p role="alert" className="pt-1.5 text-footnote text-warning-ink">
          {refusal}
        </p>
      )}
    </>
  )
}
