// Content that is larger than its box: it is cut or scrolled, and stays within reach.

import { Badge, BadgeRow, ControlBadge, NativeTitleScope } from '@quendal/design-system/badge'
import { ScrollFade } from '@quendal/design-system/scroll-fade'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ChatClamp, ChatClampPolicy, type ChatClampProps, findVerticalScrollTraps } from '.'

const Tall = ({ height }: { height: number }) => <div style={{ height }} />
const state = () => document.querySelector('[data-chat-clamp]')?.getAttribute('data-clamp-state')
const shownHeight = () => document.querySelector('[data-chat-clamp]')?.clientHeight
const button = (name: string) => page.getByRole('button', { name })

test.for<[number, ChatClampProps, string, number]>([
  [385, {}, 'fits', 385],
  [386, {}, 'clamped', 384],
  [450, { foldAbove: 480 }, 'fits', 450],
  [500, { foldAbove: 480, toggleBelowText: true }, 'clamped', 384],
  [500, { chevronToggle: true, className: 'p-2' }, 'clamped', 400],
])('content that grows to %d px with %j: %s', async ([height, props, expected, shown]) => {
  const { rerender } = await render(
    <ChatClamp {...props}>
      <Tall height={10} />
    </ChatClamp>,
  )
  await rerender(
    <ChatClamp {...props}>
      <Tall height={height} />
    </ChatClamp>,
  )
  await expect.poll(() => [state(), shownHeight()]).toEqual([expected, shown])
})

test('the control keeps the keyboard and presses nothing around it; a policy unfolds', async () => {
  const cardPressed = vi.fn()
  const clamp = (unfold: boolean) => (
    <form onClick={cardPressed} onKeyDown={() => {}}>
      <ChatClampPolicy unfold={unfold}>
        <ChatClamp maxHeight={100}>
          <Tall height={300} />
        </ChatClamp>
      </ChatClampPolicy>
    </form>
  )
  const { rerender } = await render(clamp(false))
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(button('Show less')).toHaveFocus()
  await userEvent.keyboard('{Enter}')
  await expect.element(button('Show more')).toHaveFocus()
  expect(cardPressed).not.toHaveBeenCalled()
  await rerender(clamp(true))
  expect([state(), shownHeight(), page.getByRole('button').query()]).toEqual(['unfolded', 300, null])
})

test('the keyboard opens the clamp when it lands in the part that is cut off', async () => {
  await render(
    <ChatClamp maxHeight={150}>
      <a href="#top">Top</a>
      <Tall height={300} />
      <a href="#end">End</a>
    </ChatClamp>,
  )
  await userEvent.keyboard('{Tab}')
  expect(state()).toBe('clamped')
  await userEvent.keyboard('{Tab}')
  await expect.poll(state).toBe('open')
  expect(document.querySelector('[data-chat-clamp-viewport]')?.scrollTop).toBe(0)
})

test('a link to a place in the part that is cut off opens the clamp and leads there', async () => {
  await render(
    <>
      <a href="#note">Note</a>
      <ChatClamp maxHeight={150}>
        <Tall height={1500} />
        <p id="note">The note</p>
        <Tall height={1500} />
      </ChatClamp>
    </>,
  )
  await page.getByRole('link', { name: 'Note' }).click()
  await expect.poll(state).toBe('open')
  expect(document.querySelector('[data-chat-clamp-viewport]')?.scrollTop).toBe(0)
  await expect.element(page.getByText('The note')).toBeInViewport()
})

test('what must be seen opens the clamp once', async () => {
  await render(
    <ChatClamp maxHeight={150} revealSelector="mark">
      <Tall height={100} />
      <mark>Found</mark>
      <Tall height={100} />
    </ChatClamp>,
  )
  await button('Show less').click()
  await expect.element(button('Show more')).toBeVisible()
  expect(state()).toBe('clamped')
})

test('a scrolling box takes the keyboard only when it overflows and holds nothing to focus', async () => {
  const { container } = await render(
    <>
      <ScrollFade style={{ height: 40 }}>
        <Tall height={20} />
      </ScrollFade>
      <ScrollFade style={{ height: 40 }}>
        <a href="#top">Top</a>
        <Tall height={80} />
      </ScrollFade>
      <ScrollFade style={{ height: 40 }} moreBelow="More">
        <Tall height={80} />
      </ScrollFade>
    </>,
  )
  const boxes = [...container.querySelectorAll('[data-slot=scroll-fade]')]
  await expect.poll(() => boxes.map((box) => box.getAttribute('tabindex'))).toEqual([null, null, '0'])
  expect(findVerticalScrollTraps(container)).toEqual(boxes.slice(1))
  await expect.element(button('More')).toBeVisible()
  await userEvent.keyboard('{Tab}{Tab}{Tab}{Enter}')
  await expect.element(button('More')).not.toBeInTheDocument()
  expect(document.activeElement).toBe(boxes[2])
})

test('a badge is cut and offers its whole text, and a row shows only its first line', async () => {
  const long = 'x'.repeat(500)
  const { container } = await render(
    <>
      <Badge>{long}</Badge>
      <ControlBadge>{long}</ControlBadge>
      <Badge>
        <svg /> With an icon
      </Badge>
      <NativeTitleScope value>
        <Badge>Native {2}</Badge>
      </NativeTitleScope>
      <BadgeRow className="w-40">
        <Badge width="md">First</Badge>
        <Badge width="md">Second</Badge>
      </BadgeRow>
    </>,
  )
  const badges = [...container.querySelectorAll<HTMLElement>(':scope > span')]
  expect(badges.map(({ dataset, title }) => [dataset.orvekTitle, title])).toEqual([
    [long, ''],
    [long, ''],
    [undefined, ''],
    [undefined, 'Native 2'],
  ])
  expect(badges.slice(0, 2).map(({ offsetWidth }) => offsetWidth)).toEqual([256, 256])
  const rowBottom = container.lastElementChild?.getBoundingClientRect().bottom ?? 0
  expect(
    ['First', 'Second'].map((text) => page.getByText(text).element().getBoundingClientRect().top < rowBottom),
  ).toEqual([true, false])
})
