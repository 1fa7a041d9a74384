import { ItemMenuPanel, preloadForm } from './panel'
import { type ItemMenuProps, ItemMenuTrigger } from './trigger'

/** The menu of actions behind any item. Until its trigger is approached, nothing of the menu is mounted. */
export function ItemMenu(props: ItemMenuProps) {
  return <ItemMenuTrigger {...props} onForm={preloadForm} drawPanel={(panel) => <ItemMenuPanel {...panel} />} />
}

/** Read by the code that runs stored pages. */
ItemMenu.routeHeaderMenu = true
ItemMenu.lazyDataProps = ['config']
