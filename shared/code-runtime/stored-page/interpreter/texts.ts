import type { Work } from './work'

/** The text that the language gives a value. The language's own way would run on without end in lists of lists. */
export function textOfValue(value: unknown, work: Work): string {
  if (Array.isArray(value)) return joinTexts(value, ',', work)
  if (typeof value === 'object' && value !== null) return value instanceof Date ? String(value) : '[object Object]'
  return String(value)
}

const textOrNothing = (value: unknown, work: Work) => (value == null ? '' : textOfValue(value, work))

export function joinTexts(items: readonly unknown[], separator: string, work: Work): string {
  let length = 0
  const texts = items.map((item) => {
    work.countSteps(1)
    const text = textOrNothing(item, work)
    length += text.length + separator.length
    work.refuseLongText(length)
    return text
  })
  work.countText(length)
  return texts.join(separator)
}

/** A template: each text is followed by the value that belongs to it. */
export function fillTemplate(texts: readonly string[], values: readonly unknown[], work: Work): string {
  return joinTexts(
    texts.flatMap((text, index) => [text, values[index]]),
    '',
    work,
  )
}

/** Lists and records as texts, all else as it is: what the language's operators make of their two sides. */
export function primitiveOf(value: unknown, work: Work): unknown {
  return typeof value === 'object' && value !== null ? textOfValue(value, work) : value
}

export const numberOfValue = (value: unknown, work: Work): number => Number(primitiveOf(value, work))
