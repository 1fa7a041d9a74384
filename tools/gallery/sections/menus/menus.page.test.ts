/*
 * Runs the gallery's checks on the menus group. Each case names a section and the presses that
 * open its overlay, in order: a submenu's row can be pressed only after its menu has opened.
 */
import { checkSections, openMenu, press } from '../../testing/check-sections'

await checkSections(({ group }) => group === 'menus', {
  'a menu and its submenu': ['menus', () => press('Width standard'), () => press('Sort by')],
  'a context menu': ['menus', () => openMenu('Right-click, or press and hold')],
  'a select': ['menus', () => press('Access, default')],
  'an item menu and what a submenu draws': ['item-menus', () => press('As a dropdown'), () => press('Rename')],
  "an item menu's drawer": ['item-menus', () => press('As a drawer'), () => press('Rename')],
  'a command palette': ['commands', () => press('Open the palette')],
  'a command picker': ['commands', () => press('Pick')],
})
