/*
 * Checks the calculations behind the charts without a browser: number formats, the way from raw
 * rows to points and library rows, the layout of names, and the bounds on what is drawn. Most
 * expectations are exact results, so they also fix the rounding and the limits in use.
 */
import { expect, test } from 'vitest'
import { drawnCategories, drawnSlices } from './bounds'
import { formatAxisTick } from './numbers'
import { pieLabelPlacement, piePaddingAngle } from './pie-labels'
import { allValuesWhole, chartRowsOf, pointsFromRows, seriesTotals } from './points'
import { categoryTickLayout, labelVisibility, pointLabels, tickLayout, wrapTickLabel } from './tick-layout'

test('axis ticks are short', () => {
  // 999.95 rounds up to 1000 without a decimal or a "k", and -0.04 becomes 0 without a minus sign.
  const ticks = [12.34, 999.95, 500, 12345, -0.04, 'May', undefined, Number.NaN]
  expect(ticks.map(formatAxisTick)).toEqual(['12.3', '1000', '500', '12.3k', '0', 'May', '', 'NaN'])
})

test('rows become points, and points the rows of the library; names are never taken for something else', () => {
  // Parsed from text because "__proto__" in an object literal would set the prototype instead of
  // making a key. The blank and "1,200" aren't numbers and must be left out, not read as 0 or 1.
  const rows = JSON.parse('[{"year":"2024","a.b":"3","__proto__":5,"note":"1,200"},{"year":null,"a.b":" "}]')
  const points = pointsFromRows(rows, 'year', ['a.b', '__proto__', 'note', 'constructor'])
  expect(points.map(({ label, groups, values }) => [label, groups, Object.entries(values)])).toEqual([
    [
      '2024',
      { year: '2024' },
      [
        ['a.b', 3],
        ['__proto__', 5],
        ['year', 2024],
      ],
    ],
    ['', { year: null }, []],
  ])
  const chartRows = chartRowsOf(points, ['a.b', '__proto__', 'constructor'])
  expect(chartRows).toEqual([{ label: '2024', 'k_a.b': 3, k___proto__: 5 }, { label: '' }])
  // The label is 1.5 but is no value, so the row still counts as whole.
  expect(allValuesWhole([{ label: 1.5, k_a: 1 }])).toBe(true)
  // The "2" is text, so it adds nothing to the total of b.
  expect(seriesTotals({ series: [{ key: 'a' }, { key: 'b' }], data: [{ a: 1, b: '2' }, { a: 2.5 }] })).toEqual({
    a: 3.5,
    b: 0,
  })
})

test('category labels wrap, slant or are thinned out', () => {
  expect(tickLayout(20)).toEqual({ step: 2, chars: 6 })
  expect(categoryTickLayout(60, ['In May', 'In June'])).toEqual({ slant: false, step: 1, chars: 10, height: 40 })
  expect(categoryTickLayout(24.4, Array(10).fill('x'.repeat(30)))).toEqual({
    slant: true,
    step: 1,
    chars: 18,
    height: 75,
  })
  expect(wrapTickLabel('Orders of Northwind Traders from Lisbon', 9, 3)).toEqual(['Orders of', 'Northwind', 'Traders…'])
  expect(wrapTickLabel('Incomprehensible', 9)).toEqual(['Incompre…'])
  // Eleven characters and the ellipsis make 12 of 13. The next letter carries a tone mark and
  // would need two more, and the two mustn't be parted.
  expect(wrapTickLabel('ห้องพักริมแม่น้ำปิง', 13)).toEqual(['ห้องพักริมแ…'])
  expect(labelVisibility(['1,000', '20', '30', '4'], 80)).toEqual([true, false, true, false])
})

test('of labels that would cover each other the first stays', () => {
  const labels = [
    { x: 0, y: 50, text: '12' },
    { x: 10, y: 52, text: '13' },
    { x: 12, y: 90, text: '14' },
  ]
  expect(pointLabels(labels).map(({ text }) => text)).toEqual(['12', '14'])
})

test('of too many slices the smallest are one, and of too many categories some are drawn', () => {
  const values = Array.from({ length: 100 }, (_, place) => place)
  // Of 40 slices 39 are the largest values, 61 to 99; the last gathers 0 to 60, which is 1830.
  expect(drawnSlices(values)).toEqual({ own: values.slice(61), rest: (60 * 61) / 2 })
  expect(drawnSlices([1, 0, 2])).toEqual({ own: [0, 1, 2], rest: 0 })
  const days = Array.from({ length: 5000 }, (_, day) => day)
  const drawn = drawnCategories(days, 2)
  // Two series share 1000 values, so 500 of the days are drawn, the first and the last among them.
  expect([drawn.length, drawn[0], drawn.at(-1), drawnCategories([1, 2], 1)]).toEqual([500, 0, 4999, [1, 2]])
})

test('slices are labelled where there is room', () => {
  expect(pieLabelPlacement([50, 30, 15, 5])).toEqual(['inside', 'inside', 'inside', 'right'])
  // Without a positive total there are no shares, so no slice gets a label.
  expect(pieLabelPlacement([0, -5])).toEqual([undefined, undefined])
  expect([1, 24, 30].map(piePaddingAngle)).toEqual([0, 1, 6])
})
