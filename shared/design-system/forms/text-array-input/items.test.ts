import { expect, test } from 'vitest'
import { splitItems } from './items'

test.for([
  ['a, b ,,c\nd\r\n', false, ['a', 'b', 'c', 'd']],
  [' , ', false, []],
  ['a.example/1,2, b.example', true, ['https://a.example/1,2', 'https://b.example/']],
  ['not an address,', true, ['not an address']],
] as const)('%j, as addresses: %s', ([text, areUrls, items]) => {
  expect(splitItems(text, areUrls)).toEqual(items)
})
