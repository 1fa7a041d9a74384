import type { MenuRow } from '@quendal/window-layer/port'
import { expect, test, vi } from 'vitest'
import { copiesOnPlatform } from '../testing/start-copy'
import { buildDockMenu, buildMenu, type MenuFacts } from './menu-rows'

const { start, withAda, platform } = copiesOnPlatform()

const FACTS: MenuFacts = {
  mac: false,
  packaged: true,
  accountWide: true,
  signedIn: false,
  front: null,
  apps: [],
  dock: null,
  update: { label: 'Check for Updates…', enabled: true },
}
const FRONT = { key: 'app-a', chatOn: false, otherForm: null }
const APPS = [
  { key: 'app-a', name: 'A' },
  { key: 'app-b', name: 'B' },
]

/** "File[Home - quit]": labels or roles, "-" for a separator, "*" for a tick. */
function outline(rows: readonly MenuRow[]): string {
  const words = rows.map((row) => {
    if (row === 'separator') return '-'
    return `${row.label ?? row.role}${row.checked ? '*' : ''}${row.submenu ? `[${outline(row.submenu)}]` : ''}`
  })
  return words.join(' ')
}

test.each<[Partial<MenuFacts>, string]>([
  [{}, 'File[Home - Sign In… - quit] edit-menu View[Reload Force Reload - reset-zoom'],
  [{}, 'full-screen] Apps[Add App…] window-menu help-menu[Quendal Help Check for Updates…]'],
  [{ packaged: false }, 'Force Reload developer-tools -'],
  [
    { signedIn: true, front: { ...FRONT, otherForm: 'built' } },
    'File[Home - Sign Out… Open Compiled Version Remove App… - quit]',
  ],
  [{ accountWide: false }, 'File[quit]'],
  [
    { accountWide: false, front: { ...FRONT, otherForm: 'quick' } },
    'File[Sign In… Open Quick Version Remove App… - quit]',
  ],
  [{ front: { ...FRONT, chatOn: true }, apps: APPS }, 'full-screen] Chat Apps[A* B - Add App…]'],
  [{ mac: true, front: { ...FRONT, chatOn: true } }, 'Chat[Chat] Apps[Add App…] window-menu help-menu[Quendal Help]'],
  [
    { mac: true },
    'app-menu[about Check for Updates… - services - hide hide-others unhide - quit] File[Home - Sign In… - close]',
  ],
  [{ mac: true, dock: { icons: true, choices: [] } }, 'Updates… - Dock Icons* - services'],
  [
    {
      dock: {
        icons: true,
        choices: [
          { id: 'z', name: 'Zebra', docked: true },
          { id: 'a', name: 'apple', docked: false },
        ],
      },
    },
    'Apps[Add App… - Keep in Dock[apple Zebra*]]',
  ],
])('the menu of %j holds %s', (facts, rows) => {
  expect(outline(buildMenu({ ...FACTS, ...facts }))).toContain(rows)
})

test('the Dock’s menu has no shortcuts', () => {
  expect(buildDockMenu(APPS, 'app-b').slice(1)).toEqual([
    { id: 'app:app-b', label: 'B', checked: true },
    'separator',
    { id: 'open-app', label: 'Add App…' },
  ])
})

test('the menu follows the window in front, and the app that was left counts while another program is', async () => {
  const copy = await withAda(['order-desk', 'field-notes'])
  const ticked = () => ['app:app-order-desk', 'app:app-field-notes'].map((id) => copy.menuRow(id)?.checked)
  await copy.pressMenu('app:app-order-desk')
  await copy.fake.switchAway()
  copy.application.menus.rebuild()
  expect({ ticked: ticked(), scaleFactor: copy.menuRow('app:app-order-desk')?.icon?.scaleFactor }).toEqual({
    ticked: [true, false],
    scaleFactor: 2,
  })
  await copy.pressMenu('home')
  expect({ ticked: ticked(), removeRow: copy.menuRow('remove-app'), chatRow: copy.menuRow('chat') }).toEqual({
    ticked: [false, false],
    removeRow: undefined,
    chatRow: undefined,
  })
})

test('a focus that changes nothing sends no menu', async () => {
  const copy = await withAda(['order-desk'])
  const sent = vi.spyOn(copy.fake.layer.menus, 'setApplicationMenu')
  await copy.fake.switchAway()
  await copy.focus('order-desk')
  expect(sent).not.toHaveBeenCalled()
})

test('Reload reloads the app’s page, also by its hidden shortcut, and has the first screen read again', async () => {
  const copy = await withAda(['order-desk'])
  await copy.page('order-desk').press('Ctrl+Shift+R')
  expect(copy.page('order-desk').seen.reloads).toEqual([{ pastCache: true }])
  const home = copy.fake.page(copy.homeWindow.page)
  const before = home.seen.sent.length
  await copy.fake.pressMenu('view:reload', copy.homeWindow)
  await copy.pressMenu('help')
  expect({ sent: home.seen.sent.length - before, reloads: home.seen.reloads, opened: copy.fake.opened }).toEqual({
    sent: 1,
    reloads: [],
    opened: [`${platform().settings.web}/help`],
  })
})

test('the update row follows the updater, from a check to the restart, which waits for what is not saved; an unpackaged copy’s stays grey', async () => {
  expect((await start()).menuRow('check-for-updates')?.enabled).toBe(false)
  const copy = await start({ system: 'darwin', packaged: true })
  copy.fake.updates.feed = { version: '2.0.0' }
  await copy.pressMenu('check-for-updates', 'OK')
  await expect.poll(() => copy.menuRow('check-for-updates')?.label).toBe('Restart to Update (2.0.0)')
  copy.fake.onLeave = () => false
  await copy.pressMenu('check-for-updates')
  expect([copy.fake.updates.installed, copy.fake.exitStatus]).toEqual([null, null])
  copy.fake.onLeave = () => true
  await copy.pressMenu('check-for-updates')
  await expect
    .poll(() => ({ version: copy.fake.updates.installed?.version, exitStatus: copy.fake.exitStatus }))
    .toEqual({ version: '2.0.0', exitStatus: 0 })
})

test.each(['Order Desk', 'New App'])(
  'a restart into an update asks first where it would take along what somebody has typed in %s',
  async (title) => {
    const copy = await withAda(['order-desk'], { system: 'darwin', packaged: true })
    copy.fake.updates.feed = { version: '2.0.0' }
    await copy.pressMenu('check-for-updates', 'OK')
    await expect.poll(() => copy.menuRow('check-for-updates')?.label).toBe('Restart to Update (2.0.0)')
    await copy.askHome('first-screen:page', 'new_app')
    const other = copy.fake.layer.windows.all().find((open) => open.title() === 'New App')?.page
    await (title === 'New App' && other ? copy.fake.page(other) : copy.page('order-desk')).press('a')
    await copy.pressMenu('check-for-updates', 'Cancel')
    expect(copy.fake.dialogs.at(-1)).toMatchObject({ message: 'Restart My Orvek?', defaultButton: 1 })
    expect([copy.fake.updates.installed, copy.fake.exitStatus]).toEqual([null, null])
    await copy.pressMenu('check-for-updates', 'Restart')
    await expect.poll(() => copy.fake.updates.installed?.version).toBe('2.0.0')
  },
)
