// The categories as chips to press, with a field for a new one.
import { flag } from '@quendal/design-system/attributes'
import { Input } from '@quendal/design-system/control-input'
import { answerRecordOf } from '@quendal/design-system/deck-rules/answers'
import { PlusGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { useRef, useState } from 'react'
import type { ChipRow } from './category-rows'
import type { PartScreenProps } from './props'
import type { Part } from './use-part'

/**
 * Each chip toggles its category through the part. While a new category waits for its answer, the
 * chips are disabled and the add buttons are gone, so neither the choice nor the question can
 * change under it.
 */
export function CategoryChips({ part, screen }: { part: Part; screen: PartScreenProps }) {
  const { item, state, rules, labels } = screen
  const { rows, chosen, asks } = part
  return (
    <div className="orvek-sd-chip-rows" data-sd-noswipe="">
      {rows.map((row) => (
        // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout.
        <div key={row.id ?? ''} role="group" className="orvek-sd-chips" aria-label={row.label ?? labels.category}>
          {row.label && <span className="orvek-sd-label">{row.label}</span>}
          {row.categories.map((name) => {
            // Read from the deck's state and not from the choice: a category without an entry
            // there has no answer id, chosen or not.
            const answerId = state.categories[name]?.answer
            return (
              <button
                key={name}
                type="button"
                className="orvek-sd-chip"
                aria-pressed={chosen.includes(name)}
                data-tone={answerRecordOf(rules, item, answerId)?.tone}
                data-dot={flag(answerId)}
                disabled={asks !== null}
                onClick={() => part.toggle(name)}
              >
                {name}
              </button>
            )
          })}
          {screen.allowNewCategories && !asks && (
            <NewCategoryChip row={row} labels={labels} onAdd={(name) => part.addCategory({ name, row: row.id })} />
          )}
        </div>
      ))}
    </div>
  )
}

interface NewCategoryChipProps {
  row: ChipRow
  labels: PartScreenProps['labels']
  onAdd(name: string): void
}

/** A button that becomes a field. Leaving the field adds what was typed; Escape doesn't. */
function NewCategoryChip({ row, labels, onAdd }: NewCategoryChipProps) {
  // Undefined stands for the closed field and an empty string for an open, blank one, so the two
  // must not be merged into one falsy test.
  const [typed, setTyped] = useState<string>()
  // A ref and not state, because a blur that follows Escape must see it at once, before another
  // render.
  const isLeft = useRef(false)

  // Runs on blur. The field closes whatever was typed: " Tax " is handed on as "Tax", blanks as
  // nothing.
  function add(): void {
    if (isLeft.current) return
    const name = typed?.trim()
    setTyped(undefined)
    if (name) onAdd(name)
  }

  if (typed === undefined) {
    return (
      <button
        type="button"
        className="orvek-sd-chip"
        data-add=""
        aria-label={row.label ? `${labels.addCategory}: ${row.label}` : labels.addCategory}
        title={labels.addCategory}
        onClick={() => {
          // The component stays mounted after Escape, so without this reset the next name typed
          // would be dropped.
          isLeft.current = false
          setTyped('')
        }}
      >
        <PlusGlyph aria-hidden />
      </button>
    )
  }
  return (
    <Input
      autoFocus
      aria-label={labels.newCategory}
      enterKeyHint="done"
      autoComplete="off"
      value={typed}
      onChange={({ target }) => setTyped(target.value)}
      onBlur={add}
      onKeyDown={(event) => {
        // Keys typed here stay out of the key handler of the screen around it.
        event.stopPropagation()
        // Enter and Escape may belong to an input method's composition and must not end the field
        // then.
        if (isImeKey(event)) return
        // Adding is left to the blur, so that Enter can't add the name a second time.
        if (event.key === 'Enter') event.currentTarget.blur()
        if (event.key !== 'Escape') return
        event.preventDefault()
        // Set before the field goes, in case its removal causes a blur.
        isLeft.current = true
        setTyped(undefined)
      }}
    />
  )
}
