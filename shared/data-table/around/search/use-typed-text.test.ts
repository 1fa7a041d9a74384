import { expect, test } from 'vitest'
import { withGivenText } from './use-typed-text'

const typed = { text: 'abc', given: '', underWay: ['a', 'ab', 'abc'] }

test.for([
  ['', 'abc', ['a', 'ab', 'abc']],
  ['a', 'abc', ['ab', 'abc']],
  ['abc', 'abc', []],
  ['from a view', 'from a view', []],
] as const)('while "abc" is typed, "%s" comes back', ([given, text, underWay]) => {
  expect(withGivenText(typed, given)).toEqual({ text, given, underWay })
})
