/*
 * Runs the bar and its selection hook together in a real browser, because folding depends on
 * measured widths. The Files component hands the hook's latest result to a module variable, so a
 * test can change ticks directly or by clicks and then read the outcome. State settles only after
 * a render, which is why checks after such changes poll or wait for an element.
 */
import { Button } from '@quendal/design-system/control-button'
import { button, click, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { useState } from 'react'
import { beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { type RowSelection, SelectionBar, type SelectionBarProps, useRowSelection } from '.'

const keyOf = vi.fn((row: string) => row)
const pressed = vi.fn()
/**
 * Each render of Files replaces it, so read it anew after a change instead of keeping a copy.
 */
let selection: RowSelection<string, string>

// Only the recorded calls are cleared; keyOf still answers with the row itself.
beforeEach(() => void vi.clearAllMocks())

interface FilesProps extends Partial<SelectionBarProps> {
  rows?: string[]
  list?: string
  hold?: boolean
  width?: number
}

const ROWS = ['a', 'b', 'c']

/**
 * The three named actions have a fixed width, so the wrapper's width decides how many fold. Lock
 * stays enabled, so it can also unlock them.
 */
function Files({ rows = ROWS, list = 'one', hold, width = 900, ...props }: FilesProps) {
  selection = useRowSelection(rows, keyOf, list, { holdWhileLoading: hold })
  const [isLocked, setLocked] = useState(false)
  return (
    <div style={{ width }}>
      <SelectionBar selection={selection} noun="file" plural="files" {...props}>
        <Button onClick={() => setLocked(!isLocked)}>Lock</Button>
        {['Copy', 'Move', 'Send'].map((name) => (
          <Button key={name} style={{ width: 120 }} disabled={isLocked} onClick={() => pressed(name)}>
            {name}
          </Button>
        ))}
      </SelectionBar>
    </div>
  )
}

const box = () => page.getByRole('checkbox')

test('all rows are ticked and unticked, and the keyboard stays when the last tick goes', async () => {
  await render(<Files />)
  selection.toggle('b')
  await expect.element(box()).toHaveAttribute('aria-checked', 'mixed')
  await expect.element(button('1 selected')).toBeVisible()
  await click(named('checkbox', 'Select all files'))
  await expect.element(named('checkbox', 'Clear selected files')).toBeChecked()
  await click(button('Clear selection'))
  // The clear button is no longer offered once nothing is ticked, so the bar moves the focus to
  // the check box.
  await expect.element(named('checkbox', 'Select all files')).toHaveFocus()
  expect([selection.rows, selection.selecting]).toEqual([[], false])
})

test('ticks go with their rows, unless they are held, and with their list', async () => {
  const { rerender } = await render(<Files />)
  selection.setMany(['a', 'c'], true)
  await expect.poll(() => selection.rows).toEqual(['a', 'c'])
  keyOf.mockClear()
  selection.toggle('b')
  await expect.poll(() => selection.allSelected).toBe(true)
  // Ticking "b" makes one render, which asks for the key of each of the three rows once.
  expect(keyOf).toHaveBeenCalledTimes(ROWS.length)

  await rerender(<Files hold rows={['b']} />)
  // The ticks of "a" and "c" are held but not reported while their rows are missing.
  expect([selection.rows, selection.has('a')]).toEqual([['b'], false])
  await rerender(<Files hold />)
  expect(selection.rows).toEqual(ROWS)
  // Without the hold this render drops "a" and "c" for good, so only "b" is ticked when the rows
  // come back.
  await rerender(<Files rows={['b']} />)
  await rerender(<Files />)
  expect(selection.rows).toEqual(['b'])
  await rerender(<Files list="another" />)
  expect([selection.rows, selection.selecting]).toEqual([[], false])
})

test('the first press on the label starts choosing, and actions that are off say why', async () => {
  await render(<Files selectMode reasons={['No access', ' ', 'Archived', 'No access']} />)
  await click(button('Select files'))
  expect([selection.selecting, selection.rows]).toEqual([true, []])
  // The layer over the idle actions is hidden from assistive technology, so it has no role to be
  // found by.
  await page.elementLocator(document.querySelector('[data-selection-bar-idle-press]') as Element).click()
  // The blank reason is dropped and the repeated one merged. The text shows twice: in the bar and
  // in the toast.
  await expect.poll(() => page.getByText('No access · Archived').elements().length).toBe(2)
  await click(button('Select files'))
  expect(selection.allSelected).toBe(true)
})

test('actions that find no room fold into a menu, which presses them', async () => {
  const { rerender } = await render(<Files width={500} />)
  // At 500 the bar is narrow, and with nothing ticked its whole row of actions is hidden.
  await expect.poll(() => button('Copy').query()).toBeNull()
  selection.toggle('a')
  await click(button('More file actions'))
  await expect.element(named('menuitem', 'Send')).toBeVisible()
  expect(named('menuitem', 'Copy').query()).toBeNull()
  await pressTo('{End}', named('menuitem', 'Send'))
  await userEvent.keyboard('{Enter}')
  // The menu item clicks the folded button itself, so the button's own handler records the call.
  await expect.poll(() => pressed.mock.calls).toEqual([['Send']])
  await click(button('Lock'))
  await click(button('More file actions'))
  // Lock changes only the buttons' disabled state, which the fold must notice to update the menu.
  await expect.element(named('menuitem', 'Send')).toHaveAttribute('aria-disabled', 'true')
  await userEvent.keyboard('{Escape}')
  // The narrow limit includes 640, but here all actions find room, so the menu button is hidden.
  await rerender(<Files width={640} />)
  await expect.element(button('Send')).toBeVisible()
  expect(button('More file actions').query()).toBeNull()
})
