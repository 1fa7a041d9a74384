/*
 * Shows a one-time code as a row of boxes while a single transparent input over them receives all
 * typing, pasting and composing. The caller owns the value: text is reduced to digits, cut to the
 * length and handed up through change, which also reports a full code. Text still being composed
 * is kept apart in local state until the input method is done. The caret is held at the end, or
 * the whole code is selected after a refusal, so that what is typed lands in the marked box.
 */
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useFieldFacts } from '@quendal/design-system/field-facts'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { foldDigits } from '@quendal/kit/fold-digits'
import { isComposedInput } from '@quendal/kit/keys'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { type ComponentProps, useEffect, useRef, useState } from 'react'

export interface DigitCodeInputProps extends Omit<ComponentProps<'input'>, 'value' | 'onChange'> {
  value: string
  onChange(value: string): void
  onComplete?(value: string): void
  length?: number
  label?: string
  /** The code was refused. The next digit begins a new one. */
  invalid?: boolean
  /** The code is being checked. */
  busy?: boolean
}

const USUAL_LENGTH = 6

/**
 * Folding has to come first, because \D matches every character but 0 to 9 and would drop digits
 * of other scripts.
 */
const digitsOf = (text: string) => foldDigits(text).replace(/\D/g, '')

/** A one-time code, a box for each digit. One invisible field lies over them all and takes what is typed or pasted. */
export function DigitCodeInput({
  value,
  onChange,
  onComplete,
  length: givenLength,
  label,
  invalid = false,
  busy = false,
  disabled,
  className,
  onFocus,
  onBlur,
  onClick,
  onPaste,
  onSelect,
  onCompositionEnd,
  ref,
  ...props
}: DigitCodeInputProps) {
  // These are spread after the caller's props on the input, so they win where both name the same
  // attribute.
  const facts = useFieldFacts(props)
  const input = useRef<HTMLInputElement>(null)
  const [focused, setFocused] = useState(false)
  /** What an input method has written so far. It is no code before its end. */
  const [composed, setComposed] = useState<string>()
  // A length of 4.8 gives 4 boxes; 0, NaN or none at all gives the usual 6.
  const length = isFiniteNumber(givenLength) && givenLength >= 1 ? Math.trunc(givenLength) : USUAL_LENGTH
  const digits = (value ?? '').slice(0, length)
  // With 2 of 6 digits the third box, place 2, is marked. With all 6 the minimum keeps the mark on
  // the last box, place 5, instead of running past the row.
  const active = Math.min(digits.length, length - 1)

  // Selecting the refused code lets the next digit replace all of it. This runs when invalid
  // changes; placeCaret does the same for a later focus or click.
  useEffect(() => {
    if (invalid) input.current?.select()
  }, [invalid])

  // Text that leaves the code as it was is ignored, so a seventh digit typed after a full code
  // does not report it complete again. onChange goes before onComplete, so the caller has the
  // value first.
  function change(typed: string): void {
    const next = typed.slice(0, length)
    if (next === digits) return
    onChange(next)
    if (next.length === length) onComplete?.(next)
  }
  // The timer after a composition runs later than the render that set it, and must compare with
  // the newest digits and call the newest callbacks.
  const latestChange = useLatestRef(change)

  function placeCaret(field: HTMLInputElement): void {
    if (invalid) field.select()
    else field.setSelectionRange(field.value.length, field.value.length)
  }

  return (
    <div data-orvek-control="digit-code" className={cn('relative mx-auto w-full max-w-96', className)}>
      <div aria-hidden className="flex justify-center gap-1.5 sm:gap-2">
        {Array.from({ length }, (_, place) => {
          const isActive = focused && place === active
          return (
            <span
              // biome-ignore lint/suspicious/noArrayIndexKey: a box is its place.
              key={place}
              data-digit-box=""
              data-active={flag(isActive)}
              className={cn(
                'grid aspect-5/6 min-w-0 max-w-12 flex-1 place-items-center rounded-lg border bg-control font-semibold text-2xl tabular-nums',
                isActive && 'border-primary ring-3 ring-primary/20',
                invalid && 'border-destructive',
                invalid && isActive && 'ring-destructive/20',
                disabled && 'bg-muted text-disabled-foreground',
              )}
            >
              {digits[place] ??
                (isActive && <span className="h-6 w-px animate-pulse bg-foreground motion-reduce:animate-none" />)}
            </span>
          )
        })}
      </div>
      <input
        autoComplete="one-time-code"
        aria-label={label}
        {...props}
        {...facts}
        ref={useMergedRefs(input, ref)}
        type="text"
        inputMode="numeric"
        pattern="[0-9]*"
        value={composed ?? digits}
        disabled={disabled}
        readOnly={busy}
        aria-invalid={invalid || facts['aria-invalid']}
        className="absolute inset-0 size-full cursor-text bg-transparent text-transparent caret-transparent outline-none selection:bg-transparent disabled:cursor-not-allowed"
        onChange={({ currentTarget: { value: text }, nativeEvent }) => {
          // Unfinished text is shown from the local state and not passed on; the caller hears of
          // it once composing ends.
          const isComposing = isComposedInput(nativeEvent as InputEvent)
          setComposed(isComposing ? text : undefined)
          if (!isComposing) change(digitsOf(text))
        }}
        onCompositionEnd={(event) => {
          onCompositionEnd?.(event)
          const { currentTarget: field } = event
          // Engines put the composed text into the field before or after this event.
          setTimeout(() => {
            setComposed(undefined)
            latestChange.current(digitsOf(field.value))
          })
        }}
        onSelect={(event) => {
          onSelect?.(event)
          const { selectionStart, selectionEnd, value: text } = event.currentTarget
          // The marked box is the next one, so a caret elsewhere would write where nobody looks.
          const isElsewhere = selectionStart === selectionEnd && selectionEnd !== text.length
          // Moving the caret during a composition could break it off. The move made here puts the
          // caret at the end or selects the text, neither of which counts as elsewhere, so it does
          // not set itself off again.
          if (isElsewhere && composed === undefined) placeCaret(event.currentTarget)
        }}
        onPaste={(event) => {
          onPaste?.(event)
          // A caller that prevents the default in its own onPaste takes the paste over entirely.
          if (event.defaultPrevented) return
          // The browser must not insert the text itself: the field would then change a second
          // time, with separators and all.
          event.preventDefault()
          if (busy || disabled) return
          const pasted = digitsOf(event.clipboardData.getData('text'))
          // With "12" entered, a pasted "345" makes "12345". A paste of full length, or any paste
          // after a refusal, replaces what was there, and change cuts off what is too long.
          if (pasted) change(pasted.length >= length || invalid ? pasted : digits + pasted)
        }}
        onFocus={(event) => {
          setFocused(true)
          placeCaret(event.currentTarget)
          onFocus?.(event)
        }}
        onBlur={(event) => {
          setFocused(false)
          onBlur?.(event)
        }}
        onClick={(event) => {
          placeCaret(event.currentTarget)
          onClick?.(event)
        }}
      />
    </div>
  )
}
DigitCodeInput.displayName = 'DigitCodeInput'
