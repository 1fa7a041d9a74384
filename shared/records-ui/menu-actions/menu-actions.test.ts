/*
 * Holds the door table to what the menus share, and the registry to being one object with one
 * provider.
 */
import { expect, test } from 'vitest'
import { initRecordsMenuActions, MENU_ITEM_DOORS } from '.'

const doorOf = (menu: string, item: string) => MENU_ITEM_DOORS[menu]?.get(item)

test('what a record’s menu and the grid’s row menu share goes through one door', () => {
  const pairs = {
    archive: 'row-archive',
    merge: 'row-merge',
    'move-to-table': 'row-move-table',
    'link-record': 'row-link',
  }
  for (const [item, row] of Object.entries(pairs)) {
    expect(doorOf('recordActions', item)).toBe(doorOf('gridMenus', row))
  }
  // Sizes follow the order of the menus in the table. Adding or dropping an item changes its
  // menu's number here, for example 13 for recordActions: 3 under nav and 10 that write.
  expect(Object.values(MENU_ITEM_DOORS).map(({ size }) => size)).toEqual([21, 13, 9, 53])
})

test('the registry is made once', () => {
  expect(initRecordsMenuActions()).toBe(initRecordsMenuActions())
  expect(initRecordsMenuActions().providers()).toEqual(['records-ui-menus'])
})
