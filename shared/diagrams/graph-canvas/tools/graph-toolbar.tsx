/*
 * Draws the tools of a canvas in one row that adapts to its room. Two unseen copies of the row,
 * one with labels and one with icons, are measured after rendering, and their widths against the
 * available width decide how the real row looks. In a compact row the pinned tools stay and the
 * rest move into a menu. Copies and real row are built from the same parts, so a change to a
 * button changes the measured width with it.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { DropdownMenu, DropdownMenuTrigger } from '@quendal/design-system/dropdown-menu'
import { MenuLookDropdownContent } from '@quendal/design-system/menu-look'
import { RovingGroup } from '@quendal/design-system/roving-group'
import { ChevronDownGlyph, EllipsisGlyph } from '@quendal/icons/glyphs'
import { Fragment, useLayoutEffect, useRef, useState } from 'react'
import { chooseToolbarMode, shownGroups, splitPinned, type ToolbarMode, type ToolbarWidths } from './groups'
import type { ToolbarGroup, ToolbarItem } from './toolbar'
import { ToolbarMenuSections, ToolsMenu } from './toolbar-menu'

interface GraphToolbarProps {
  readonly groups: readonly ToolbarGroup[]
  /** In pixels; without it, there is room for all. */
  readonly available?: number
  readonly phone?: boolean
  readonly mode?: ToolbarMode
  readonly className?: string
  readonly 'aria-label'?: string
}

/** The tools of a canvas, in one row: with labels, as icons, or the most important ones and a menu for the others. */
export function GraphToolbar({
  groups: given,
  available,
  phone = false,
  mode: wanted,
  className,
  'aria-label': name = 'Graph tools',
}: GraphToolbarProps) {
  const groups = shownGroups(given)
  // `groups` is a new array in each render and would start the measuring effect every time. This
  // string changes only with the ids, the labels or their order, so a tool that is merely pressed
  // is not measured again.
  const signature = JSON.stringify(groups.map(({ id, items }) => [id, items.map((item) => [item.id, item.label])]))
  const copies = useRef<HTMLDivElement>(null)
  // Widths of 0 fit anywhere, so outside a phone the first pass draws labels. The layout effect
  // sets the real widths before the browser paints.
  const [widths, setWidths] = useState<ToolbarWidths>({ labels: 0, icons: 0 })
  // biome-ignore lint/correctness/useExhaustiveDependencies: Only other tools or labels have other widths.
  useLayoutEffect(() => {
    // The order is that of the two copies below: labels first, then icons. With no tools there are
    // no copies, and both widths become 0.
    const [labels, icons] = [...(copies.current?.children ?? [])].map((row) => Math.ceil(row.scrollWidth))
    setWidths({ labels: labels ?? 0, icons: icons ?? 0 })
  }, [signature])
  // This has to come after the hooks, since their number must be the same when tools appear later.
  if (groups.length === 0) return null

  // A mode given by the host wins over what the widths say.
  const mode = wanted ?? chooseToolbarMode(available, widths, phone)
  const { pinned, others } = splitPinned(groups)
  return (
    <div className={cn('relative min-w-0', className)} data-graph-toolbar-mode={mode}>
      <div ref={copies} className="invisible absolute h-0 w-0 overflow-hidden" aria-hidden inert>
        <Row groups={groups} withLabels isCopy />
        <Row groups={groups} isCopy />
      </div>
      <RovingGroup
        role="toolbar"
        aria-label={name}
        className="flex w-max max-w-full items-center gap-1 rounded-lg border bg-card p-1 shadow-sm"
        data-graph-toolbar-row
      >
        {mode === 'compact' ? (
          <>
            <Groups groups={pinned} />
            {pinned.length > 0 && others.length > 0 && <Divider />}
            {others.length > 0 && <MoreTools groups={others} />}
          </>
        ) : (
          <Groups groups={groups} withLabels={mode === 'labels'} />
        )}
      </RovingGroup>
    </div>
  )
}

interface GroupsProps {
  readonly groups: readonly ToolbarGroup[]
  readonly withLabels?: boolean
  /** Only measured, and never seen. */
  readonly isCopy?: boolean
}

/**
 * `w-max` keeps the natural width even though the box around the copies has none. Border, padding
 * and gaps repeat those of the visible row; if they differ, the row changes its mode at the wrong
 * width.
 */
const Row = (props: GroupsProps) => (
  <div className="flex w-max items-center gap-1 border p-1">
    <Groups {...props} />
  </div>
)

/**
 * The same drawing serves the copies, the full row and the pinned part. Dividers stand only
 * between groups, so the first one has none before it.
 */
const Groups = ({ groups, withLabels = false, isCopy = false }: GroupsProps) =>
  groups.map(({ id, label, items }, index) => (
    <Fragment key={id}>
      {index > 0 && <Divider />}
      {/* biome-ignore lint/a11y/useSemanticElements: The tools are no form's fields. */}
      <div role="group" aria-label={label} className="flex items-center gap-1" data-graph-toolbar-group={id}>
        {items.map((item) =>
          item.kind === 'menu' ? (
            <ToolMenu key={item.id} item={item} withLabel={withLabels} isCopy={isCopy} />
          ) : (
            <Tool key={item.id} item={item} withLabel={withLabels} isCopy={isCopy} />
          ),
        )}
      </div>
    </Fragment>
  ))

const Divider = () => <span aria-hidden className="h-5 w-px shrink-0 bg-border" />

interface ToolProps {
  readonly item: ToolbarItem
  readonly withLabel: boolean
  readonly isCopy: boolean
}

/**
 * A disabled tool gives its reason first. Without one, or while it is enabled, the tooltip is
 * used, and the label where there is no tooltip.
 */
const tooltipOf = ({ tooltip, label, disabled, disabledReason }: ToolbarItem) =>
  (disabled && disabledReason) || tooltip || label

/**
 * A tool without an icon keeps its label in every mode, because the button would otherwise be
 * blank. The `aria-label` names it where only the icon shows.
 */
function Tool({ item, withLabel, isCopy }: ToolProps) {
  const { id, label, icon, pressed, disabled, tone, onSelect, onInertPress } = item
  // A copy gets neither a title nor the data attribute, so a search by tool id finds just the
  // visible button.
  return (
    <Button
      variant={tone === 'primary' ? 'primary' : 'quiet'}
      placement="toolbar"
      icon={icon}
      aria-label={label}
      pressed={pressed}
      roving
      // It stays within reach, since a press says what is missing.
      aria-disabled={disabled || undefined}
      onInertPress={onInertPress}
      onClick={() => onSelect?.()}
      {...(!isCopy && { title: tooltipOf(item), 'data-graph-toolbar-item': id })}
    >
      {(withLabel || !icon) && label}
    </Button>
  )
}

function ToolMenu({ item, withLabel, isCopy }: ToolProps) {
  const { id, label, icon, sections } = item
  const button = (
    <Button
      variant="quiet"
      placement="toolbar"
      icon={icon}
      iconEnd={<ChevronDownGlyph size={12} />}
      aria-label={label}
      aria-haspopup="menu"
      roving
      {...(!isCopy && { title: tooltipOf(item), 'data-graph-toolbar-item': id })}
    >
      {(withLabel || !icon) && label}
    </Button>
  )
  // The button alone has the full width, with its chevron, so a copy needs no menu around it.
  if (isCopy) return button
  return (
    <DropdownMenu>
      <DropdownMenuTrigger asChild>{button}</DropdownMenuTrigger>
      <MenuLookDropdownContent align="start">
        <ToolbarMenuSections sections={sections} />
      </MenuLookDropdownContent>
    </DropdownMenu>
  )
}

/**
 * Gets only the tools that are not pinned. The row leaves this button out when there are none, so
 * the menu does not open empty.
 */
const MoreTools = ({ groups }: { readonly groups: readonly ToolbarGroup[] }) => (
  <DropdownMenu>
    <DropdownMenuTrigger asChild>
      <Button variant="quiet" placement="toolbar" icon={<EllipsisGlyph size={16} />} roving data-graph-toolbar-more>
        Tools
      </Button>
    </DropdownMenuTrigger>
    <MenuLookDropdownContent align="start">
      <ToolsMenu groups={groups} />
    </MenuLookDropdownContent>
  </DropdownMenu>
)
