import { benchmark } from '@quendal/testing/benchmark'
import { bundleOf } from '@quendal/testing/bundle-of'

const NOT_OF_MENUS = /design-system\/(dialog|drawer|item-menu\/drawer|title-tooltips)\/|react-dialog|vaul|dnd-kit/

benchmark('A page that imports a menu', async (row) => {
  for (const [name, module] of [
    ['DropdownMenuContent', 'dropdown-menu'],
    ['ContextMenuContent', 'context-menu'],
    ['MenuLookItem', 'menu-look'],
    ['ItemMenu', 'item-menu'],
  ]) {
    const { modules } = await bundleOf(`export { ${name} } from '@quendal/design-system/${module}'`)
    row(
      `${module}: modules of dialogs, drawers, the drag kit and the title layer`,
      modules.filter((file) => NOT_OF_MENUS.test(file)).length,
      0,
    )
  }
})
