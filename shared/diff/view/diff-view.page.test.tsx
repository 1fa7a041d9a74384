/*
 * Tests the diff view in a real browser, as scrolling, focus and selection need a laid out page.
 * Conditions that come true only some time after a click are polled, not checked once.
 */
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { DiffView } from '../react'

const LINES = Array.from({ length: 3000 }, (_, k) => `line ${k}`)
const OLD = LINES.join('\n')
/**
 * `with` returns a copy, so `LINES` stays as it is. The two changes are far apart, so going from
 * one to the other has to scroll.
 */
const NEW = LINES.with(10, 'line ten').with(2900, 'line last').join('\n')

const button = (name: string | RegExp) => page.getByRole('button', { name })
/**
 * True only if the row lies wholly within the body. A row that isn't drawn has no element and
 * counts as out of view.
 */
const isInView = (text: string) => {
  const body = document.querySelector('[data-diff-body]')?.getBoundingClientRect()
  const row = page.getByText(text, { exact: true }).query()?.getBoundingClientRect()
  return body !== undefined && row !== undefined && row.top >= body.top && row.bottom <= body.bottom
}

test('in a long text: go from change to change, and open a fold by the keyboard', async () => {
  const { container } = await render(
    <div style={{ height: 300 }}>
      <DiffView original={OLD} modified={NEW} />
    </div>,
  )
  expect(await accessibilityProblems(container)).toEqual([])
  await expect.element(page.getByText('~2')).toBeVisible()

  // All lines, of which only those near the view are drawn.
  await button('Toggle collapsing of unchanged lines').click()
  // With nothing folded there are at least 3000 rows, so fewer than 500 elements means that the
  // rest are left out.
  await expect.poll(() => container.querySelectorAll('[data-diff-row-type]').length).toBeLessThan(500)
  await button('Next change (2 total)').click()
  await expect.poll(() => isInView('line ten')).toBe(true)
  // Going back from the first change leads round to the last one.
  await button('Previous change').click()
  await expect.poll(() => isInView('line last')).toBe(true)

  await button('Toggle collapsing of unchanged lines').click()
  // The first change is at index 10. Of the ten lines before it, 0 to 6 are folded and three stay
  // as context.
  button('Expand 7 unchanged lines').element().focus()
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => document.activeElement?.textContent).toBe('1line 01line 0')
})

test('numbers and signs are not copied along', async () => {
  await render(<DiffView original={'one\ntwo'} modified={'one\nthree'} view="inline" clampHeight={300} />)
  const body = document.querySelector('[data-diff-body]')
  if (!body) throw new Error('There is no body.')
  getSelection()?.selectAllChildren(body)
  // The unchanged line comes once and the changed one in both versions, with no line number or
  // sign between them.
  expect(getSelection()?.toString().split(/\s+/)).toEqual(['one', 'two', 'three'])
})

// After the swap, the line that only one text has counts as removed, so `+1` turns into `-1`.
test('swapped sides swap their names and what was added', async () => {
  await render(<DiffView original="one" modified={'one\ntwo'} wrap originalLabel="Before" modifiedLabel="Now" />)
  await expect.element(page.getByText('+1')).toBeVisible()
  await button('Swap sides').click()
  await expect.element(page.getByRole('region', { name: 'Diff of Now and Before' })).toBeVisible()
  await expect.element(page.getByText('-1')).toBeVisible()
  // `wrap` is set by the caller here, and its button can't be used.
  await expect.element(button('Toggle word wrap')).toBeDisabled()
})
