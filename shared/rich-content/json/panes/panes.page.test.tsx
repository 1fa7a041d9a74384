/*
 * Runs the table, diff, schema and tree views in a real browser and checks what a reader sees: row
 * text, order, counts and accessibility. Tests render either the whole viewer with a chosen view
 * or one component alone, and poll where the view settles late. The viewer's host is shared
 * between tests, so the one that gives it a schema check relies on the clean-up after each test to
 * take it away.
 */
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { afterEach, expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { OrvekJson } from '../viewer'
import { ComparedWithSaved } from '../viewer/context'
import { JsonDocument } from '../viewer/document'
import { jsonViewerHost, jsonViewerRevision } from '../viewer/host'
import { JsonTableView } from './json-table-view'
import { JsonTreeViewer } from './json-tree-viewer'

const button = (name: string) => page.getByRole('button', { name, exact: true })
const cells = (container: Element, column: number) =>
  [...container.querySelectorAll(`tbody tr > :nth-child(${column})`)].map((cell) => cell.textContent)

test('records are filtered, sorted as a whole and then shown page by page', async () => {
  // Only ids 250 to 339 have a name, so the first page of 200 holds none until the list is sorted.
  const records = Array.from({ length: 340 }, (_, id) => ({ id, name: id < 250 ? null : `ab${id}`, n: 9 - (id % 10) }))
  const { container } = await render(<OrvekJson label="People" value={records} defaultView="table" />)
  await expect.element(page.getByText('340 rows × 3 columns')).toBeVisible()
  expect(cells(container, 1)).toHaveLength(200)
  await button('Sort by name').click()
  // Column 1 holds positions and column 2 ids, so names are in column 3. Records without a name
  // come last, and ab250 can only lead if all 340 were sorted before the cut.
  await expect.poll(() => cells(container, 3).slice(0, 2)).toEqual(['ab250', 'ab251'])
  await page.getByRole('textbox', { name: 'Filter rows' }).fill('AB33')
  // Ten names hold the text, ab330 to ab339; case makes no difference.
  await expect.element(page.getByText('10 of 340 rows × 3 columns')).toBeVisible()
  expect(cells(container, 2)[0]).toBe('330')
  expect(await accessibilityProblems(container)).toEqual([])
})

test('the last row of a table can be scrolled above the scroll bar, which lies over its edge', async () => {
  const rows = Array.from({ length: 60 }, (_, id) => ({ id }))
  const { container } = await render(<JsonTableView rows={rows} columns={['id']} caption="60 rows" />)
  const last = container.querySelector('tbody tr:last-child')
  const scroller = container.querySelector('[tabindex="0"]')
  scroller?.scrollTo({ top: scroller.scrollHeight, behavior: 'instant' })
  // A missing element gives NaN, which fails the comparison instead of letting it pass unseen.
  const [row, edge] = [last, scroller].map((element) => element?.getBoundingClientRect().bottom ?? Number.NaN)
  expect(Number(edge) - Number(row)).toBeGreaterThanOrEqual(10)
})

test('what is saved is compared as it was written, to the last digit', async () => {
  // The numbers differ in their twentieth digit, beyond what a JavaScript number keeps, and a
  // plain object would also move the key "1" before "b".
  const saved = new ComparedWithSaved(new JsonDocument('{"b": 1.50, "1": 90071992547409931234}'))
  const text = '{"b": 1.50, "1": 90071992547409931235}'
  const { container } = await render(<OrvekJson text={text} compareTo={saved} defaultView="diff" />)
  await expect.element(page.getByText('Saved → Draft')).toBeVisible()
  const changed = () => [...container.querySelectorAll('td > del, td > ins')].map(({ textContent }) => textContent)
  await expect.poll(changed).toEqual(['  "1": 90071992547409931234', '  "1": 90071992547409931235'])
  expect(container.querySelectorAll('[data-diff-row-type=unchanged]').length).toBe(3)
})

const SCHEMA = {
  type: 'object',
  required: ['a'],
  properties: { a: { type: 'object', properties: { b: { const: 5 } } } },
}

// The host outlives each test; the bump makes components that follow its revision read it again.
afterEach(() => {
  delete (jsonViewerHost() as { checkOutputSchema?: unknown }).checkOutputSchema
  jsonViewerRevision.bump()
})

test('a schema shows its fields, and what the providers say of it', async () => {
  const check = vi.fn(async () => ({
    findings: [{ provider: 'openai', severity: 'error', path: '#/a', message: 'Name every field' }],
  }))
  Object.assign(jsonViewerHost(), { checkOutputSchema: check })
  const { container } = await render(<OrvekJson label="Schema" value={SCHEMA} defaultView="schema" />)
  await expect.element(page.getByText('Not valid for OpenAI')).toBeVisible()
  await expect.element(page.getByText('Name every field')).toBeVisible()
  expect(check.mock.calls).toEqual([[SCHEMA]])
  expect(cells(container, 1)).toEqual(['a', 'b'])
  await button('Collapse all').click()
  await expect.poll(() => cells(container, 1)).toEqual(['a'])
  await button('Expand all').click()
  // Column 5 holds the values; a has none, and the constant of b shows as '= 5'.
  await expect.poll(() => cells(container, 5)).toEqual(['', '= 5'])
  expect(await accessibilityProblems(container)).toEqual([])
})

test('a table by itself sorts in three steps and opens nested values', async () => {
  const rows = [{ a: 10 }, { a: 9, b: { c: 'deep' } }, { b: null }]
  const { container } = await render(<JsonTableView rows={rows} columns={['a', 'b']} caption="3 rows" />)
  const column = () => cells(container, 2)
  const orders = [column()]
  for (let press = 0; press < 3; press++) {
    await button('a').click()
    orders.push(column())
  }
  // Upward, the missing value comes first and 9 before 10, which a comparison of text would turn
  // round. Downward reads the same as the order the rows were given in, so the last two steps look
  // alike.
  expect(orders).toEqual([
    ['10', '9', '—'],
    ['—', '9', '10'],
    ['10', '9', '—'],
    ['10', '9', '—'],
  ])
  await button('Object(1)').click()
  await expect.element(page.getByText('"deep"')).toBeVisible()
  const filter = page.getByRole('textbox', { name: 'Filter rows' })
  await filter.fill('DEEP')
  // The filter also looks inside nested values, and the cell opened before stays open.
  await expect.poll(column).toEqual(['9'])
  await expect.element(page.getByText('"deep"')).toBeVisible()
  await filter.fill('nowhere')
  await expect.element(page.getByText('No rows match the filter.')).toBeVisible()
  expect(await accessibilityProblems(container)).toEqual([])
})

test('a tree by itself opens two levels, and copies the whole value', async () => {
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  const value = { list: [{ a: 1, b: 2, c: 3, d: 4 }], self: undefined as unknown }
  // The value contains itself, which JSON.stringify would refuse; the copy has null in that place.
  value.self = value
  const { container } = await render(<JsonTreeViewer data={value} />)
  await expect.element(page.getByText('{a, b, c, ...}')).toBeVisible()
  // The root and the list are open; the record inside is closed and shows three of its four keys.
  expect(page.getByText('"a":').query()).toBeNull()
  await page.getByText('{a, b, c, ...}').click()
  await expect.element(page.getByText('"a":')).toBeVisible()
  expect(await accessibilityProblems(container)).toEqual([])
  await button('Copy JSON').click()
  await expect.element(button('Copied')).toBeVisible()
  expect(JSON.parse(copy.mock.lastCall?.[0] ?? '')).toEqual({ list: [{ a: 1, b: 2, c: 3, d: 4 }], self: null })
})
