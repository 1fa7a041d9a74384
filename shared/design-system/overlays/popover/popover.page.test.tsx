/*
 * Checks in a real browser where a popover lands when its window is low, and that neither a double
 * press nor typing suffers from a panel that opens over or near its opener. `openIn` sets up a
 * window of 800 by 600 with a fixed opener, so that the expected edges can be worked out in
 * pixels. `Suggestions` is the other case, a field that is the anchor and keeps the focus.
 */
import { boxOf, button, click, doublePress, named } from '@quendal/design-system/layers/testing/hands'
import { Popover, PopoverAnchor, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { resizePage } from '@quendal/testing/page-size'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'

const panel = () => named('dialog', 'Choices')

/** In a low window, with its opener so far from the top. */
async function openIn({ height, openerTop = 290 }: { height: number; openerTop?: number }, onChoose = vi.fn()) {
  await resizePage(800, 600)
  await render(
    <Popover>
      <PopoverTrigger style={{ position: 'fixed', top: openerTop, left: 40, height: 20 }}>Choose</PopoverTrigger>
      <PopoverContent aria-label="Choices" padding="none" animated={false}>
        <button type="button" style={{ display: 'block', width: '100%', height }} onClick={onChoose}>
          The choice
        </button>
      </PopoverContent>
    </Popover>,
  )
  return onChoose
}

// The opener is 20px high and the panel starts 4px under it: 290 + 20 + 4 = 314. The panel is 2px
// higher than its button, hence 314 + 202 = 516. With 16px kept free at the window's edges the
// lowest end is 584, so a panel of 402px that fits on neither side starts at 182.
test.for([
  ['fits below its opener', { height: 200 }, { from: 314, to: 516 }],
  ['fits on neither side lies over it, whole', { height: 400 }, { from: 182, to: 584 }],
  [
    'is higher than the window, with little room on either side, fills the window',
    { height: 900 },
    { from: 16, to: 584 },
  ],
  ['has more room above its opener grows down over it', { height: 400, openerTop: 330 }, { from: 16, to: 418 }],
  ['is higher than the window scrolls where there is room', { height: 900, openerTop: 40 }, { from: 64, to: 584 }],
] as const)('a panel that %s', async ([, given, { from, to }]) => {
  await openIn(given)
  await click(button('Choose'))
  // Polled, because the panel may not have its final place right after the click.
  await expect.poll(() => [boxOf(panel()).top, boxOf(panel()).bottom].map(Math.round)).toEqual([from, to])
})

test('the second half of the press that opened a panel over its opener presses nothing in it', async () => {
  const onChoose = await openIn({ height: 400 })
  await doublePress(button('Choose'))
  // The panel must be there at its full height first, or the next check could pass before anything
  // was there to press.
  await expect.poll(() => boxOf(panel()).height).toBeGreaterThanOrEqual(400)
  expect(onChoose).not.toHaveBeenCalled()
  // A later press has to work, so the guard may not outlast the double press.
  await click(button('The choice'))
  expect(onChoose).toHaveBeenCalledOnce()
})

/**
 * The text alone opens and closes the panel, and the prevented auto focus leaves the keyboard in
 * the field.
 */
function Suggestions() {
  const [text, setText] = useState('')
  return (
    <Popover open={text !== ''}>
      <PopoverAnchor asChild>
        <input
          aria-label="Find"
          style={{ position: 'fixed', top: 290, left: 40, height: 20 }}
          value={text}
          onChange={(event) => setText(event.currentTarget.value)}
        />
      </PopoverAnchor>
      <PopoverContent
        aria-label="Choices"
        padding="none"
        animated={false}
        onOpenAutoFocus={(event) => event.preventDefault()}
      >
        <div style={{ height: 400 }}>{text}</div>
      </PopoverContent>
    </Popover>
  )
}

// The field ends at 290 + 20 = 310. The content of 400px does not fit below it, so the panel has
// to stay under that edge and not move up over the field.
test('a field in which somebody types is never covered by what it suggests', async () => {
  await resizePage(800, 600)
  await render(<Suggestions />)
  await named('textbox', 'Find').fill('oil')
  await expect.element(panel()).toBeVisible()
  expect(boxOf(panel()).top).toBeGreaterThanOrEqual(310)
})
