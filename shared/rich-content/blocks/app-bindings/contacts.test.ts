/*
 * Runs `canSaveAsContact` over a table of texts and expected answers. The telephone pattern needs
 * seven digits, so 12-34-56 with its six is refused.
 */
import { expect, test } from 'vitest'
import { canSaveAsContact } from './contacts'

test.for([
  ['Call 202 555 0143 after ten', true],
  ['+44 (0)20 7946 0958', true],
  ['12-34-56', false],
  ['Write to ada@northwind.example.', true],
  ['<ada@northwind.EXAMPLE>', true],
  ['ada@northwind', false],
  ['ada@northwind.e', false],
  ['ada @northwind.example', false],
  ['@northwind.example', false],
  ['one@two@three.example', true],
  ['', false],
] as const)('%j: %s', ([text, isContact]) => {
  expect(canSaveAsContact(text)).toBe(isContact)
})
