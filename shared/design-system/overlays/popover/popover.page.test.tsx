import { boxOf, button, click, doublePress, named } from '@quendal/design-system/layers/testing/hands'
import { Popover, PopoverAnchor, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { resizePage } from '@quendal/testing/page-size'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'

const panel = () => named('dialog', 'Choices')

/** The opener stands in the middle of a low window: neither side has room for all of the panel. */
async function openInMiddle(height: number, onChoose = vi.fn()) {
  await resizePage(800, 600)
  await render(
    <Popover>
      <PopoverTrigger style={{ position: 'fixed', top: 290, left: 40, height: 20 }}>Choose</PopoverTrigger>
      <PopoverContent aria-label="Choices" padding="none" animated={false}>
        <button type="button" style={{ display: 'block', width: '100%', height }} onClick={onChoose}>
          The choice
        </button>
      </PopoverContent>
    </Popover>,
  )
  return onChoose
}

test('a panel that fits on neither side of its opener lies over it, whole', async () => {
  await openInMiddle(400)
  await click(button('Choose'))
  await expect.poll(() => boxOf(panel()).height).toBeGreaterThanOrEqual(400)
  const { top, bottom } = boxOf(panel())
  expect(top).toBeGreaterThanOrEqual(0)
  expect(bottom).toBeLessThanOrEqual(600)
})

test('the second half of the press that opened such a panel presses nothing in it', async () => {
  const onChoose = await openInMiddle(400)
  await doublePress(button('Choose'))
  await expect.poll(() => boxOf(panel()).height).toBeGreaterThanOrEqual(400)
  expect(onChoose).not.toHaveBeenCalled()
  await click(button('The choice'))
  expect(onChoose).toHaveBeenCalledOnce()
})

test('a panel that is higher than the window scrolls beside its opener', async () => {
  await openInMiddle(900)
  await click(button('Choose'))
  await expect.element(panel()).toBeVisible()
  expect(boxOf(panel()).top).toBeGreaterThanOrEqual(310)
})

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

test('a field in which somebody types is never covered by what it suggests', async () => {
  await resizePage(800, 600)
  await render(<Suggestions />)
  await named('textbox', 'Find').fill('oil')
  await expect.element(panel()).toBeVisible()
  expect(boxOf(panel()).top).toBeGreaterThanOrEqual(310)
})
