import { Input, Label } from '@quendal/design-system/fields'
import { RadioGroup, RadioGroupItem } from '@quendal/design-system/radio-group'
import { Select, SelectContent, SelectItem, SelectTrigger, SelectValue } from '@quendal/design-system/select'
import { Slider } from '@quendal/design-system/slider'
import { Switch } from '@quendal/design-system/switch'
import { ProTextarea } from '@quendal/design-system/writing-field'
import { isFiniteNumber, stringOrEmpty } from '@quendal/kit/unknown-value'
import { InlineTitle } from '@quendal/rich-content/blocks/header/inline-title'
import { KindScopeCheckbox } from '@quendal/rich-content/contexts/kind-scope'
import type { ComponentType } from 'react'
import { isChosen, onlyChoice, otherTextOf, withChoice } from './answers'
import type { QuestionFamily } from './question-types'
import { OTHER, type QuestionnaireQuestion } from './questions'

interface FieldProps {
  question: QuestionnaireQuestion
  /** The answer in the form in which it is stored. */
  answer: unknown
  onAnswer(answer: unknown): void
  /** Unique in the page, for the ids of the field's parts. */
  questionId: string
  /** The element that names the field. */
  labelledBy: string
}

const OtherInput = ({ value, onChange }: { value: string; onChange(text: string): void }) => (
  <Input
    type="text"
    aria-label="Please specify"
    placeholder="Please specify"
    value={value}
    onChange={(event) => onChange(event.target.value)}
  />
)

function CheckboxField({ question: { options }, answer, onAnswer, questionId, labelledBy }: FieldProps) {
  const other = otherTextOf(answer)
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring a frame of its own.
    <div role="group" aria-labelledby={labelledBy} className="flex flex-col gap-2">
      {options.map((option, index) => {
        const id = `checkbox-${questionId}-${index}`
        return (
          <div key={option} className="flex items-center gap-2">
            <KindScopeCheckbox
              id={id}
              checked={isChosen(answer, option)}
              onCheckedChange={(checked) => onAnswer(withChoice(options, answer, option, checked === true))}
            />
            <Label htmlFor={id}>
              <InlineTitle text={option} />
            </Label>
          </div>
        )
      })}
      {other !== undefined && (
        <OtherInput value={other} onChange={(text) => onAnswer(withChoice(options, answer, OTHER, true, text))} />
      )}
    </div>
  )
}

function DropdownField({ question: { options }, answer, onAnswer, labelledBy }: FieldProps) {
  const other = otherTextOf(answer)
  return (
    <div className="flex flex-col gap-2">
      <Select
        value={options.find((option) => isChosen(answer, option)) ?? ''}
        onValueChange={(chosen) => onAnswer(onlyChoice(options, chosen))}
      >
        <SelectTrigger aria-labelledby={labelledBy}>
          <SelectValue placeholder="Select an option" />
        </SelectTrigger>
        <SelectContent>
          {options.map((option) => (
            <SelectItem key={option} value={option}>
              <InlineTitle text={option} links="text" />
            </SelectItem>
          ))}
        </SelectContent>
      </Select>
      {other !== undefined && (
        <OtherInput value={other} onChange={(text) => onAnswer(onlyChoice(options, OTHER, text))} />
      )}
    </div>
  )
}

const OTHER_ANSWER = /^other:\s*/i

function RadioField({ question: { options }, answer, onAnswer, questionId, labelledBy }: FieldProps) {
  const text = stringOrEmpty(answer)
  const hasOther = OTHER_ANSWER.test(text)
  return (
    <div className="flex flex-col gap-2">
      <RadioGroup
        aria-labelledby={labelledBy}
        value={hasOther ? OTHER : text}
        onValueChange={(chosen) => onAnswer(chosen === OTHER ? `${OTHER}: ` : chosen)}
      >
        {options.map((option, index) => {
          const id = `radio-${questionId}-${index}`
          return (
            <div key={option} className="flex items-center gap-2">
              <RadioGroupItem id={id} value={option} />
              <Label htmlFor={id}>
                <InlineTitle text={option} />
              </Label>
            </div>
          )
        })}
      </RadioGroup>
      {hasOther && (
        <OtherInput value={text.replace(OTHER_ANSWER, '')} onChange={(words) => onAnswer(`${OTHER}: ${words}`)} />
      )}
    </div>
  )
}

function ToggleField({ question: { options }, answer, onAnswer, questionId }: FieldProps) {
  const id = `toggle-${questionId}`
  return (
    <div className="flex items-center gap-2">
      <Switch id={id} checked={answer === true} onCheckedChange={onAnswer} />
      <Label htmlFor={id}>{options[0] ?? 'Yes/No'}</Label>
    </div>
  )
}

const WHOLE_RANGE = { min: 0, max: 100 }

function SliderField({ question, answer, onAnswer, labelledBy }: FieldProps) {
  const { min, max } = question.range ?? WHOLE_RANGE
  const stored = Array.isArray(answer) ? answer[0] : answer
  const value = isFiniteNumber(stored) ? stored : Math.max(min, Math.floor(max / 2))
  return (
    <div className="flex flex-col gap-1">
      <Slider
        aria-labelledby={labelledBy}
        {...{ min, max }}
        step={1}
        value={[value]}
        onValueChange={([moved]) => onAnswer(moved)}
      />
      <p className="flex justify-between text-footnote text-muted-foreground tabular-nums">
        <span>{min}</span>
        <span>Current: {value}</span>
        <span>{max}</span>
      </p>
    </div>
  )
}

const LEAST_HEIGHT = 100

const TextAreaField = ({ answer, onAnswer, labelledBy }: FieldProps) => (
  <ProTextarea
    aria-labelledby={labelledBy}
    minHeight={LEAST_HEIGHT}
    value={stringOrEmpty(answer)}
    onChange={(event) => onAnswer(event.target.value)}
  />
)

const TextInputField = ({ answer, onAnswer, labelledBy }: FieldProps) => (
  <Input
    type="text"
    aria-labelledby={labelledBy}
    value={stringOrEmpty(answer)}
    onChange={(event) => onAnswer(event.target.value)}
  />
)

export const FIELDS: Readonly<Record<QuestionFamily, ComponentType<FieldProps>>> = {
  CHECKBOX: CheckboxField,
  DROPDOWN: DropdownField,
  RADIO: RadioField,
  TOGGLE: ToggleField,
  SLIDER: SliderField,
  TEXT: TextAreaField,
  INPUT: TextInputField,
}
