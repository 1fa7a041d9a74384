/*
 * Pins how header classes are split: room for a floating button (`pr-10`, `sm:pr-12`) is dropped
 * while `pr-4` stays, and neither columns nor grids count as horizontal.
 */
import { expect, test } from 'vitest'
import { splitHeaderClasses } from './header-classes'

test.for([
  [
    'flex flex-col gap-2 border-b pr-10 sm:text-left text-sm',
    'flex flex-col gap-2 sm:text-left',
    'border-b text-sm',
    false,
  ],
  ['flex flex-row items-center pr-4 shrink-0', 'flex flex-row items-center', 'pr-4 shrink-0', true],
  ['grid grid-cols-2 sm:pr-12', 'grid grid-cols-2', '', false],
] as const)('%s', ([classes, body, row, isHorizontal]) => {
  expect(splitHeaderClasses(classes)).toEqual({ body, row, isHorizontal })
})
