// What a job asks for, as a form.
import { readNumber } from '@quendal/design-system/value-formats'
import { textOf } from '@quendal/kit/unknown-value'
import { withoutUnseenTexts } from '@quendal/kit/unseen-text'
import type { JobInput } from '../../contract'

const NUMBERS = ['number', 'integer', 'int', 'float', 'decimal']
const YES_NO = ['boolean', 'bool', 'toggle', 'switch']
const YES = ['true', 'yes', 'on', '1']
const FILES = ['file', 'image', 'audio', 'video', 'media', 'document', 'attachment']
const SHORT = ['short', 'line']

export type InputValues = Readonly<Record<string, unknown>>

type InputFace = 'choice' | 'number' | 'boolean' | 'line' | 'text'

export function inputFaceOf({ kind, variant = '', options }: JobInput): InputFace {
  if (options?.length) return 'choice'
  if (NUMBERS.includes(kind)) return 'number'
  if (YES_NO.includes(kind)) return 'boolean'
  return SHORT.includes(variant) ? 'line' : 'text'
}

/** The inputs that a form can fill, and those that it can't. */
export function splitInputs(inputs: readonly JobInput[]) {
  const isFile = ({ kind }: JobInput) => FILES.includes(kind)
  return {
    fields: inputs.filter((input) => !isFile(input)),
    unsupported: inputs.filter(isFile).map(({ label }) => label),
  }
}

/** Declarations often hold them as texts. What the field can't show is left out, or it would be sent unseen. */
function initialValueOf(input: JobInput): unknown {
  const { initial, required, options } = input
  switch (inputFaceOf(input)) {
    case 'boolean':
      return YES.includes(textOf(initial).trim().toLowerCase())
    case 'number':
      return readNumber(initial) ?? ''
    case 'choice':
      return options?.find(({ value }) => value === textOf(initial))?.value ?? (required ? options?.[0]?.value : '')
    default:
      return initial ?? ''
  }
}

export const initialValuesOf = (fields: readonly JobInput[]): InputValues =>
  Object.fromEntries(fields.map((input) => [input.name, initialValueOf(input)]))

const isEmpty = (value: unknown) =>
  value === undefined || value === null || (typeof value === 'string' && value.trim() === '')

/** The labels of what must still be filled. */
export const missingLabels = (fields: readonly JobInput[], values: InputValues): string[] =>
  fields.filter(({ name, required }) => required && isEmpty(values[name])).map(({ label }) => label)

/** What a form sends. Much of it may have stood there before, and the person has agreed to what they saw. */
export const filledValues = (values: InputValues): InputValues =>
  Object.fromEntries(
    Object.entries(values)
      .map(([name, value]) => [name, withoutUnseenTexts(value)])
      .filter(([, value]) => !isEmpty(value)),
  )
