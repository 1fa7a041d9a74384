import { expect, test } from 'vitest'
import { mergeRefs } from './merge-refs'

test('every reference gets the value, and loses it by its own clean-up or by null', () => {
  const heard: unknown[] = []
  const box = { current: null as string | null }
  const plain = (value: string | null) => void heard.push(['plain', value])
  const withCleanUp = (value: string | null) => {
    heard.push(['with clean-up', value])
    return () => void heard.push('cleaned up')
  }
  const detach = mergeRefs(box, undefined, plain, null, withCleanUp)('element')
  expect(box.current).toBe('element')
  detach?.()
  expect(box.current).toBeNull()
  expect(heard).toEqual([['plain', 'element'], ['with clean-up', 'element'], ['plain', null], 'cleaned up'])
})
