import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useEffect, useRef, useState } from 'react'
import { withEditorBreaks } from '../code-field/text-change'
import { type CheckedEdit, checkEdit } from '../viewer/check-edit'
import type { JsonViewContext } from '../viewer/context'
import { JsonDocument, READ_AT_ONCE_CHARS } from '../viewer/document'
import { runInSlices } from '../viewer/run-in-slices'

export interface WrittenText {
  readonly text: string
  /** Nothing while a long text is still checked. */
  readonly checked?: CheckedEdit
}

/** The text in the field and whether it can be taken. Each text that can be goes to the viewer. */
export function useWrittenText(ctx: JsonViewContext) {
  const [written, setWritten] = useState<WrittenText>(() => taken(ctx))
  const current = useRef(written)
  const context = useLatestRef(ctx)
  const stopChecking = useRef<() => void>(undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: it reaches only what is latest, when the field closes.
  useEffect(
    () => () => {
      stopChecking.current?.()
      const { text, checked } = current.current
      if (!checked && context.current.editable) settle(new JsonDocument(text))
    },
    [],
  )

  function hold(next: WrittenText): void {
    stopChecking.current?.()
    stopChecking.current = undefined
    current.current = next
    setWritten(next)
  }

  function settle(document: JsonDocument): CheckedEdit {
    const { editOptions, commit } = context.current
    const { text } = document
    const checked = checkEdit(text, editOptions.parseEdit, document)
    hold({ text, checked })
    editOptions.onEditState({ text, error: checked.error ?? null })
    if (checked.edit) commit(checked.edit)
    return checked
  }

  return {
    written,
    /** Takes what was written in the field. */
    change(text: string): void {
      const document = new JsonDocument(text)
      if (text.length <= READ_AT_ONCE_CHARS) {
        settle(document)
        return
      }
      hold({ text })
      context.current.editOptions.onTyping()
      stopChecking.current = runInSlices(document.readInSlices(), () => settle(document))
    },
    /** The check's result, now. */
    check: (): CheckedEdit => current.current.checked ?? settle(new JsonDocument(current.current.text)),
    /** The field shows the viewer's own text again. */
    takeAfresh: (): void => hold(taken(context.current)),
  }
}

function taken({ document, prettyText, editOptions }: JsonViewContext): WrittenText {
  const text = withEditorBreaks(prettyText)
  return { text, checked: checkEdit(text, editOptions.parseEdit, text === prettyText ? document : undefined) }
}
