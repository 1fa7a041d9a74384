/*
 * Presses real key combinations in a focused page under an application menu, and checks who gets
 * them. A key goes first to the page's "key" listeners, which can swallow it, then to a menu row
 * with that shortcut, and otherwise into the page's text. `pressed` collects the menu's share and
 * `typed` the page's, so each test compares both ends.
 */
import { expect, test } from 'vitest'
import type { MenuRow } from '../../port'
import { openWindow, type Side } from '../stage'

/**
 * One row for each case: visible, hidden but still active, greyed and so inactive, and rows that
 * have only a role, whose keys and actions come from the layer.
 */
const MENU: readonly MenuRow[] = [
  {
    label: 'File',
    submenu: [
      { id: 'shown', label: 'Shown', shortcut: 'CmdOrCtrl+Shift+H' },
      { id: 'hidden', label: 'Hidden', shortcut: 'CmdOrCtrl+1', visible: false },
      { id: 'greyed', label: 'Greyed', shortcut: 'CmdOrCtrl+G', enabled: false },
      'separator',
      { role: 'quit' },
    ],
  },
  { role: 'window-menu' },
  { id: 'chat', label: 'Chat', shortcut: 'CmdOrCtrl+J' },
]

export function keys({ start, site }: Side): void {
  async function pageUnderMenu() {
    const run = await start()
    run.layer.menus.setApplicationMenu(MENU)
    const { window, page } = openWindow(run.layer)
    const pressed: string[] = []
    run.layer.menus.on('pressed', (id, from) => pressed.push(`${id} in ${from?.id}`))
    await page.load(site().address('/'))
    // Keys go to the page that has the focus, so none may be pressed before this.
    await expect.poll(() => page.isFocused()).toBe(true)
    await run.page(page).typed()
    return { ...run, window, page, pressed, actor: run.page(page) }
  }

  test("a shortcut presses its row, hidden or not; a greyed row's key goes to the page", async () => {
    const { window, pressed, actor } = await pageUnderMenu()
    // The first three press rows. Ctrl+Alt+j matches no row because of the extra Alt, Ctrl+g meets
    // a greyed one and x has none, so these three reach the page as "jgx".
    for (const keys of ['Ctrl+Shift+h', 'Ctrl+1', 'Ctrl+j', 'Ctrl+Alt+j', 'Ctrl+g', 'x']) await actor.press(keys)
    await expect.poll(actor.typed).toBe('jgx')
    expect(pressed).toEqual(['shown', 'hidden', 'chat'].map((id) => `${id} in ${window.id}`))
  })

  test('a key is seen once, before the page, and a swallowed one reaches neither page nor menu', async () => {
    const { page, pressed, actor } = await pageUnderMenu()
    const seen: string[] = []
    const input = new Set<string>()
    page.on('input', (kind) => input.add(kind))
    page.on('key', ({ type, key, control, shift, cancel }) => {
      // Control and Shift send a keyDown of their own before the letter, and are left out here.
      if (type === 'keyDown' && key !== 'Control' && key !== 'Shift') seen.push(`${key} ${control} ${shift}`)
      if (key === 'j') cancel()
    })
    for (const keys of ['Ctrl+j', 'Escape', 'Shift+a', 'b']) await actor.press(keys)
    await expect.poll(actor.typed).toBe('Ab')
    expect(seen).toEqual(['j true false', 'Escape false false', 'A false true', 'b false false'])
    expect({ pressed, keyDown: input.has('keyDown') }).toEqual({ pressed: [], keyDown: true })
  })

  test.for([
    ['Ctrl+w', null],
    ['Ctrl+q', 0],
  ] as const)('the standard row under %s is carried out by the layer', async ([keys, status]) => {
    const { window, actor, exitStatus } = await pageUnderMenu()
    // Not awaited, since the page may be gone before the press can report back.
    void actor.press(keys)
    // Ctrl+w destroys the window and leaves the process running, hence a status of null. Ctrl+q
    // ends the process too, with 0.
    await expect
      .poll(() => ({ destroyed: window.isDestroyed(), exitStatus: exitStatus() }))
      .toEqual({ destroyed: true, exitStatus: status })
  })
}
