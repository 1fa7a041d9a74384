import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { MenuButton } from './menu-button'
import { useBlockMenuOverflowRows } from './overflow-rows'

/** A view's further actions, followed by those of the block around. */
export function BlockOverflowMenu({ items, title = 'More actions' }: { items: readonly MenuItem[]; title?: string }) {
  const own = items.filter(({ hidden }) => !hidden)
  const { rows, collect } = useBlockMenuOverflowRows(own.length > 0)
  if (own.length === 0) return null
  return (
    <MenuButton
      label="More actions"
      title={title}
      items={[...own, ...rows]}
      markers={{ 'data-block-overflow-menu': '' }}
      onPress={(button) => {
        collect(button, own)
        return true
      }}
    />
  )
}
