import '@quendal/design-system/styles.css'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { type ChartPoint, Drawing, type DrawingProps, knownColor } from '.'

const point = (label: string, values: Record<string, number>): ChartPoint => ({ label, groups: {}, values, n: 1 })
const POINTS = [
  point('May', { 'orders.all': 10, paid: 4 }),
  point('May', { 'orders.all': Number.NaN, paid: 6 }),
  point('June', { 'orders.all': 5, paid: 2 }),
]

async function draw(props: Partial<DrawingProps> = {}) {
  const onDrill = vi.fn()
  const { container } = await render(
    <div style={{ width: 400 }}>
      <Drawing
        kind="column"
        label="Orders"
        points={POINTS}
        series={['orders.all', 'paid']}
        config={{ 'orders.all': { label: 'Orders', color: 'url(https://elsewhere.example) var(--none, red)' } }}
        height={220}
        onDrill={onDrill}
        {...props}
      />
    </div>,
  )
  const opened = () => onDrill.mock.calls.map(([opened]) => POINTS.indexOf(opened))
  return { container, opened }
}

test('Enter opens what the arrow keys have reached, and a press the category that it falls on', async () => {
  const { container, opened } = await draw()
  const surface = container.querySelector<SVGSVGElement>('.recharts-surface') as SVGSVGElement
  surface.focus()
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{Enter}')
  expect(opened()).toEqual([2])
  // The second May has no column, so this falls on nothing but its band.
  await userEvent.click(surface)
  expect(opened()).toEqual([2, 1])
  await expect.element(page.getByText('not measured').first()).toBeVisible()
})

test('the legend hides and shows series, and screen readers get every value', async () => {
  const { container } = await draw({ legend: 'bottom' })
  const bars = () => container.querySelectorAll('.recharts-bar-rectangle path').length
  expect(bars()).toBe(5)
  const item = page.getByRole('button', { name: 'Orders 15' })
  await expect.element(item).toHaveAttribute('title', 'Hide Orders (15)')
  await item.click()
  await expect.element(item).toHaveAttribute('aria-pressed', 'false')
  expect(bars()).toBe(3)
  await expect.element(page.getByRole('table')).toHaveTextContent('OrdersOrderspaidMay104Maynot measured6June52')
})

test.for([
  ['bar', 3],
  ['stacked', 5],
] as const)('%s: %d bars', async ([kind, count]) => {
  const { container } = await draw({ kind, ...(kind === 'bar' && { series: ['paid'], legend: 'none' }) })
  expect(container.querySelectorAll('.recharts-bar-rectangle path')).toHaveLength(count)
})

test('a part of a stack opens by itself', async () => {
  const onDrill = vi.fn()
  const { container } = await draw({ kind: 'stacked', onDrill })
  const parts = container.querySelectorAll('.recharts-bar-rectangle path')
  await userEvent.click([...parts].at(-1) as Element)
  expect(onDrill).toHaveBeenCalledExactlyOnceWith(POINTS[2], 'paid')
})

test('a donut is drawn at once, with its number in the middle', async () => {
  const { container } = await draw({ kind: 'donut', series: ['paid'], center: 12, dataLabels: 'value' })
  expect(container.querySelectorAll('.recharts-pie-sector')).toHaveLength(3)
  await expect.element(page.getByText('12', { exact: true })).toBeVisible()
})

test('only colours count as colours', () => {
  const given = [
    'teal',
    '#6366F1',
    'hsl(var(--chart-1))',
    'var(--x)',
    'red; --a: b',
    'url(x) var(--y, red)',
    'v\\61r(--x)',
    5,
  ]
  expect(given.map(knownColor)).toEqual([...given.slice(0, 4), undefined, undefined, undefined, undefined])
})
