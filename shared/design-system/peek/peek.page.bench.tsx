/*
 * Measures what 500 closed hover cards and one peek footer cost the page. The first benchmark
 * counts extra elements, measurements and size observers around one opening and closing of a card,
 * and the second counts how often the footer reads its computed style. Order matters in both: a
 * spy sees only calls made after it is installed, so each one is placed just before the work it
 * should count.
 */
import { pretendMouse } from '@quendal/design-system/input-mode/testing/pretend-pointer'
import { benchmark } from '@quendal/testing/benchmark'
import { expect, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { Peek, PeekCard, PeekFooter, PeekHoverCard } from '.'

/**
 * Each name serves as React key, trigger text and record id, so they must stay distinct.
 */
const NAMES = Array.from({ length: 500 }, (_, index) => `Name ${index}`)

/**
 * Size observers report after a frame's callbacks have run, so only the second frame is sure to
 * come after the reports of the first.
 */
async function twoFrames() {
  await new Promise(requestAnimationFrame)
  await new Promise(requestAnimationFrame)
}

benchmark('500 hover-card triggers', async (row) => {
  pretendMouse()
  // Installed before the render, so that measurements made while the triggers mount are counted as
  // well.
  const boxReads = vi.spyOn(Element.prototype, 'getBoundingClientRect').mock.calls
  const observed = vi.spyOn(ResizeObserver.prototype, 'observe').mock
  const disconnected = vi.spyOn(ResizeObserver.prototype, 'disconnect').mock
  const { container } = await render(
    <>
      <p className="text-end">Away</p>
      {NAMES.map((name) => (
        <PeekHoverCard key={name} trigger={<div className="w-20">{name}</div>}>
          <Peek
            record={{
              id: name,
              kind: 'Contact',
              title: 'Card',
              body: [{ fact: 'Fact' }],
              primary: { label: 'Write' },
              copyData: false,
            }}
          />
        </PeekHoverCard>
      ))}
    </>,
  )
  // Counts the whole body and not just the container, so a card drawn elsewhere in the page is
  // included.
  const elements = () => document.querySelectorAll('body *').length
  const atRest = elements()
  // Takes off the 500 trigger boxes and the one paragraph; what remains was added by closed cards.
  row('elements beside the triggers', container.querySelectorAll('*').length - NAMES.length - 1, 0)
  row('measurements before the first opens', boxReads.length + observed.calls.length, 0)

  // Without the exact match this would also find Name 50 to Name 59 and Name 500-like texts.
  await page.getByText('Name 5', { exact: true }).hover()
  await expect.element(page.getByRole('dialog')).toBeVisible()
  await page.getByText('Away').hover()
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument()
  row('elements left after it has closed', elements() - atRest, 0)
  // The contexts are the observers the methods were called on. As sets, an observer that watched
  // several elements counts once, and the difference holds those never disconnected.
  row('size observers left', new Set(observed.contexts).difference(new Set(disconnected.contexts)).size, 0)
})

benchmark('A peek footer', async (row) => {
  // Builds new objects for the footer on every call, so a redraw at the same width cannot pass as
  // unchanged by identity.
  const card = (width: number) => (
    <PeekCard style={{ width }}>
      <PeekFooter primary={{ label: 'Write' }} doors={[{ kind: 'peek' }, { kind: 'chat' }, { kind: 'edit' }]} />
    </PeekCard>
  )
  const { rerender } = await render(card(340))
  await twoFrames()
  // Placed after the first two frames, which leaves the footer's initial measurement out of the
  // count.
  const styleReads = vi.spyOn(window, 'getComputedStyle').mock.calls
  const measurements = () => styleReads.filter(([element]) => element.matches('[data-orvek-peek-footer]')).length
  for (let redraw = 0; redraw < 100; redraw++) await rerender(card(340))
  await twoFrames()
  row('measurements in 100 redraws', measurements(), 0)
  await rerender(card(180))
  await twoFrames()
  row('measurements for a change of width', measurements(), 1)
})
