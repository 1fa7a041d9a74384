/*
 * Draws 500 tap buttons in a browser and counts what they cost: listeners, style reads, observers,
 * redraws and loads of tooltip code. The steps build on each other, from the first draw through
 * one press to three hovers, so their order matters.
 */
import { pretendMouse } from '@quendal/design-system/input-mode/testing/pretend-pointer'
import { benchmark } from '@quendal/testing/benchmark'
import { Profiler } from 'react'
import { expect, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { TapTargetButtonTransparent } from '.'

const NAMES = Array.from({ length: 500 }, (_, index) => `Button ${index}`)

const fetched = (file: string) =>
  performance.getEntriesByType('resource').filter(({ name }) => name.includes(file)).length

benchmark('500 tap buttons', async (row) => {
  pretendMouse()
  // Entries from before would otherwise count as loads by these buttons.
  performance.clearResourceTimings()
  // The page's own listeners come with the root.
  const { container, rerender } = await render(null)
  // The spies still call the real methods, and `calls` goes on filling after this line.
  const listeners = vi.spyOn(EventTarget.prototype, 'addEventListener').mock.calls
  const styleReads = vi.spyOn(window, 'getComputedStyle').mock.calls
  const observers = vi.spyOn(MutationObserver.prototype, 'observe').mock.calls
  const redrawn = new Set<string>()
  await rerender(
    NAMES.map((name) => (
      <Profiler key={name} id={name} onRender={(id) => redrawn.add(id)}>
        <TapTargetButtonTransparent ariaLabel={name} icon="*" onClick={async () => {}} />
      </Profiler>
    )),
  )
  row('listeners of their own', listeners.length, 0)
  row('style reads and observers while the guard is off', styleReads.length + observers.length, 0)
  row('loads of tooltip code before an approach', fetched('tooltip-body'), 0)

  // The first draw has put all 500 names in the set. It holds names, so a button that redraws
  // twice counts once.
  redrawn.clear()
  container.querySelector('button')?.click()
  await expect.poll(() => container.querySelector('[data-action-glyph]')).not.toBeNull()
  row('buttons redrawn by one press', redrawn.size, 1)

  for (const name of NAMES.slice(100, 103)) {
    await page.getByRole('button', { name, exact: true }).hover()
    await expect.element(page.getByRole('tooltip', { name })).toBeInTheDocument()
  }
  // Three different buttons were hovered, yet the file is fetched once.
  row('loads of tooltip code after three approaches', fetched('tooltip-body'), 1)
})
