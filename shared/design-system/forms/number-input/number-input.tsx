/*
 * Keeps the typed text as a draft of its own, apart from the number that the parent holds. Typing
 * goes through `type`, which takes text that can still become a number and reports it at once
 * unless `commitOnBlur` is set; Enter and leaving go through `commit`, which settles the number
 * and rewrites the text. A layout effect brings a changed value back into the draft. Refused
 * entries are stopped before the browser makes them, while composed text is let through and judged
 * when the composition ends.
 */
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { Input as ControlInput, type InputProps } from '@quendal/design-system/control-input'
import { Input as ClassicInput } from '@quendal/design-system/fields/input'
import { FLOATING_LABEL_MARGIN_CLASS, FloatingLabel } from '@quendal/design-system/floating-label'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { isComposedInput, isImeKey } from '@quendal/kit/keys'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import {
  type ChangeEvent,
  type CompositionEvent,
  type KeyboardEvent,
  type ReactNode,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import {
  clamped,
  draftOf,
  isBlankDraft,
  isNumberDraft,
  isOutside,
  type NumberRange,
  numberByKey,
  parseNumberDraft,
  valueOrNull,
} from './draft'
import { useRefusedKeys } from './use-refused-keys'

/**
 * Taken out of the text field's props, because this field sets them itself or, like the range,
 * gives them back as numbers.
 */
type Replaced = 'value' | 'defaultValue' | 'onChange' | 'type' | 'min' | 'max' | 'step'

export interface NumberInputProps extends Omit<InputProps, Replaced>, NumberRange {
  /**
   * Null, undefined and `NaN` all mean an empty field.
   */
  value?: number | null
  /**
   * Told only when the number differs from `value`; an emptied field is told as undefined, not as
   * null.
   */
  onValueChange?(value: number | undefined): void
  /**
   * Used by the arrow keys alone; a typed number need not be a multiple of it.
   */
  step?: number
  integer?: boolean
  /** Pulls what is committed into the range. */
  clamp?: boolean
  /** Typing alone commits nothing. */
  commitOnBlur?: boolean
  /** An emptied field has no value. */
  clearable?: boolean
  /**
   * Told in an effect, on mounting too, what the draft means now: null for text that is no number,
   * and also numbers that are out of range or not committed yet.
   */
  onDraftChange?(value: number | null): void
  /** What is kept of a committed number. */
  round?(value: number): number
  /** "classic" is the field of pages. */
  look?: 'control' | 'classic'
  /** Needs an `id`. */
  floatingLabel?: ReactNode
}

/** A field for a number. What is typed stays as it is until the person leaves it. */
export function NumberInput({
  value,
  onValueChange,
  min,
  max,
  step = 1,
  integer = false,
  clamp = false,
  commitOnBlur = false,
  clearable = true,
  onDraftChange,
  round = Number,
  look = 'control',
  floatingLabel,
  onBlur,
  onKeyDown,
  ref,
  ...props
}: NumberInputProps) {
  const range = { min, max }
  const committed = valueOrNull(value)
  const [draft, setDraft] = useState(() => draftOf(value))
  const [isRefused, setRefused] = useState(false)
  const elementRef = useRef<HTMLInputElement>(null)
  const parsed = parseNumberDraft(draft, integer)

  const latest = useLatestRef({ draft, onDraftChange, judge })
  // Runs for a new committed number, not for each key: with `commitOnBlur`, a 4 typed into an
  // empty field would otherwise be wiped at once. Text that already means the new number is kept,
  // so "1,5" stays when 1.5 comes back from the parent. The beginning of a number, such as "-", is
  // kept only while the field has focus and there is no value.
  useLayoutEffect(() => {
    const { draft: typed } = latest.current
    const number = parseNumberDraft(typed, integer)
    const isPartial = number === null && !isBlankDraft(typed, integer)
    const isTyping = document.activeElement === elementRef.current
    if (isPartial ? committed === null && isTyping : number === committed) return
    setDraft(draftOf(committed))
  }, [committed, integer, latest])
  // biome-ignore lint/correctness/useExhaustiveDependencies: the range decides what the draft means to its reader.
  useEffect(() => latest.current.onDraftChange?.(parsed), [draft, integer, min, max])

  const accepts = (text: string) => isNumberDraft(text, integer)
  useRefusedKeys(elementRef, accepts, () => setRefused(true))

  function report(next: number | null): void {
    if (next !== committed) onValueChange?.(next ?? undefined)
  }

  // Refused text never reaches the draft, so the field goes on showing the former one. With
  // `clamp`, a number outside the range stays in the draft but is not reported: 12 in a range of 0
  // to 10 waits for `commit`, which makes it 10. Text like "-" reports nothing, and the parent
  // keeps its former number meanwhile.
  function type(text: string): void {
    if (!accepts(text)) {
      setRefused(true)
      return
    }
    setRefused(false)
    setDraft(text)
    if (commitOnBlur) return
    const number = parseNumberDraft(text, integer)
    if (number !== null) {
      if (!(clamp && isOutside(number, range))) report(number)
    } else if (isBlankDraft(text, integer) && clearable) report(null)
  }

  /** What an input method has left in the field. Composed over a number, a refused or given up text must not empty it. */
  function judge(text: string, composed: string): void {
    if (accepts(text) && !isBlankDraft(text, integer)) {
      type(text)
      return
    }
    setDraft(draftOf(committed))
    // A composition given up ends with empty data and is no refusal, so it leaves no mark.
    setRefused(composed !== '')
  }

  // Text that is no number falls back to the committed one, unless it is blank and the field may
  // be cleared. Clamping comes before `round`, which therefore gets a number within the range when
  // `clamp` is set.
  function commit(text: string): void {
    const number = parseNumberDraft(text, integer)
    if (number === null) {
      const isCleared = isBlankDraft(text, integer) && clearable
      setDraft(isCleared ? '' : draftOf(committed))
      if (isCleared) report(null)
      return
    }
    const next = round(clamp ? clamped(number, range) : number)
    setDraft(draftOf(next))
    report(next)
  }

  // The caller's handler goes first and can keep the field from acting by preventing the default.
  function handleKey(event: KeyboardEvent<HTMLInputElement>): void {
    onKeyDown?.(event)
    if (event.defaultPrevented || props.readOnly || props.disabled || isImeKey(event)) return
    // A field that has just been left has committed already.
    if (event.key === 'Enter' && document.activeElement === event.currentTarget) commit(event.currentTarget.value)
    // Steps from what is typed, even if it is not committed; failing that from the committed
    // number, the least one, or 0. An empty field without a range thus goes to -1 with the down
    // arrow. The result is kept in the range whether or not `clamp` is set.
    const next = numberByKey(event, parsed ?? committed ?? min ?? 0, step, range)
    if (next === undefined) return
    event.preventDefault()
    setRefused(false)
    setDraft(draftOf(next))
    report(next)
  }

  // While the draft is no number, the committed one is judged in its place.
  const isOut = isOutside(parsed ?? committed, range)
  // The caller's props are spread early, so what the field needs for itself wins. A caller's own
  // `aria-invalid`, even false, still comes before the computed one.
  const element = {
    autoComplete: 'off',
    spellCheck: false,
    ...props,
    ref: useMergedRefs(elementRef, ref),
    type: 'text',
    inputMode: integer ? 'numeric' : 'decimal',
    value: draft,
    'aria-invalid': props['aria-invalid'] ?? (isOut || isRefused || undefined),
    title: isRefused ? (integer ? 'Whole numbers only' : 'Numbers only') : props.title,
    'data-rejected-key': flag(isRefused),
    onChange(event: ChangeEvent<HTMLInputElement>) {
      const text = event.currentTarget.value
      // Half composed text is shown unchecked and told to no one but `onDraftChange`; `judge`
      // decides at the end.
      if (isComposedInput(event.nativeEvent as InputEvent)) setDraft(text)
      else type(text)
    },
    onCompositionEnd(event: CompositionEvent<HTMLInputElement>) {
      props.onCompositionEnd?.(event)
      // Taken out now, because React clears `currentTarget` once the handler has returned and the
      // timer runs later.
      const { currentTarget: element, data } = event
      // Engines put the composed text into the field before or after this event.
      setTimeout(() => latest.current.judge(element.value, data))
    },
    onKeyDown: handleKey,
    onBlur(event) {
      setRefused(false)
      // A commit could clamp and report a number that the person was only allowed to read. The
      // caller's `onBlur` comes last, after any report.
      if (!props.readOnly) commit(event.currentTarget.value)
      onBlur?.(event)
    },
  } satisfies InputProps & { 'data-rejected-key': unknown }

  const field = look === 'classic' ? <ClassicInput {...withoutControlLook(element)} /> : <ControlInput {...element} />
  // Without an `id` the label would have nothing to point to, so the field is returned bare.
  if (!isGiven(floatingLabel) || !props.id) return field
  return (
    <div className={`group relative max-w-full ${FLOATING_LABEL_MARGIN_CLASS}`}>
      {field}
      <FloatingLabel htmlFor={props.id} floated invalid={isOut} disabled={props.disabled}>
        {floatingLabel}
      </FloatingLabel>
    </div>
  )
}

/**
 * These props are unpacked only to be left out: the classic field gets the rest.
 */
function withoutControlLook<Props extends InputProps>(props: Props) {
  const { variant, mono, adornment, align, numeric, mark, width, touchBox, ...rest } = props
  return rest
}
