/*
 * Renders the row actions in a real browser and checks what only shows there: where presses go,
 * where icons stand, what the menu lists and how the keyboard moves. The rows are made of small
 * actions named by their id, so the expected lists can be read directly.
 */
import { atRest, click, named, pressTo } from '@quendal/design-system/layers/testing/hands'
import { RowBrivelLauncher } from '@quendal/design-system/row-brivel-launcher'
import { OrvekDataTableHost } from '@quendal/design-system/table-contexts'
import { PlusGlyph } from '@quendal/icons/glyphs'
import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { type IconAction, mergeActionSlots, TableIconActions } from '.'

const action = (id: string, more: Partial<IconAction> = {}): IconAction => ({
  id,
  label: id,
  icon: PlusGlyph,
  onClick() {},
  ...more,
})

test('two icons and a menu with everything; no press reaches the row, and a failure is told', async () => {
  const toasts = recordToasts()
  const [onRowClick, onEdit] = [vi.fn(), vi.fn()]
  // Delete comes first here on purpose: the icons keep the given order, while the menu must move
  // it to the end. With three actions, only Delete and Edit become icons.
  const actions = [
    action('Delete', { tone: 'destructive', onClick: () => Promise.reject(new Error('It is locked.')) }),
    action('Edit', { onClick: onEdit }),
    action('Share', { disabled: true }),
  ]
  await render(
    // biome-ignore lint/a11y: a row that opens.
    <div onClick={onRowClick}>
      <TableIconActions actions={actions} />
    </div>,
  )
  // Two icons and the menu button. Share is only in the menu.
  expect(page.getByRole('button').elements()).toHaveLength(3)
  await click(named('button', 'Edit'))
  const more = named('button', 'More actions')
  // The element is kept so that the check below can tell that opening the menu left the same
  // button in the page, and did not swap it for another.
  const trigger = more.element()
  await click(more)
  await atRest(page.getByRole('menuitem', { name: 'Edit' }))
  expect([
    more.element(),
    page
      .getByRole('menuitem')
      .elements()
      .map(({ textContent }) => textContent),
  ]).toEqual([trigger, ['Edit', 'Share', 'Delete']])
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  // The rejection arrives after the click has returned, so the toast has to be waited for.
  await expect.poll(() => toasts.length).toBe(1)
  // The zero covers the icon, the menu button and the menu entry alike: none of these presses may
  // open the row.
  expect([onEdit.mock.calls.length, onRowClick.mock.calls.length]).toEqual([1, 0])
})

test('an action stands in the same place on every row', async () => {
  // Each letter is an action: the first row has e and d, the second e, s and d. The merged places
  // are e, s, d, of which two fit as icons.
  const rows = ['ed', 'esd'].map((ids) => [...ids].map((id) => action(id)))
  const slots = mergeActionSlots(rows)
  const { container } = await render(
    rows.map((actions) => (
      <p key={actions.length}>
        <TableIconActions actions={actions} slots={slots} />
      </p>
    )),
  )
  // Reads place, inertness and left edge of each slot. Rounding keeps fractions of a pixel out of
  // the comparison.
  const placesIn = (row: Element) =>
    [...row.querySelectorAll<HTMLElement>('[data-orvek-table-action-slot]')].map((slot) => [
      slot.dataset.orvekTableActionSlot,
      slot.inert,
      Math.round(slot.getBoundingClientRect().x),
    ])
  const [first = [], second = []] = [...container.querySelectorAll('p')].map(placesIn)
  // The first row lacks s, so its second place is an inert blank. Its d is not pulled forward and
  // stays in the menu.
  expect(first.map(([place, inert]) => [place, inert])).toEqual([
    ['e', false],
    ['s', true],
  ])
  expect(first.map(([, , x]) => x)).toEqual(second.map(([, , x]) => x))
})

test('drawn buttons in the place of actions give a warning, and nothing breaks', async () => {
  const heard = heardConsole()
  // The cast lets an element pass where the types demand a list, as a caller outside the type
  // check could do.
  await render(<TableIconActions actions={(<b>Old</b>) as never} />)
  await expect.element(named('button', 'Row actions unavailable')).toBeDisabled()
  expect(String(heard.warn)).toContain('must return icon action descriptors')
})

test('a row whose copy goes into a menu gets one, opened by keys alone', async () => {
  heardConsole()
  const mountPalette = vi.fn()
  const preparePrimary = vi.fn()
  // Stands in for the real copy controls: it draws nothing and hands its controller over while
  // rendering.
  const CopyControls = ({ controllerRef }: { controllerRef(controller: object): void }) => {
    controllerRef(controller)
    return null
  }
  const controller = { mountPalette, preparePrimary }
  await render(
    <OrvekDataTableHost value={{ CopyControls }}>
      <RowBrivelLauncher copy={{ data: {}, dataType: 'Row', label: 'Acme' }} placement="menu" controls={{}} />
    </OrvekDataTableHost>,
  )
  const menu = named('button', 'Actions for Acme')
  await expect.element(menu).toBeVisible()
  // Focus is set by hand, so that Enter alone opens the menu and Escape has a button to return to.
  menu.element().focus()
  const copy = page.getByRole('menuitem', { name: 'Copy and export' })
  await userEvent.keyboard('{Enter}')
  await atRest(copy)
  await pressTo('{Escape}', menu)
})
