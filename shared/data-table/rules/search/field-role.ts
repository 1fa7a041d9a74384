export type FieldRole = 'id' | 'name' | 'description' | 'other'

/** By the keys of fields. */
export type FieldRoles = Readonly<Record<string, FieldRole>>

const NAMES = ['name', 'alias', 'label', 'title', 'key', 'slug', 'display_name', 'common_name', 'model_name']
const DESCRIPTIONS = ['description', 'summary', 'details', 'notes', 'blurb']

/** What a field is to its record, by the words of its key. */
export function fieldRole(key: string): FieldRole {
  const words = key
    .replace(/(\p{Ll})(\p{Lu})/gu, '$1_$2')
    .toLowerCase()
    .replace(/[\s-]+/g, '_')
  if (words === 'id' || words === 'uuid' || words.endsWith('_id')) return 'id'
  if (NAMES.includes(words) || /_(?:name|label|title)$/.test(words)) return 'name'
  return DESCRIPTIONS.includes(words) || words.endsWith('_description') ? 'description' : 'other'
}
