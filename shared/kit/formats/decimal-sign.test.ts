import { expect, test } from 'vitest'
import { onComputerIn } from '../testing/on-computer-in'
import { withDecimalPoints } from './decimal-sign'

test.for([
  [
    ['1.204', '2.377', '912', 340],
    ['1,204', '2,377', '912', 340],
  ],
  [
    ['1.299,00 €', '999,00 €'],
    ['1,299.00 €', '999.00 €'],
  ],
  [
    ['1.084.831', '335.789'],
    ['1,084,831', '335,789'],
  ],
  [
    ['3,5', '1.204', 'n/a', null],
    ['3.5', '1,204', 'n/a', null],
  ],
  [
    ['0,125', '12.05.2024'],
    ['0.125', '12.05.2024'],
  ],
  [
    ['1.204', '2.377'],
    ['1.204', '2.377'],
  ],
  [
    ['1.204', '2', '3.5'],
    ['1.204', '2', '3.5'],
  ],
  [
    ['1,204', '912'],
    ['1,204', '912'],
  ],
  [
    ['12.500 Ft', '8.900 Ft'],
    ['12,500 Ft', '8,900 Ft'],
  ],
  [
    ['$1,200.50', '900'],
    ['$1,200.50', '900'],
  ],
  [
    ['1,5', '1.5'],
    ['1,5', '1.5'],
  ],
] as const)('%j reads %j', ([values, read]) => {
  expect(withDecimalPoints<unknown>(values)).toEqual(read)
})

test.for([
  ['fr-TN', '12.500 TND'],
  ['ar-LY', '12.500 د.ل'],
  ['en-US', '12,500 TND'],
] as const)('on a computer in %s, dinars are read as %s', ([language, inEnglish]) => {
  onComputerIn(language)
  expect(withDecimalPoints([inEnglish.replace('.', ',')])).toEqual([inEnglish])
})
