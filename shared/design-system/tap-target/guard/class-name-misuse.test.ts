/*
 * Checks that layout classes are reported while the guard is on, and that nothing is while it is
 * off.
 */
import { afterEach, expect, test } from 'vitest'
import { classNameMisuse } from './class-name-misuse'
import { setGuardFlag } from './slots'

// Each case leaves the guard on. Without this reset, the next one would fail its first expectation
// wherever a class is misused.
afterEach(() => setGuardFlag(false))

test.for([
  ['text-primary hover:text-foreground placeholder-red', undefined],
  ['text-primary p-2', 'p-2'],
  ['md:hover:!-mt-1  size-[3px] hidden', 'md:hover:!-mt-1 size-[3px] hidden'],
  ['[&_svg]:text-red-500', '[&_svg]:text-red-500'],
] as const)('%s', ([className, misused]) => {
  expect(classNameMisuse(className)).toBeUndefined()
  setGuardFlag(true)
  expect(classNameMisuse(className)).toBe(misused && `className is the glyph color only — remove "${misused}"`)
})
