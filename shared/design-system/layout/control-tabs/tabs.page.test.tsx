/*
 * Runs the tab rows and the segmented control in a real browser, because focus, measured sizes and
 * scrolling are what is checked. One list of items feeds most tests, and a small stateful caller
 * holds the choice where a row has to turn into a select and back. The last test covers the Radix
 * parts, where the keyboard moves the choice.
 */
import { pressTo } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Tabs as TabsRoot } from '../tabs'
import { SegmentedControl, Tabs, TabsList, TabsTrigger } from '.'
import { type SegmentItem, segmentText } from './segment-item'

/**
 * Each item covers another case: a text with a count, an icon with a spoken name, status and
 * title, and an icon with no name at all. The data-own attribute lets a test count how often the
 * row is drawn.
 */
const BOXES: SegmentItem[] = [
  { value: 'inbox', label: 'Inbox', count: 3 },
  { value: 'sent', label: <i />, ariaLabel: 'Sent', status: { label: 'Late', tone: 'warning' }, title: 'Sent letters' },
  { value: 'old', label: <i />, dataAttrs: { 'data-own': 'old' } },
]

// The three results show the order of fallback: the label if it is a text, then ariaLabel, then
// the value.
test('an item has a text where there is only room for one', () => {
  expect(BOXES.map(segmentText)).toEqual(['Inbox', 'Sent', 'old'])
})

function Rows({ width, Row }: { width: number; Row: typeof Tabs | typeof SegmentedControl }) {
  const [value, onValueChange] = useState('inbox')
  return (
    <div style={{ width }}>
      <Row overflow="menu" aria-label="Boxes" data={BOXES} value={value} onValueChange={onValueChange} />
    </div>
  )
}

test.for([
  ['tabs', Tabs, 'tab', 'Inbox · 3'],
  ['a segmented control', SegmentedControl, 'button', 'Inbox'],
] as const)('%s without room turns into a select, and the keyboard goes along', async ([, Row, role, chosen]) => {
  const { rerender } = await render(<Rows Row={Row} width={600} />)
  await pressTo('{Tab}', page.getByRole(role, { name: /Inbox/ }))
  // A second copy of the row in the document, for instance one kept for measuring, would make this
  // 2.
  expect(document.querySelectorAll('[data-own]')).toHaveLength(1)
  await rerender(<Rows Row={Row} width={60} />)
  const select = page.getByRole('combobox', { name: 'Boxes' })
  await expect.element(select).toHaveFocus()
  await expect.element(select).toHaveTextContent(chosen)
  await rerender(<Rows Row={Row} width={600} />)
  await expect.element(page.getByRole(role, { name: /Inbox/ })).toHaveFocus()
})

test('a row scrolls in what room it has, and is never pressed flat', async () => {
  const { container } = await render(
    ['flex items-start', 'flex flex-col'].map((way) => (
      <div key={way} className={way} style={{ width: 100, height: 50 }}>
        <Tabs data={BOXES} value="inbox" />
        <div style={{ flex: 'none', width: 20, height: 50 }} />
      </div>
    )),
  )
  // Side by side, the neighbour keeps its 20 px and leaves 80 of the 100. Stacked, the row gets
  // all 100, and stays 32 high although 32 + 50 is more than the 50 px of the box.
  const boxes = [...container.querySelectorAll('[role=tablist]')].map((row) => row.getBoundingClientRect())
  expect(boxes.map(({ width, height }) => [width, height])).toEqual([
    [80, 32],
    [100, 32],
  ])
})

test('each look tells the style sheet what it needs', async () => {
  const row = { value: 'inbox', data: BOXES }
  const { container } = await render(
    <>
      <Tabs {...row} tone="info" />
      <Tabs {...row} variant="boxed" tone="info" />
      <Tabs {...row} variant="capsule" />
      <SegmentedControl {...row} statusDisplay="dot" size="sm" />
    </>,
  )
  // The fragment adds no element, so the children are the four rows in the order above. The tone
  // reaches the boxed row alone, though the underlined one was given it too.
  const [underlined, boxed, capsule, segments] = container.children
  expect(
    [underlined, boxed].map((tabs) => ['variant', 'rule', 'tone'].map((name) => tabs?.getAttribute(`data-${name}`))),
  ).toEqual([
    [null, null, null],
    ['boxed', 'none', 'info'],
  ])
  expect(capsule?.matches('[role=tablist].orvek-control-segmented:has([role=tab][data-state=on])')).toBe(true)
  expect(segments?.getAttribute('data-size')).toBe('sm')
  expect(segments?.querySelector('[title]')?.getAttribute('title')).toBe('Late · Sent letters')
})

test('on their own panels, tabs move with the arrow keys', async () => {
  await render(
    <TabsRoot defaultValue="a">
      <TabsList>
        <TabsTrigger value="a">Inbox</TabsTrigger>
        <TabsTrigger value="b" aria-label="Sent">
          <i />
        </TabsTrigger>
      </TabsList>
    </TabsRoot>,
  )
  await pressTo('{Tab}', page.getByRole('tab', { name: 'Inbox' }))
  await userEvent.keyboard('{ArrowRight}')
  // The arrow key both focuses and selects the second tab, as Radix activates a tab on focus by
  // default.
  const sent = page.getByRole('tab', { name: 'Sent' })
  await expect.element(sent).toHaveAttribute('aria-selected', 'true')
  await expect.element(sent).toHaveAttribute('data-icon-only', '')
})
