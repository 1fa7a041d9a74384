import { button, sendPointer, whenStill } from '@quendal/design-system/layers/testing/hands'
import * as popover from '@quendal/design-system/popover'
import { expect, test } from 'vitest'
import { render } from 'vitest-browser-react'
import { createDeferredFace, createDeferredLoader } from '.'

test('a press that begins just as the real trigger is ready keeps its trigger', async () => {
  const { promise, resolve } = Promise.withResolvers<typeof popover>()
  const face = createDeferredFace({
    name: 'test-popover',
    loader: createDeferredLoader(() => promise),
    root: (module) => module.Popover,
    trigger: (module) => module.PopoverTrigger,
    haspopup: 'dialog',
    press: 'click',
  })
  await render(
    <face.Root>
      <face.Trigger>Filters</face.Trigger>
    </face.Root>,
  )
  sendPointer(button('Filters'), 'pointerover')
  resolve(popover)
  // Before the page can do anything else, as a press that waits in its queue.
  for (let step = 0; step < 50; step += 1) await Promise.resolve()
  const pressed = button('Filters').element() as HTMLElement
  sendPointer(pressed, 'pointerdown')
  await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)))
  await whenStill()
  sendPointer(pressed, 'pointerup')
  pressed.click()
  await expect.element(button('Filters')).toHaveAttribute('aria-expanded', 'true')
  expect(pressed.isConnected).toBe(true)
})
