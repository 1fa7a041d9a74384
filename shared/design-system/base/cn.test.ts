/*
 * Checks plain joining, merging that knows the design tokens, and one merger shared between module
 * copies.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { mergeClasses } from './class-merger'
import { cn, setClassMerger } from './cn'

// The merger sits in a global slot and outlives a test, so without this reset the plain join would
// depend on test order.
afterEach(() => setClassMerger(null))

test('without a merger classes are only joined', () => {
  expect(cn('h-9', false, null, '', ['px-4', { 'h-8': true, hidden: false }])).toBe('h-9 px-4 h-8')
})

// `text-title-2` is registered as a text size, so it replaces `text-sm` and leaves the colour
// `text-muted-foreground` alone.
test.for([
  ['h-9 px-4 h-8', 'px-4 h-8'],
  ['h-control h-9 size-icon size-control-xl', 'size-control-xl'],
  ['text-sm text-muted-foreground text-title-2', 'text-muted-foreground text-title-2'],
  ['text-body text-label-secondary text-tint', 'text-body text-tint'],
  ['shadow-sm shadow-control rounded-control rounded-md', 'shadow-control rounded-md'],
  ['max-w-lg max-w-form glyph-x glyph-check', 'max-w-form glyph-x glyph-check'],
])('%s merges to %s', ([classes, merged]) => {
  setClassMerger(mergeClasses)
  expect(cn(classes)).toBe(merged)
})

test('a second copy of the module uses the same merger', async () => {
  vi.resetModules()
  const copy = await import('./cn')
  setClassMerger(mergeClasses)
  expect([copy.cn === cn, copy.cn('h-9 h-8')]).toEqual([false, 'h-8'])
})
