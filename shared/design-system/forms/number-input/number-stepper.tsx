/*
 * Shows a number as editable text between two buttons, with the text kept in state until it is
 * committed. The buttons, the arrow keys, Enter and leaving the field all end in `commit`, which
 * keeps the number in the range, rewrites the text and tells the parent if the number is new. The
 * buttons tell mouse presses from other clicks, so that one press makes one step.
 */
import { cn } from '@quendal/design-system/cn'
import { MinusIcon15, PlusIcon15 } from '@quendal/icons/icons-15'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, type MouseEvent, type PointerEvent, type ReactNode, useRef, useState } from 'react'
import { clamped, type NumberRange } from './draft'

export interface NumberStepperProps extends NumberRange {
  value: number
  onChange?(value: number): void
  /** What an emptied field means. */
  fallback?: number
  step?: number
  /** The least width, in characters. */
  minChars?: number
  className?: string
  'aria-label'?: string
}

/** Characters beside the number. */
const SPARE_CHARS = 3

/** A whole number between a button that lowers and one that raises it. */
export function NumberStepper(props: NumberStepperProps) {
  const { value, onChange, fallback = 0, step = 1, minChars = 2, className, min, max, ...rest } = props
  const range = { min, max }
  // The text is stored with the value it was typed over. Once the parent's value differs from
  // that, the text is replaced during rendering, without an effect that would first show the old
  // one.
  const [{ draft, of }, setTyped] = useState({ draft: String(value), of: value })
  if (of !== value) setTyped({ draft: String(value), of: value })
  const setDraft = (next: string) => setTyped({ draft: next, of: value })

  // The text is rewritten even if the number is the same, so "007" turns into "7" without a call
  // to the parent.
  function commit(number: number): void {
    const next = clamped(number, range)
    setDraft(String(next))
    if (next !== value) onChange?.(next)
  }
  // `parseInt` reads the leading digits and drops the rest, so "3.7" is 3. Text that does not
  // begin with a number, the empty one included, means the fallback.
  function numberOf(text: string): number {
    const number = Number.parseInt(text, 10)
    return Number.isNaN(number) ? fallback : number
  }
  // Counts from the text and not from `value`: after typing 40 over 2, a step up gives 41.
  const stepBy = (way: 1 | -1) => commit(numberOf(draft) + way * step)

  function handleKey(event: KeyboardEvent<HTMLInputElement>): void {
    if (isImeKey(event)) return
    if (event.key === 'Enter') commit(numberOf(event.currentTarget.value))
    if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return
    // Keeps the arrow from moving the caret as well.
    event.preventDefault()
    stepBy(event.key === 'ArrowUp' ? 1 : -1)
  }

  return (
    <div className={cn('orvek-number-stepper', className)}>
      <StepButton name="Decrease" onStep={() => stepBy(-1)}>
        <MinusIcon15 className="size-3" strokeWidth={2.25} />
      </StepButton>
      <input
        type="text"
        inputMode="numeric"
        autoComplete="off"
        value={draft}
        style={{ width: `${Math.max(minChars, draft.length) + SPARE_CHARS}ch` }}
        onChange={({ currentTarget, nativeEvent }) => {
          const text = currentTarget.value
          // Too much is cut while typing, so 150 becomes 99 when 99 is the most. Too little has to
          // wait for `commit`, since a 1 may be the start of 15. Empty text gives `NaN`, which is
          // never above the most, and so stays.
          const isTooMuch = max !== undefined && Number.parseInt(text, 10) > max
          setDraft(isTooMuch && !(nativeEvent as InputEvent).isComposing ? String(max) : text)
        }}
        onKeyDown={handleKey}
        onBlur={(event) => commit(numberOf(event.currentTarget.value))}
        {...rest}
      />
      <StepButton name="Increase" onStep={() => stepBy(1)}>
        <PlusIcon15 className="size-3" strokeWidth={2.25} />
      </StepButton>
    </div>
  )
}

interface StepButtonProps {
  name: string
  onStep(): void
  children: ReactNode
}

/** A mouse steps as it goes down, a finger with its click: it may be about to scroll. */
function StepButton({ name, onStep, children }: StepButtonProps) {
  // Carries over from the press to the click that follows it, so that a mouse press that has
  // stepped does not step again.
  const hasStepped = useRef(false)
  function pointerDown(event: PointerEvent): void {
    // Set anew by each press, so a mouse press let go elsewhere cannot swallow the click of a
    // later touch.
    hasStepped.current = event.pointerType === 'mouse' && event.button === 0
    if (!hasStepped.current) return
    onStep()
  }
  function click({ detail }: MouseEvent): void {
    // A screen reader clicks without any press.
    if (!hasStepped.current || detail === 0) onStep()
    hasStepped.current = false
  }
  return (
    <button
      type="button"
      tabIndex={-1}
      aria-label={name}
      onPointerDown={pointerDown}
      // The keyboard stays where it was.
      onMouseDown={(event) => event.preventDefault()}
      onClick={click}
    >
      {children}
    </button>
  )
}
