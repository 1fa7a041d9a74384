import type { FilterValue, FunctionArguments } from './client'

/** In double quotes, as PostgREST's lists and PostgreSQL's arrays both read them. */
export const quoted = (text: string) => `"${text.replace(/["\\]/g, '\\$&')}"`

/** One item of a list in an address. Left bare, a comma or a quote in it would make other items of it. */
export function listItem(value: FilterValue): string {
  return typeof value === 'string' && (!/^[\w.@-]+$/.test(value) || /^null$/i.test(value)) ? quoted(value) : `${value}`
}

/** A list as a value of an array column or argument. */
export const arrayText = (values: readonly FilterValue[]) => `{${values.map(listItem)}}`

const isFilterValue = (value: unknown): value is FilterValue => ['string', 'number', 'boolean'].includes(typeof value)

/** The arguments as an address carries them; nothing when a null, a record or a nested list would turn into words. */
export function argumentsInAddress(args: FunctionArguments): FunctionArguments | undefined {
  const carried: [string, FilterValue][] = []
  for (const [name, value] of Object.entries(args)) {
    if (value === undefined) continue
    if (isFilterValue(value)) carried.push([name, value])
    else if (Array.isArray(value) && value.every(isFilterValue)) carried.push([name, arrayText(value)])
    else return undefined
  }
  return Object.fromEntries(carried)
}
