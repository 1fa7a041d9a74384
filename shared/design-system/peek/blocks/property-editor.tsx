/*
 * Edits one property in place, as a select or a one-line text. A choice is committed as soon as it
 * is picked. Text is kept in `typed` and committed when the field loses focus; Enter gets there by
 * moving focus to the wrapper, and Escape drops the text. The card is held while the control is in
 * use or a commit is running or refused.
 */
import { Select, type SelectOption } from '@quendal/design-system/control-select'
import { ErrorBox } from '@quendal/design-system/errors/error-box'
import { Field } from '@quendal/design-system/fields/field'
import { focusInPlace } from '@quendal/design-system/focus/focus-moves'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useRef, useState } from 'react'
import { usePeekHold } from '../card/hold'
import { keepFromRow } from '../links'
import type { PeekPropertyBlock, PeekPropertyEdit } from './block'
import { useCommit } from './use-commit'

const EMPTY = 'Empty'

/**
 * Makes sure that the current value has an entry: "C" with options A and B gives C, A, B. An empty
 * value gets a disabled "Empty" entry, which shows but cannot be picked.
 */
function optionsOf(value: string, options: readonly string[] = []): SelectOption[] {
  const listed = options.map((option) => ({ value: option, label: option }))
  if (!value) return [{ value: '', label: EMPTY, disabled: true }, ...listed]
  return options.includes(value) ? listed : [{ value, label: value }, ...listed]
}

export function PeekPropertyEditor({ block, edit }: { block: PeekPropertyBlock; edit: PeekPropertyEdit }) {
  const value = block.value ?? ''
  const { state, commit, clearError } = useCommit(edit)
  // What was typed stays until a commit has taken it.
  const [typed, setTyped] = useState<string>()
  const [inUse, setInUse] = useState(false)
  const editor = useRef<HTMLDivElement>(null)
  usePeekHold(inUse || state.at !== 'rest')

  function takeBack() {
    setTyped(undefined)
    clearError()
  }

  function leaveField() {
    setInUse(false)
    // Nothing was typed, or Escape has just dropped it, so leaving commits nothing.
    if (typed === undefined) return
    // Say the value is "A" and a commit of "B" is running: typing "A" again is a real change and
    // is committed, while at rest it would just be dropped.
    const next = typed || null
    // While a commit runs, the value shown is not the one that will hold.
    if (state.at === 'running' ? next === state.value : typed === value) {
      if (state.at !== 'running') takeBack()
      return
    }
    // Clears only the text that was committed; anything typed while the commit ran stays.
    void commit(next, () => setTyped((now) => (now === typed ? undefined : now)))
  }

  function onKeyDown(event: KeyboardEvent) {
    // Enter and Escape belong to the input method while it composes a character.
    if (isImeKey(event)) return
    if (event.key === 'Enter') {
      event.preventDefault()
      // Not `blur`: the keyboard keeps its place in the card.
      focusInPlace(editor.current)
    } else if (event.key === 'Escape' && typed !== undefined) {
      event.preventDefault()
      takeBack()
    }
  }

  return (
    // biome-ignore lint/a11y: no control; it only keeps presses from the row behind the card.
    <div
      ref={editor}
      tabIndex={-1}
      data-peek-edit={edit.kind}
      className="flex flex-col gap-1 outline-none"
      onClick={keepFromRow}
    >
      {edit.kind === 'choice' ? (
        <Select
          aria-label={block.property}
          value={value}
          options={optionsOf(value, edit.options)}
          onValueChange={commit}
          onOpenChange={setInUse}
        />
      ) : (
        <Field
          fill
          aria-label={block.property}
          aria-invalid={state.at === 'refused' || undefined}
          placeholder={edit.placeholder ?? EMPTY}
          value={typed ?? value}
          onChange={(event) => setTyped(event.target.value)}
          onFocus={() => setInUse(true)}
          onBlur={leaveField}
          onKeyDown={onKeyDown}
        />
      )}
      {state.at === 'refused' && (
        <ErrorBox as="span" origin="design-system/Peek" className="text-destructive-ink text-footnote">
          {state.error}
        </ErrorBox>
      )}
    </div>
  )
}
