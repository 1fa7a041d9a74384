/*
 * Drives the editable label in a real browser with keys, clicks and notices. A small host
 * component plays the page that owns the name: it saves through a mock and has a button that
 * changes the name from outside. The tests cover keyboard use, a change made elsewhere during an
 * edit, saves that fail, and opening by double click.
 */
import { button, doublePress, named, sendKey } from '@quendal/design-system/layers/testing/hands'
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { EditableLabel, type EditableLabelProps } from '.'

const field = named('textbox', 'Name')

/** Presses that button of the latest notice. */
function keepMine(toasts: unknown[][]): void {
  // Each recorded notice is a list of kind, title and options, and the button sits in the options.
  // With no notice, or one without a button, nothing is pressed and the test fails at its next
  // expectation.
  const { action } = (toasts.at(-1)?.[2] ?? {}) as { action?: { onClick(): void } }
  action?.onClick()
}

/**
 * The name changes only after commit has resolved, so a rejected save leaves the old one standing,
 * as a server that refused would.
 */
function Label({ commit, ...props }: { commit?: (name: string) => unknown } & Partial<EditableLabelProps>) {
  const [name, setName] = useState('Orders')
  async function onCommit(next: string): Promise<void> {
    await commit?.(next)
    setName(next)
  }
  return (
    <>
      <EditableLabel value={name} onCommit={onCommit} {...props} />
      <button type="button" onClick={() => setName('Sales')}>
        Elsewhere
      </button>
    </>
  )
}

test('a name is changed by keys alone, and the keyboard stays with it', async () => {
  const commit = vi.fn()
  await render(<Label commit={commit} validate={(name) => (name === 'x' ? 'Too short.' : null)} />)
  await userEvent.keyboard('{Tab}{Enter}')
  await expect.element(field).toHaveFocus()
  // The field opens with its text selected, so this "x" replaces "Orders". The refusal keeps the
  // field open, and the "y" that follows makes "xy".
  await userEvent.keyboard('x{Enter}')
  await expect.element(page.getByText('Too short.')).toBeVisible()
  await userEvent.keyboard('y')
  // Key code 229 marks a key that an input method is handling, and a repeat comes from a key held
  // down. Neither may save, though "xy" is now a valid name.
  sendKey({ key: 'Enter', keyCode: 229 })
  sendKey({ key: 'Enter', repeat: true })
  expect(commit).not.toHaveBeenCalled()
  await userEvent.keyboard('{Enter}')
  await expect.element(button('Rename name: xy')).toHaveFocus()

  await userEvent.keyboard('{Enter}z{Escape}')
  await expect.element(button('Rename name: xy')).toHaveFocus()
  // One call in all: Escape dropped the "z" without saving.
  expect(commit.mock.calls).toEqual([['xy']])
})

test('a name that changes elsewhere meanwhile is not replaced unasked', async () => {
  const toasts = recordToasts()
  const commit = vi.fn()
  await render(<Label commit={commit} />)
  await button('Rename name: Orders').click()
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('Mine')
  // Pressed without the keyboard, which would end the edit.
  const elsewhere = button('Elsewhere').element() as HTMLElement
  elsewhere.click()
  await expect.poll(() => toasts.at(-1)).toMatchObject(['info', 'Changed elsewhere', { description: 'Newer: “Sales”' }])
  // The edit began from "Orders" but "Sales" stands there now, so saving stops at a warning. The
  // write happens only when its button is pressed.
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => toasts.at(-1)).toMatchObject(['warning', 'Changed elsewhere', {}])
  expect(commit).not.toHaveBeenCalled()
  keepMine(toasts)
  await expect.element(button('Rename name: Mine')).toBeVisible()
})

test.for(['optimistic', 'await'] as const)('a save that fails (%s) loses no name', async (commitMode) => {
  heardConsole()
  const toasts = recordToasts()
  // Only the first save is refused, so trying again can succeed.
  const commit = vi.fn().mockRejectedValueOnce(new Error('It is locked.'))
  await render(<Label commit={commit} commitMode={commitMode} />)
  await button('Rename name: Orders').click()
  await expect.element(field).toHaveFocus()
  await userEvent.keyboard('Mine')
  await userEvent.keyboard('{Enter}')
  await expect.poll(() => JSON.stringify(toasts)).toContain('It is locked.')
  // In "await" mode the field is still open with the typed name and the keyboard, so Enter tries
  // again. In "optimistic" mode it has already closed, and the notice's button is the way back.
  if (commitMode === 'await') {
    await expect.element(field).toHaveValue('Mine')
    await expect.element(field).toHaveFocus()
    await userEvent.keyboard('{Enter}')
  } else keepMine(toasts)
  await expect.element(button('Rename name: Mine')).toBeVisible()
})

test('a name that could not be saved replaces none that was given since, however late it is tried again', async () => {
  heardConsole()
  const toasts = recordToasts()
  const commit = vi.fn().mockRejectedValueOnce(new Error('It is locked.'))
  await render(<Label commit={commit} />)
  await button('Rename name: Orders').click()
  await userEvent.keyboard('Mine{Enter}')
  await expect.poll(() => JSON.stringify(toasts)).toContain('It is locked.')
  await button('Elsewhere').click()
  // The retry still remembers that it started from "Orders". Finding "Sales" it warns and writes
  // nothing, so the newer name stays.
  keepMine(toasts)
  await expect.poll(() => toasts.at(-1)).toMatchObject(['warning', 'Changed elsewhere', {}])
  await expect.element(button('Rename name: Sales')).toBeVisible()
})

test('a double click can be asked for, and a blank name has its fallback', async () => {
  const commit = vi.fn()
  await render(<Label commit={commit} activation="doubleClick" emptyFallback="Untitled" className="mt-40" />)
  await button('Rename name: Orders').click()
  expect(field.query()).toBeNull()
  // Else the engine would take that press for the first half of the next two.
  await button('Elsewhere').click()
  await doublePress(button('Rename name: Sales'))
  await expect.element(field).toHaveFocus()
  // The blanks replace the selected name and are trimmed to nothing. The click outside then takes
  // the keyboard away, which commits the fallback.
  await userEvent.keyboard('  ')
  await button('Elsewhere').click()
  await expect.poll(() => commit.mock.calls).toEqual([['Untitled']])
})
