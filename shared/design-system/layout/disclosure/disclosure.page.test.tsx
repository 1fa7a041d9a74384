/*
 * Checks in a browser what the header draws for edge values, and how the mark of a tree row
 * handles clicks, focus and depth.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { DisclosureHeader, TreeDisclosure, treeIndentStyle } from '.'

test('a header shows what it was given, and 0 is something', async () => {
  const { container } = await render(
    <>
      <DisclosureHeader open title="Orders" meta={0} size="sm" />
      <DisclosureHeader open={false} title="Notes" meta={false} chevron="none" variant="section" size="sm" />
    </>,
  )
  const [orders, notes] = container.children
  expect([orders?.textContent, notes?.textContent]).toEqual(['Orders0', 'Notes'])
  expect(orders?.matches('[data-open][data-size=sm][aria-expanded=true]:has(svg)')).toBe(true)
  // The size was passed here as well, but a section drops it.
  expect(notes?.matches('[data-chevron=none][aria-expanded=false]:not([data-size], :has(svg))')).toBe(true)
})

test('the mark of a tree row opens it without pressing the row', async () => {
  const [onToggle, onRow] = [vi.fn(), vi.fn()]
  await render(
    // biome-ignore lint/a11y: it stands for the row of a tree.
    <div onClick={onRow}>
      <TreeDisclosure expandable expanded={false} label="Settings" onToggle={onToggle} />
      <TreeDisclosure expandable expanded label="Hidden" focusable={false} onToggle={onToggle} />
      <TreeDisclosure expandable={false} />
    </div>,
  )
  await page.getByRole('button', { name: 'Expand Settings' }).click()
  // One toggle and no row click: the mark stops the event before it reaches the div.
  expect([onToggle.mock.calls.length, onRow.mock.calls.length]).toEqual([1, 0])
  // Three marks are drawn, yet one counts as a button: the second is aria-hidden, and the third is
  // a span.
  expect(page.getByRole('button').elements()).toHaveLength(1)
  // The inset is 4 + 16 × depth, so depth 3 gives 52, and a negative depth counts as 0.
  expect([-2, 0, 3].map((depth) => treeIndentStyle(depth).paddingInlineStart)).toEqual([4, 4, 52])
})
