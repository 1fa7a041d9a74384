import { NumberInput, type NumberInputProps } from '@quendal/design-system/number-input'
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import { clampDraft, shownDraft } from './drafts'

type Passed = 'id' | 'round' | 'value' | 'disabled' | 'mark' | 'width' | 'className' | 'aria-label' | 'title'

export interface ClampedNumberInputProps extends Pick<NumberInputProps, Passed> {
  min: number
  /** Without it there is no upper bound. */
  max?: number | null
  decimal?: boolean
  step?: number
  /** False lets numbers outside the bounds stand, and says in the tip what is allowed. */
  clamp?: boolean
  'data-testid'?: string
  onChange(value: number): void
  /** What is being typed, or null while it is no allowed number. */
  onDraftChange?(value: number | null): void
}

function allowedWords(least: number | undefined, most: number | undefined): string | undefined {
  if (least === undefined) return most === undefined ? undefined : `Allowed: ${most} or less`
  return `Allowed: ${most === undefined ? `${least} or more` : `${least} to ${most}`}`
}

/** A field for a number within bounds. It can't be left empty. */
export function ClampedNumberInput({
  min,
  max,
  decimal = false,
  step,
  clamp = true,
  title,
  onChange,
  onDraftChange,
  ...props
}: ClampedNumberInputProps) {
  const least = isFiniteNumber(min) ? min : undefined
  const most = isFiniteNumber(max) ? max : undefined
  return (
    <NumberInput
      {...props}
      min={least}
      max={most}
      integer={!decimal}
      step={typeof step === 'number' && step > 0 && Number.isFinite(step) ? step : 1}
      clamp={clamp}
      clearable={false}
      title={title ?? (clamp ? undefined : allowedWords(least, most))}
      onValueChange={(value) => value !== undefined && onChange(value)}
      onDraftChange={
        onDraftChange &&
        ((typed) => onDraftChange(clampDraft(shownDraft(typed), { min, max, decimal }) === typed ? typed : null))
      }
    />
  )
}
