import { expect, test } from 'vitest'
import { categoryBandWidth, layOutCategoryLabels, tiltedLabelText, tiltedReach, wrapAxisLabel } from './category-labels'

test.for<[string, number, string[]]>([
  ['North Sea', 74, ['North Sea']],
  ['North Sea', 60, ['North', 'Sea']],
  ['one two six ten', 25, ['one', 'two', 'si…']],
  ['Wattenmeer', 40, ['Watte', 'nmeer']],
  ['', 60, []],
])('%j in %i px stands in the lines %j', ([label, band, lines]) => {
  expect(wrapAxisLabel(label, band)).toEqual(lines)
})

test.for<[string, string[], number, object]>([
  ['names with room', ['May', 'June'], 60, { tilted: false, step: 1, height: 24 }],
  ['a long word tilts all names', ['May', 'September'], 60, { tilted: true, step: 1 }],
  ['500 names', Array(500).fill('Harbour'), 1.1, { tilted: true, step: 17 }],
  ['names that just have room', Array(50).fill('Harbour'), 12, { tilted: true, step: 1 }],
  ['500 numbers', Array.from({ length: 500 }, (_, row) => String(row)), 1.1, { tilted: false, step: 20 }],
  ['nothing measured yet', ['May'], 0, { tilted: false }],
])('%s', ([, labels, band, layout]) => {
  expect(layOutCategoryLabels(labels, band)).toMatchObject(layout)
})

test('names of categories thinner than a pixel don’t lie on top of each other, either', () => {
  expect(layOutCategoryLabels(Array(500).fill('Harbour'), 1, 130)).toMatchObject({ tilted: true, step: 70 })
})

test('a tilted name is cut, and no band is thinner than a pixel', () => {
  expect(tiltedLabelText(' A name of twenty-four le ')).toBe('A name of twenty-fo…')
  expect(categoryBandWidth(600, 44, 5000)).toBe(1)
  expect(categoryBandWidth(0, 44, 5)).toBe(0)
})

test('a long name reaches further to the left than a short one, but no further than where it is cut', () => {
  expect(tiltedReach('Port')).toBeLessThan(tiltedReach('Port of Leixões'))
  expect(tiltedReach('x'.repeat(300))).toBe(tiltedReach('x'.repeat(20)))
})
