import { expect, test } from 'vitest'
import { foldNotices, groupNotices, noticeFingerprint } from '.'

test('groups stand where their key first came, and items without a key stay alone', () => {
  const groups = groupNotices(['a1', '-1', 'b1', 'a2', '-2'], ([key]) => (key === '-' ? null : key))
  expect(groups.map(({ item, members, count }) => [item, members, count])).toEqual([
    ['a2', ['a1', 'a2'], 2],
    ['-1', ['-1'], 1],
    ['b1', ['b1'], 1],
    ['-2', ['-2'], 1],
  ])
})

test('folding keeps the newest', () => {
  expect([foldNotices([1, 2, 3, 4, 5]), foldNotices([1, 2]), foldNotices([1], 0)]).toEqual([
    { shown: [3, 4, 5], folded: 2 },
    { shown: [1, 2], folded: 0 },
    { shown: [], folded: 1 },
  ])
})

test('a fingerprint is equal exactly for what reads the same, and an element equals only itself', () => {
  const element: Record<string, unknown> = Object.create(null)
  element.owner = element
  const looks = [['a', 'b'], ['ab'], ['a","b'], [element], [{ ...element }], ['1'], [Symbol('title')]]
  const prints = () => looks.map(([title, line]) => noticeFingerprint('info', title, line))
  expect(new Set([...prints(), ...prints()]).size).toBe(looks.length)
  expect(noticeFingerprint('info', 'a')).toBe(noticeFingerprint('info', 'a', ''))
})
