/*
 * Renders the loaders in a real browser and checks the outcome, not the class names: measured
 * boxes, computed colours, running animations, roles and text.
 */
import { expect, test, vi } from 'vitest'
import { page } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ShimmerText, ShowMoreRow, Skeleton, type SkeletonProps, SuspenseLoader, skeletonTone } from '.'

// Each row holds the props and the expected width and height in pixels. Width "md" is 56 px:
// without a shape it sticks out of the 50 px parent, but as a line it is held to 50. The last row
// uses names that plain objects inherit; they must count as unknown, which leaves full width and
// no height.
test.for<[SkeletonProps, number, number]>([
  [{}, 50, 0],
  [{ shape: 'line', height: 'xl' }, 50, 14],
  [{ shape: 'block' }, 50, 80],
  [{ shape: 'circle' }, 40, 40],
  [{ shape: 'circle', height: 'glyph' }, 16, 16],
  [{ shape: 'glyph', width: '1/2' }, 16, 16],
  [{ shape: 'line', width: '1/2' }, 25, 14],
  [{ shape: 'line', width: 'md' }, 50, 14],
  [{ width: 'md', height: 'rule' }, 56, 1],
  [{ shape: 'constructor', width: '__proto__', height: 'toString' }, 50, 0],
])('a skeleton %j in 50 px is %i by %i', async ([props, width, height]) => {
  const { container } = await render(<Skeleton {...props} />)
  container.style.width = '50px'
  const box = container.firstElementChild?.getBoundingClientRect()
  expect([box?.width, box?.height]).toEqual([width, height])
})

test('a chip tone paints its colour; a tone that is no word stays out of the style', async () => {
  const { container } = await render(<Skeleton tone="violet" tint="strong" animated={false} />)
  const skeleton = container.querySelector('[data-tone=violet]:not([data-motion], .orvek-pulse)') as Element
  expect(getComputedStyle(skeleton).backgroundColor).toBe('rgba(115, 53, 222, 0.4)')
  // This tone holds characters outside the allowed set, so the primary colour takes its place.
  // With fill false there is no background at all.
  expect(skeletonTone('x), url(a', { fill: false, ink: 'full' })).toEqual({ color: 'hsl(var(--primary) / 1)' })
})

test('shimmer text sweeps while it is in the page, unless less motion is asked for', async () => {
  // Must be mocked before rendering, because the preference is read when the element is attached.
  const motion = vi.spyOn(window, 'matchMedia').mockReturnValue({ matches: false } as MediaQueryList)
  const { container, unmount } = await render(<ShimmerText text="Reading" />)
  const [sweep] = container.getAnimations({ subtree: true })
  expect(sweep?.playState).toBe('running')
  await unmount()
  // Removing the element cancels its animation, and a cancelled one is idle.
  expect(sweep?.playState).toBe('idle')
  motion.mockReturnValue({ matches: true } as MediaQueryList)
  expect((await render(<ShimmerText text="Reading" />)).container.getAnimations({ subtree: true })).toEqual([])
})

test('loaders say what is waited for, and the show-more row how much there is', async () => {
  const onShowMore = vi.fn()
  const { container } = await render(
    <>
      <SuspenseLoader />
      <SuspenseLoader message="Orders" />
      <ShowMoreRow shown={1200} total={4800} onShowMore={onShowMore} />
      <ShowMoreRow shown={3} busy onShowMore={onShowMore} />
    </>,
  )
  await expect.element(page.getByRole('img', { name: 'Loading' })).toBeVisible()
  await expect.element(page.getByRole('status')).toHaveTextContent('Orders')
  await page.getByRole('button').first().click()
  await expect.element(page.getByRole('button').last()).toBeDisabled()
  // The first loader adds no text, since its name is only a label. The single empty argument list
  // shows one call, without the click event.
  expect([container.textContent, onShowMore.mock.calls]).toEqual([
    'Orders1,200 of 4,800Show more3 shownShow more',
    [[]],
  ])
})
