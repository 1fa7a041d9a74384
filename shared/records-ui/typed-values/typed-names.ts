import { recordsOf } from '@quendal/data/stored-values'
import { byWord, ofWord } from '@quendal/kit/any-case'
import { humanizeLabel, isUuid } from '@quendal/kit/format'
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { TableField } from '@quendal/records'

type NamedField = Partial<Pick<TableField, 'label' | 'name' | 'key' | 'multi' | 'public_choices'>>

export function fieldLabel({ label, name, key = '' }: NamedField): string {
  const words = key.replace(/[_-]+/g, ' ').trim()
  return (
    label?.trim() ||
    name?.trim() ||
    words.replace(/(^|\s)\p{L}/gu, (first) => first.toUpperCase()) ||
    humanizeLabel(key)
  )
}

/** For comparing names as people write them. */
export const normaliseName = (text: string): string => text.trim().replace(/\s+/g, ' ').toLowerCase()

const partsOf = (text: string, separators: RegExp): string[] =>
  text
    .split(separators)
    .map((part) => part.trim())
    .filter(Boolean)

export const splitNameList = (text: string): string[] => partsOf(text, /[;,|]/)
export const splitChoiceList = (text: string): string[] => partsOf(text, /[;,]/)

/** The words in a typed text that have to be looked up as names of records. */
export function namesToMatch(field: NamedField, text: string): string[] {
  if (!text.trim()) return []
  return (field.multi ? splitNameList(text) : [text.trim()]).filter((part) => !isUuid(part))
}

export interface ChoiceIndex {
  /** Each choice's key, by its key and its label in lower case. */
  readonly byWord: ReadonlyMap<string, string>
  readonly labels: readonly string[]
}

/** The choices that the field itself names; nothing when it names none. */
export function choiceIndexOf(field: NamedField): ChoiceIndex | undefined {
  const choices = recordsOf(field.public_choices).flatMap((choice) => {
    const key = textFieldOf(choice, 'key')
    return key ? [{ key, label: textFieldOf(choice, 'label').trim() || key }] : []
  })
  if (choices.length === 0) return undefined
  return {
    byWord: byWord(choices.flatMap(({ key, label }) => [key, label].map((word) => [word, key] as const))),
    labels: choices.map(({ label }) => label),
  }
}

/** Writes texts with the field's own spelling of its choices. The store may not know "AÇIK" as "Açık". */
export function choiceSpeller(choices: readonly string[], isMulti = false): (text: string) => string {
  const spellings = byWord(choices.map((choice) => [choice, choice]))
  const spelled = (word: string) => ofWord(spellings, word.trim()) ?? word
  return (text) => (isMulti ? splitChoiceList(text).map(spelled).join('; ') : spelled(text))
}

interface NameMatch {
  readonly id: string
  readonly words?: string | null
}

/** What the store answers when it is asked for records by name. */
export interface NamesAnswer {
  readonly table_name?: string | null
  readonly title_field?: string | null
  readonly names: readonly { readonly name: string; readonly matches: readonly NameMatch[] }[]
}

export interface RelationNameIndex {
  readonly byName: ReadonlyMap<string, readonly NameMatch[]>
  readonly tableName: string
  readonly titleField?: string
}

export function relationNameIndex({ table_name, title_field, names }: NamesAnswer): RelationNameIndex {
  const byName = new Map<string, readonly NameMatch[]>()
  for (const { name, matches } of names) {
    const known = normaliseName(name)
    if (known && !byName.has(known)) byName.set(known, matches)
  }
  return { byName, tableName: table_name || 'that table', ...(title_field && { titleField: title_field }) }
}
