/*
 * Builds one set of styled row components over the primitives of a given Radix menu family. Rows
 * with something at their end, a check mark or a chevron, get their props from the shared
 * `adorned`, while `Item` goes through `ChoosableRow`, which adds links and the reporting of
 * failed choices. Both ways apply `sparingTyping`, so pointing at a row does not take the focus
 * from a field in the menu.
 */
import { cn } from '@quendal/design-system/cn'
import {
  MENU_END_MARK_CLASS,
  MENU_LABEL_SIZE_CLASS,
  MENU_ROW_SIZE_CLASS,
  MENU_SEPARATOR_SIZE_CLASS,
} from '@quendal/design-system/menu-geometry'
import { slotChildren } from '@quendal/design-system/slot-children'
import { CheckIcon15, ChevronRightIcon15 } from '@quendal/icons/icons-15'
import type { ComponentProps } from 'react'
import { ChoosableRow, type ChoosableRowProps, type MenuPrimitives, sparingTyping } from './row'

/**
 * The class of every row that can be pointed at; labels and separators have size classes of their
 * own.
 */
const MENU_ROW_CLASS = `orvek-menu-row ${MENU_ROW_SIZE_CLASS}`

/** Accepted from stored pages and ignored: rows line up by themselves. */
interface Inset {
  inset?: boolean
}

/** The rows that the dropdown and the context menu have alike; `prefix` begins each one's `data-slot`. */
export function makePlainRows(Primitive: MenuPrimitives, prefix: string, labelClassName: string) {
  // Props are read off the primitives, so the wrappers accept what the given family accepts.
  type PropsOf<Part extends keyof MenuPrimitives> = ComponentProps<MenuPrimitives[Part]>

  // The outer span is drawn on unchecked rows too; Radix renders the indicator inside it only
  // while the row is checked.
  const endMark = (
    <span data-menu-end-mark="" className={MENU_END_MARK_CLASS}>
      <Primitive.ItemIndicator>
        <CheckIcon15 aria-hidden className="size-4" />
      </Primitive.ItemIndicator>
    </span>
  )

  // `sparingTyping` must follow `props`: its handlers call the caller's and then decide whether
  // Radix may act, and the other order would put the caller's bare handlers back. `after` goes
  // through `slotChildren` because with `asChild` the children are an element that stands in for
  // the row.
  function adorned(slot: string, { className, ...props }: PropsOf<'SubTrigger'>, after: typeof endMark) {
    return {
      'data-slot': `${prefix}-${slot}`,
      ...props,
      ...sparingTyping(props),
      className: cn(MENU_ROW_CLASS, className),
      children: slotChildren(props.asChild, props.children, { after }),
    }
  }

  // Call the factory once for each family at module level, as new component types on a render
  // would make React remount the rows.
  return {
    // `inset` is taken out here so that it does not travel on to the primitive as an unknown prop.
    Item({ inset: _, className, ...props }: ChoosableRowProps & Inset) {
      return (
        <ChoosableRow
          Item={Primitive.Item}
          data-slot={`${prefix}-item`}
          className={cn(MENU_ROW_CLASS, className)}
          {...props}
        />
      )
    },
    // `onSelect`, `checked` and `onCheckedChange` go round `adorned`, which is typed for the props
    // of a submenu trigger.
    CheckboxItem({ onSelect, checked, onCheckedChange, ...props }: PropsOf<'CheckboxItem'>) {
      return (
        <Primitive.CheckboxItem
          {...adorned('checkbox-item', props, endMark)}
          {...{ onSelect, checked, onCheckedChange }}
        />
      )
    },
    RadioItem({ onSelect, value, ...props }: PropsOf<'RadioItem'>) {
      return <Primitive.RadioItem {...adorned('radio-item', props, endMark)} {...{ onSelect, value }} />
    },
    SubTrigger({ inset: _, ...props }: PropsOf<'SubTrigger'> & Inset) {
      // Points the way the submenu opens, so it is mirrored in right-to-left text.
      const chevron = (
        <ChevronRightIcon15 aria-hidden className="ms-auto size-4 text-muted-foreground rtl:-scale-x-100" />
      )
      return <Primitive.SubTrigger {...adorned('sub-trigger', props, chevron)} />
    },
    Label({ inset: _, className, ...props }: PropsOf<'Label'> & Inset) {
      const classes = cn('wrap-anywhere text-footnote', MENU_LABEL_SIZE_CLASS, labelClassName, className)
      return <Primitive.Label data-slot={`${prefix}-label`} className={classes} {...props} />
    },
    Separator({ className, ...props }: PropsOf<'Separator'>) {
      const classes = cn('h-px bg-foreground/10', MENU_SEPARATOR_SIZE_CLASS, className)
      return <Primitive.Separator data-slot={`${prefix}-separator`} className={classes} {...props} />
    },
    // Only shows the text of a shortcut; no key is bound here.
    Shortcut({ className, ...props }: ComponentProps<'span'>) {
      const classes = cn('ms-auto shrink-0 ps-3 text-footnote text-muted-foreground', className)
      return <span data-slot={`${prefix}-shortcut`} className={classes} {...props} />
    },
  }
}
