/*
 * Tests dialogs, sheets, drawers and alert dialogs in a real browser, with real keys, presses and
 * page sizes. Small builders make a titled dialog, a menu and an owner for overlays without a
 * trigger; the tests nest them and then check where the focus is, what is open, which window lies
 * on top and where its box stands. Closing and moving take time, so such checks poll or wait for
 * rest. Some tests announce a full-screen host, which is shared by the whole page and has to be
 * withdrawn again.
 */
import {
  AlertDialog,
  AlertDialogContent,
  AlertDialogDescription,
  AlertDialogTitle,
} from '@quendal/design-system/alert-dialog'
import { Drawer, DrawerContent, DrawerTitle, DrawerTrigger } from '@quendal/design-system/drawer'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { useTapShortcut } from '@quendal/design-system/input-mode'
import {
  announceTopLayerHost,
  escapeLayerDepth,
  isModalLayerOpen,
  pushEscapeLayer,
} from '@quendal/design-system/layers'
import {
  atRest,
  boxOf,
  button,
  click,
  named,
  pressTo,
  sendKey,
  sendPointer,
} from '@quendal/design-system/layers/testing/hands'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { Select, SelectContent, SelectItem, SelectTrigger, SelectValue } from '@quendal/design-system/select'
import { Sheet, SheetContent, SheetTitle } from '@quendal/design-system/sheet'
import { startPointerDrag } from '@quendal/design-system/window-drag'
import { toast } from '@quendal/kit/notify'
import { resizePage } from '@quendal/testing/page-size'
import { type ReactNode, useRef, useState } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import {
  Dialog,
  DialogContent,
  type DialogContentProps,
  DialogDescription,
  DialogHeader,
  type DialogProps,
  DialogTitle,
  DialogTrigger,
  LookScope,
} from '.'

const dialog = (name: string) => named('dialog', name)
const field = (name: string) => named('textbox', name)
const zIndexOf = (name: string) => getComputedStyle(dialog(name).element()).zIndex
/**
 * Asks without waiting, so a dialog that is gone counts as closed, and so does one that is still
 * in the page while it animates out.
 */
const isOpen = (name: string) => dialog(name).query()?.getAttribute('data-state') === 'open'

/**
 * The rest of the props goes to the content, and `root` to the dialog itself. Without `root`
 * nobody has chosen a modality, and on a wide page the dialog is a floating window.
 */
function Titled({ title, root, children, ...props }: DialogContentProps & { title: string; root?: DialogProps }) {
  return (
    <Dialog {...root}>
      <DialogTrigger>Open {title}</DialogTrigger>
      <DialogContent {...props}>
        <DialogHeader>
          <DialogTitle>{title}</DialogTitle>
        </DialogHeader>
        <input aria-label={`In ${title}`} />
        {children}
      </DialogContent>
    </Dialog>
  )
}

function Menu({ onSelect }: { onSelect?(): void }) {
  return (
    <DropdownMenu>
      <DropdownMenuTrigger>More</DropdownMenuTrigger>
      <DropdownMenuContent>
        <DropdownMenuItem onSelect={onSelect}>Rename</DropdownMenuItem>
      </DropdownMenuContent>
    </DropdownMenu>
  )
}

/** For an overlay without a trigger of its own. */
function Owner({ children }: { children(state: { open: boolean; onOpenChange(open: boolean): void }): ReactNode }) {
  // The menu item opens the overlay and vanishes with its menu, so the element that had the focus
  // at that moment is no place to return to.
  const [open, onOpenChange] = useState(false)
  return (
    <>
      <Menu onSelect={() => onOpenChange(true)} />
      {children({ open, onOpenChange })}
    </>
  )
}

/**
 * Only the distance counts, not the starting point. The release carries no coordinates, so the
 * last move decides where the window ends up.
 */
function dragBy(handle: Element, dx: number, dy: number) {
  sendPointer(handle, 'pointerdown', { clientX: 500, clientY: 300 })
  sendPointer(handle, 'pointermove', { clientX: 500 + dx, clientY: 300 + dy })
  sendPointer(handle, 'pointerup')
}

test('a menu in a dialog in a drawer takes three Escapes, and each hands the keyboard back', async () => {
  await render(
    <Drawer>
      <DrawerTrigger>Open drawer</DrawerTrigger>
      <DrawerContent>
        <DrawerTitle>Drawer</DrawerTitle>
        <Titled title="Notes">
          <Menu />
        </Titled>
      </DrawerContent>
    </Drawer>,
  )
  // Nothing may be left over from an earlier test, or the counts at the end would prove nothing.
  expect(isModalLayerOpen()).toBe(false)
  button('Open drawer').element().focus()
  await pressTo('{Enter}', dialog('Drawer'))
  // The open drawer must not have pinned the body to hold the page still.
  expect(document.body.style.position).toBe('')
  await pressTo('{Tab}', button('Open Notes'))
  await pressTo('{Enter}', button('Close'))
  // The first Tab goes to the dialog's text field, the second to the menu button.
  await pressTo('{Tab}{Tab}', button('More'))
  await pressTo('{Enter}', named('menuitem', 'Rename'))

  // Each Escape closes the innermost layer alone, and the focus goes to what had opened it: first
  // the menu, then the dialog, then the drawer.
  await pressTo('{Escape}', button('More'))
  await pressTo('{Escape}', button('Open Notes'))
  await pressTo('{Escape}', button('Open drawer'))
  // A depth of 0 shows that the closed layers have also left the Escape stack, where they would go
  // on swallowing keys.
  expect([escapeLayerDepth(), isModalLayerOpen()]).toEqual([0, false])
})

test("Escape is first the page's own controls', then the topmost layer's, and the caller can refuse it", async () => {
  // Refuses the first Escape that reaches it and lets later ones through, so one mock covers both
  // outcomes.
  const refuse = vi.fn().mockImplementationOnce((event: Event) => event.preventDefault())
  await render(
    <Titled title="Notes" root={{ modal: true, defaultOpen: true }} onEscapeKeyDown={refuse}>
      <input aria-label="Rename" onKeyDown={(event) => event.preventDefault()} />
    </Titled>,
  )
  await click(field('Rename'))
  // This field prevents the default of its keys, which marks the Escape as used before the dialog
  // can act on it.
  await userEvent.keyboard('{Escape}')
  await click(field('In Notes'))
  // Key code 229 is what browsers report while an input method is composing; such an Escape
  // belongs to the composition.
  sendKey({ key: 'Escape', keyCode: 229 })
  const above = vi.fn()
  const layer = pushEscapeLayer(above)
  await userEvent.keyboard('{Escape}')
  layer.release()
  // Three Escapes so far: one used by the field, one from a composition, one taken by the layer
  // above. The dialog's handler has seen none of them.
  expect([above.mock.calls.length, refuse.mock.calls.length]).toEqual([1, 0])

  await userEvent.keyboard('{Escape}')
  // With the layer released the Escape arrives and is refused, so the dialog stays. The next one
  // closes it.
  expect([refuse.mock.calls.length, isOpen('Notes')]).toEqual([1, true])
  await pressTo('{Escape}', button('Open Notes'))
})

test('floating windows step back for each other, and Escape closes the one that has the keyboard', async () => {
  // The margins push the small windows to opposite sides, so that each can be pressed without the
  // other covering it.
  await render(
    <>
      <input aria-label="Page" />
      <Titled title="Older" size="xs" className="ml-0" />
      <Titled title="Newer" size="xs" className="mr-0" />
    </>,
  )
  await click(button('Open Older'))
  await click(button('Open Newer'))
  // The window opened last is in front, and the older one has stepped back to 999.
  await expect.poll(() => [zIndexOf('Older'), zIndexOf('Newer')]).toEqual(['999', '10000'])

  await click(field('Page'))
  await userEvent.keyboard('{Escape}')
  // With the focus in the page, Escape belongs to neither window, not even to the one in front.
  expect([isOpen('Older'), isOpen('Newer')]).toEqual([true, true])

  // A press inside brings a window forward and gives it the keyboard, so the Escape below closes
  // the older one although the other was opened later.
  await click(field('In Older'))
  await expect.poll(() => [zIndexOf('Older'), zIndexOf('Newer')]).toEqual(['10000', '999'])
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => [isOpen('Older'), isOpen('Newer')]).toEqual([false, true])
})

test('what hangs on a dialog opens in its card and closes first, also when all were open from the start', async () => {
  // With everything open from the first render no press has set an order, so the nesting alone
  // must decide what closes first. The popover refuses outside presses, or the click into the
  // field would close it before Escape does.
  await render(
    <Titled title="Outer" root={{ defaultOpen: true, modal: true }}>
      <Titled title="Inner" root={{ defaultOpen: true, modal: true }}>
        <Popover defaultOpen>
          <PopoverTrigger>Suggest</PopoverTrigger>
          <PopoverContent aria-label="Suggestions" onInteractOutside={(event) => event.preventDefault()} />
        </Popover>
      </Titled>
    </Titled>,
  )
  await expect.element(dialog('Inner').getByRole('dialog', { name: 'Suggestions' })).toBeVisible()
  // The popover sits inside the inner card, but the inner dialog itself lies beside the outer
  // card, directly in the body, where that card cannot cut it off.
  expect(dialog('Inner').element().parentElement).toBe(document.body)
  await click(field('In Inner'))
  await userEvent.keyboard('{Escape}')
  // The focus is in the inner dialog's field, and still the popover goes first, as it hangs on
  // that dialog.
  await expect.poll(() => [isOpen('Suggestions'), isOpen('Inner')]).toEqual([false, true])
  await userEvent.keyboard('{Escape}')
  await expect.poll(() => [isOpen('Inner'), isOpen('Outer')]).toEqual([false, true])
})

test('what was typed stays while the window is made narrow and wide again', async () => {
  // The field is uncontrolled: its text lives in the DOM element alone. Were the card mounted anew
  // when its form changes, the text would be lost.
  await render(<Titled title="Notes" root={{ defaultOpen: true }} />)
  await click(field('In Notes'))
  await userEvent.keyboard('half a thought')
  await resizePage(375)
  await expect.element(dialog('Notes')).toHaveClass('orvek-mobile-sheet')
  await resizePage(1000)
  await expect.element(dialog('Notes')).not.toHaveClass('orvek-mobile-sheet')
  await expect.element(field('In Notes')).toHaveValue('half a thought')
})

test('on a phone a dialog is a modal sheet, which does not open on its close button', async () => {
  await resizePage(375)
  // The caller's `top-0` is there to pull against the sheet's place at the bottom.
  await render(<Titled title="Notes" root={{ defaultOpen: true }} className="top-0" />)
  // The close button is the first tab stop here, so the card takes the focus in its stead.
  await expect.element(await atRest(dialog('Notes'))).toHaveFocus()
  await expect.element(dialog('Notes')).toHaveAttribute('aria-modal', 'true')
  // The sheet spans the full 375 px and ends at the page's lower edge, at 700.
  expect(boxOf(dialog('Notes'))).toMatchObject({ left: 0, width: 375, bottom: 700 })
})

test('on a phone a title with something beside it stands in the middle, like any other', async () => {
  await resizePage(400, 700)
  await render(
    <Dialog open>
      <DialogContent aria-describedby={undefined}>
        <DialogHeader>
          <DialogTitle row>
            <span data-testid="title">Columns</span>
          </DialogTitle>
        </DialogHeader>
      </DialogContent>
    </Dialog>,
  )
  const { left, width } = boxOf(await atRest(page.getByTestId('title')))
  // A precision of -1 allows just under 5 px of difference, so on this page of 400 px the middle
  // must lie between 195 and 205.
  expect(left + width / 2).toBeCloseTo(innerWidth / 2, -1)
})

test('a dragged window stays in reach, and a list opened in it is not cut off', async () => {
  await render(
    <Titled title="Notes" root={{ defaultOpen: true }}>
      <Select>
        <SelectTrigger>
          <SelectValue placeholder="Size" />
        </SelectTrigger>
        <SelectContent>
          {['S', 'M', 'L'].map((size) => (
            <SelectItem key={size} value={size}>
              {size}
            </SelectItem>
          ))}
        </SelectContent>
      </Select>
    </Titled>,
  )
  // Waits until the opening motion is over, since a moving box would spoil the positions measured
  // below.
  const handle = (await atRest(named('heading', 'Notes'))).element()
  dragBy(handle, -100, -100)
  // Opens the list after a drag, because the styles that move a window could also clip or misplace
  // what opens in it. Choosing the last option shows that it can be reached.
  await click(named('combobox', 'Size'))
  await click(named('option', 'L'))
  await expect.element(named('combobox', 'Size')).toHaveTextContent('L')

  dragBy(handle, -3000, -3000)
  // However far it is pulled, 80 px of the window stay on the page, and its top does not go above
  // the upper edge.
  await expect.poll(() => boxOf(dialog('Notes'))).toMatchObject({ right: 80, top: 0 })
  dragBy(handle, 3000, 3000)
  // On a page of 1000 by 700 the same 80 px give 1000 - 80 = 920 and 700 - 80 = 620.
  await expect.poll(() => boxOf(dialog('Notes'))).toMatchObject({ left: 920, top: 620 })
  await resizePage(800, 500)
  // A smaller page pulls the window back in without another drag: 800 - 80 = 720 and 500 - 80 =
  // 420.
  await expect.poll(() => boxOf(dialog('Notes'))).toMatchObject({ left: 720, top: 420 })
  handle.dispatchEvent(new MouseEvent('dblclick', { bubbles: true }))
  // A double click on the handle puts the window back in the middle, with 144 px free on either
  // side of 512.
  await expect.poll(() => boxOf(dialog('Notes')).left).toBe(144)
  // The mark that a drag sets on the root element must be gone, also after several drags.
  expect(document.documentElement.dataset.dragging).toBeUndefined()
})

test('a second finger leaves a dragged window alone, and Escape takes it back and leaves it open', async () => {
  await render(<Titled title="Notes" root={{ defaultOpen: true }} />)
  const handle = (await atRest(named('heading', 'Notes'))).element()
  const { left } = boxOf(dialog('Notes'))
  // Pointer 1 is the primary one and any other id a further finger, as browsers report them.
  const put = (type: string, clientX: number, pointerId = 1) =>
    sendPointer(handle, type, { clientX, clientY: 300, pointerId, isPrimary: pointerId === 1 })
  put('pointerdown', 500)
  put('pointermove', 600)
  await expect.poll(() => boxOf(dialog('Notes')).left).toBe(left + 100)
  put('pointerdown', 500, 2)
  put('pointermove', 520, 2)
  put('pointermove', 610)
  // Only the first finger counts: 610 - 500 = 110. Had the second been heard, its 500 and 520
  // would have shifted the result.
  await expect.poll(() => boxOf(dialog('Notes')).left).toBe(left + 110)
  await userEvent.keyboard('{Escape}')
  // Escape ends the drag and restores the place from before it. The box can still be read, so the
  // key has not closed the window as well.
  await expect.poll(() => boxOf(dialog('Notes')).left).toBe(left)
  // The finger is lifted only after the cancelling, and this late release must not move the window
  // again.
  put('pointerup', 610)
  expect(boxOf(dialog('Notes')).left).toBe(left)
})

test('a window that scrolls stands still while a list is open in it, and so does not cut it off', async () => {
  // The filler must not shrink, or the flex column would squeeze it into the card and nothing
  // would scroll.
  await render(
    <Titled title="Notes" root={{ defaultOpen: true }}>
      <div style={{ height: 2000, flexShrink: 0 }} />
      <Select>
        <SelectTrigger>
          <SelectValue placeholder="Size" />
        </SelectTrigger>
        <SelectContent>
          {['S', 'M', 'L', 'XL'].map((size) => (
            <SelectItem key={size} value={size}>
              {size}
            </SelectItem>
          ))}
        </SelectContent>
      </Select>
    </Titled>,
  )
  const card = (await atRest(dialog('Notes'))).element()
  const scrolling = () => [getComputedStyle(card).overflowY, card.scrollTop]
  // The browser cuts 2000 down to the furthest position there is, so the real value is read back
  // for the comparisons.
  card.scrollTop = 2000
  const { scrollTop } = card
  await click(named('combobox', 'Size'))
  // An open list makes the card's overflow `hidden`. The position has to survive that, or the
  // content would jump under the list.
  await expect.poll(scrolling).toEqual(['hidden', scrollTop])
  await click(named('option', 'S'))
  // Once the list is closed the card can scroll again, from where it stood.
  await expect.poll(scrolling).toEqual(['auto', scrollTop])
})

test('a notice that is pressed away leaves the dialog open; the scrim closes it', async () => {
  // The dialog is controlled and `open` stays true, so it remains in the page whatever is asked;
  // the calls alone tell whether it wanted to close.
  const onOpenChange = vi.fn()
  await render(<Titled title="Notes" root={{ open: true, modal: true, onOpenChange }} />)
  await atRest(dialog('Notes'))
  toast.error('Not saved', { action: { label: 'Again', onClick() {} } })
  // The notice lies outside the card, but a press on it must not count as a press outside the
  // dialog.
  await click(button('Again'))
  await expect.element(button('Again')).not.toBeInTheDocument()
  expect(onOpenChange).not.toHaveBeenCalled()

  // Aims well away from the scrim's middle, which the card covers.
  await userEvent.click(document.querySelector('[data-slot=dialog-overlay]') ?? document.body, { x: -450, y: -300 })
  // Exactly one request to close, so the press was not reported twice.
  await expect.poll(() => onOpenChange.mock.calls).toEqual([[false]])
})

test('a dialog always has a name and one close button, and finds a description inside a component', async () => {
  const Told = ({ Part }: { Part: typeof DialogDescription }) => <Part>It cannot be undone.</Part>
  // `constructor` is a name that plain objects inherit, so a careless table lookup would find
  // something for it. The header is empty, which leaves the dialog without a title, and hidden
  // from sight.
  const { rerender } = await render(
    <Dialog open>
      <DialogContent size="constructor">
        <DialogHeader className="sr-only" />
        <Told Part={DialogDescription} />
      </DialogContent>
    </Dialog>,
  )
  // The name comes from the hidden title that the card adds. The description sits inside another
  // component and is still connected to the dialog.
  await expect.element(dialog('Dialog')).toHaveAccessibleDescription('It cannot be undone.')
  await expect.element(dialog('Dialog')).toHaveAttribute('data-size', 'md')
  // The header that only screen readers get has not taken the button, so it stands in a row of its
  // own.
  expect(button('Close').element().parentElement?.dataset.slot).toBe('close-row')
  const { scrollWidth, clientWidth } = dialog('Dialog').element()
  // The row's button reaches sideways into the padding, which must not make the card wider than
  // its view.
  expect(scrollWidth, 'nothing to scroll to at its side').toBe(clientWidth)

  const question = (description: ReactNode) => (
    <AlertDialog open>
      <AlertDialogContent>
        <AlertDialogTitle>Delete?</AlertDialogTitle>
        {description}
      </AlertDialogContent>
    </AlertDialog>
  )
  await rerender(question(<Told Part={AlertDialogDescription} />))
  await expect.element(page.getByRole('alertdialog')).toHaveAccessibleDescription('It cannot be undone.')
  await expect.element(page.getByRole('alertdialog')).toHaveFocus()
  await rerender(question(null))
  // Without a description of its own, an alert dialog is given a general one.
  await expect
    .element(page.getByRole('alertdialog'))
    .toHaveAccessibleDescription('Please confirm the action described in this dialog.')
})

test('in the desktop look a dialog is modal, has no close button, and opens in a layer with the look', async () => {
  // The root asks for no modality, and the desktop look overrules that.
  await render(
    <LookScope look="desktop">
      <Titled title="Notes" root={{ defaultOpen: true, modal: false }} />
    </LookScope>,
  )
  await expect.element(dialog('Notes')).toHaveAttribute('aria-modal', 'true')
  expect(dialog('Notes').element().parentElement?.dataset).toMatchObject({ slot: 'look-layer', orvekLook: 'desktop' })
  // The content has not turned its button off; the look alone takes it away.
  expect(button('Close').query()).toBeNull()
})

test('what opens in a look stays in the page when the look changes or a full-screen view ends', async () => {
  // A bare element stands in for the full-screen view here, since only its being announced as host
  // matters.
  const view = document.body.appendChild(document.createElement('div'))
  announceTopLayerHost(view)
  const inLook = (look: string) => (
    <LookScope look={look}>
      <Titled title="Notes" root={{ defaultOpen: true }} />
    </LookScope>
  )
  const { rerender } = await render(inLook('paper'))
  await click(field('In Notes'))
  await userEvent.keyboard('half a thought')
  // Changes the look while the dialog is open. The typed text would be gone if this mounted the
  // field anew.
  await rerender(inLook('desktop'))
  await expect.element(field('In Notes')).toHaveValue('half a thought')
  expect(dialog('Notes').element().closest<HTMLElement>('[data-slot=look-layer]')?.dataset.orvekLook).toBe('desktop')
  // The host is withdrawn before its element is removed, so that the dialog can move out first and
  // does not vanish with it.
  announceTopLayerHost(null)
  view.remove()
  await expect.element(field('In Notes')).toHaveValue('half a thought')
})

test('a sheet opened from a menu gives the keyboard back to the menu button', async () => {
  await render(
    <Owner>
      {(state) => (
        <Sheet {...state}>
          <SheetContent>
            <SheetTitle>Details</SheetTitle>
          </SheetContent>
        </Sheet>
      )}
    </Owner>,
  )
  button('More').element().focus()
  // The arrow key opens the menu on its first item, so the whole way goes by keyboard.
  await pressTo('{ArrowDown}', named('menuitem', 'Rename'))
  await pressTo('{Enter}', button('Close'))
  // The menu item that opened the sheet no longer exists, so the focus falls back to the button of
  // its menu.
  await pressTo('{Escape}', button('More'))
})

test('a dialog opened under a full-screen view opens inside it, and outlives it with what was typed', async () => {
  const { container } = await render(
    <>
      <div popover="manual" className="size-full" />
      <Titled title="Notes" root={{ modal: true }}>
        <Menu />
      </Titled>
    </>,
  )
  const view = container.querySelector<HTMLElement>('[popover]')
  // A manual popover enters the browser's top layer, above any z-index, and does not close on
  // Escape by itself. A dialog drawn outside it would be covered.
  view?.showPopover()
  announceTopLayerHost(view)
  // Withdraws the host even if the test fails midway, or dialogs in later tests would look for a
  // view that is gone.
  onTestFinished(() => announceTopLayerHost(null))
  button('Open Notes').element().focus()
  await pressTo('{Enter}', button('Close'))
  expect(view?.contains(dialog('Notes').element())).toBe(true)
  await click(field('In Notes'))
  await userEvent.keyboard('half a ')
  announceTopLayerHost(null)
  view?.hidePopover()
  // No click comes before the second half of the text, so the field must have kept the focus as
  // well as its value when the dialog moved out.
  await userEvent.keyboard('thought')
  await expect.element(field('In Notes')).toHaveValue('half a thought')
  // The menu has to open visibly after the move too, and the two Escapes then close it and the
  // dialog in turn.
  await click(button('More'))
  await expect.element(named('menuitem', 'Rename')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await pressTo('{Escape}', button('Open Notes'))
})

test("pulling a drawer's handle up selects no text", async () => {
  await render(
    <Drawer open>
      <DrawerContent style={{ animation: 'none' }}>
        <DrawerTitle className="absolute -top-40">Actions</DrawerTitle>
        <p>Duplicate</p>
      </DrawerContent>
    </Drawer>,
  )
  // The handle can only be gripped where it is expected once the drawer stands still.
  await atRest(dialog('Actions'))
  const handle = document.querySelector('[data-slot=drawer-handle]') ?? document.body
  // The title is placed far above the drawer's content, so the pull upwards ends on text that a
  // browser would otherwise select.
  await userEvent.dragAndDrop(handle, page.getByText('Actions'))
  expect(getSelection()?.toString()).toBe('')
})

test('a phone sheet opens at rest, at the height that the page names', async () => {
  await resizePage(390)
  document.documentElement.style.setProperty('--phone-menu-height', '320px')
  onTestFinished(() => void document.documentElement.style.removeProperty('--phone-menu-height'))
  const { unmount } = await render(
    <Drawer open>
      <DrawerContent>
        <DrawerTitle>Actions</DrawerTitle>
      </DrawerContent>
    </Drawer>,
  )
  await expect.element(dialog('Actions')).toHaveAttribute('data-phone-sheet-rest')
  // The page names 320 px, and on a page 700 px high the sheet's top therefore rests at 700 - 320
  // = 380.
  await expect.poll(() => Math.round(boxOf(dialog('Actions')).top)).toBe(380)
  expect(document.documentElement.dataset.phoneMenus).toBe('fixed')
  await unmount()
  // The mark on the root element lasts only as long as the drawer is mounted.
  expect(document.documentElement.dataset.phoneMenus).toBeUndefined()
})

test('a shortcut presses all its buttons, but not for a used, held or composed key, nor behind a modal layer or in another tab', async () => {
  const pressed = vi.fn()
  function Send() {
    const ref = useRef<HTMLButtonElement>(null)
    // Every instance registers the same keys, with its own button to press.
    useTapShortcut('mod+enter', () => ref.current)
    return <button ref={ref} type="button" onClick={pressed} />
  }
  await render(
    <>
      <Send />
      <Send />
      <div hidden>
        <Send />
      </div>
      <input aria-label="Message" onKeyDown={(event) => event.preventDefault()} />
      <Titled title="Notes" root={{ modal: true }}>
        <Titled title="Reply">
          <Send />
        </Titled>
      </Titled>
    </>,
  )
  const send = (more?: KeyboardEventInit) => sendKey({ key: 'Enter', ctrlKey: true, ...more })
  // Both visible buttons are pressed and the hidden one is not, which makes two. The repeated and
  // the composing key after it add nothing.
  send()
  send({ repeat: true })
  send({ isComposing: true })
  field('Message').element().focus()
  // The message field prevents the default of its keys, so this one is already used.
  send()
  await click(button('Open Notes'))
  await expect.element(button('Close')).toHaveFocus()
  // Now the modal dialog is open, and the page's buttons lie behind it.
  send()
  expect(pressed).toHaveBeenCalledTimes(2)

  // A floating window over the modal layer is not behind it.
  await click(button('Open Reply'))
  await atRest(field('In Reply'))
  send()
  // Only the button inside the floating window is added, so 2 becomes 3; those in the page are
  // still shut off.
  expect(pressed).toHaveBeenCalledTimes(3)
})

test.for([
  [2, false],
  [3, true],
] as const)('a drag of %i px with a threshold of 3 starts, and eats its click: %s', ([clientX, started]) => {
  const [onMove, onEnd] = [vi.fn(), vi.fn()]
  startPointerDrag({ pointerId: 0, clientX: 0, clientY: 0 }, { threshold: 3, onMove, onEnd })
  // The pointer also moves 2 px down. Adding both ways would give 4 in the first case and start
  // the drag, which must not happen; with 3 px sideways it must.
  sendPointer(document.body, 'pointermove', { clientX, clientY: 2 })
  expect(document.documentElement.dataset.dragging).toBe(started ? 'grabbing' : undefined)
  sendPointer(document.body, 'pointerup')
  expect(onMove).toHaveBeenCalledTimes(started ? 1 : 0)
  // The second argument tells how the drag ended; below the threshold the end is still reported,
  // but as neither started nor moved.
  expect(onEnd.mock.lastCall?.[1]).toEqual({ started, moved: started, cancelled: false })
  // `dispatchEvent` answers false when a listener prevented the event, so false here means that
  // the click after a real drag was eaten.
  expect(document.body.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))).toBe(!started)
})
