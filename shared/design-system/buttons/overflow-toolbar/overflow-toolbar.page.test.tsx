/*
 * Runs one toolbar in a real browser through wide, narrow and wide again, since folding depends on
 * measured widths. Along the way it checks that the row, the menu, the keyboard and
 * `openToolbarAction` agree on which actions are folded.
 */
import {
  DropdownMenu,
  DropdownMenuContent,
  DropdownMenuItem,
  DropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu'
import { button } from '@quendal/design-system/layers/testing/hands'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { OverflowToolbar, type OverflowToolbarProps, openToolbarAction, type ToolbarAction } from '.'

/**
 * Marks the item that was asked for, so that the test can see `openAt` arrive.
 */
const menu: OverflowToolbarProps['renderOverflowMenu'] = ({ actions, trigger, openAt, ...state }) => (
  <DropdownMenu {...state}>
    <DropdownMenuTrigger asChild>{trigger}</DropdownMenuTrigger>
    <DropdownMenuContent>
      {actions.map(({ id, label, onSelect }) => (
        <DropdownMenuItem key={id} data-asked={id === openAt || undefined} onSelect={() => void onSelect?.()}>
          {label}
        </DropdownMenuItem>
      ))}
    </DropdownMenuContent>
  </DropdownMenu>
)

const toolbar = (width: number, actions: readonly ToolbarAction[]) => (
  <div style={{ width }}>
    <OverflowToolbar actions={actions} renderOverflowMenu={menu} />
  </div>
)

test('what does not fit folds into the menu, hands on the keyboard and can be asked for', async () => {
  const archive = vi.fn()
  const actions: ToolbarAction[] = [
    { id: 'share', label: 'Share with people', stay: true },
    { id: 'print', label: 'Print', href: 'javascript:alert(1)' },
    { id: 'gone', label: 'Gone', hidden: true },
    { id: 'archive', label: 'Archive', onSelect: archive },
  ]
  // At 600 px nothing is folded, so there is no menu button and a request to open the menu for
  // "archive" finds no taker.
  const { container, rerender } = await render(toolbar(600, actions))
  await button('Archive').click()
  expect([archive.mock.calls.length, button('More actions').query(), openToolbarAction(container, 'archive')]).toEqual([
    1,
    null,
    false,
  ])

  // "Share with people" stays, so "Archive", the last of the others, folds first. It had the
  // keyboard from the click.
  await rerender(toolbar(200, actions))
  await expect.element(button('Archive')).not.toBeInTheDocument()
  await expect.element(button('Share with people')).toBeVisible()
  // The unseen copy is wider than 200 px but clipped, so it adds nothing to scroll.
  expect(container.firstElementChild?.scrollWidth).toBe(200)
  await expect.poll(() => document.activeElement !== document.body).toBe(true)

  expect(openToolbarAction(document.body, 'archive')).toBe(true)
  const item = page.getByRole('menuitem', { name: 'Archive' })
  await expect.element(item).toHaveAttribute('data-asked', 'true')
  await item.click()
  expect(archive).toHaveBeenCalledTimes(2)

  await userEvent.keyboard('{Escape}')
  await rerender(
    toolbar(600, [...actions, { id: 'run', label: 'Run', hideLabel: true, running: true, runningLabel: 'Running…' }]),
  )
  // "Run" would be the first to fold. As it is in the row, so is "Print", and the missing link
  // below shows that its `javascript:` address was refused.
  await expect.element(button('Run')).toHaveTextContent('Running…')
  expect(page.getByRole('link').query()).toBeNull()
})
