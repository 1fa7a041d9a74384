/*
 * Tries the floating sheet in a real browser: where the focus goes, how the page is held still,
 * and what may close the sheet. Small components own the open state, as a page would, so each test
 * goes the whole way from a click on the opener to the closing. The last test stacks two sheets
 * and a dialog, to see that they share one order for Escape and one hold on the page.
 */
import { Dialog, DialogContent, DialogTitle } from '@quendal/design-system/dialog'
import { button, click, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { FloatingSheet, type FloatingSheetProps } from '.'

/**
 * The given props come last, so a test can add children or replace any of the defaults. The name
 * serves both the opener's label and the sheet's title.
 */
function Opener({ name = 'Details', ...props }: { name?: string } & Partial<FloatingSheetProps>) {
  const [isOpen, setOpen] = useState(false)
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Open {name}
      </button>
      <FloatingSheet isOpen={isOpen} onClose={() => setOpen(false)} title={name} {...props} />
    </>
  )
}

/**
 * Finds a sheet by its accessible name, so each use also checks that the title names the right
 * dialog.
 */
const sheet = (name: string) => named('dialog', name)

test('an open sheet has the keyboard to itself, holds the page, and gives both back', async () => {
  await render(
    <div style={{ height: 3000, paddingTop: 1000 }}>
      <Opener>
        <button type="button">Inside</button>
      </Opener>
      <button type="button">Behind</button>
    </div>,
  )
  expect(document.getElementById('sheet-title')).toBeNull()
  // The page must be scrolled before the sheet opens, or there would be no position to keep and
  // give back.
  window.scrollTo(0, 700)
  await click(button('Open Details'))
  // The sheet itself takes the focus, not its first button, so the first Tab below lands on Close.
  await expect.element(sheet('Details')).toHaveFocus()
  expect(await accessibilityProblems(sheet('Details').element())).toEqual([])
  // The body is fixed and moved up by the 700px scrolled, so the page seems to stand still.
  expect(document.body.style.top).toBe('-700px')
  await pressTo('{Tab}', button('Close'))
  await pressTo('{Tab}', button('Inside'))
  // Close and Inside are the only two stops: Tab after the last goes round to the first, and
  // Shift+Tab from the first goes to the last. Behind is never reached.
  await pressTo('{Tab}', button('Close'))
  await pressTo('{Shift>}{Tab}{/Shift}', button('Inside'))
  await pressTo('{Escape}', button('Open Details'))
  // The scroll position has to be set again after the body is released, as a fixed body leaves the
  // page nothing to scroll.
  expect([window.scrollY, document.body.style.position]).toEqual([700, ''])
  // The focus is truly back in its old place: the next Tab goes on from the opener to the button
  // after it.
  await pressTo('{Tab}', button('Behind'))
})

test('unsent work is only closed by the button', async () => {
  await render(<Opener holdsUnsentWork />)
  await click(button('Open Details'))
  // Escape and a click on the backdrop are both tried before the sheet is looked for, so it has to
  // outlast the two.
  await userEvent.keyboard('{Escape}')
  ;(page.getByTestId('floating-sheet-backdrop').element() as HTMLElement).click()
  await expect.element(sheet('Details')).toBeVisible()
  await click(button('Close'))
  await expect.element(sheet('Details')).not.toBeInTheDocument()
})

test('of two sheets and a dialog each is named by its own title, and one key closes one', async () => {
  // Without backdrops the other openers stay within reach while a sheet is open, which the
  // stacking below needs.
  await render(
    <>
      <Opener name="First" hasBackdrop={false} />
      <Opener name="Second" hasBackdrop={false} position="left">
        <button type="button">Inside</button>
      </Opener>
      <ManagedDialog />
    </>,
  )
  await click(button('Open First'))
  await click(button('Open Second'))
  await expect.element(sheet('First')).toBeVisible()
  // The newest sheet takes the focus although the first one is still open. The click that follows
  // goes through the DOM and so reaches its button whatever lies over it.
  await expect.element(sheet('Second')).toHaveFocus()
  ;(button('Ask').element() as HTMLElement).click()
  await expect.element(sheet('Question')).toBeVisible()

  // Each Escape closes the newest layer alone: first the dialog, then the second sheet, then the
  // first. The check after each key shows that the one below has stayed.
  await userEvent.keyboard('{Escape}')
  await expect.element(sheet('Question')).not.toBeInTheDocument()
  await expect.element(sheet('Second')).toBeVisible()
  await userEvent.keyboard('{Escape}')
  await expect.element(sheet('Second')).not.toBeInTheDocument()
  // The page is held until the last one lets go.
  expect(document.body.style.position).toBe('fixed')
  await userEvent.keyboard('{Escape}')
  await expect.element(sheet('First')).not.toBeInTheDocument()
  // Only now is the body released; had each sheet undone the hold by itself, the page would have
  // moved under the first one.
  expect(document.body.style.position).toBe('')
})

/**
 * The dialog is another component than the sheet, so this shows that the order of closing holds
 * across kinds of overlay.
 */
function ManagedDialog() {
  const [open, setOpen] = useState(false)
  return (
    <>
      <button type="button" onClick={() => setOpen(true)}>
        Ask
      </button>
      <Dialog open={open} onOpenChange={setOpen}>
        <DialogContent aria-describedby={undefined}>
          <DialogTitle>Question</DialogTitle>
        </DialogContent>
      </Dialog>
    </>
  )
}
