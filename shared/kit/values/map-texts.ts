import { isPlainRecord } from './unknown-value'

type ChangeText = (text: string) => string

/** The value with each text in it changed, however deep it lies. Names of members stay, unless they have a change of their own. */
export function mapTexts(value: unknown, change: ChangeText, changeName: ChangeText = (name) => name): unknown {
  if (typeof value === 'string') return change(value)
  if (Array.isArray(value)) return value.map((item) => mapTexts(item, change, changeName))
  if (!isPlainRecord(value)) return value
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [changeName(name), mapTexts(member, change, changeName)]),
  )
}
