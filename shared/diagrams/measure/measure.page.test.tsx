/*
 * Renders small drawings in a browser and measures them there, because the boxes, computed styles
 * and screen matrices that `measure` reads come from real layout. One crowded drawing provokes
 * several findings at once. Two others hold cases that look like overlaps and must not be
 * reported, and the last test goes through the button that people press.
 */
import { expect, test } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import InspectButton from '../inspect'
import { measure } from '.'

const Drawing = () => (
  <svg
    role="img"
    aria-label="A crowded drawing"
    viewBox="0 0 400 200"
    width={400}
    height={200}
    style={{ background: 'white' }}
  >
    <text id="one" x={10} y={40} fontSize={14}>
      Harbour
    </text>
    <text id="two" x={30} y={42} fontSize={14} fill="#eee">
      Market
    </text>
    <text id="far" x={380} y={100} fontSize={6}>
      Lighthouse
    </text>
    <path markerEnd="url(#none)" d="M0 120 L200 180" />
    <path markerEnd="url(#none)" d="M0 180 L200 120" />
  </svg>
)

test('what lies on each other, leaves the drawing or is too pale is found', async () => {
  const { container } = await render(<Drawing />)
  const svg = container.querySelector('svg')
  const found = svg && measure(svg)
  // The baselines are 2 pixels apart and the second text starts at x 30, within the first word.
  expect(found?.overlaps).toEqual([['one', 'two']])
  expect(found?.outOfBounds).toEqual(['far'])
  // The paths meet at (100, 150), and their ends lie 60 pixels apart, too far to count as lines of
  // one box.
  expect(found?.crossings).toHaveLength(1)
  // `#eee` on white gives a ratio of about 1.16, while the two black texts reach about 21.
  expect(found?.contrast.filter(({ ratio }) => ratio < 4.5).map(({ id }) => id)).toEqual(['two'])
  // The view box is as large as the svg, so the scale is 1 and the font sizes come out unchanged.
  expect(found?.text.map(({ px }) => px)).toEqual([14, 14, 6])
})

test('the lines of one text do not lie on each other', async () => {
  const { container } = await render(
    <svg role="img" aria-label="Two lines" viewBox="0 0 400 200" width={400} height={200}>
      <text id="both" y={40}>
        <tspan x={10}>Harbour</tspan>
        <tspan x={10} dy={18}>
          and market
        </tspan>
      </text>
    </svg>,
  )
  const svg = container.querySelector('svg')
  const found = svg && measure(svg)
  // Both tspans hold letters, but one holder is kept for each `text`, so there is no second box to
  // overlap with.
  expect([found?.overlaps, found?.text.length]).toEqual([[], 1])
})

test('a small text close below large letters does not lie on them', async () => {
  const { container } = await render(
    <svg role="img" aria-label="A number below its name" viewBox="0 0 400 200" width={400} height={200}>
      <text id="name" x={10} y={60} fontSize={40}>
        Sales
      </text>
      <text id="number" x={10} y={80} fontSize={16}>
        700
      </text>
    </svg>,
  )
  const svg = container.querySelector('svg')
  // The boxes may share 0.15 × (40 + 16) = 8.4 pixels of height before they count as overlapping.
  expect(svg && measure(svg).overlaps).toEqual([])
})

test('an inspection says how much it found, or why there is none', async () => {
  const { container, rerender } = await render(<InspectButton target={() => null} measure={measure} />)
  await page.getByRole('button', { name: 'Inspect' }).click()
  await expect.element(page.getByRole('alert')).toHaveTextContent('There is nothing on screen to inspect yet.')
  await rerender(
    <>
      <div data-testid="surface">
        <Drawing />
      </div>
      <InspectButton target={() => container.querySelector('[data-testid=surface]')} measure={measure} />
    </>,
  )
  await page.getByRole('button', { name: 'Inspect' }).click()
  await expect.element(page.getByText('4 measured')).toBeVisible()
  await expect.element(page.getByRole('button', { name: 'Copy for AI' })).toBeVisible()
})
