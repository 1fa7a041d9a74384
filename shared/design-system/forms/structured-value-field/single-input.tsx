/*
 * Edits one scalar or a list of texts, with the input picked from the schema: a checkbox for
 * booleans, a native select for listed choices, a text input for the rest. The value belongs to
 * the parent, and every edit is reported through `onChange`. The text input also keeps what was
 * typed until it loses focus, and then shows the value's own text again.
 */
import { Checkbox } from '@quendal/design-system/checkbox'
import { Input } from '@quendal/design-system/control-input'
import { parseNumberDraft } from '@quendal/design-system/number-input'
import { ChevronDownGlyph } from '@quendal/icons/glyphs'
import { numberToType } from '@quendal/kit/decimal-sign'
import { ownValue } from '@quendal/kit/own-value'
import { useId, useState } from 'react'
import { choicesOf, type StructuredFieldMode } from './schema'

interface SingleInputProps {
  mode: Extract<StructuredFieldMode, { mode: 'scalar' | 'stringlist' }>
  value: unknown
  label: string
  onChange(value: unknown): void
}

function readText(mode: SingleInputProps['mode'], text: string): unknown {
  // "a, , b" gives ['a', 'b']: the items are trimmed, and a blank one turns into an empty array
  // that `flatMap` drops.
  if (mode.mode === 'stringlist') return text.split(',').flatMap((item) => item.trim() || [])
  if (mode.kind !== 'number') return text
  // A blank field means no number, so null. A text that can't be read as a number is passed on as
  // text; `??` lets a parsed 0 through.
  return text.trim() === '' ? null : (parseNumberDraft(text) ?? text)
}

function textOf(value: unknown): string {
  // Joined with the comma that `readText` splits at, so items that hold no comma themselves come
  // back unchanged.
  if (Array.isArray(value)) return value.join(', ')
  return typeof value === 'number' ? numberToType(value) : String(value ?? '')
}

export function SingleInput({ mode, value, label, onChange }: SingleInputProps) {
  const id = useId()
  // Read back from its value, a text would lose the comma or the point that was just typed.
  const [typed, setTyped] = useState<string>()
  const { schema } = mode
  const isList = mode.mode === 'stringlist'

  // Anything but `true` shows unticked, null included, and a change reports true or false, not
  // null.
  if (!isList && mode.kind === 'boolean') {
    return (
      <div className="flex items-center gap-2">
        <Checkbox id={id} checked={value === true} onCheckedChange={(checked) => onChange(checked === true)} />
        <label htmlFor={id} className="text-footnote">
          {label}
        </label>
      </div>
    )
  }
  // A list of texts goes to the text input, even if its schema holds an `enum`.
  const choices = isList ? undefined : choicesOf(schema)
  const description = ownValue(schema, 'description')
  // A value that is no text selects the blank option. Picking that option reports null, not an
  // empty text. The set below lists a stored value once, whether or not it is among the choices.
  const chosen = typeof value === 'string' ? value : ''
  return (
    <div className="grid min-w-0 content-start gap-1">
      <label htmlFor={id} className="text-footnote">
        {label}
      </label>
      {choices ? (
        <div className="relative grid">
          <select
            id={id}
            value={chosen}
            onChange={({ currentTarget: { value: next } }) => onChange(next === '' ? null : next)}
            className="orvek-control orvek-control-field orvek-control-input appearance-none pe-7"
          >
            <option value="" aria-label="No value" />
            {/* A stored one that is no longer offered still shows. */}
            {[...new Set([...choices, ...(chosen ? [chosen] : [])])].map((choice) => (
              <option key={choice}>{choice}</option>
            ))}
          </select>
          <ChevronDownGlyph
            aria-hidden
            className="pointer-events-none absolute end-2 size-4 self-center text-muted-foreground"
          />
        </div>
      ) : (
        <Input
          id={id}
          width="full"
          value={typed ?? textOf(value)}
          inputMode={!isList && mode.kind === 'number' ? 'decimal' : undefined}
          placeholder={isList ? 'Separate with commas' : typeof description === 'string' ? description : undefined}
          onChange={({ currentTarget: { value: text } }) => {
            // Keeps the raw text beside the reported value: after "a," the value is ['a'], which
            // would read back as "a" and swallow the comma. Blur drops the raw text, so "a,b" then
            // shows as "a, b" once the parent holds the new value.
            setTyped(text)
            onChange(readText(mode, text))
          }}
          // Still typed in when only the window has lost the keyboard.
          onBlur={() => document.hasFocus() && setTyped(undefined)}
        />
      )}
    </div>
  )
}
