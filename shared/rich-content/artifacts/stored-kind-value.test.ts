/*
 * Checks that a text becomes a value only for a materializable kind; `study_plan`, kindless JSON
 * and the number stay unchanged.
 */
import { expect, test } from 'vitest'
import { storedKindValue } from './stored-kind-value'

test('a stored text is read as a value only where values of its kind are artifacts', () => {
  const texts = ['{"__kind":"visual_map"}', '{"__kind":"study_plan"}', '{"title":"Tides"}', 'quiz', 5]
  expect(texts.map(storedKindValue)).toEqual([{ __kind: 'visual_map' }, ...texts.slice(1)])
})
