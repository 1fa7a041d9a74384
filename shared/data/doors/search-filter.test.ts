/*
 * Pins the exact filter text: a backslash that escapes a wildcard appears doubled, because the
 * quoting escapes it again.
 */
import { expect, test } from 'vitest'
import { searchFilterOf } from './search-filter'

// Only the text with a star becomes a regular expression.
test.for([
  [' 50%_off ', String.raw`ilike."%50\\%\\_off%"`],
  ['a*b%', String.raw`imatch."a\\*b%"`],
  ['\\"', String.raw`ilike."%\\\\\"%"`],
  [' ', 'ilike."%%"'],
] as const)('searching for %s', ([text, condition]) => {
  expect(searchFilterOf(['label', 'kind'], text)).toBe(`label.${condition},kind.${condition}`)
})

test('a column that is more than a name is refused', () => {
  expect(() => searchFilterOf(['id.gt.0,name'], 'a')).toThrow('column id.gt.0,name is not a column name')
})
