import { expect, test } from 'vitest'
import { addressLine } from './address-line'

test.for([
  ['https://northwind.example/orders/7', 'https://northwind.example/orders/7'],
  ['https://eve.example/a/long/way/to/northwind.example/orders', 'eve.example/a/long/way/to...example/orders'],
  ['https://northwind.example@eve.example/7', 'eve.example/7'],
  [`https://northwind.example.${'a'.repeat(40)}.eve.example/7`, `...${'a'.repeat(28)}.eve.example`],
  ['mailto:ben@northwind.example', 'mailto:ben@northwind.example'],
] as const)('%s is shown as %s', ([address, line]) => expect(addressLine(address)).toBe(line))
