/*
 * Runs the drawings in a real browser, since presses, focus, selection, layout and computed
 * colours can't be judged without one. Most tests go through one helper that renders a chart 400
 * pixels wide and translates the opened points back into their places. The shared points hold the
 * awkward cases: two categories of the same name, a value that is not a number and a series key
 * with a dot. Expected counts of bars follow from those points, so a change to them changes many
 * tests.
 */
import '@quendal/design-system/styles.css'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ChartContainer, type ChartPoint, Drawing, type DrawingProps, knownColor } from '.'

const point = (label: string, values: Record<string, number>): ChartPoint => ({ label, groups: {}, values, n: 1 })
/**
 * Two series over three points make six values, one of them NaN, which leaves five bars: two for
 * orders and three for paid.
 */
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
  // Compared by identity, so the two points named May give 0 and 1.
  const opened = () => onDrill.mock.calls.map(([opened]) => POINTS.indexOf(opened))
  return { container, opened }
}

test('Enter opens what the arrow keys have reached, and a press the category that it falls on', async () => {
  const { container, opened } = await draw()
  const surface = container.querySelector<SVGSVGElement>('.recharts-surface') as SVGSVGElement
  surface.focus()
  // The keys end on the third point, place 2. Its neighbours share a name, so a lookup by name
  // couldn't tell them apart.
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{Enter}')
  expect(opened()).toEqual([2])
  // The second May has no column, so this falls on nothing but its band.
  await userEvent.click(surface)
  expect(opened()).toEqual([2, 1])
  // The hidden table holds the same words, hence the first match.
  await expect.element(page.getByText('not measured').first()).toBeVisible()
})

test('whoever selects what stands around a chart takes along no table that nobody sees', async () => {
  const { container } = await draw()
  // The table has to exist before its absence from the selection proves anything.
  await expect.element(page.getByRole('table')).toBeInTheDocument()
  getSelection()?.selectAllChildren(container)
  expect(getSelection()?.toString()).not.toContain('not measured')
})

test.for(['line', 'scatter', 'donut'])('%s: Enter opens what the arrow keys have reached', async (kind) => {
  const { container, opened } = await draw({ kind })
  const surface = container.querySelector<SVGSVGElement>('.recharts-surface') as SVGSVGElement
  surface.focus()
  await userEvent.keyboard('{ArrowRight}{ArrowRight}{Enter}')
  expect(opened()).toEqual([2])
})

test('while a press still opens something, a second one opens nothing', async () => {
  // Held open by hand, so that the second click of the double click surely falls into the time of
  // opening.
  const opening = Promise.withResolvers<void>()
  const onDrill = vi.fn(() => opening.promise)
  const { container } = await draw({ onDrill })
  const surface = container.querySelector('.recharts-surface') as Element
  await userEvent.dblClick(surface)
  expect(onDrill).toHaveBeenCalledTimes(1)
  opening.resolve()
  await opening.promise
  // Once the promise is settled, the next press has to count again; a lock that stayed shut would
  // leave the count at one.
  await userEvent.click(surface)
  expect(onDrill).toHaveBeenCalledTimes(2)
})

test('the legend hides and shows series, and screen readers get every value', async () => {
  const { container } = await draw({ legend: 'bottom' })
  const bars = () => container.querySelectorAll('.recharts-bar-rectangle path').length
  expect(bars()).toBe(5)
  // The total is 10 + 5; the NaN adds nothing and doesn't spoil the sum.
  const item = page.getByRole('button', { name: 'Orders 15' })
  await expect.element(item).toHaveAttribute('title', 'Hide Orders (15)')
  await item.click()
  await expect.element(item).toHaveAttribute('aria-pressed', 'false')
  expect(bars()).toBe(3)
  // Orders is hidden by now, yet its 10 and 5 must still be in the table, with the missing value
  // put into words.
  await expect.element(page.getByRole('table')).toHaveTextContent('OrdersOrderspaidMay104Maynot measured6June52')
})

test('a series of zeros takes no room from the others, and a goal stands beside them', async () => {
  const points = [point('May', { paid: 4, late: 0, lost: 0 })]
  const series = ['paid', 'late', 'lost']
  const barBox = (container: Element) =>
    container.querySelector('.recharts-bar-rectangle path')?.getBoundingClientRect()
  // The lone series sets the measure: two series of zeros beside it must leave the bar exactly as
  // wide. The first chart stays in the page, so bars are looked up within their own container.
  const alone = await draw({ points, series: ['paid'] })
  const width = barBox(alone.container)?.width
  expect(width).toBeGreaterThan(0)
  const { container } = await draw({ points, series, goal: { value: 3, label: 'Goal' } })
  const bar = barBox(container)
  expect(bar?.width).toBe(width)
  expect(page.getByText('Goal', { exact: true }).element().getBoundingClientRect().left).toBeGreaterThan(
    bar?.right ?? 0,
  )
})

test('a legend of many lines makes the chart higher, and scrolls nowhere', async () => {
  const series = Array.from({ length: 20 }, (_, place) => `A series with number ${place}`)
  const { container } = await draw({ legend: 'bottom', series, points: [point('May', { [String(series[0])]: 1 })] })
  const scrolls = [...container.querySelectorAll('*')].filter((box) => getComputedStyle(box).overflowY === 'auto')
  expect(scrolls).toEqual([])
  // The height given is 220, and a legend of twenty entries mustn't eat up the plot.
  expect(container.querySelector('.recharts-surface')?.getBoundingClientRect().height).toBeGreaterThan(120)
})

test('a series may be called like a key of the library', async () => {
  // Keys get the prefix "k_" in the library's rows, so "a" becomes "k_a" there and "k_a" becomes
  // "k_k_a". Hiding one of them must leave the other's bar.
  const points = [point('May', { k_a: 1, a: 2 })]
  const { container } = await draw({ legend: 'bottom', points, series: ['k_a', 'a'] })
  await page.getByRole('button', { name: 'k_a 1' }).click()
  await expect.poll(() => container.querySelectorAll('.recharts-bar-rectangle path').length).toBe(1)
  await expect.element(page.getByRole('button', { name: 'a 2', exact: true })).toHaveAttribute('aria-pressed', 'true')
})

test.for([
  ['bar', 3],
  ['stacked', 5],
] as const)('%s: %d bars', async ([kind, count]) => {
  const { container } = await draw({ kind, ...(kind === 'bar' && { series: ['paid'], legend: 'none' }) })
  expect(container.querySelectorAll('.recharts-bar-rectangle path')).toHaveLength(count)
})

test('of a thousand groups only the names that have room are laid out, and nothing is drawn before its size is known', async () => {
  const points = Array.from({ length: 1000 }, (_, place) => point(`Group ${place}`, { paid: place + 1 }))
  const { container } = await draw({ points, series: ['paid'] })
  // A single series may have 1000 values, so this is the largest number that is drawn without
  // leaving out categories.
  expect(container.querySelectorAll('.recharts-bar-rectangle path')).toHaveLength(1000)
  const names = [...container.querySelectorAll('[data-records-chart-tick] title')].map((title) => title.textContent)
  // One name in 47 has room, which makes 22 names for the thousand groups.
  expect(names.slice(0, 2)).toEqual(['Group 0', 'Group 47'])
  expect(container.querySelectorAll('.recharts-cartesian-axis-tick').length).toBeLessThan(40)

  const drawn = vi.fn((_wide: number, _high: number) => null)
  await render(
    <div style={{ width: 300 }}>
      <ChartContainer config={{}} height={100}>
        {drawn}
      </ChartContainer>
    </div>,
  )
  // Repeated calls are fine, but a call with a width of 0 from before the measuring would add a
  // second entry to the set.
  expect(new Set(drawn.mock.calls.map(String))).toEqual(new Set(['300,100']))
})

test('names stay beside their bars on a page that reads from the right', async () => {
  document.documentElement.dir = 'rtl'
  // Registered at once, so a failing test doesn't leave the page reading from the right for the
  // next ones.
  onTestFinished(() => document.documentElement.removeAttribute('dir'))
  const { container } = await draw({ kind: 'bar', series: ['paid'] })
  const boxes = (selector: string) =>
    [...container.querySelectorAll(selector)].map((one) => one.getBoundingClientRect())
  const bars = Math.min(...boxes('.recharts-bar-rectangle path').map(({ left }) => left))
  expect(Math.max(...boxes('[data-records-chart-tick]').map(({ right }) => right))).toBeLessThan(bars)
})

test('a part of a stack opens by itself', async () => {
  const onDrill = vi.fn()
  const { container } = await draw({ kind: 'stacked', onDrill })
  const parts = container.querySelectorAll('.recharts-bar-rectangle path')
  // Series are drawn one after the other, so the last path is the part of "paid" in June.
  await userEvent.click([...parts].at(-1) as Element)
  // Exactly one call shows that the press on the part isn't also taken as a press on its whole
  // category.
  expect(onDrill).toHaveBeenCalledExactlyOnceWith(POINTS[2], 'paid')
})

test('a donut is drawn at once, with its number in the middle', async () => {
  const { container } = await draw({ kind: 'donut', series: ['paid'], center: 12, dataLabels: 'value' })
  expect(container.querySelectorAll('.recharts-pie-sector')).toHaveLength(3)
  await expect.element(page.getByText('12', { exact: true })).toBeVisible()
})

test.for(['column', 'bar', 'scatter'] as const)(
  'the numbers along a %s chart have a colour of the theme',
  async (kind) => {
    const { container } = await draw({ kind })
    const texts = [...container.querySelectorAll('.recharts-cartesian-axis-tick-labels text')]
    expect(texts.length).toBeGreaterThan(3)
    // The variable is changed after drawing, so a colour fixed at render time would fail here.
    container.style.setProperty('--muted-foreground', '0 100% 50%')
    expect(new Set(texts.map((text) => getComputedStyle(text).fill))).toEqual(new Set(['rgb(255, 0, 0)']))
  },
)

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
  // The first four pass. A semicolon, a url, an escaped letter and a number that is no text are
  // each refused.
  expect(given.map(knownColor)).toEqual([...given.slice(0, 4), undefined, undefined, undefined, undefined])
})
