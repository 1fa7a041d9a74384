import { DeleteButton } from '@quendal/design-system/settings'
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ConfirmDialog, type ConfirmDialogProps } from '.'

const button = (name: string) => page.getByRole('button', { name, exact: true })
const dialog = page.getByRole('alertdialog', { name: 'Delete it?' })

function Deletion({ remove, ...props }: { remove?: () => unknown } & Partial<ConfirmDialogProps>) {
  const [open, setOpen] = useState(false)
  async function onConfirm(): Promise<void> {
    await remove?.()
    setOpen(false)
  }
  return (
    <>
      <DeleteButton aria-label="Delete" onClick={() => setOpen(true)} />
      <ConfirmDialog title="Delete it?" open={open} onOpenChange={setOpen} onConfirm={onConfirm} {...props} />
    </>
  )
}

afterEach(() => void vi.restoreAllMocks())

test('by keys alone: a deletion asks, fails once, says so once, and works the second time', async () => {
  heardConsole()
  const toasts = recordToasts()
  const firstTry = Promise.withResolvers()
  await render(<Deletion remove={vi.fn().mockReturnValueOnce(firstTry.promise)} />)
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(button('Cancel')).toHaveFocus()
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(button('Cancel')).toBeDisabled()
  await expect.element(dialog).toHaveFocus()

  firstTry.reject(new Error('It is in use.'))
  await expect.element(button('Confirm')).toHaveFocus()
  await expect
    .poll(() => toasts)
    .toEqual([['error', "That didn't go through", expect.objectContaining({ description: 'It is in use.' })]])
  await userEvent.keyboard('{Enter}')
  await expect.element(dialog).not.toBeInTheDocument()
  await expect.element(button('Delete')).toHaveFocus()
})

test('after a press of the mouse one sees, too, which button Enter would press', async () => {
  await render(<Deletion />)
  await button('Delete').click()
  await expect.element(button('Cancel')).toHaveFocus()
  await expect.element(button('Cancel')).toHaveStyle({ outlineStyle: 'solid', outlineWidth: '2px' })
})

test('being held belongs to one opening', async () => {
  const [old, fresh] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()]
  await render(<Deletion onConfirm={vi.fn().mockReturnValueOnce(old.promise).mockReturnValueOnce(fresh.promise)} />)
  await button('Delete').click()
  await button('Confirm').click()
  await userEvent.keyboard('{Escape}')
  await expect.element(dialog).not.toBeInTheDocument()

  await button('Delete').click()
  await expect.element(button('Confirm')).toBeEnabled()
  await button('Confirm').click()
  old.resolve()
  // A real key, so that the old action's end has been drawn by now.
  await userEvent.keyboard('a')
  await expect.element(button('Confirm')).toBeDisabled()
  fresh.resolve()
  await expect.element(button('Confirm')).toBeEnabled()
})

test.for<[Partial<ConfirmDialogProps>, string[]]>([
  [{ cancelLabel: null, confirmHeld: true, alternativeLabel: 'Archive', onAlternative() {} }, []],
  [{ busy: true, alternativeLabel: 'Archive', onAlternative() {} }, ['Cancel', 'Archive', 'Confirm']],
])('with no cancel button to take the keyboard, the panel does: %j', async ([props, labels]) => {
  await render(<Deletion {...props} />)
  await button('Delete').click()
  await expect.element(dialog).toHaveFocus()
  expect([...dialog.element().querySelectorAll('button:disabled')].map(({ textContent }) => textContent)).toEqual(
    labels,
  )
  expect(dialog.element().querySelector('button:enabled')).toBeNull()
})
