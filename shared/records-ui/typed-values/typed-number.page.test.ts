import { parseColumnNumbers } from '@quendal/rich-content/figures/table-chart'
import { expect, test } from 'vitest'
import { readTypedNumber } from './typed-number'

// The engine of the windows counts parts of some currencies, and names large numbers, otherwise than Node.
test('amounts are read in the windows as elsewhere', () => {
  const typed = ['12.500 Ft', 'Rp 12.500', 'R$ 3 mi', '$12.50'].map((text) => readTypedNumber(text))
  expect(typed).toEqual([12_500, 12_500, undefined, 12.5])
  expect(parseColumnNumbers(['$2.5 million', '₹1.2 crore', '₹85 lakh'])).toEqual([2.5e6, 1.2e7, 8.5e6])
})
