import { entriesOf, type ItemMenuConfig, isSubmenuItem, type SubmenuItem } from '../entries'

export interface DrawerLevel extends Pick<SubmenuItem, 'sections' | 'search' | 'renderContent'> {
  readonly title?: string
}

/** The level at a path of submenu ids. When the menu has changed under the open drawer, the top sections. */
export function drawerLevel(config: ItemMenuConfig, path: readonly string[]): DrawerLevel {
  let level: DrawerLevel = { sections: config.sections, search: config.search }
  for (const id of path) {
    const submenu = entriesOf(level.sections)
      .filter(isSubmenuItem)
      .find((entry) => entry.id === id)
    if (!submenu) return { sections: config.sections }
    const { label: title, sections, search, renderContent } = submenu
    level = { title, sections, search, renderContent }
  }
  return level
}
