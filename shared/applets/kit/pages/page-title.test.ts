import { expect, test } from 'vitest'
import { pageTitleOf } from './page-title'

test.for([
  ['/', 'Home'],
  ['/orders/new-order/', 'New order'],
  ['/orders/:customerName', 'Customer name'],
] as const)('the page "%s" is called "%s"', ([path, title]) => expect(pageTitleOf(path)).toBe(title))
