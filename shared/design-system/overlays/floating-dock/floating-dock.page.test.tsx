/*
 * Tries the dock in a real browser in both its forms: the wide row that swells under the pointer,
 * and the phone's menu behind a button. The second test narrows the page before it draws, since
 * the page's width alone decides which form is seen.
 */
import { boxOf, button, click, named, pressTo, sendPointer } from '@quendal/design-system/layers/testing/hands'
import { expect, test } from 'vitest'
import { userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { resizePage } from '../../../../tools/testing/page-size'
import { FloatingDock } from '.'

/**
 * Links to fragments change only the hash, so following one does not leave the test's page.
 */
const ITEMS = ['Orders', 'People'].map((label) => ({ href: `#${label}`, label, icon: <svg aria-hidden /> }))

test('items swell under the pointer, and the nearest says its name', async () => {
  await render(<FloatingDock items={ITEMS} className="mt-20" />)
  const orders = named('link', 'Orders')
  const width = () => boxOf(orders).width
  const shown = () => [...document.querySelectorAll('[data-shown]')].map(({ textContent }) => textContent)
  const { left, top } = boxOf(orders)
  // 20px into a circle of 40px is its centre, so the distance is 0 and the width grows to 40 × 2 =
  // 80. The next centre is more than 20px away, and its name stays hidden.
  sendPointer(orders, 'pointermove', { clientX: left + 20, clientY: top + 20 })
  await expect.poll(width).toBe(80)
  expect(shown()).toEqual(['Orders'])
  // React makes its `onPointerLeave` out of `pointerout`, with the related target telling it that
  // the pointer has left the row.
  sendPointer(orders, 'pointerout', { relatedTarget: document.body })
  await expect.poll(width).toBe(40)
  expect(shown()).toEqual([])
})

test('on a phone the links are a menu, out of reach while it is closed', async () => {
  await resizePage(500)
  await render(
    <>
      <FloatingDock items={ITEMS} />
      <button type="button">After</button>
    </>,
  )
  await pressTo('{Tab}', button('Open menu'))
  // The closed menu is inert, so Tab passes over its links to the next button.
  await pressTo('{Tab}', button('After'))
  await click(button('Open menu'))
  await click(named('link', 'People'))
  expect(location.hash).toBe('#People')
  await expect.element(button('Open menu')).toHaveFocus()
  // The focus is back on the button, so Enter opens the menu again.
  await userEvent.keyboard('{Enter}')
  await expect.element(named('link', 'People')).toBeVisible()
  await pressTo('{Escape}', button('Open menu'))
  location.hash = ''
})
