/*
 * Draws a picture of an input from a section's data: choices, a toggle or a field, whichever is
 * present first in that order, and nothing if none is. Each picture sits in an inert wrapper, so
 * its controls take neither focus nor clicks and need no handlers.
 */
import { Chip, ChipSet } from '@quendal/design-system/chip'
import { cn } from '@quendal/design-system/cn'
import { Switch } from '@quendal/design-system/control-switch'
import { UploadGlyph } from '@quendal/icons/glyphs'
import type { ReactNode } from 'react'
import { LineGlyph } from '../pieces/glyph'
import type { PeekSectionBlock } from './block'

const MOST_CHIPS = 8

function Preview({ kind, className, children }: { kind: string; className?: string; children: ReactNode }) {
  return (
    <div inert data-peek-input-preview={kind} className={cn('select-none', className)}>
      {children}
    </div>
  )
}

/** An input as it would look. */
export function PeekInputPreview({ section: { choices, toggle, field } }: { section: PeekSectionBlock }) {
  if (choices) {
    // With 11 options, 8 chips are drawn and a last one says "+3". With 8 or fewer this is zero or
    // negative, and the extra chip is left out.
    const leftOut = choices.options.length - MOST_CHIPS
    return (
      <Preview kind="choices">
        <ChipSet>
          {choices.options.slice(0, MOST_CHIPS).map((option, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: an option may come twice, and none has a state.
            <Chip key={index} label={option} pressed={choices.picked?.includes(option) ?? false} />
          ))}
          {leftOut > 0 && <Chip label={`+${leftOut}`} />}
        </ChipSet>
      </Preview>
    )
  }
  if (toggle) {
    // Only a label that is absent is replaced by On or Off; an empty one stays empty.
    return (
      <Preview kind="toggle" className="flex items-center gap-2">
        <Switch checked={toggle.on} tabIndex={-1} aria-hidden />
        {toggle.label ?? (toggle.on ? 'On' : 'Off')}
      </Preview>
    )
  }
  if (!field) return null
  if (field.drop) {
    return (
      <Preview
        kind="drop"
        className="flex h-9 items-center justify-center gap-1.5 rounded-control border border-foreground/25 border-dashed px-2 text-muted-foreground"
      >
        <LineGlyph glyph={field.glyph ?? UploadGlyph} />
        <span className="truncate">{field.text ?? field.placeholder}</span>
      </Preview>
    )
  }
  // Exactly two lines give the tall box, which wraps and cuts after the second. Any other number
  // gives a single cut-off line.
  const tall = field.lines === 2
  return (
    <Preview
      kind="field"
      className={cn(
        'flex gap-1.5 rounded-control border border-foreground/12 px-2',
        tall ? 'min-h-12 items-start py-1' : 'h-7 items-center',
      )}
    >
      <LineGlyph glyph={field.glyph} />
      <span className={cn(tall ? 'line-clamp-2' : 'truncate', !field.text && 'text-muted-foreground')}>
        {field.text || field.placeholder}
      </span>
    </Preview>
  )
}
