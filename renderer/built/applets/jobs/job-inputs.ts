// What a job asks for, read once from whatever form its declaration has.
import type { JobInput, JobInputChoice } from '@quendal/applets/contract'
import { fieldLabel } from '@quendal/kit/format'
import { fieldOf, isRecord, textFieldOf, textOf } from '@quendal/kit/unknown-value'

const isPlain = (value: unknown) => ['string', 'number', 'boolean'].includes(typeof value)

function choiceOf(option: unknown): JobInputChoice[] {
  const value = isRecord(option) ? fieldOf(option, 'value') : option
  if (!isPlain(value)) return []
  const written = textOf(value)
  return [{ value: written, label: textFieldOf(option, 'label') || written }]
}

/** Several writers name these members differently. The first name that is filled counts. */
const NAMES = {
  label: ['label', 'title'],
  kind: ['kind', 'type'],
  variant: ['variant'],
  placeholder: ['placeholder'],
  example: ['example'],
  help: ['help', 'help_text', 'helpText', 'description'],
} as const

function inputOf(declared: unknown): JobInput[] {
  const name = textFieldOf(declared, 'name').trim()
  if (!name) return []
  const textOfMember = (member: keyof typeof NAMES) =>
    NAMES[member].map((one) => textFieldOf(declared, one)).find((text) => text.trim() !== '')
  const component = fieldOf(declared, 'customComponent')
  const [variant, placeholder, example, help] = (['variant', 'placeholder', 'example', 'help'] as const).map(
    textOfMember,
  )
  const options = [fieldOf(declared, 'options'), fieldOf(component, 'options')].find(Array.isArray)?.flatMap(choiceOf)
  const initials = ['initial', 'default', 'default_value', 'defaultValue'].map((one) => fieldOf(declared, one))
  const initial = initials.find((value) => value !== undefined && value !== null)
  return [
    {
      name,
      label: textOfMember('label') ?? (fieldLabel(name) || name),
      kind: textOfMember('kind') || textFieldOf(component, 'type') || 'text',
      required: fieldOf(declared, 'required') === true,
      ...(variant && { variant }),
      ...(placeholder && { placeholder }),
      ...(example && { example }),
      ...(help && { help }),
      ...(options && options.length > 0 && { options }),
      ...(initial !== undefined && { initial }),
    },
  ]
}

/** An input without a name could not be answered, and is left out. So is the second of one name. */
export function readJobInputs(declared: unknown): readonly JobInput[] {
  const inputs = Array.isArray(declared) ? declared.flatMap(inputOf) : []
  return [...new Map(inputs.toReversed().map((input) => [input.name, input])).values()].toReversed()
}
