/*
 * Checks the rules behind the toolbar and the bottom bar with plain data, without rendering a
 * canvas. The cases cover which groups are drawn, what stays in a compact row, how width picks the
 * mode and where the bar stands.
 */
import { expect, test } from 'vitest'
import { bottomBarInsets } from './bottom-bar'
import { chooseToolbarMode, shownGroups, splitPinned } from './groups'
import type { ToolbarItem } from './toolbar'

const tool = (id: string, more: Partial<ToolbarItem> = {}): ToolbarItem => ({ id, label: id, onSelect() {}, ...more })
/**
 * With `rows` at 0 the menu still has a section, but one without rows, which counts as empty.
 */
const menu = (id: string, rows = 1): ToolbarItem =>
  tool(id, {
    kind: 'menu',
    sections: [
      { rows: Array.from({ length: rows }, () => ({ kind: 'action', id: 'row', label: 'Row', onSelect() {} })) },
    ],
  })

test('what is hidden or empty is not drawn, and exports become one menu', () => {
  // Group `a` loses its hidden tool and its empty menu, and so goes as a whole. In the last group,
  // `png` and `svg` fold into one menu that stands before `more`.
  const groups = shownGroups([
    { id: 'a', label: 'A', items: [tool('hidden', { hidden: true }), menu('empty', 0)] },
    { id: 'b', label: 'B', items: [tool('x', { pin: true }), tool('y')] },
    { id: 'export', label: 'Export', items: [tool('png'), menu('more'), tool('svg', { disabled: true, pin: true })] },
  ])
  expect(groups.map(({ id, items }) => [id, items.map((item) => item.id)])).toEqual([
    ['b', ['x', 'y']],
    ['export', ['export', 'more']],
  ])
  expect(groups[1]?.items[0]?.sections?.[0]?.rows).toMatchObject([{ id: 'png' }, { id: 'svg', disabled: true }])
  const { pinned, others } = splitPinned(groups)
  // `svg` is pinned, which pins the folded menu, so `export` stays beside `x`. `more` has no pin
  // and goes with `y`.
  expect([pinned, others].map((part) => part.map(({ items }) => items.map(({ id }) => id).join()).join(' '))).toEqual([
    'x export',
    'y more',
  ])
})

// Against widths of 400 and 200, one pixel less than needed moves to the next smaller form. A
// phone is compact even where all labels would fit.
test.for([
  [undefined, false, 'labels'],
  [400, false, 'labels'],
  [399, false, 'icons'],
  [199, false, 'compact'],
  [400, true, 'compact'],
] as const)('with %s px (phone: %s) the tools show as %s', ([available, phone, mode]) => {
  expect(chooseToolbarMode(available, { labels: 400, icons: 200 }, phone)).toBe(mode)
})

test('the bar stands between the corners, or above them', () => {
  const canvas = { x: 0, y: 0, width: 1000, height: 500 }
  const corners = [
    { x: 10, y: 440, width: 190, height: 50 },
    { x: 890, y: 340, width: 100, height: 150 },
  ]
  // The left corner ends at 200 and asks for 212, the right one begins at 890 and asks for 122.
  // With 212 on both sides 576 px remain: enough for 570, but not for 580.
  expect(bottomBarInsets(canvas, corners, 570)).toEqual({ left: 212, right: 212, bottom: 12 })
  // Above the corners, the taller one counts: it begins at 340, so 500 - 340 + 12 = 172.
  expect(bottomBarInsets(canvas, corners, 580)).toEqual({ left: 12, right: 12, bottom: 172 })
})
