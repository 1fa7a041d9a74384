/*
 * Draws the menu of one group: opening it further, breaking it out by another dimension, seeing
 * its records, then the host's own actions and doors. What the built-in items do is left to the
 * callbacks in the props, while host entries bring their own onSelect. The contents sit in a
 * component of their own, so that asking the host for entries can wait until the menu is open.
 */
import { isCrossRef } from '@quendal/data-table/rules/drill/change-question'
import { dimensionLabel, splitSource } from '@quendal/data-table/rules/drill/dimensions'
import type { DrillCross } from '@quendal/data-table/rules/drill/drill-state'
import type { DimensionRef, DrillDimension } from '@quendal/data-table/rules/drill/question'
import { Button } from '@quendal/design-system/control-button'
import {
  DropdownMenuItem,
  DropdownMenuSeparator,
  DropdownMenuSub,
  DropdownMenuSubContent,
  DropdownMenuSubTrigger,
} from '@quendal/design-system/dropdown-menu'
import {
  DeferredDropdownMenu,
  DeferredDropdownMenuContent,
  DeferredDropdownMenuLabel,
  DeferredDropdownMenuTrigger,
} from '@quendal/design-system/dropdown-menu/deferred'
import { EllipsisGlyph } from '@quendal/icons/glyphs'
import { pluralNoun } from '@quendal/kit/format'
import { DrillMenuItem } from './drill-menu-item'
import type { DrillMenuEntry } from './menu-entry'

/** A breakout in words; one into another source by that source's own. */
export function breakoutLabel(dimensions: readonly DrillDimension[], ref: DimensionRef, cross?: DrillCross): string {
  // A reference to one of the table's own dimensions needs no cross. The rest is for references
  // into another source.
  if (!isCrossRef(dimensions, ref)) return dimensionLabel(dimensions, ref)
  const { source = '', ref: inSource } = splitSource(ref)
  // Without a cross, or where it has no label to give, the raw reference is shown so that the item
  // still has a text.
  return cross?.label(source, inSource) ?? ref
}

interface DrillOptionsMenuProps {
  /** The group, as "Status: Open". */
  label: string
  /** The dimension into which it opens next. */
  intoLabel?: string
  /**
   * May include references into other sources, which breakoutLabel puts into words. When empty,
   * the submenu is left out.
   */
  breakOut: readonly DimensionRef[]
  dimensions: readonly DrillDimension[]
  onDrill(): void
  onBreakOut(ref: DimensionRef): void
  onRecords(): void
  rowNoun: string
  /**
   * Functions, not lists, so that a closed menu costs the host nothing. The ids in each result
   * serve as React keys and must be unique within it.
   */
  doors(): readonly DrillMenuEntry[]
  actions(): readonly DrillMenuEntry[]
  cross?: DrillCross
}

export function DrillOptionsMenu(props: DrillOptionsMenuProps) {
  // The button shows only a glyph, so this name is what tells one group's menu from the next for
  // assistive technology and in the tooltip.
  const name = `Drill options for ${props.label}`
  return (
    <DeferredDropdownMenu>
      <DeferredDropdownMenuTrigger asChild>
        <Button
          variant="quiet"
          placement="cell-glyph"
          icon={<EllipsisGlyph />}
          aria-label={name}
          title={name}
          data-orvek-drill-menu=""
        />
      </DeferredDropdownMenuTrigger>
      <DeferredDropdownMenuContent align="end">
        <DrillOptions {...props} />
      </DeferredDropdownMenuContent>
    </DeferredDropdownMenu>
  )
}

/** Drawn while the menu is open: nobody asks a host for the doors of a hundred groups. */
function DrillOptions(props: DrillOptionsMenuProps) {
  const { label, intoLabel, breakOut, dimensions, onDrill, onBreakOut, onRecords, rowNoun, cross } = props
  // Both are called again on each render of the open menu, so they should be cheap and free of
  // side effects. Each list gets a separator only if it has entries.
  const [doors, actions] = [props.doors(), props.actions()]
  return (
    <>
      <DeferredDropdownMenuLabel>{label}</DeferredDropdownMenuLabel>
      {intoLabel && (
        <DropdownMenuItem data-orvek-drill-action="into" onSelect={onDrill}>
          Drill into {intoLabel}
        </DropdownMenuItem>
      )}
      {breakOut.length > 0 && (
        <DropdownMenuSub>
          <DropdownMenuSubTrigger data-orvek-drill-action="break-out">Break out by…</DropdownMenuSubTrigger>
          <DropdownMenuSubContent>
            {breakOut.map((ref) => (
              <DropdownMenuItem key={ref} data-orvek-drill-break-out={ref} onSelect={() => onBreakOut(ref)}>
                {breakoutLabel(dimensions, ref, cross)}
              </DropdownMenuItem>
            ))}
          </DropdownMenuSubContent>
        </DropdownMenuSub>
      )}
      <DropdownMenuSeparator />
      <DropdownMenuItem data-orvek-drill-action="records" onSelect={onRecords}>
        See these {pluralNoun(rowNoun)}
      </DropdownMenuItem>
      {actions.length > 0 && <DropdownMenuSeparator />}
      {actions.map((item) => (
        <DrillMenuItem key={item.id} item={item} action />
      ))}
      {doors.length > 0 && <DropdownMenuSeparator />}
      {doors.map((item) => (
        <DrillMenuItem key={item.id} item={item} />
      ))}
    </>
  )
}
