import type { ColumnChoice } from '@quendal/data-table/rules/columns/column'
import type { ValueEditorProps } from '@quendal/data-table/table/editing/editor-props'
import { focusAtEnd } from '@quendal/data-table/table/editing/focus-at-end'
import { Button } from '@quendal/design-system/control-button'
import { Input } from '@quendal/design-system/control-input'
import { XGlyph } from '@quendal/icons/glyphs'
import { foldAccents } from '@quendal/kit/fold-accents'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useImperativeHandle, useState } from 'react'
import { EditorEnds } from './editor-ends'

const MOST_SUGGESTED = 6
const NO_CHOICE = '__none__'

const tagsOf = (value: unknown): readonly string[] => (Array.isArray(value) ? value.map(String) : [])

/** The first choices that aren't chosen yet, and hold what is typed. */
function suggestedTags(options: readonly ColumnChoice[], tags: readonly string[], typed: string) {
  const sought = foldAccents(typed).trim()
  const isOpen = ({ value, label }: ColumnChoice) =>
    value !== NO_CHOICE && !tags.includes(value) && foldAccents(label).includes(sought)
  return options.filter(isOpen).slice(0, MOST_SUGGESTED)
}

export function TagsValueEditor(props: ValueEditorProps) {
  const { value, options, seed, label, onCommit, onClose, finishRef } = props
  const [tags, setTags] = useState(() => tagsOf(value))
  const [typed, setTyped] = useState(seed ?? '')
  const labels = new Map(options.map((option) => [option.value, option.label]))
  const withTag = (tag: string) => (!tag || tags.includes(tag) ? tags : [...tags, tag])
  const add = (tag: string) => {
    const next = withTag(tag)
    if (next === tags) return
    setTags(next)
    setTyped('')
  }
  const finish: ValueEditorProps['onClose'] = (...end) => {
    // What is still in the field was meant too.
    const next = withTag(typed.trim())
    const isChanged = JSON.stringify(next) !== JSON.stringify(tagsOf(value))
    if (!isChanged || onCommit(next) === undefined) onClose(...end)
  }
  useImperativeHandle(finishRef, () => finish)

  const pressKey = (event: KeyboardEvent) => {
    if (isImeKey(event)) return
    if (event.key === 'Enter') {
      event.preventDefault()
      if (!event.repeat) add(typed.trim())
    } else if (event.key === 'Backspace' && typed === '' && !event.repeat) setTags(tags.slice(0, -1))
  }
  return (
    <div className="flex flex-col gap-1.5">
      <div className="flex flex-wrap gap-1">
        {tags.length === 0 && <span className="px-1 text-footnote text-muted-foreground">No tags</span>}
        {tags.map((tag) => (
          <Button
            key={tag}
            size="chip"
            removes
            iconEnd={<XGlyph />}
            aria-label={`Remove ${tag}`}
            title={`Remove ${tag}`}
            onClick={() => setTags(tags.filter((other) => other !== tag))}
          >
            {labels.get(tag) ?? tag}
          </Button>
        ))}
      </div>
      <div className="flex items-center gap-1">
        <Input
          ref={focusAtEnd}
          autoComplete="off"
          aria-label={label}
          placeholder="Add tag, press Enter"
          value={typed}
          className="min-w-0 flex-1 text-[1rem]"
          onChange={({ target }) => setTyped(target.value)}
          onKeyDown={pressKey}
        />
        <EditorEnds what="tags" apply={() => finish('stay')} cancel={() => onClose('stay')} />
      </div>
      <div className="flex flex-wrap gap-1">
        {suggestedTags(options, tags, typed).map((option) => (
          <Button key={option.value} size="chip" variant="quiet" onClick={() => add(option.value)}>
            + {option.label}
          </Button>
        ))}
      </div>
    </div>
  )
}
