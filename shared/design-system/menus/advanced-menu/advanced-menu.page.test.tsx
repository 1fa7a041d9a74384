/*
 * Drives the menus in a browser by mouse and keyboard. `Menu` plays the caller: it owns the open
 * state and the anchor, so the first test can see how often the menu asks to close, when an action
 * runs and where the focus lands. The second test checks the same return of focus for a selection
 * bar's overflow.
 */
import { button, click, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { SelectionBarMore } from '@quendal/design-system/selection-bar-more'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-react'
import { type AdvancedMenuItem, PackageAdvancedMenuImpl } from '.'

function Menu({ items, onClose }: { items: AdvancedMenuItem[]; onClose(): void }) {
  // State rather than a ref, so that mounting the button causes a render that hands the menu its
  // element.
  const [anchor, setAnchor] = useState<HTMLElement | null>(null)
  const [isOpen, setOpen] = useState(false)
  const close = () => {
    onClose()
    setOpen(false)
  }
  return (
    <>
      <button type="button" ref={setAnchor} onClick={() => setOpen(true)}>
        Block
      </button>
      <PackageAdvancedMenuImpl isOpen={isOpen} onClose={close} items={items} anchorElement={anchor} title="Actions" />
    </>
  )
}

test('each choice closes the menu once, and the keyboard goes back to what it hangs on', async () => {
  const [onClose, share, copy] = [vi.fn(), vi.fn(), vi.fn()]
  const hidden = { key: 'x', label: 'Hidden', hidden: true }
  // `Copy` has only a hidden child, so it must act as a plain item, while `Share` opens a submenu.
  await render(
    <Menu
      onClose={onClose}
      items={[
        hidden,
        { key: 'copy', label: 'Copy', children: [hidden], action: copy },
        { key: 'share', label: 'Share', children: [{ key: 'mail', label: 'By mail', action: share }] },
        { key: 'off', label: 'Delete', disabled: true, description: 'Only its owner can' },
      ]}
    />,
  )
  await click(button('Block'))
  await expect.element(named('menuitem', /Delete/)).toHaveTextContent('DeleteOnly its owner can')
  await click(named('menuitem', 'Copy'))
  // Polled, because the item starts its action from a timer after the choice.
  await expect.poll(() => copy.mock.calls.length).toBe(1)
  await expect.element(button('Block')).toHaveFocus()
  await click(button('Block'))
  await click(named('menuitem', 'Share'))
  await click(named('menuitem', 'By mail'))
  await expect.poll(() => share.mock.calls.length).toBe(1)
  await click(button('Block'))
  await expect.element(named('menu', 'Actions')).toBeVisible()
  await pressTo('{Escape}', button('Block'))
  // One close each for `Copy`, `By mail` and Escape; opening the submenu adds none.
  expect(onClose).toHaveBeenCalledTimes(3)
})

test("a selection bar's further actions are open at once", async () => {
  const press = vi.fn()
  await render(<SelectionBarMore noun="file" overflow={[{ label: 'Move', press }]} />)
  await click(named('menuitem', 'Move'))
  expect(press).toHaveBeenCalledOnce()
  await expect.element(button('More file actions')).toHaveFocus()
})
