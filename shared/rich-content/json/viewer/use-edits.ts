import { summarizeError } from '@quendal/kit/net-errors'
import { fieldOf } from '@quendal/kit/unknown-value'
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { checkEdit } from './check-edit'
import type { JsonEditOptions, JsonViewContext } from './context'
import type { JsonDocument } from './document'
import {
  applyFailed,
  applyStarted,
  applySucceeded,
  type EditState,
  editedValue,
  fieldTakesText,
  handedOver,
  initialEditState,
  type JsonEdit,
  kept,
  reset,
  savedDocument,
  shownDocument,
  sourceArrived,
} from './edit-state'
import type { OrvekJsonProps } from './props'

type EditProps = Pick<
  OrvekJsonProps,
  | 'onChange'
  | 'onApply'
  | 'applyLabel'
  | 'readOnly'
  | 'parseEdit'
  | 'onEditState'
  | 'formatOnBlur'
  | 'tabIndents'
  | 'editPlaceholder'
  | 'onDirtyChange'
  | 'streaming'
>

interface JsonEdits
  extends Pick<
    JsonViewContext,
    'editable' | 'edited' | 'commit' | 'write' | 'reset' | 'resets' | 'resetBy' | 'editOptions'
  > {
  readonly shown: JsonDocument
  readonly saved: JsonDocument
  /** Whether edits wait to be applied. */
  readonly isApplied: boolean
}

const NOT_SAVED = 'Not saved'

const isPromise = (answer: unknown): answer is PromiseLike<unknown> => typeof fieldOf(answer, 'then') === 'function'

/** Carries what is written to the owner, live or when it is applied, and back. */
export function useJsonEdits(source: JsonDocument, props: EditProps): JsonEdits {
  const { onChange, onApply, readOnly = false, streaming = false, onEditState, onDirtyChange } = props
  const isApplied = onApply !== undefined && !readOnly && !streaming
  const isLive = onChange !== undefined && !readOnly && !isApplied && !streaming

  const [held, setState] = useState(() => initialEditState(source))
  // What has just arrived shows at once: a draw of the last value in between would cost the reader their place.
  const state = useMemo(() => sourceArrived(held, source), [held, source])
  // Several steps may be taken before the next draw.
  const latest = useRef(held)
  function step(change: (state: EditState) => EditState): EditState {
    latest.current = change(latest.current)
    setState(latest.current)
    return latest.current
  }
  // biome-ignore lint/correctness/useExhaustiveDependencies: `step` only reaches what is latest.
  useLayoutEffect(() => void step((current) => sourceArrived(current, source)), [source])

  const isDirty = state.copy !== undefined || state.isUnfinished
  useEffect(() => void onDirtyChange?.(isDirty), [isDirty, onDirtyChange])

  function apply(): void {
    if (!latest.current.copy || latest.current.applying) return
    const { copy } = latest.current
    step(applyStarted)
    const settle = (answer: unknown) =>
      step((current) => (answer === false ? applyFailed(current, NOT_SAVED) : applySucceeded(current)))
    const fail = (error: unknown) => step((current) => applyFailed(current, summarizeError(error)))
    try {
      const answer = onApply?.(editedValue(copy), copy.document.prettyText)
      if (isPromise(answer)) Promise.resolve(answer).then(settle, fail)
      else settle(answer)
    } catch (error) {
      fail(error)
    }
  }

  const editOptions: JsonEditOptions = {
    parseEdit: props.parseEdit,
    formatOnBlur: props.formatOnBlur,
    tabIndents: props.tabIndents,
    applyLabel: props.applyLabel,
    editPlaceholder: props.editPlaceholder,
    onEditState(edit) {
      step((current) => ({ ...current, isUnfinished: edit.error !== null }))
      onEditState?.(edit)
    },
    onTyping: () => void step((current) => ({ ...current, isUnfinished: true })),
    ...(isApplied && { apply }),
    applying: state.applying !== undefined,
    applyError: state.applyError,
    changedElsewhere: state.changedElsewhere,
  }

  /** A text that only the owner's own reader takes means what that reader makes of it. */
  function readSaved(saved: JsonDocument): JsonDocument {
    if (!props.parseEdit || saved.isValid) return saved
    return checkEdit(saved.text, props.parseEdit).edit?.document ?? saved
  }

  function commit(edit: JsonEdit): unknown {
    if (!isLive) return void step((current) => kept(current, edit, readSaved))
    step((current) => handedOver(current, edit))
    return onChange?.(editedValue(edit), edit.text)
  }

  return {
    shown: isLive ? savedDocument(state) : shownDocument(state),
    saved: savedDocument(state),
    isApplied,
    editable: isLive,
    edited: !isLive && state.copy !== undefined,
    commit,
    write(edit) {
      step(fieldTakesText)
      return commit(edit)
    },
    reset() {
      const { prettyText } = savedDocument(step(reset))
      onEditState?.({ text: prettyText, error: null })
    },
    resets: state.resets,
    resetBy: state.resetBy,
    editOptions,
  }
}
