/*
 * Draws an on/off switch as two buttons side by side, each of which sets its own side instead of
 * toggling. The state belongs to the caller when value is given and to the component otherwise;
 * both cases report presses through onChange.
 */
import { cn } from '@quendal/design-system/cn'
import { type ReactNode, useState } from 'react'

interface LightSwitchToggleProps {
  variant?: 'geometric' | 'rounded'
  /**
   * When given, the switch follows it and ignores its own state.
   */
  value?: boolean
  defaultValue?: boolean
  onChange?(value: boolean): void
  /** Width and height are classes. */
  width?: string
  height?: string
  /**
   * A missing label falls back to ON or OFF.
   */
  labels?: { on?: ReactNode; off?: ReactNode }
  disabled?: boolean
  className?: string
  'aria-label'?: string
}

/** A large switch of two halves, of which one is always pressed down. */
export function LightSwitchToggle({
  variant = 'rounded',
  value,
  defaultValue = false,
  onChange,
  width = 'w-48',
  height = 'h-16',
  labels,
  disabled = false,
  className,
  'aria-label': name,
}: LightSwitchToggleProps) {
  const [own, setOwn] = useState(defaultValue)
  // Only null or undefined falls through to the own state, so a value of false holds the switch
  // off.
  const isOn = value ?? own
  const round = variant !== 'geometric'

  // Both halves compare their side with the same isOn, so exactly one of them is pressed.
  const half = (on: boolean) => (
    <button
      type="button"
      aria-pressed={isOn === on}
      disabled={disabled}
      onClick={() => {
        // With a value from the caller nothing moves here; the halves change once the caller
        // passes the new value.
        if (value === undefined) setOwn(on)
        // Runs also for the half that is already pressed, so a caller can get the same value twice
        // in a row.
        onChange?.(on)
      }}
      className={cn(
        'focus-ring relative min-w-0 flex-1 truncate px-3 font-semibold transition-all duration-300 motion-reduce:transition-none',
        round && (on ? 'rounded-e-full' : 'rounded-s-full'),
        disabled ? 'cursor-not-allowed' : 'cursor-pointer',
        isOn === on
          ? 'translate-y-px bg-primary text-primary-foreground shadow-[inset_0_2px_6px_rgb(0_0_0/0.35)]'
          : 'bg-control text-muted-foreground shadow-sm',
        disabled && 'text-disabled-foreground',
        disabled && isOn === on && 'bg-muted',
      )}
    >
      {on ? (labels?.on ?? 'ON') : (labels?.off ?? 'OFF')}
    </button>
  )
  // The off half comes first, which the rounded corners rely on: it rounds the start side, and the
  // on half the end side.
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset can't be laid out as a row in every engine.
    <div
      role="group"
      aria-label={name}
      data-orvek-control="light-switch"
      className={cn(
        'inline-flex max-w-full divide-x divide-border border bg-muted p-1 shadow-inner',
        round ? 'rounded-full' : 'rounded-md',
        width,
        height,
        className,
      )}
    >
      {half(false)}
      {half(true)}
    </div>
  )
}
