import { entriesOf, type MenuSection } from '@quendal/design-system/item-menu/entries'
import { expect, test } from 'vitest'
import { isTypingKey } from './keys'
import { narrowedSections, sectionsOrNoMatches } from './narrowing'

const entry = (label: string, hidden = false) => ({ id: label, label, hidden })
const SECTIONS: MenuSection[] = [
  { items: [entry('Café'), entry('Library')] },
  { items: [entry('Attic', true), entry('Oﬃce')] },
]

test.for([
  ['cafe', undefined, ['Café']],
  [' CAFÉ ', undefined, ['Café']],
  ['office', undefined, ['Oﬃce']],
  ['zoo', undefined, ['No matches']],
  ['attic', undefined, ['No matches']],
  [' x', (query: string) => [{ items: [entry(`<${query}>`)] }], ['< x>']],
  ['x', () => [{ items: [entry('Attic', true)] }], ['No matches']],
] as const)('searching "%s"', ([query, find, labels]) => {
  expect(entriesOf(sectionsOrNoMatches(SECTIONS, query, find)).map(({ label }) => label)).toEqual(labels)
})

test('a query of blanks leaves the very same sections', () => {
  expect(narrowedSections(SECTIONS, '  ')).toBe(SECTIONS)
})

test.for([
  [{ key: 'a' }, true],
  [{ key: ' ' }, false],
  [{ key: 'Enter' }, false],
  [{ key: 'a', ctrlKey: true }, false],
  [{ key: 'a', metaKey: true }, false],
  [{ key: '€', ctrlKey: true }, false],
  [{ key: '€', ctrlKey: true, altKey: true, getModifierState: () => true }, true],
] as const)('%o types a character: %s', ([event, types]) => {
  expect(isTypingKey({ ctrlKey: false, metaKey: false, altKey: false, ...event })).toBe(types)
})
