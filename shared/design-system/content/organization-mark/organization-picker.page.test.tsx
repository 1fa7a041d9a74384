/*
 * Drives OrganizationPicker in a real browser: when the search field appears, where the keyboard
 * goes, which presses reach the callbacks or the surroundings, how test organizations are held
 * back, and how a server's pages arrive. The picker tests render through the local Picker, which
 * fills in the required props and lets each test override them. PersonMark and ArchivedDisclosure
 * are checked at the end.
 */
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { ArchivedDisclosure, PersonMark } from '.'
import { OrganizationPicker, type OrganizationPickerProps } from './organization-picker'

/**
 * The ids are the indexes as strings, so "1" belongs to Company 1. What is passed as more lands on
 * each organization and can turn the whole list into test fixtures.
 */
const organizations = (count: number, more: object = {}) =>
  Array.from({ length: count }, (_, index) => ({ id: `${index}`, name: `Company ${index}`, ...more }))

/**
 * Three organizations are too few for a search field by default, so a test that types must pass
 * searchAt or more.
 */
const Picker = (props: Partial<OrganizationPickerProps>) => (
  <OrganizationPicker organizations={organizations(3)} onSelect={vi.fn()} {...props} />
)

const option = (name: string) => page.getByRole('option', { name })
const searchField = () => page.getByRole('searchbox', { name: 'Search organizations by name or abbreviation' })
/**
 * Reads the rows at once, without the retries of expect.element, so a list that is still to change
 * must be awaited first.
 */
const names = () =>
  page
    .getByRole('option')
    .elements()
    .map(({ textContent }) => textContent)

// Eight and nine lie on either side of the default threshold. The other two rows show that
// searchAt replaces it, and that NaN leaves the field out.
test.for<[string, Partial<OrganizationPickerProps>, boolean]>([
  ['eight', { organizations: organizations(8) }, false],
  ['nine', { organizations: organizations(9) }, true],
  ['three, from three on', { searchAt: 3 }, true],
  ['three, from nowhere on', { searchAt: Number.NaN }, false],
])('%s organizations have a search field: %s', async ([, props, has]) => {
  await render(<Picker {...props} />)
  expect(searchField().elements().length).toBe(Number(has))
})

test('the keyboard goes from the field into the list, along it, and to the row’s favourite button', async () => {
  // The spy around records the keys that bubble out of the picker, apart from Escape, which the
  // handler skips.
  const [onSelect, onToggleFavorite, around] = [vi.fn(), vi.fn(), vi.fn()]
  await render(
    // biome-ignore lint/a11y/noStaticElementInteractions: it stands for a menu around the picker.
    <div onKeyDown={({ key }) => key === 'Escape' || around(key)}>
      <Picker searchAt={1} activeOrganizationId="1" {...{ onSelect, onToggleFavorite }} />
    </div>,
  )
  // All three names contain "comp", so the search narrows nothing and the rows stay available for
  // the arrow keys.
  await searchField().fill('comp')
  // From the field the focus goes to the active organization, not simply to the one with the
  // lowest index.
  await userEvent.keyboard('{ArrowDown}')
  await expect.element(option('Company 1')).toHaveFocus()
  await userEvent.keyboard('{ArrowDown}{ArrowDown}{ArrowDown}{ArrowUp}')
  await expect.element(option('Company 0')).toHaveFocus()
  // The first Enter picks the focused row, Tab moves on to its favourite button, and the second
  // Enter presses that. A single onSelect call thus also proves that pressing the favourite button
  // is no pick.
  await userEvent.keyboard('{Enter}{Tab}{Enter}')
  expect([onSelect.mock.lastCall?.[0].id, onSelect.mock.calls.length]).toEqual(['0', 1])
  expect(onToggleFavorite.mock.calls).toEqual([['0', true]])
  // A menu around the picker would otherwise move its own focus with the same key.
  expect(around.mock.calls.flat()).not.toContain('ArrowDown')

  const chosen = option('Company 1').element()
  // The choice is told through aria-selected alone; a second state such as pressed or current
  // would announce it twice.
  expect([chosen.ariaSelected, chosen.ariaPressed, chosen.ariaCurrent]).toEqual(['true', null, null])
})

test('a press on a row is no press on what lies around the picker', async () => {
  const [onSelect, around] = [vi.fn(), vi.fn()]
  for (const look of ['default', 'menu'] as const) {
    const { unmount } = await render(
      // biome-ignore lint/a11y/useValidAnchor: the press must not follow it.
      <a href="#elsewhere" onClick={around}>
        <Picker look={look} onSelect={onSelect} />
      </a>,
    )
    await option('Company 2').click()
    await unmount()
  }
  // Two picks, one for each look. No click arrived at the link, and the empty hash shows that the
  // browser did not follow it either.
  expect([onSelect.mock.calls.length, around.mock.calls.length, location.hash]).toEqual([2, 0, ''])
})

test('test organizations stay apart until they are asked for', async () => {
  const fixtures = organizations(2, { isTestFixture: true })
  const real = { id: 'real', name: 'Northwind' }
  await render(<Picker organizations={[...fixtures, real]} searchAt={1} />)
  // One real organization is enough to keep the two fixtures out of the list.
  expect(names()).toEqual(['Northwind'])
  // The blanks around the word must not count: the sentence expected below quotes it trimmed.
  await searchField().fill(' company ')
  const line = (end: string) =>
    page.getByText(`All 2 matches for “company” are in your test organizations${end}`, { exact: true })
  await expect.element(line(' — show them.')).toBeVisible()
  await page.getByRole('button', { name: 'show them' }).click()
  await expect.element(line(', listed below.')).toBeVisible()
  // The line no longer offers its button after the press, so the focus has to land on the first
  // row that was revealed.
  await expect.element(option('Company 0')).toHaveFocus()
  await searchField().fill('nothing')
  await expect.element(page.getByText('No organization matches “nothing”.')).toBeVisible()
})

test('who belongs to test organizations alone sees them at once', async () => {
  const only = organizations(2, { isTestFixture: true })
  const { rerender } = await render(<Picker organizations={only} />)
  const sentence = 'Every organization you belong to is a test organization — all 2 are below.'
  await expect.element(page.getByText(sentence)).toBeVisible()
  expect(names()).toEqual(['Company 0', 'Company 1'])
  // With one of them active, the list holds that one alone: the others are held back again, but
  // where the user is now stays visible.
  await rerender(<Picker organizations={only} activeOrganizationId="1" />)
  expect(names()).toEqual(['Company 1'])
})

test('a search on the server keeps its field, and more rows come without losing the keyboard', async () => {
  const onQueryChange = vi.fn()
  // Plays the server: 2 of 4 are shown at first, and loading sets 4, which also turns hasMore
  // false and takes the button away. The focus then has no next button to go to and must reach
  // Company 0.
  function Paged() {
    const [shown, setShown] = useState(2)
    const more = { onQueryChange, hasMore: shown < 4, loadingMore: false, total: 4, onLoadMore: () => setShown(4) }
    return <Picker organizations={organizations(4).slice(0, shown)} more={more} />
  }
  const paged = await render(<Paged />)
  await page.getByRole('button', { name: 'Show more (2 of 4)' }).click()
  await expect.element(option('Company 3')).toBeVisible()
  await expect.element(option('Company 0')).toHaveFocus()
  await paged.unmount()

  const more = { onQueryChange, hasMore: false, loadingMore: false, onLoadMore: vi.fn() }
  // A single organization would have no field by itself; more brings it. The field must also
  // outlive an empty answer, or the search that led there could not be changed.
  const { rerender } = await render(<Picker organizations={organizations(1)} more={more} />)
  await searchField().fill('x')
  await rerender(<Picker organizations={[]} more={more} />)
  await expect.element(page.getByText('No organization matches “x”.')).toBeVisible()
  // The key is sent without focusing the field again, so it only arrives if the field kept the
  // focus through the rerender. The last assertion confirms it: clearing the field is reported as
  // an empty query.
  await userEvent.keyboard('{Backspace}')
  await expect.element(searchField()).toHaveFocus()
  expect(onQueryChange.mock.calls).toEqual([['x'], ['']])
})

test('a person without a name has a glyph, and a photo that fails gives way to the letter', async () => {
  const { rerender } = await render(<PersonMark label="Someone" />)
  await expect.element(page.getByRole('img', { name: 'Someone' })).toHaveTextContent('')
  // The letter comes from name, trimmed and in upper case, whereas the accessible name comes from
  // label.
  await rerender(<PersonMark label="Ada Lindqvist" name=" ada" photoUrl="data:image/png;base64,AAAA" />)
  await expect.element(page.getByRole('img', { name: 'Ada Lindqvist' })).toHaveTextContent('A')
})

// An undefined label stands for no toggle at all, the outcome of a count of 0 without a noun. The
// last row gives no count, and its countLabel is shown as it is.
test.for<[string, object, string | undefined]>([
  ['nothing', { count: 0 }, undefined],
  ['things by their name', { count: 0, noun: 'projects' }, 'Show archived projects'],
  ['some', { count: 2, noun: 'projects', open: true }, 'Hide archived projects (2)'],
  ['the last, while open', { count: 0, open: true, keepWhileOpen: true }, 'Archived (0)'],
  ['more than are counted', { countLabel: '99+' }, 'Archived (99+)'],
])('of %s put away, the toggle says so', async ([, props, label]) => {
  await render(<ArchivedDisclosure {...props}>Content</ArchivedDisclosure>)
  expect(
    page
      .getByRole('button')
      .elements()
      .map(({ textContent }) => textContent),
  ).toEqual(label ? [label] : [])
})
