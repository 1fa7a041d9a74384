import { isRecord } from '@quendal/kit/unknown-value'
import { markdownToPlainText } from '@quendal/rich-content/plain-text'

const MARKED = /[*`]|__|~~|\]\(/

/** A text or a number of the diagram, as it is shown: without the marks of markdown. Anything else says nothing. */
export function wordsIn(value: unknown): string {
  if (typeof value === 'number') return String(value)
  const text = typeof value === 'string' ? value.trim() : ''
  return MARKED.test(text) ? markdownToPlainText(text, { document: true }) : text
}

/** Some sources write an attribute as a text, others as its name and its type. */
function attributeText(attribute: unknown): string {
  if (!isRecord(attribute)) return wordsIn(attribute)
  return [wordsIn(attribute.name), wordsIn(attribute.type)].filter(Boolean).join(': ')
}

export const attributeLines = (attributes: unknown): readonly string[] =>
  Array.isArray(attributes) ? attributes.map(attributeText).filter(Boolean) : []
