/*
 * Draws a radio group of icon buttons that holds no choice of its own: the caller passes `value`
 * and hears of each choice through `onValueChange`. A click chooses its option, while an arrow key
 * chooses the neighbouring one and takes the keyboard along. Only the checked button is a tab
 * stop, so `value` must be among the options for Tab to lead in.
 */
import { cn } from '@quendal/design-system/cn'
import { LabelTooltip } from '@quendal/design-system/tooltip'
import type { KeyboardEvent, ReactNode } from 'react'

interface ModeSwitchOption<Value extends string = string> {
  /**
   * Also serves as the React key, so it must be unique within the switch.
   */
  readonly value: Value
  readonly label: string
  readonly icon: ReactNode
  readonly shortcut?: string
}

interface ModeSwitchProps<Value extends string = string> {
  value: Value
  onValueChange: (value: Value) => void
  options: readonly ModeSwitchOption<Value>[]
  label?: string
  className?: string
}

const STEPS: Readonly<Record<string, number>> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 }

/** Flips between a few modes, each shown by its picture. */
export function ModeSwitch<Value extends string>({
  value,
  onValueChange,
  options,
  label = 'Mode',
  className,
}: ModeSwitchProps<Value>) {
  function moveChoice(event: KeyboardEvent<HTMLButtonElement>, index: number): void {
    const step = Object.hasOwn(STEPS, event.key) ? STEPS[event.key] : undefined
    if (step === undefined) return
    // Keeps the arrow key from scrolling the page as well.
    event.preventDefault()
    // Adding the length keeps the remainder from going negative: with three options, ArrowLeft on
    // index 0 gives (0 - 1 + 3) % 3 = 2, the last one.
    const target = (index + step + options.length) % options.length
    const option = options[target]
    if (!option) return
    onValueChange(option.value)
    // The index finds the button only while the buttons are siblings in the order of the options.
    // Focus works although the target still has `tabIndex` -1 until the new value is rendered.
    event.currentTarget.parentElement?.querySelectorAll('button')[target]?.focus()
  }

  return (
    <div
      role="radiogroup"
      aria-label={label}
      data-slot="mode-switch"
      className={cn('inline-flex items-center gap-0.5 rounded-md bg-muted p-0.5', className)}
    >
      {options.map((option, index) => {
        const isChecked = option.value === value
        return (
          <LabelTooltip key={option.value} label={option.label} shortcut={option.shortcut} side="bottom">
            {/* biome-ignore lint/a11y/useSemanticElements: native radios choose by arrow keys only within a form of their own. */}
            <button
              type="button"
              role="radio"
              aria-checked={isChecked}
              aria-label={option.label}
              data-slot="mode-switch-item"
              data-value={option.value}
              tabIndex={isChecked ? 0 : -1}
              className="flex h-6 w-7 items-center justify-center rounded-sm text-muted-foreground outline-ring transition-colors hover:text-foreground focus-visible:outline-2 aria-checked:bg-background aria-checked:text-foreground aria-checked:shadow-xs motion-reduce:transition-none [&>svg]:size-[0.9375rem]"
              onClick={() => onValueChange(option.value)}
              onKeyDown={(event) => moveChoice(event, index)}
            >
              {option.icon}
            </button>
          </LabelTooltip>
        )
      })}
    </div>
  )
}
