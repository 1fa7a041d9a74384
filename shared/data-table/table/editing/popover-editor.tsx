/*
 * Opens a panel at the cell with the editor that fits the type, and decides how the edit ends. A
 * press outside and the keys that lead on in a spreadsheet go through `finish`, which lets the
 * editor hand in its value, while a close that the popover asks for goes straight to `onClose`.
 * Refusals from `onCommit` are kept here and shown under the editor.
 */
import type { EndDirection } from '@quendal/data-table/model/grid/grid-controller'
import type { CellEditType } from '@quendal/data-table/rules/columns/column'
import { Popover, PopoverAnchor, PopoverContent } from '@quendal/design-system/popover'
import { isImeKey } from '@quendal/kit/keys'
import { type ComponentType, type KeyboardEvent, type RefObject, useState } from 'react'
import type { EndedBy, ValueEditorProps } from './editor-props'
import { BooleanValueEditor } from './values/boolean-value-editor'
import { DateValueEditor } from './values/date-value-editor'
import { NumberValueEditor } from './values/number-value-editor'
import { SelectValueEditor } from './values/select-value-editor'
import { TagsValueEditor } from './values/tags-value-editor'
import { wayOut } from './way-out'

/**
 * The record has to name each type but `string`, so a new edit type doesn't compile until it has
 * an editor here.
 */
const EDITORS: Readonly<Record<Exclude<CellEditType, 'string'>, ComponentType<ValueEditorProps>>> = {
  number: NumberValueEditor,
  boolean: BooleanValueEditor,
  select: SelectValueEditor,
  tags: TagsValueEditor,
  date: DateValueEditor,
}

interface PopoverEditorProps extends ValueEditorProps {
  type: Exclude<CellEditType, 'string'>
  anchor: RefObject<HTMLElement | null>
}

/** The editor of all values that are no plain text: a panel at the cell. */
export function PopoverEditor({ type, anchor, ...props }: PopoverEditorProps) {
  const [refusal, setRefusal] = useState<string>()
  const Editor = EDITORS[type]
  // An editor that has put a function into `finishRef` ends the edit itself, with what stands in
  // it. Where there is none, the panel just closes and nothing is committed from here.
  const finish = (direction: EndDirection, by?: EndedBy) => {
    if (props.finishRef.current) props.finishRef.current(direction, by)
    else props.onClose(direction, by)
  }
  const leave = (event: KeyboardEvent<HTMLElement>) => {
    // This handler sits around the editor, so the editor sees a key first and can keep it with
    // `preventDefault`. Keys that belong to an input method are left alone too, as they are still
    // composing a text.
    const way = props.takesTab && !event.defaultPrevented && !isImeKey(event) && wayOut(event, props.seed)
    if (!way) return
    // Otherwise Tab would also move the focus in the browser's own way.
    event.preventDefault()
    finish(way)
  }
  return (
    <Popover open onOpenChange={(open) => !open && props.onClose('stay')}>
      <PopoverAnchor virtualRef={anchor as RefObject<HTMLElement>} />
      <PopoverContent
        align="start"
        sizing="content"
        padding="sm"
        aria-label={props.label}
        data-orvek-cell-editor="panel"
        onKeyDown={leave}
        // Whoever typed something and presses elsewhere means to keep it.
        onPointerDownOutside={(event) => {
          // The popover would otherwise close by itself right after this handler, even over a
          // refused value. Now `finish` alone settles whether the panel goes.
          event.preventDefault()
          finish('stay', 'pointer')
        }}
        onFocusOutside={(event) => event.preventDefault()}
        // The grid, or the cell, takes the keyboard back by itself.
        onCloseAutoFocus={(event) => event.preventDefault()}
      >
        <Editor
          {...props}
          onCommit={(value) => {
            // The sentence is shown here and also returned, because the editor has to learn that
            // its value was refused. An accepted value gives undefined, which clears an earlier
            // refusal.
            const sentence = props.onCommit(value)
            setRefusal(sentence)
            return sentence
          }}
        />
        {refusal && (
          <p role="alert" className="pt-1.5 text-footnote text-warning-ink">
            {refusal}
          </p>
        )}
      </PopoverContent>
    </Popover>
  )
}
