/*
 * Pins when a failed component read counts as refused: by its code, or by its words when no code
 * came.
 */
import { expect, test } from 'vitest'
import { KindComponentTablesError } from './errors'

test.for([
  ['42501', 'no', true],
  [null, 'Permission denied for table kind_component', true],
  [null, 'offline', false],
] as const)('a failed read with the code %s and the words “%s” was refused: %s', ([code, reason, refused]) => {
  expect(KindComponentTablesError.for(['chart'], code, reason).refused).toBe(refused)
})
