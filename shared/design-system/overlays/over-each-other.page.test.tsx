// Windows, questions, menus and notices over each other: each press and each key reaches what lies on top.
import {
  AlertDialog,
  AlertDialogAction,
  AlertDialogCancel,
  AlertDialogContent,
  AlertDialogTitle,
  AlertDialogTrigger,
} from '@quendal/design-system/alert-dialog'
import {
  Dialog,
  DialogClose,
  DialogContent,
  type DialogContentProps,
  DialogHeader,
  type DialogProps,
  DialogTitle,
  DialogTrigger,
} from '@quendal/design-system/dialog'
import { Drawer, DrawerContent, DrawerTitle, DrawerTrigger } from '@quendal/design-system/drawer'
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { pushEscapeLayer } from '@quendal/design-system/layers'
import {
  atRest,
  boxOf,
  button,
  click,
  doubleKey,
  doublePress,
  named,
  pressTo,
  sendKey,
  sendPointer,
} from '@quendal/design-system/layers/testing/hands'
import { Peek, PeekWindow } from '@quendal/design-system/peek'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { Select, SelectContent, SelectItem, SelectTrigger, SelectValue } from '@quendal/design-system/select'
import { Sheet, SheetContent, SheetTitle, SheetTrigger } from '@quendal/design-system/sheet'
import { toast } from '@quendal/kit/notify'
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { type ReactNode, useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { type Locator, page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'

// Two tests raise a notice with `duration: Infinity` and then look for its Undo button. A notice
// left over from one test would still offer such a button to the next.
afterEach(() => toast.dismiss())

const dialog = (name: string) => named('dialog', name)
const field = (name: string) => named('textbox', name)
/**
 * Gives undefined once the dialog has left the document, since `query()` then finds nothing. Tests
 * therefore compare with undefined for closed and with 'open' for showing.
 */
const stateOf = (name: string) => dialog(name).query()?.getAttribute('data-state')

interface WindowProps extends DialogContentProps {
  name: string
  root?: DialogProps
}

/**
 * The name ties the parts to the locators: `name="Notes"` gives a button "Open Notes", a dialog
 * "Notes" and a field "In Notes". `root` goes to the dialog itself, and the remaining props go to
 * its content.
 */
function Window({ name, root, children, ...props }: WindowProps) {
  return (
    <Dialog {...root}>
      <DialogTrigger>Open {name}</DialogTrigger>
      <DialogContent size="xs" {...props}>
        <DialogHeader>
          <DialogTitle>{name}</DialogTitle>
        </DialogHeader>
        <input aria-label={`In ${name}`} />
        {children}
      </DialogContent>
    </Dialog>
  )
}

/**
 * Opens from a plain button and its own state, without a trigger part, so the window is not told
 * through its markup which element opened it. Tests find it by its record's title, as the dialog
 * "Mara".
 */
function Card() {
  const [open, setOpen] = useState(false)
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Show
      </button>
      <PeekWindow open={open} onClose={() => setOpen(false)}>
        <Peek record={{ id: '1', kind: 'Contact', title: 'Mara', copyData: false }} />
      </PeekWindow>
    </>
  )
}

/**
 * One element serves several tests and panels. It holds no state itself: wherever it is rendered,
 * React gives that place a select of its own.
 */
const SIZES = (
  <Select>
    <SelectTrigger aria-label="Size">
      <SelectValue placeholder="Size" />
    </SelectTrigger>
    <SelectContent>
      <SelectItem value="S">S</SelectItem>
    </SelectContent>
  </Select>
)

/** What a person sees there, also where presses pass through it. */
function seenAtCentreOf(locator: Locator): Element | null {
  // `elementFromPoint` passes over elements with `pointer-events: none`, so a rule with
  // `!important` lifts that for the length of one lookup. For a box at x 100 and y 50, 200 wide
  // and 80 high, the point asked for is (200, 90).
  const { x, y, width, height } = boxOf(locator)
  const pressable = document.createElement('style')
  pressable.textContent = '* { pointer-events: auto !important }'
  document.head.append(pressable)
  const seen = document.elementFromPoint(x + width / 2, y + height / 2)
  // Has to go before anything is pressed: with the rule still in place, later presses would land
  // on elements that the page has made deaf.
  pressable.remove()
  return seen
}

/** Presses whatever lies there now. */
async function pressAt(x: number, y: number) {
  // Outside the viewport `elementFromPoint` gives null, and the body stands in.
  const hit = document.elementFromPoint(x, y) ?? document.body
  const { left, top, width, height } = hit.getBoundingClientRect()
  // The position is counted from the middle of the hit element, not from its corner. For (10, 10)
  // on an element at the origin that is 800 wide and 600 high, it comes to x = 10 - 0 - 400 = -390
  // and y = 10 - 0 - 300 = -290.
  await userEvent.click(hit, { x: Math.round(x - left - width / 2), y: Math.round(y - top - height / 2) })
}

/**
 * Every entry has to keep the same handles, a trigger "Ask", a title "Asked" and the select
 * "Size", because one test body runs over all three. The alert dialog is also borrowed by other
 * tests.
 */
const ASKING: Record<string, ReactNode> = {
  'alert dialog': (
    <AlertDialog>
      <AlertDialogTrigger>Ask</AlertDialogTrigger>
      <AlertDialogContent>
        <AlertDialogTitle>Asked</AlertDialogTitle>
        {SIZES}
        <AlertDialogCancel>Stay</AlertDialogCancel>
      </AlertDialogContent>
    </AlertDialog>
  ),
  sheet: (
    <Sheet>
      <SheetTrigger>Ask</SheetTrigger>
      <SheetContent side="center">
        <SheetTitle>Asked</SheetTitle>
        {SIZES}
      </SheetContent>
    </Sheet>
  ),
  drawer: (
    <Drawer>
      <DrawerTrigger>Ask</DrawerTrigger>
      <DrawerContent className="inset-y-0">
        <DrawerTitle>Asked</DrawerTitle>
        {SIZES}
      </DrawerContent>
    </Drawer>
  ),
}

test.for(Object.keys(ASKING))(
  'a %s asked in a window lies above the other windows, and so does its list',
  async (kind) => {
    await render(
      <>
        <Window name="Front" />
        <Window name="Behind">{ASKING[kind]}</Window>
      </>,
    )
    await click(button('Open Behind'))
    await atRest(dialog('Behind'))
    // Opened last, so that Front lies above Behind when the question is asked. The key reaches the
    // opener even where the open window covers it.
    button('Open Front').element().focus()
    await pressTo('{Enter}', dialog('Front').getByRole('button', { name: 'Close' }))
    // As a page may ask by itself: the window stays behind.
    button('Ask')
      .element()
      .dispatchEvent(new MouseEvent('click', { bubbles: true }))
    // A lookup by role does not count an `alertdialog` as a `dialog`, so the role has to follow
    // the kind.
    const asked = page.getByRole(kind === 'alert dialog' ? 'alertdialog' : 'dialog', { name: 'Asked' })
    await atRest(asked)
    // `contains` is also true for the element itself, so it does not matter whether the centre
    // shows the panel's own surface or something inside it.
    expect(asked.element().contains(seenAtCentreOf(asked))).toBe(true)
    // The list is used by pressing it: if it lay beneath the question, the option could not be
    // chosen and the select would not come to show S.
    await click(named('combobox', 'Size'))
    await click(named('option', 'S'))
    await expect.element(named('combobox', 'Size')).toHaveTextContent('S')
  },
)

test('a popover does not stay open behind a question that a press beside it asks', async () => {
  await render(
    <>
      <Popover>
        <PopoverTrigger>Suggest</PopoverTrigger>
        <PopoverContent aria-label="Suggestions">
          <button type="button">One</button>
        </PopoverContent>
      </Popover>
      {ASKING['alert dialog']}
    </>,
  )
  await click(button('Suggest'))
  await atRest(dialog('Suggestions'))
  // This one press has two effects to show: it lies outside the popover, and it opens the
  // question.
  await click(button('Ask'))
  await expect.element(page.getByRole('alertdialog')).toBeVisible()
  // Polled, because a closing panel may stay in the document for a while. Only undefined, not
  // 'closed', ends the wait.
  await expect.poll(() => stateOf('Suggestions')).toBeUndefined()
  await pressTo('{Escape}', button('Ask'))
})

test('a press on a notice leaves a popover open, with what was typed', async () => {
  const undo = vi.fn()
  await render(
    <Popover>
      <PopoverTrigger>Rename</PopoverTrigger>
      <PopoverContent aria-label="Rename">
        <input aria-label="Name" />
      </PopoverContent>
    </Popover>,
  )
  await click(button('Rename'))
  await click(field('Name'))
  await userEvent.keyboard('Spr')
  // The notice must not run out before it is pressed, hence the endless duration.
  toast.success('Deleted', { action: { label: 'Undo', onClick: undo }, duration: Infinity })
  await click(button('Undo'))
  expect(undo).toHaveBeenCalledOnce()
  // Typed without pressing the field again, so "Spring" comes about only if the popover stayed,
  // the field kept "Spr" and the keyboard is back in it after the press on Undo.
  await userEvent.keyboard('ing')
  await expect.element(field('Name')).toHaveValue('Spring')
})

/**
 * Whatever the kind, the opener is called "Open Notes" and the dialog "Notes", which lets one test
 * body drive them all.
 */
const OPENERS: Record<string, ReactNode> = {
  'floating window': <Window name="Notes" />,
  'modal dialog': <Window name="Notes" root={{ modal: true }} />,
  sheet: (
    <Sheet>
      <SheetTrigger>Open Notes</SheetTrigger>
      <SheetContent>
        <SheetTitle>Notes</SheetTitle>
      </SheetContent>
    </Sheet>
  ),
  drawer: (
    <Drawer>
      <DrawerTrigger>Open Notes</DrawerTrigger>
      <DrawerContent>
        <DrawerTitle>Notes</DrawerTitle>
      </DrawerContent>
    </Drawer>
  ),
}

test.for(Object.keys(OPENERS))('a double press opens a %s, and a later press closes it', async (kind) => {
  await render(OPENERS[kind])
  await doublePress(button('Open Notes'))
  await atRest(dialog('Notes'))
  // Read once the panel is at rest, after both halves of the press: had the second half counted as
  // a press outside, the panel would be closed by now.
  expect(stateOf('Notes')).toBe('open')
  await pressAt(10, 10)
  await expect.element(dialog('Notes')).not.toBeInTheDocument()
})

/**
 * Controlled, because the choice is a plain button that has to close the popover by setting the
 * state.
 */
function Suggestions({ modal }: { modal?: boolean }) {
  const [open, setOpen] = useState(false)
  return (
    <Popover open={open} onOpenChange={setOpen} modal={modal}>
      <PopoverTrigger>Actions</PopoverTrigger>
      <PopoverContent>
        <button type="button" onClick={() => setOpen(false)}>
          One
        </button>
      </PopoverContent>
    </Popover>
  )
}

/**
 * The entry "modal menu" below passes no `modal` and so runs with the menu's default, while the
 * entry "menu" turns it off outright.
 */
const Actions = ({ modal }: { modal?: boolean }) => (
  <DropdownMenu modal={modal}>
    <DropdownMenuTrigger>Actions</DropdownMenuTrigger>
    <DropdownMenuContent>
      <DropdownMenuItem>One</DropdownMenuItem>
    </DropdownMenuContent>
  </DropdownMenu>
)

/** Each with what opens it, and a choice in it that closes it. */
const PANELS: Record<string, readonly [panel: ReactNode, opener: Locator, choice: Locator]> = {
  menu: [<Actions key="menu" modal={false} />, button('Actions'), named('menuitem', 'One')],
  'modal menu': [<Actions key="modal menu" />, button('Actions'), named('menuitem', 'One')],
  popover: [<Suggestions key="popover" />, button('Actions'), button('One')],
  'modal popover': [<Suggestions key="modal" modal />, button('Actions'), button('One')],
  select: [SIZES, named('combobox', 'Size'), named('option', 'S')],
}

test.for(Object.entries(PANELS))(
  'a double press opens a %s, which keeps the keyboard, and a later press beside it closes it',
  async ([, [panel, opener, choice]]) => {
    // Centring the panel keeps the corner at (10, 10) free for the press beside it.
    await render(<div className="flex h-100 items-center justify-center">{panel}</div>)
    // Looked up before the panel opens, since a modal panel can hide the rest of the page from
    // lookups by role.
    const trigger = opener.element()
    await doublePress(opener)
    await atRest(choice)
    expect(trigger.getAttribute('data-state')).toBe('open')
    // The second half lands on the trigger again and must not pull the focus back to it out of the
    // panel.
    expect(document.activeElement).not.toBe(trigger)
    // The driver presses no page that a modal panel has made deaf.
    for (const type of ['pointerdown', 'click'])
      sendPointer(document.documentElement, type, { clientX: 10, clientY: 10 })
    await expect.element(choice).not.toBeInTheDocument()
  },
)

test.for(Object.entries(PANELS))(
  'a choice in a %s pressed twice presses nothing behind it',
  async ([, [panel, opener, choice]]) => {
    // Counts both `click` and `dblclick`, so a stray second half is noticed in either form.
    const behind = vi.fn()
    // The button behind fills the viewport. The panel's wrapper is `relative` and comes later,
    // which paints it above, so its opener can still be pressed.
    await render(
      <>
        <button type="button" aria-label="Behind" className="fixed inset-0" onClick={behind} onDoubleClick={behind} />
        <div className="relative flex">{panel}</div>
      </>,
    )
    await click(opener)
    await doublePress(choice)
    await expect.element(choice).not.toBeInTheDocument()
    expect(behind).not.toHaveBeenCalled()
    // The counterpart to the check above: a later single press must get through again. It makes
    // one `click` and no `dblclick`, hence exactly 1.
    await click(button('Behind'))
    await expect.poll(() => behind.mock.calls.length).toBe(1)
  },
)

test.for(Object.entries(PANELS))(
  'a choice in a %s by a key pressed twice leaves it closed',
  async ([, [panel, opener, choice]]) => {
    await render(panel)
    opener.element().focus()
    await userEvent.keyboard('{Enter}')
    await atRest(choice)
    // Focused by hand, because a panel need not put the keyboard on its choice when it opens.
    choice.element().focus()
    // The first Enter chooses and closes, which sends the focus back to the opener. The second
    // would open the panel again if it counted there.
    await doubleKey('{Enter}')
    await expect.element(choice).not.toBeInTheDocument()
    await expect.element(opener).toHaveFocus()
    // A separate Enter has to open the panel again, so the opener has not been left deaf.
    await userEvent.keyboard('{Enter}')
    await expect.element(choice).toBeVisible()
  },
)

test('the second half of a double press leaves the keyboard in the window that the first has opened', async () => {
  await render(<Window name="Notes" />)
  await doublePress(button('Open Notes'))
  await atRest(dialog('Notes'))
  await expect.poll(() => dialog('Notes').element().contains(document.activeElement)).toBe(true)
})

test('a key pressed twice submits nothing in the window that the first press has opened', async () => {
  const submit = vi.fn()
  await render(
    <Window name="Notes">
      <form
        onSubmit={(event) => {
          // Without this the browser would submit the form for real and navigate away from the
          // test page.
          event.preventDefault()
          submit()
        }}
      >
        <input aria-label="Title" ref={(input) => void queueMicrotask(() => input?.focus())} />
      </form>
    </Window>,
  )
  button('Open Notes').element().focus()
  // The Title field takes the focus in a microtask after it mounts, so the second Enter can
  // already land in it. As the form's only text field, it would submit on Enter even without a
  // submit button.
  await doubleKey('{Enter}')
  await expect.element(field('Title')).toBeVisible()
  await click(field('Title'))
  expect(submit).not.toHaveBeenCalled()
  // A deliberate Enter still submits, which shows that the silence before did not come from a form
  // unable to submit.
  await pressTo('{Enter}', field('Title'))
  expect(submit).toHaveBeenCalledOnce()
})

test('the second half of a double press that closes a window presses nothing behind it', async () => {
  const behind = vi.fn()
  // `animated={false}` and the tall Done button set the trap: the window goes at once, and the
  // button behind fills the viewport where the second half lands. The opener is `relative` so that
  // it is painted above that button.
  await render(
    <>
      <button type="button" aria-label="Behind" className="fixed inset-0" onClick={behind} onDoubleClick={behind} />
      <Dialog modal>
        <DialogTrigger className="relative">Open Notes</DialogTrigger>
        <DialogContent size="xs" animated={false} showCloseButton={false}>
          <DialogTitle>Notes</DialogTitle>
          <DialogClose className="h-20">Done</DialogClose>
        </DialogContent>
      </Dialog>
    </>,
  )
  await click(button('Open Notes'))
  await doublePress(button('Done'))
  await expect.element(dialog('Notes')).not.toBeInTheDocument()
  expect(behind).not.toHaveBeenCalled()
  await click(button('Behind'))
  await expect.poll(() => behind.mock.calls.length).toBe(1)
})

test('a press beside a drawer leaves a window open that was opened from it, with what was typed', async () => {
  await render(
    <Drawer direction="right">
      <DrawerTrigger>Open Side</DrawerTrigger>
      <DrawerContent>
        <DrawerTitle>Side</DrawerTitle>
        <Window name="Notes" className="me-0" />
      </DrawerContent>
    </Drawer>,
  )
  await click(button('Open Side'))
  await click(button('Open Notes'))
  await click(field('In Notes'))
  await userEvent.keyboard('Spring')
  // Lies beside the drawer and the window alike. That "time" still reaches the field without
  // another press shows that neither the window nor its focus was lost.
  await pressAt(10, 10)
  await userEvent.keyboard('time')
  await expect.element(field('In Notes')).toHaveValue('Springtime')
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog('Notes')).not.toBeInTheDocument()
  // The same press as before, now that Escape has closed the window: this time it does close the
  // drawer.
  await pressAt(10, 10)
  await expect.element(dialog('Side')).not.toBeInTheDocument()
})

test('a key that is held after it has opened a window presses nothing in it', async () => {
  await render(<Window name="Notes" />)
  button('Open Notes').element().focus()
  await pressTo('{Enter}', button('Close'))
  const held = new KeyboardEvent('keydown', { key: 'Enter', repeat: true, bubbles: true, cancelable: true })
  // `dispatchEvent` returns false only if a listener cancelled a cancelable event. That is the
  // thing to check, as a scripted keydown would not press the button by itself anyway.
  expect(button('Close').element().dispatchEvent(held)).toBe(false)
})

test('the second half of a double press does not press what has opened under the pointer', async () => {
  const onDelete = vi.fn()
  // Centring, the hidden title and the tall action are there to bring "Delete it" under the
  // pointer that has just pressed "Delete".
  await render(
    <div className="flex h-175 items-center justify-center">
      <AlertDialog>
        <AlertDialogTrigger>Delete</AlertDialogTrigger>
        <AlertDialogContent>
          <AlertDialogTitle className="sr-only">Sure?</AlertDialogTitle>
          <AlertDialogAction className="h-20" onClick={onDelete}>
            Delete it
          </AlertDialogAction>
        </AlertDialogContent>
      </AlertDialog>
    </div>,
  )
  await doublePress(button('Delete'))
  // Had the second half counted, the question would already be answered and this button gone. The
  // one call must come from this press.
  await click(button('Delete it'))
  await expect.element(button('Delete it')).not.toBeInTheDocument()
  expect(onDelete).toHaveBeenCalledOnce()
})

test('a window pressed by its title gets the keyboard, and Escape closes it and then the next', async () => {
  await render(
    <>
      <Window name="Older" className="ms-0" />
      <Window name="Newer" className="me-0" />
    </>,
  )
  await click(button('Open Older'))
  await click(button('Open Newer'))
  await click(field('In Newer'))
  await click(named('heading', 'Older'))
  // The dialog itself takes the focus, not a field in it, so the "x" typed next must not turn up
  // in the window that had the keyboard before.
  await expect.element(dialog('Older')).toHaveFocus()
  await userEvent.keyboard('x')
  await expect.element(field('In Newer')).toHaveValue('')
  await userEvent.keyboard('{Escape}')
  // Both states are compared in one poll, so that an Escape which closed the two windows together
  // would not pass.
  await expect.poll(() => [stateOf('Older'), stateOf('Newer')]).toEqual([undefined, 'open'])

  // A layer above that has no use for the key.
  await click(field('In Newer'))
  const above = pushEscapeLayer(() => 'pass')
  await userEvent.keyboard('{Escape}')
  // Released right after the key, so that the layer does not outlive the test and take part in
  // later ones.
  above.release()
  await expect.element(dialog('Newer')).not.toBeInTheDocument()
})

test('an Escape that is held closes one thing alone', async () => {
  await render(<Window name="Notes">{ASKING['alert dialog']}</Window>)
  await click(button('Open Notes'))
  await click(button('Ask'))
  await atRest(page.getByRole('alertdialog'))
  await pressTo('{Escape}', button('Ask'))
  // Stands for the same key still held down after it closed the question. Only the fresh Escape
  // below, without `repeat`, may close the window.
  sendKey({ key: 'Escape', repeat: true })
  expect(stateOf('Notes')).toBe('open')
  sendKey({ key: 'Escape' })
  await expect.element(dialog('Notes')).not.toBeInTheDocument()
})

test('what a question was answered with may fail after it has closed, and is told then', async () => {
  heardConsole()
  const told = recordToasts()
  // Rejects rather than throws, so the failure arrives after the click handler has returned.
  const remove = () => Promise.reject(new Error('The project is locked.'))
  await render(
    <AlertDialog defaultOpen>
      <AlertDialogContent>
        <AlertDialogTitle>Sure?</AlertDialogTitle>
        <AlertDialogAction onClick={remove}>Delete it</AlertDialogAction>
      </AlertDialogContent>
    </AlertDialog>,
  )
  await click(button('Delete it'))
  // Compares the whole record, so exactly one notice may be raised, with the error's message as
  // its description.
  await expect
    .poll(() => told)
    .toEqual([['error', "That didn't go through", { description: 'The project is locked.' }]])
})

test('Tab leads through a floating window, as if it followed its opener', async () => {
  await render(
    <>
      <Window name="Notes" />
      <button type="button">After</button>
    </>,
  )
  // The order walked is Open Notes, Close, In Notes, After, and then the same way back. The last
  // Tab checks that the opener leads into a window that is already open.
  button('Open Notes').element().focus()
  await pressTo('{Enter}', button('Close'))
  await pressTo('{Tab}', field('In Notes'))
  await pressTo('{Tab}', button('After'))
  await pressTo('{Shift>}{Tab}{/Shift}', field('In Notes'))
  await pressTo('{Shift>}{Tab}{/Shift}', button('Close'))
  await pressTo('{Shift>}{Tab}{/Shift}', button('Open Notes'))
  await pressTo('{Tab}', button('Close'))
})

test("Tab leads through a card's window in the same way", async () => {
  await render(
    <>
      <Card />
      <button type="button">After</button>
    </>,
  )
  // The card's window first takes the focus itself, so one more Tab is needed to reach Close.
  // Going back, the stop before Close is the opener.
  button('Show').element().focus()
  await pressTo('{Enter}', dialog('Mara'))
  await pressTo('{Tab}', button('Close'))
  await pressTo('{Tab}', button('After'))
  await pressTo('{Shift>}{Tab}{/Shift}', button('Close'))
  await pressTo('{Shift>}{Tab}{/Shift}', button('Show'))
})

test("under a modal dialog, Tab also leads through the notices' buttons", async () => {
  await render(<Window name="Notes" root={{ modal: true }} />)
  button('Open Notes').element().focus()
  await pressTo('{Enter}', button('Close'))
  const undo = vi.fn()
  toast.success('Deleted', { action: { label: 'Undo', onClick: undo }, duration: Infinity })
  // The order is a ring of Close, In Notes and Undo. Stepping back from Close therefore wraps to
  // the notice, and stepping on from In Notes reaches it too.
  await pressTo('{Shift>}{Tab}{/Shift}', button('Undo'))
  await pressTo('{Tab}', button('Close'))
  await pressTo('{Tab}', field('In Notes'))
  await pressTo('{Tab}', button('Undo'))
  // Pressing Undo takes away the element that had the focus. The keyboard has to land back in the
  // dialog, which must not take this for a press outside.
  await pressTo('{Enter}', field('In Notes'))
  expect(undo).toHaveBeenCalledOnce()
  expect(stateOf('Notes')).toBe('open')
})

test('a card opened from a window lies above it, and each comes to the front when it is pressed', async () => {
  await render(
    <Window name="Notes" height="tall">
      <Card />
    </Window>,
  )
  await click(button('Open Notes'))
  await click(button('Show'))
  const card = await atRest(dialog('Mara'))
  expect(card.element().contains(seenAtCentreOf(card))).toBe(true)
  // Pressing the heading brings the tall window forward, which then covers the card's centre.
  await click(dialog('Notes').getByRole('heading'))
  expect(card.element().contains(seenAtCentreOf(card))).toBe(false)
})

test('an arrow key pressed in a window beside a card does not step the card', async () => {
  const onStep = vi.fn()
  await render(
    <>
      <Peek
        record={{ id: '1', kind: 'Contact', title: 'Mara', stepper: { index: 0, count: 3, onStep }, copyData: false }}
      />
      <Window name="Notes" />
    </>,
  )
  // The first arrow is pressed with the focus on the opener, outside the window, and has to step
  // the card. The second is pressed inside and must not. One call in total proves both, since
  // `index` stays 0 of 3 and a second step would have been possible.
  button('Open Notes').element().focus()
  await userEvent.keyboard('{ArrowRight}')
  await pressTo('{Enter}', button('Close'))
  await userEvent.keyboard('{ArrowRight}')
  expect(onStep).toHaveBeenCalledOnce()
})
