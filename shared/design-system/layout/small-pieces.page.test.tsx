import { ScoreRing, type ScoreRingProps } from '@quendal/design-system/score-ring'
import { Scrim } from '@quendal/design-system/scrim'
import { ScrollArea } from '@quendal/design-system/scroll-area'
import { ToggleGroup, ToggleGroupItem } from '@quendal/design-system/toggle'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

test.for<[Partial<ScoreRingProps>, string, string | undefined, boolean]>([
  [{ pct: 75 }, 'Score: 75 out of 100', '75%', false],
  [{ pct: 8, outOf: 10, suffix: '' }, 'Score: 8 out of 10', '8', false],
  [{ pct: null }, 'Score: not available', '—', false],
  [{ pct: 5, outOf: 0 }, 'Score: not available', '—', false],
  [{ pct: 92, label: 'Performance 92' }, 'Performance 92: 92 out of 100', '92%', false],
  [{ pct: 92, label: 'Top 920' }, 'Top 920: 92 out of 100', '92%', true],
  [{ pct: 92, label: 'Top 920', size: 95 }, 'Top 920: 92 out of 100', '92%', false],
])('the ring of %o is named %s', async ([props, name, value, hasCaption]) => {
  const { container } = await render(<ScoreRing pct={0} {...props} />)
  await expect.element(page.getByRole('img', { name, exact: true })).toBeVisible()
  const part = (mark: string) => container.querySelector(`[data-score-ring-${mark}]`)
  expect([part('value')?.textContent, part('caption') !== null]).toEqual([value, hasCaption])
})

test('a score beyond the whole fills the ring, and no more', async () => {
  const { container } = await render(<ScoreRing pct={150} />)
  expect(container.querySelectorAll('circle')[1]?.getAttribute('stroke-dashoffset')).toBe('0')
})

test('a scroll area is a tab stop only while it hides something', async () => {
  const draw = (lines: number) => (
    <ScrollArea className="h-20 w-40">
      <div style={{ height: lines * 20 }}>Text</div>
    </ScrollArea>
  )
  const { container, rerender } = await render(draw(10))
  const viewport = () => container.querySelector('[data-slot=scroll-area-viewport]')
  await expect.poll(() => viewport()?.getAttribute('tabindex')).toBe('0')
  await userEvent.keyboard('{Tab}')
  expect(document.activeElement).toBe(viewport())
  await rerender(draw(1))
  await expect.poll(() => viewport()?.hasAttribute('tabindex')).toBe(false)
})

test('a scrim that can be pressed has a name, but no tab stop', async () => {
  const onClick = vi.fn()
  await render(<Scrim dismissLabel="Close" onClick={onClick} />)
  await userEvent.keyboard('{Tab}')
  expect(document.activeElement).toBe(document.body)
  await page.getByRole('button', { name: 'Close' }).click()
  expect(onClick).toHaveBeenCalledTimes(1)
})

test('the size of a group wins over that of its items', async () => {
  await render(
    <ToggleGroup type="single" size="sm">
      <ToggleGroupItem value="a" size="lg">
        Left
      </ToggleGroupItem>
    </ToggleGroup>,
  )
  expect(page.getByRole('radio', { name: 'Left' }).element().clientHeight).toBe(32)
})
