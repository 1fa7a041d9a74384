import { isRecord } from '@quendal/kit/unknown-value'

/** A text or a number of the diagram, as it is shown. Anything else says nothing. */
export const wordsIn = (value: unknown): string =>
  typeof value === 'string' ? value.trim() : typeof value === 'number' ? String(value) : ''

/** Some sources write an attribute as a text, others as its name and its type. */
function attributeText(attribute: unknown): string {
  if (!isRecord(attribute)) return wordsIn(attribute)
  return [wordsIn(attribute.name), wordsIn(attribute.type)].filter(Boolean).join(': ')
}

export const attributeLines = (attributes: unknown): readonly string[] =>
  Array.isArray(attributes) ? attributes.map(attributeText).filter(Boolean) : []
