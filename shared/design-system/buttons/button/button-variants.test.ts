import { expect, test } from 'vitest'
import { type ButtonLook, buttonVariants } from './button-variants'

const SIZING = /^(min-h|h|px|gap)-|^text-(xs|sm|base|2xl|\[)/

test.for<[ButtonLook, string]>([
  [{}, 'gap-2 h-9 px-4 text-sm'],
  [{ size: 'constructor', density: 'constructor', inset: '__proto__' }, 'gap-2 h-9 px-4 text-sm'],
  [{ size: null }, 'gap-2 text-sm'],
  [{ size: 'compact' }, 'gap-1.5 h-7 px-3 text-xs'],
  [{ size: 'lg', density: 'tight' }, 'gap-2 h-6 px-6 text-sm'],
  [{ size: 'tall', density: 'snug', inset: 'none' }, 'gap-2 h-8 px-0 text-sm'],
  [{ size: 'xl', textSize: 'meta', gap: 'xs' }, 'gap-1 h-12 px-8 text-[0.6875rem]'],
  [{ size: 'kiosk', textSize: 'sm' }, 'gap-3 min-h-20 px-10 text-2xl text-sm'],
])('%j is sized by %s', ([look, classes]) => {
  const sizing = buttonVariants(look)
    .split(' ')
    .filter((name) => SIZING.test(name))
  expect(sizing.sort().join(' ')).toBe(classes)
})

test('an unknown variant is the default one, and null is none', () => {
  expect(buttonVariants({ variant: 'toString' })).toBe(buttonVariants())
  expect(buttonVariants({ variant: null })).not.toContain('bg-')
})
