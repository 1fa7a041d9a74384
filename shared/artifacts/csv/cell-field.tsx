import { Button } from '@quendal/design-system/control-button'
import { Input } from '@quendal/design-system/control-input'
import { CheckGlyph, XGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useRef } from 'react'
import { flushSync } from 'react-dom'

interface CellFieldProps {
  value: string
  onChange(value: string): void
  onCommit(): void
  onCancel(): void
}

export function CellField({ value, onChange, onCommit, onCancel }: CellFieldProps) {
  const field = useRef<HTMLInputElement>(null)
  /** The keyboard stays with the cell. */
  function end(how: () => void): void {
    const cell = field.current?.closest('td')
    flushSync(how)
    cell?.querySelector<HTMLElement>('[data-edit-cell]')?.focus()
  }
  function onKeyDown(event: KeyboardEvent): void {
    if (isImeKey(event) || !['Enter', 'Escape'].includes(event.key)) return
    event.preventDefault()
    event.stopPropagation()
    // A held key would open the next cell and close it at once.
    if (event.repeat) return
    end(event.key === 'Enter' ? onCommit : onCancel)
  }
  return (
    <span className="flex min-w-40 items-center gap-1">
      <Input
        ref={field}
        aria-label="Cell value"
        autoFocus
        value={value}
        onChange={(event) => onChange(event.currentTarget.value)}
        onKeyDown={onKeyDown}
      />
      <Button variant="quiet" icon={<CheckGlyph />} aria-label="Done" title="Done" onClick={() => end(onCommit)} />
      <Button variant="quiet" icon={<XGlyph />} aria-label="Close" title="Close" onClick={() => end(onCancel)} />
    </span>
  )
}
