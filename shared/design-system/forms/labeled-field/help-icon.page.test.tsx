/*
 * Holds back the popover module to show that a Tab pressed before the panel has loaded is not
 * lost.
 */
import { isKeyboardFocus } from '@quendal/design-system/input-mode/keyboard-focus'
import { button, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { HelpIcon } from './help-icon'

/**
 * Vitest lifts vi.mock above the imports, so the promise its factory awaits has to be lifted too.
 */
const loading = vi.hoisted(() => Promise.withResolvers<void>())
vi.mock('@quendal/design-system/popover', async (load) => {
  await loading.promise
  return load()
})

test('the first Tab shows the help, however long its panel takes to load', async () => {
  await render(<HelpIcon title="Names" text="One" />)
  await pressTo('{Tab}', button('Names'))
  await expect.poll(isKeyboardFocus).toBe(false)
  loading.resolve()
  await expect.element(named('dialog', 'Names')).toBeVisible()
  await expect.element(button('Names')).toHaveFocus()
})
