/*
 * Drives the explorer in a real browser the way a person does, by role and label: walking into a
 * value, copying, saving, hiding and managing paths. Results are read from the preview, from
 * titles that hold the access path, and from a small output that prints the shared store. Most
 * checks poll, because menus, lazily loaded dialogs and store updates settle after the action that
 * caused them.
 */
import { doubleKey } from '@quendal/design-system/layers/testing/hands'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { accessibilityProblems } from '@quendal/testing/accessibility'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { render } from 'vitest-browser-react'
import { collectBlockMenuRows } from '../../blocks/menu/rows'
import { SAVED_PATHS_KEY } from '../viewer/bookmarks'
import { RawJsonExplorer } from '.'
import { changeSavedPaths, makeJsonPathBookmark, useSavedPaths } from './saved-paths'

// Saved paths are kept in localStorage and would otherwise leak from one test into the next.
beforeEach(() => changeSavedPaths(() => []))
// Puts back the real clipboard after the test that replaces its writeText.
afterEach(() => vi.restoreAllMocks())

/**
 * The count is 0 so that a falsy value has to show and be copied like any other, and the empty
 * object gives a path to something without keys.
 */
const VALUE = { user: [{ name: 'Alice', home: { city: 'Porto' }, count: 0 }, { name: 'Bob' }], empty: {} }

/**
 * Exact names matter: "Save" would otherwise also find "Save current path", and "Name" the field
 * "Name:".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true })
const textbox = (name: string) => page.getByRole('textbox', { name, exact: true })
const key = (row: number) => page.getByRole('combobox', { name: 'Key', exact: true }).nth(row)
/**
 * A row exists once the one above it has a choice, so calls must go from row 0 downwards.
 */
async function choose(row: number, name: string): Promise<void> {
  await key(row).click()
  await page.getByRole('menuitemradio', { name, exact: true }).click()
}
/**
 * Undefined until the preview is on the page, which is why callers poll and don't read it once.
 */
const preview = (container: Element) => container.querySelector('[data-orvek-json-code]')?.textContent

test('keys lead into a value, and the way there is named, copied, saved and gone back to', async () => {
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  const tell = vi.fn()
  const { container } = await render(<RawJsonExplorer pageData={VALUE} onPathCopy={tell} />)
  // At the root there is no path worth copying yet.
  await expect.element(button('Copy access path')).toBeDisabled()
  expect(await accessibilityProblems(container)).toEqual([])
  await choose(0, 'user')
  await choose(1, 'Item 0')
  await choose(2, 'count')
  await expect.poll(() => preview(container)).toBe('0')
  await button('Copy access path').click()
  // "Item 0" is the explorer's word for a list entry; the copied path has the plain index [0] in
  // its place.
  await expect.poll(() => tell.mock.calls).toEqual([['data["user"][0]["count"]']])
  await button('Copy JSON').click()
  await expect.poll(() => copy.mock.lastCall).toEqual(['0'])

  await button('Save current path').click()
  await textbox('Name:').fill('Count')
  // Somebody else saves one meanwhile.
  changeSavedPaths((list) => [...list, makeJsonPathBookmark('data["empty"]', 'Theirs')])
  // Saving must append to the store's present list. If it used the list from when the dialog
  // opened, the path that came in between would be lost.
  await button('Save').click()
  await expect.poll(() => page.getByRole('dialog').query()).toBeNull()
  await button('Reset').click()
  // Back at the root, so that the later jump has a distance to cover and can't pass by standing
  // still.
  await expect.poll(() => preview(container)).toContain('"empty": {}')
  await button('View saved paths').click()
  await expect.element(page.getByRole('heading', { name: 'Theirs' })).toBeVisible()
  // Half faded in, its words have too little contrast.
  await Promise.all(document.getAnimations().map(({ finished }) => finished.catch(() => {})))
  expect(await accessibilityProblems(page.getByRole('dialog').element())).toEqual([])
  // "Theirs" was stored first and "Count" second, so the button at index 1 belongs to the latter.
  await button('Go').nth(1).click()
  await expect.poll(() => preview(container)).toBe('0')
  await expect.element(page.getByTitle('data["user"][0]["count"]')).toBeVisible()
})

// With the list itself as the root, labels take the item's index and the chosen field: the second
// item reads "1 · Bob" and its path is data[1], with no key before it.
test('items can be listed by a field', async () => {
  await render(<RawJsonExplorer pageData={VALUE.user} withSelect={false} />)
  await page.getByRole('combobox', { name: 'List by' }).click()
  await page.getByRole('menuitemradio', { name: 'name' }).click()
  await button('1 · Bob').click()
  await expect.element(page.getByTitle('data[1]')).toBeVisible()
})

// Hides at one level, resets, and finds the row offering to hide again, so hiding didn't outlast
// the change of level. It then hides at the root, where the preview must lose the names inside the
// key.
test('the content of the key that a person is at can be hidden, until another level shows', async () => {
  const { container } = await render(<RawJsonExplorer pageData={VALUE} withSelect={false} />)
  await button('user').click()
  // Collected anew at every call, as both label and action depend on the present state.
  const hideRow = () => collectBlockMenuRows(button('user').element())[0]
  await expect.poll(() => hideRow()?.label).toBe('Hide content')
  hideRow()?.run()
  await expect.poll(() => hideRow()?.label).toBe('Show content')
  await button('Reset').click()
  await expect.poll(() => hideRow()?.label).toBe('Hide content')
  hideRow()?.run()
  await expect.poll(() => preview(container)).toContain('"hidden": true')
  expect(preview(container)).not.toContain('Alice')
})

// The 5,000 keys and the "All" entry make 5,001 choices, of which 200 are listed. The last key
// lies far beyond those, so finding it shows that typing searches the whole set and not just the
// visible part.
test('of many keys some show, and all are found by typing', async () => {
  const many = Object.fromEntries(Array.from({ length: 5000 }, (_, index) => [`key ${index}`, index]))
  const { container } = await render(<RawJsonExplorer pageData={many} />)
  await key(0).click()
  await expect.element(page.getByText('200 of 5,001. Type to find the others.')).toBeVisible()
  await userEvent.keyboard('key 4999')
  await page.getByRole('menuitemradio', { name: 'key 4999' }).click()
  await expect.poll(() => preview(container)).toBe('4999')
})

/**
 * Reads the store through the same hook as the explorer, but stands outside it, so a test sees
 * what was really saved and not what a dialog displays.
 */
function Names() {
  return (
    <output>
      {useSavedPaths()
        .map(({ name, path }) => `${name} ${path}`)
        .join('; ')}
    </output>
  )
}

// After the first press the next row moves up under the pointer, and the second press lands on its
// button. "Path 1" must survive that; its name is matched exactly because "Path 10" to "Path 19"
// contain it.
test('a double press deletes one path', async () => {
  changeSavedPaths(() => Array.from({ length: 20 }, (_, id) => makeJsonPathBookmark('data', `Path ${id}`)))
  await render(<RawJsonExplorer pageData={VALUE} />)
  await button('View saved paths').click()
  await button('Delete').first().dblClick()
  await expect.element(page.getByRole('heading', { name: 'Path 1', exact: true })).toBeVisible()
  expect(page.getByRole('heading', { name: 'Path 0' }).query()).toBeNull()
})

test('Enter saves the path that was named, once', async () => {
  await render(
    <>
      <RawJsonExplorer pageData={VALUE} />
      <Names />
    </>,
  )
  await choose(0, 'user')
  await button('Save current path').click()
  // The keyboard types into whatever has focus, so the test must wait for the field before it
  // sends the name.
  await expect.element(textbox('Name:')).toHaveFocus()
  await userEvent.keyboard('Users')
  await doubleKey('{Enter}')
  await expect.poll(() => page.getByRole('dialog').query()).toBeNull()
  // An exact comparison: a second record from the second Enter would appear after a semicolon.
  expect(document.querySelector('output')?.textContent).toBe('Users data["user"]')
})

test('saved paths show at once what another window has changed', async () => {
  await render(<RawJsonExplorer pageData={VALUE} />)
  await button('View saved paths').click()
  await expect.element(page.getByText(/^No saved paths yet/)).toBeVisible()
  localStorage.setItem(SAVED_PATHS_KEY, JSON.stringify([{ name: 'Homes', path: 'data["user"]' }]))
  // Browsers send this event to other windows and not to the one that wrote, so the test
  // dispatches it itself. The record has no id, as one written by hand may.
  window.dispatchEvent(new StorageEvent('storage', { key: SAVED_PATHS_KEY }))
  await expect.element(page.getByRole('heading', { name: 'Homes' })).toBeVisible()
})

// Follows one record through adding, editing, cancelling and replacement by import. The store is
// checked before Cancel is pressed, which proves that edits are written while typing and that
// cancelling really restores them.
test('saved paths are changed one by one, and a change can be taken back', async () => {
  const toasts = recordToasts()
  await render(
    <>
      <RawJsonExplorer pageData={VALUE} />
      <Names />
    </>,
  )
  const saved = () => document.querySelector('output')?.textContent
  await button('Manage saved paths').click()
  await page.getByPlaceholder('Name').fill('Homes')
  await page.getByPlaceholder('JSON Path').fill('data["user"]')
  await button('Add').click()
  await expect.poll(saved).toBe('Homes data["user"]')
  await button('Edit').click()
  await expect.element(textbox('Name')).toHaveFocus()
  await textbox('Name').fill('Else')
  await expect.poll(saved).toBe('Else data["user"]')
  await button('Cancel').click()
  await expect.poll(saved).toBe('Homes data["user"]')
  await expect.element(button('Edit')).toHaveFocus()

  await button('Import').click()
  const pasted = textbox('Saved paths as JSON')
  // By key: a click so soon after the first one, in the same place, would be a double click.
  async function pressImport(): Promise<void> {
    // The manager behind has a button of the same name; the dialog's comes last in the document.
    button('Import').last().element().focus()
    await userEvent.keyboard('{Enter}')
  }
  // An object, though it has a name, isn't a list: the toast appears and the pasted text can be
  // replaced in the same field.
  await pasted.fill('{"name": "a"}')
  await pressImport()
  await expect.poll(() => JSON.stringify(toasts)).toContain('That is not a list of saved paths')
  await pasted.fill('[{"name": "a", "path": "data"}]')
  await pressImport()
  // The imported list takes the place of the old one, so "Homes" is gone.
  await expect.poll(saved).toBe('a data')
})
