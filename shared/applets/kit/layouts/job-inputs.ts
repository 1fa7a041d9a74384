// What a job asks for, as a form.
import { withoutUnseenTexts } from '@quendal/kit/unseen-text'
import type { JobInput } from '../../contract'

const NUMBERS = ['number', 'integer', 'int', 'float', 'decimal']
const YES_NO = ['boolean', 'bool', 'toggle', 'switch']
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

function initialValueOf(input: JobInput): unknown {
  if (input.initial !== undefined && input.initial !== null) return input.initial
  switch (inputFaceOf(input)) {
    case 'boolean':
      return false
    case 'choice':
      return input.required ? input.options?.[0]?.value : ''
    default:
      return ''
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
