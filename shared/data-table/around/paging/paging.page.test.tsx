/*
 * Runs the two paging hooks in a real browser, on boxes in which one element as tall as all rows
 * stands for them. List drives useScrollIntentPaging and shows its error; Held drives
 * useProgressiveRows and keeps the page size it asks for. A wheel event made by code scrolls
 * nothing, so the tests send the wish and the scroll apart, with turnWheel before scrollTo.
 */
import { useRef, useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { useProgressiveRows } from './use-progressive-rows'
import { type ScrollIntentPagingOptions, useScrollIntentPaging } from './use-scroll-intent-paging'

/**
 * The 50 rows that List has by default make 1000 px in a box of 200, so it scrolls to 800 at most.
 */
const ROW_PX = 20

/**
 * List spreads these after its defaults, so a test can replace an option of the hook.
 */
interface ListProps extends Partial<ScrollIntentPagingOptions> {
  height?: number
}

/** A box of rows that asks for more. */
function List({ rowCount = 50, height = 200, ...options }: ListProps) {
  const container = useRef<HTMLUListElement>(null)
  const paging = useScrollIntentPaging({
    container,
    queryKey: 'all',
    hasNextPage: true,
    loadNextPage: () => {},
    thresholdPx: 100,
    rowCount,
    ...options,
  })
  return (
    <>
      <ul ref={container} style={{ height, overflowY: 'auto' }}>
        <li style={{ height: rowCount * ROW_PX }} />
      </ul>
      <button type="button" onClick={paging.requestNextPage}>
        More
      </button>
      {paging.error instanceof Error && <p role="alert">{paging.error.message}</p>}
    </>
  )
}

const box = () => page.getByRole('list').element() as HTMLElement

const turnWheel = (deltaY: number) => box().dispatchEvent(new WheelEvent('wheel', { deltaY, bubbles: true }))

/** Scrolls by code, and waits until every listener has heard of it. */
async function scrollTo(top: number) {
  // Listens before the scroll is set, and while capturing, since the scroll event of an element
  // doesn't bubble. A position that is already reached fires no event, and the wait would never
  // end.
  const heard = new Promise((resolve) => document.addEventListener('scroll', resolve, { once: true, capture: true }))
  box().scrollTop = top
  await heard
  await new Promise(requestAnimationFrame)
}

test('a person who scrolls down to the end gets one page, and nothing else does', async () => {
  const loadNextPage = vi.fn()
  await render(<List loadNextPage={loadNextPage} />)
  // Ends at 800, the very bottom, but no gesture came before it.
  await scrollTo(10_000)
  expect(loadNextPage).not.toHaveBeenCalled()
  turnWheel(-10)
  await scrollTo(700)
  // The wish begins at 700 and the scroll goes up to 650, so it doesn't lead further down.
  turnWheel(10)
  await scrollTo(650)
  expect(loadNextPage).not.toHaveBeenCalled()
  // Two turns are one wish. 760 leaves 40 px below, within the threshold of 100, and the scroll to
  // 770 finds the wish used up.
  turnWheel(10)
  turnWheel(10)
  await scrollTo(760)
  expect(loadNextPage).toHaveBeenCalledOnce()
  await scrollTo(770)
  expect(loadNextPage).toHaveBeenCalledOnce()
})

test('where nothing can be scrolled, the wish alone loads a page', async () => {
  const loadNextPage = vi.fn()
  // Three rows take 60 px of 200, so no scroll can follow the wheel.
  await render(<List rowCount={3} loadNextPage={loadNextPage} />)
  turnWheel(10)
  await expect.poll(() => loadNextPage.mock.calls.length).toBe(1)
})

test('after a failure only a request by hand tries again', async () => {
  // Rejects with a string, while List shows the message of an Error only: the alert proves that
  // the hook wraps it.
  const loadNextPage = vi.fn(() => Promise.reject('Gone'))
  const { rerender } = await render(<List rowCount={3} loadNextPage={loadNextPage} />)
  turnWheel(10)
  await expect.element(page.getByRole('alert')).toHaveTextContent('Gone')
  // Must load nothing. The two calls counted below are the first wheel and the click.
  turnWheel(10)
  await page.getByRole('button', { name: 'More' }).click()
  await expect.poll(() => loadNextPage.mock.calls.length).toBe(2)
  await expect.element(page.getByRole('alert')).toBeVisible()
  await rerender(<List rowCount={3} loadNextPage={loadNextPage} queryKey="other" />)
  await expect.element(page.getByRole('alert')).not.toBeInTheDocument()
})

test('an empty table asks once for each question, also while the former one is never answered', async () => {
  // Never settles, so a hook that waited for the former answer would not ask the second question.
  const loadNextPage = vi.fn(() => new Promise(() => {}))
  const { rerender } = await render(<List rowCount={0} loadNextPage={loadNextPage} />)
  // Only the threshold changes. The question is the same and must not be asked again.
  await rerender(<List rowCount={0} loadNextPage={loadNextPage} thresholdPx={50} />)
  expect(loadNextPage).toHaveBeenCalledOnce()
  await rerender(<List rowCount={0} loadNextPage={loadNextPage} queryKey="other" />)
  expect(loadNextPage).toHaveBeenCalledTimes(2)
})

function Held({ height, onFill }: { height: number; onFill(size: number): void }) {
  const container = useRef<HTMLDivElement>(null)
  const [pageSize, setPageSize] = useState(25)
  useProgressiveRows({
    container,
    queryKey: 'all',
    hasMore: true,
    shownCount: pageSize,
    pageSize,
    // Shown rows follow the page size here, so they grow through onPageSizeChange alone.
    showMore() {},
    onPageSizeChange(size) {
      setPageSize(size)
      onFill(size)
    },
  })
  return (
    <div ref={container} style={{ height, overflowY: 'auto' }}>
      <div style={{ height: pageSize * ROW_PX }} />
    </div>
  )
}

test('a box twice as tall as a batch is filled once', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const onFill = vi.fn()
  // 25 rows take 500 of 1000 px, and 50 fill the box in one step.
  const { rerender } = await render(<Held height={50 * ROW_PX} onFill={onFill} />)
  await expect.poll(() => onFill.mock.calls).toEqual([[50]])
  await rerender(<Held height={60 * ROW_PX} onFill={onFill} />)
  await expect.poll(() => onFill.mock.calls).toEqual([[50], [60]])
  // Two fills, but one warning, which the spy keeps out of the log.
  expect(warn).toHaveBeenCalledOnce()
  warn.mockRestore()
})
