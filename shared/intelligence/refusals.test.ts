import { expect, test } from 'vitest'
import { RunRefused } from './refusals'

test('a refusal has details only when they were given', () => {
  expect('details' in new RunRefused('a', 'b')).toBe(false)
  expect(new RunRefused('a', 'b', null)).toMatchObject({ name: 'RunRefused', kind: 'a', message: 'b', details: null })
})
