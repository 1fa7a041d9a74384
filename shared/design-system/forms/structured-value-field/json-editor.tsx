import { Textarea } from '@quendal/design-system/control-textarea'
import { useHostJson } from '@quendal/design-system/host-json'
import { ownValue } from '@quendal/kit/own-value'
import { useLayoutEffect, useState } from 'react'
import { fieldNames, resolveSchema, type Schema, typeOf } from './schema'
import { useEditing } from './use-editing'

interface EditorProps {
  schema: Schema
  root: Schema
  value: unknown
  name: string
  onChange(value: unknown): void
  /** No form may take the editor's place while somebody is in it, or has left a text in it that is no JSON yet. */
  onBusy?(isBusy: boolean): void
}

/** Reads an edited text. It throws for one that is no JSON. */
const parseEdit = (text: string): unknown => (text.trim() === '' ? null : JSON.parse(text))

function textOf(value: unknown): string {
  if (value == null) return ''
  return typeof value === 'string' ? value : (JSON.stringify(value, null, 2) ?? '')
}

/** What was typed, and the value that it stands for. */
interface Draft {
  readonly text: string
  readonly value: unknown
  readonly invalid: boolean
}

/** For a value that no form can be laid out for. */
export function JsonEditor({ schema, root, value, name, onChange, onBusy }: EditorProps) {
  const Viewer = useHostJson()
  const [draft, setDraft] = useState<Draft>()
  const [isEditing, editing] = useEditing()
  // It follows a value that came from elsewhere, but not under a person's fingers.
  const shown = draft && (isEditing || Object.is(draft.value, value)) ? draft : undefined
  const isBusy = isEditing || shown?.invalid === true
  useLayoutEffect(() => onBusy?.(isBusy), [isBusy, onBusy])

  const resolved = resolveSchema(schema, root)
  const isList = typeOf(resolved) === 'array'
  const names = fieldNames(isList ? resolveSchema(ownValue(resolved, 'items'), root) : resolved)
  const hint = names.length > 0 && (
    <div className="wrap-anywhere text-footnote text-muted-foreground">{`Fields: ${names.join(', ')}`}</div>
  )
  const placeholder = isList ? '[ { … } ]' : '{ … }'

  if (Viewer) {
    return (
      <div className="grid gap-1" {...editing}>
        <Viewer
          {...(typeof value === 'string' ? { text: value } : { value: value ?? null })}
          defaultView="edit"
          editPlaceholder={placeholder}
          maxHeight={240}
          parseEdit={parseEdit}
          onChange={onChange}
        />
        {hint}
      </div>
    )
  }

  function type(text: string): void {
    let next: unknown
    try {
      next = parseEdit(text)
    } catch {
      // Half typed; the last readable value stays.
      setDraft({ text, value, invalid: true })
      return
    }
    setDraft({ text, value: next, invalid: false })
    onChange(next)
  }
  return (
    <div className="grid gap-1" {...editing}>
      <Textarea
        mono
        autoGrow
        rows={4}
        aria-label={name}
        spellCheck={false}
        placeholder={placeholder}
        value={shown?.text ?? textOf(value)}
        invalid={shown?.invalid}
        onChange={(event) => type(event.currentTarget.value)}
      />
      {hint}
      {shown?.invalid && <div className="text-destructive-ink text-footnote">Not valid JSON yet</div>}
    </div>
  )
}
