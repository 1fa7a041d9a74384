/*
 * Edits a fraction as a percentage, by a slider or by typing. The slider reports at once, while
 * typed digits wait in a draft until Enter or leaving the field commits them. Both ways pass
 * through held, so what is reported stays within the bounds.
 */
import { cn } from '@quendal/design-system/cn'
import { Input } from '@quendal/design-system/control-input'
import { useSelectOnFocus } from '@quendal/design-system/focus/select-on-focus'
import { Slider } from '@quendal/design-system/slider'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useState } from 'react'

export interface OpacitySliderProps {
  /** A fraction, as are the bounds. */
  value: number
  onChange?(value: number): void
  min?: number
  max?: number
  disabled?: boolean
  className?: string
  'aria-label'?: string
}

/**
 * NaN and the infinities count as not given.
 */
const usable = (limit: number | undefined, otherwise: number) =>
  limit !== undefined && Number.isFinite(limit) ? limit : otherwise

export function OpacitySlider({
  value,
  onChange,
  min: givenMin,
  max: givenMax,
  disabled,
  className,
  'aria-label': name = 'Opacity',
}: OpacitySliderProps) {
  // Undefined means that nobody is typing and the field shows the value; an empty string is a
  // field that has been emptied.
  const [draft, setDraft] = useState<string>()
  const selectOnFocus = useSelectOnFocus()
  const [min, max] = [usable(givenMin, 0), usable(givenMax, 1)]
  // Should the bounds cross, max wins.
  const held = (fraction: number) => Math.min(max, Math.max(min, fraction))
  const percentOf = (fraction: number) => Math.round(100 * fraction)
  // A value of 0.456 shows as 46, and one that is no finite number as the upper bound.
  const percent = percentOf(held(usable(value, max)))

  function commit(): void {
    // An emptied field reports nothing, but a typed 0 does, being a string that is not empty. 125
    // becomes 1.25 and is held to 1.
    if (draft) onChange?.(held(Number(draft) / 100))
    setDraft(undefined)
  }
  function onKeyDown(event: KeyboardEvent): void {
    if (isImeKey(event)) return
    // With the draft gone, leaving the field afterwards reports nothing.
    if (event.key === 'Escape') setDraft(undefined)
    if (event.key !== 'Enter') return
    // The form around it would be sent.
    event.preventDefault()
    commit()
  }
  return (
    <div data-orvek-opacity-slider="" className={cn(className)}>
      <Slider
        min={percentOf(min)}
        max={percentOf(max)}
        step={1}
        value={[percent]}
        onValueChange={([next = percent]) => onChange?.(held(next / 100))}
        disabled={disabled}
        aria-label={name}
        aria-valuetext={`${percent}%`}
      />
      <span data-percent="">
        <Input
          numeric
          inputMode="numeric"
          size={3}
          aria-label={`${name} percent`}
          disabled={disabled}
          value={draft ?? String(percent)}
          {...selectOnFocus}
          onChange={({ target }) => setDraft(target.value.replace(/\D/g, '').slice(0, 3))}
          onBlur={commit}
          onKeyDown={onKeyDown}
        />
        <span aria-hidden>%</span>
      </span>
    </div>
  )
}
