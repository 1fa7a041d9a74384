/*
 * Checks that types of one feature share a component, and that unknown or empty types get no glyph
 * at all.
 */
import { expect, test } from 'vitest'
import { recordTypeGlyph } from './record-type-glyph'

test('types of one feature area share one component', () => {
  expect(recordTypeGlyph('fc_card')).toBe(recordTypeGlyph('fc_set'))
  expect(['task', 'tag', 'constructor', ''].map((type) => recordTypeGlyph(type)?.displayName)).toEqual([
    'FeatureLineGlyph(tasks)',
    'RecordTypeGlyph(tag)',
    undefined,
    undefined,
  ])
})
