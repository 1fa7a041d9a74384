/*
 * Builds the menu behind a row's three dots, in two forms that share one trigger and one way of
 * turning actions into entries. The forms differ in what the menu can reach: one leaves the row's
 * contexts as they are, the other sets them to null for everything below it.
 */
import { LazyItemMenu } from '@quendal/design-system/item-menu/lazy-item-menu'
import {
  TableRowBrivelContext,
  TableRowControlsContext,
  TableRowMenuActionsContext,
  toRowMenuItem,
} from '@quendal/design-system/table-contexts'
import { EllipsisGlyph } from '@quendal/icons/glyphs'
import { TapTargetButtonTransparent } from '@quendal/tap-target'
import { type IconAction, isOff } from './actions'

interface RowMenuProps {
  actions: readonly IconAction[]
  label?: string
}

/**
 * A tooltip becomes the description only if it differs from the label, so "Edit" is not said
 * twice. The action's own dataAttributes come last and win over the default mark.
 */
const entryOf = (action: IconAction) => ({
  ...toRowMenuItem(action),
  ...(action.tooltip && action.tooltip !== action.label && { description: action.tooltip }),
  dataAttributes: { 'data-orvek-table-overflow-action': action.id, ...action.dataAttributes },
})

/**
 * Gives a function, so the entries are built only when the menu calls it. Without actions there is
 * no section at all.
 */
const configOf = (actions: readonly IconAction[]) => () => ({
  sections: actions.length > 0 ? [{ id: 'actions', items: actions.map(entryOf) }] : [],
})

function MoreButton({ label, ...marks }: { label: string; disabled?: boolean; 'data-orvek-table-row-copy-menu'?: '' }) {
  return (
    <TapTargetButtonTransparent
      tone="muted"
      ariaLabel={label}
      icon={<EllipsisGlyph />}
      data-orvek-table-row-actions-overflow=""
      {...marks}
    />
  )
}

/** All actions of a row, with its copy and export. */
export function CopyHostingMenu({ actions, label = 'More actions' }: RowMenuProps) {
  return (
    <LazyItemMenu align="end" config={configOf(actions)}>
      {MoreButton({ label, 'data-orvek-table-row-copy-menu': '' })}
    </LazyItemMenu>
  )
}

/** The actions alone. What the row offers its menus stays where it stands. */
export function RowOverflowMenu({ actions, label = 'More actions' }: RowMenuProps) {
  // An empty list also turns the button off, since every() is true for it.
  return (
    <TableRowBrivelContext value={null}>
      <TableRowControlsContext value={null}>
        <TableRowMenuActionsContext value={null}>
          <LazyItemMenu align="end" config={configOf(actions)}>
            {MoreButton({ label, disabled: actions.every(isOff) })}
          </LazyItemMenu>
        </TableRowMenuActionsContext>
      </TableRowControlsContext>
    </TableRowBrivelContext>
  )
}
