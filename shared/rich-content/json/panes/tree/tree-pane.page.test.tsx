/*
 * Drives the JSON viewer's tree view in a browser, because focus, layout and the number of drawn
 * rows exist only there. The tests render `OrvekJson` with the tree as its first view, then find
 * rows and buttons by role and spoken name. Keys, clicks and typing go through the page, and the
 * results are read from ARIA attributes, element positions or spies.
 */
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { OrvekJson } from '../../viewer'

/**
 * The id has more digits than a JavaScript number can hold, so a row that shows it whole was drawn
 * from the text and not from a parsed value.
 */
const ORDER = '{"id": 90071992547409931234, "lines": [{"sku": "kale"}, {"sku": "chou"}], "open": {"a": 1}}'

const tree = () => page.getByRole('tree', { name: 'Order' })
const item = (name: string | RegExp) => page.getByRole('treeitem', { name, exact: true })
const button = (name: string) => page.getByRole('button', { name, exact: true })

test('by keyboard alone: walk the tree, open and close, copy a path', async () => {
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  const { container } = await render(<OrvekJson label="Order" text={ORDER} defaultView="tree" />)
  await expect.element(item('id: 90071992547409931234')).toBeVisible()
  expect(await accessibilityProblems(container)).toEqual([])

  // Focus stays on the tree itself, and `aria-activedescendant` names the current row. Two steps
  // down lead from the root past `id` to `lines`.
  tree().element().focus()
  await userEvent.keyboard('{ArrowDown}{ArrowDown}')
  const active = () => document.getElementById(tree().element().getAttribute('aria-activedescendant') ?? '')
  await expect.poll(() => active()?.ariaLabel).toBe('lines: 2 items')
  // Two levels are open at first, so `lines` is open already and this key goes to its first child.
  await userEvent.keyboard('{ArrowRight}')
  await expect.poll(() => active()?.ariaLabel).toBe('0: 1 key')
  await userEvent.keyboard('{Tab}{Tab}{Enter}')
  expect(copy.mock.calls).toEqual([['$.lines[0]']])
  // The first press goes from the closed item 0 up to `lines`, the second closes it.
  await userEvent.keyboard('{ArrowLeft}{ArrowLeft}')
  await expect.element(item('lines: 2 items')).toHaveAttribute('aria-expanded', 'false')
  expect(document.activeElement).toBe(tree().element())
})

test('a search shows what it finds, and stays while another view is shown', async () => {
  await render(<OrvekJson label="Order" text={ORDER} defaultView="tree" />)
  const field = page.getByRole('textbox', { name: 'Find key or value' })
  // One letter is too short to search for. `open` holds no k, so a search would have removed its
  // row.
  await field.fill('k')
  await expect.element(item('open: 1 key')).toBeVisible()
  await field.fill('KALE')
  await expect.element(page.getByText('1 match')).toBeVisible()
  expect(item('open: 1 key').query()).toBeNull()
  await button('Table').click()
  await button('Tree').click()
  // This row lies below the two open levels, so it can be seen only if the search outlived the
  // change of view.
  await expect.element(item('sku: kale')).toBeVisible()
  await field.fill('nowhere')
  await expect.element(page.getByText('No match')).toBeVisible()
})

test('of many members a page shows, and what is out of view is not drawn', async () => {
  const value = { list: Array.from({ length: 5000 }, (_, index) => index) }
  const { container } = await render(<OrvekJson label="Order" value={value} defaultView="tree" />)
  await expect.element(item('0: 0')).toBeVisible()
  tree().element().focus()
  await userEvent.keyboard('{End}')
  // 5,000 less the first 100 leaves 4,900. A press adds 500, which leaves 4,400.
  await button('Show more (4,900 left)').click()
  await expect.element(item('100: 100')).toBeVisible()
  await userEvent.keyboard('{End}')
  await expect.element(button('Show more (4,400 left)')).toBeVisible()
  // By now over 600 rows can be scrolled to, so a count below 80 shows that only those near the
  // view are in the page.
  expect(container.querySelectorAll('[role=treeitem]').length).toBeLessThan(80)
})

test('in a narrow window a value has the whole row, since hidden buttons keep no room', async () => {
  const text = JSON.stringify({ note: 'a long note '.repeat(20) })
  const { container } = await render(
    <div style={{ width: 300 }}>
      <OrvekJson label="Order" text={text} defaultView="tree" />
    </div>,
  )
  await expect.element(item(/^note: /)).toBeVisible()
  const right = (element: Element | null | undefined) => element?.getBoundingClientRect().right ?? 0
  const value = container.querySelector('[role=treeitem] [title^="a long note"]')
  // Were room kept for the copy buttons, the value would end much further from the row's end.
  expect(right(item(/^note: /).element()) - right(value)).toBeLessThan(12)
})

test('an owner hears which value was selected', async () => {
  const select = vi.fn()
  await render(
    <OrvekJson label="Order" text={ORDER} defaultView="tree" onSelectPath={select} selectedPath={['open']} />,
  )
  await expect.element(button('Select $.open')).toHaveAttribute('aria-pressed', 'true')
  await button('Select $.lines').click()
  expect(select.mock.calls).toEqual([[['lines'], [{ sku: 'kale' }, { sku: 'chou' }]]])
})
