import '@quendal/design-system/styles.css'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { KpiGrid, KpiTile, KpiValue } from '.'

const tile = (container: Element) => container.querySelector('[data-kpi-tile]')

test('a tile is a link or a button only while it has something to lead to', async () => {
  const onSelect = vi.fn()
  const failed = { status: 'error', onRetry: () => {} }
  const { container, rerender } = await render(<KpiTile label="Open" value={0} hint="of 9" href="#open" />)
  const link = page.getByRole('link', { name: 'Open 0' })
  await expect.element(link).toHaveAccessibleDescription('of 9')

  await rerender(<KpiTile label="Open" href="#open" goal={{ label: 'May', current: 1 }} />)
  expect([tile(container)?.textContent, tile(container)?.hasAttribute('data-kpi-tile-unset')]).toEqual(['Open—', true])
  await expect.element(link).not.toBeInTheDocument()

  await rerender(<KpiTile label="Open" onSelect={onSelect} selected title="All that is open." />)
  const button = page.getByRole('button', { name: 'Open —', exact: true })
  await expect.element(button).toHaveAttribute('aria-pressed', 'true')
  await button.click()
  await page.getByRole('button', { name: 'What Open means' }).click()
  await expect.element(page.getByText('All that is open.')).toBeVisible()
  expect(onSelect).toHaveBeenCalledTimes(1)

  await rerender(<KpiTile label="Open" value={0} read={failed} href="#open" onSelect={onSelect} />)
  expect(tile(container)?.textContent).toBe("OpenCouldn't loadTry again")
  expect(container.querySelectorAll('a, [aria-pressed]')).toHaveLength(0)
})

test('an older figure says that it is one', async () => {
  const { container } = await render(<KpiValue label="Open" value={3} read={{ status: 'error', hasData: true }} />)
  expect(container.querySelector('[role=img]')?.ariaLabel).toBe("Open 3 — last known value, couldn't refresh")
})

test.for([
  [5, 60, [5]],
  [5, 40, [3, 2]],
  [7, 50, [4, 3]],
  [4, 36, [2, 2]],
  [9, 33, [3, 3, 3]],
  [5, 8, [1, 1, 1, 1, 1]],
] as const)('%d tiles over %d rem stand as %j', async ([count, width, rows]) => {
  const tiles = Array.from({ length: count }, (_, index) => `Tile ${index}`).map((label) => (
    <KpiTile key={label} label={label} value={1} />
  ))
  const { container } = await render(
    <div style={{ width: `${width}rem` }}>
      <KpiGrid fill>{tiles}</KpiGrid>
    </div>,
  )
  const tops = [...container.querySelectorAll('[data-kpi-tile]')].map((one) => one.getBoundingClientRect().top)
  expect([...Map.groupBy(tops, (top) => top).values()].map(({ length }) => length)).toEqual(rows)
})
