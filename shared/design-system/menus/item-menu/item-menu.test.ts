import { heardConsole } from '@quendal/kit/testing/console'
import { recordToasts } from '@quendal/kit/testing/recording-host'
import { expect, test, vi } from 'vitest'
import { drawerLevel } from './drawer/level'
import { isSubmenuItem, type MenuItem, type MenuSection, type SubmenuItem } from './entries'
import { menuOpensBeside } from './opens-beside'
import { withRowAdditions } from './row-additions'
import { entryOfShortcut, runMenuCommand, runMenuToggle } from './run-entries'

const command = (id: string, more: object = {}): MenuItem => ({ id, label: id, ...more })
const submenu = (id: string, ...items: MenuItem[]): SubmenuItem => ({
  kind: 'submenu',
  id,
  label: id,
  sections: items.length ? [{ items }] : [],
})
const action = (id: string, label: string, applies = true) => ({ id, label, applies, onClick() {} })
const DELETE = command('Delete', { tone: 'destructive' })
const controls = { beginEdit() {}, saveEdits() {}, cancelEdits() {} }

const outline = (sections: readonly MenuSection[]): string =>
  sections
    .map(({ id, items }) => {
      const labels = items.map((item) =>
        isSubmenuItem(item) ? `${item.label}(${outline(item.sections)})` : item.label,
      )
      return (id ? `${id}: ` : '') + labels.join(', ')
    })
    .join(' | ')

test.for([
  [
    'the first harmless section without a label takes them',
    [{ items: [submenu('More', DELETE)] }, { label: 'View', items: [command('Zoom')] }, { items: [command('Open')] }],
    { controls, brivel: submenu('brivel') },
    'More(Delete) | Zoom | Open, Edit row, Save changes, Discard changes, brivel()',
  ],
  [
    'an edit submenu takes the row',
    [{ items: [submenu('edit', command('Name'))] }],
    { controls },
    'edit(Name, Row), Save changes, Discard changes',
  ],
  [
    'an empty one gets a section',
    [{ items: [submenu('edit')] }],
    { controls: { beginEdit() {} } },
    'edit(edit-row: Row)',
  ],
  [
    'with nothing harmless they come first',
    [{ id: 'danger', items: [command('Leave')] }, { items: [DELETE] }],
    { controls: { saveEdits() {} } },
    'actions: Save changes | danger: Leave | Delete',
  ],
  [
    'what the menu has is not added again',
    [{ items: [command('table-save-row'), submenu('More', command('duplicate'), command('pin'))] }],
    {
      controls: { saveEdits() {} },
      actions: [action('a', 'Duplicate…'), action('pin', 'Keep'), action('b', 'Never', false), action('c', 'Share')],
    },
    'table-row-actions: Share | table-save-row, More(duplicate, pin)',
  ],
] as const)('row additions: %s', ([, sections, offers, shown]) => {
  expect(outline(withRowAdditions({ sections }, offers).sections)).toBe(shown)
})

test.for([
  [12, 0, undefined, true],
  [11, 0, undefined, false],
  [11, 5, 1000, false],
  [11, 6, 1000, true],
] as const)('%i entries under %i labels in %s px open beside: %s', ([entries, labels, height, beside]) => {
  const sections = Array.from({ length: entries }, (_, index) => ({
    label: index < labels ? 'Label' : undefined,
    items: [DELETE],
  }))
  expect(menuOpensBeside({ sections }, height)).toBe(beside)
})

test.for([
  [{ key: 'D' }, 'on'],
  [{ key: 'd', ctrlKey: true }, undefined],
  [{ key: 'Delete' }, undefined],
  [{ key: 'x' }, undefined],
] as const)('the key %o chooses %s', ([event, id]) => {
  const items = [
    command('hidden', { shortcutKey: 'd', hidden: true }),
    command('off', { shortcutKey: 'd', disabled: true }),
    command('on', { shortcutKey: 'd' }),
    submenu('More', command('deep', { shortcutKey: 'x' })),
  ]
  expect(entryOfShortcut([{ items }], { ctrlKey: false, metaKey: false, altKey: false, ...event })?.id).toBe(id)
})

test('a level of the drawer that has gone shows the top sections', () => {
  const sections = [{ items: [submenu('a', submenu('b', DELETE))] }]
  expect(drawerLevel({ sections }, ['a', 'b'])).toEqual({ title: 'b', sections: [{ items: [DELETE] }] })
  expect(drawerLevel({ sections }, ['a', 'gone'])).toEqual({ sections })
})

const fail = () => Promise.reject(new Error('The file is locked.'))
const TEXTS = { loading: 'Deleting', success: 'Deleted' }

test.for([
  ['a command', () => runMenuCommand({ id: 'x', label: 'Delete', onSelect: fail }), 'failed', "That didn't go through"],
  [
    'one with texts',
    () => runMenuCommand({ id: 'x', label: 'Delete', onSelect: fail, toast: TEXTS }),
    'failed',
    'Something went wrong',
  ],
  [
    'a toggle',
    () => runMenuToggle({ label: 'Delete', onCheckedChange: fail }, true),
    'toggle failed',
    "That didn't go through",
  ],
] as const)('%s that fails is told once, and logged', async ([, run, logged, told]) => {
  const heard = heardConsole()
  const toasts = recordToasts(['error', 'loading'])
  run()
  await expect.poll(() => toasts.filter(([level]) => level === 'error').map(([, words]) => words)).toEqual([told])
  expect(heard.error).toContain(`[ItemMenu] "Delete" ${logged}`)
})

test("the host's notice follows a command that has texts", () => {
  const toastPromise = vi.fn()
  runMenuCommand({ id: 'x', label: 'Delete', onSelect: fail, toast: { ...TEXTS, error: String } }, toastPromise)
  expect(toastPromise.mock.lastCall?.[1].error('why')).toBe('why')
})
