/*
 * Builds the rows of the menu look over whichever Radix menu family it is given, so that dropdown
 * and context menus share one drawing and one behaviour. Each item row first splits its props into
 * visible content and the rest; the content goes to the row text and the rest to the primitive.
 * Check marks can stand in the icon's place, at the row's end, in a box or as a switch, and a
 * submenu's row can carry a checkbox of its own.
 */
import { flag } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import {
  ChoosableRow,
  type ChoosableRowProps,
  type MenuPrimitives,
  sparingTyping,
} from '@quendal/design-system/menu-parts/row'
import { CheckIcon15, ChevronRightIcon15 } from '@quendal/icons/icons-15'
import { isImeKey } from '@quendal/kit/keys'
import type { ComponentProps, ElementType, KeyboardEvent, ReactNode } from 'react'
import { MENU_LOOK_CLASSES as CLASSES, menuLookItemClass, type RowTone } from './classes'
import { MenuBox, MenuSwitch } from './marks'
import { currentMarks, MenuLookRowText, type RowContent, splitRowContent } from './row-text'

type PropsOf<Part extends keyof MenuPrimitives> = ComponentProps<MenuPrimitives[Part]>

interface ItemProps extends ChoosableRowProps, RowContent, RowTone {
  as?: ElementType
  linkProps?: ComponentProps<'a'>
}

/**
 * Controlled from outside: a toggle reports the opposite of checked and keeps no state here.
 */
interface RowCheck {
  checked: boolean
  onCheckedChange(checked: boolean): unknown
  label?: string
}

interface SubTriggerProps extends PropsOf<'SubTrigger'>, RowContent {
  /** A box at the row's start. A click on it, or Space on the row, toggles it. */
  check?: RowCheck
  picked?: boolean
}

interface CheckMarkPlace {
  markAtEnd?: boolean
  markBox?: boolean
  markSwitch?: boolean
}

/** Keeps the labels of rows with and without a mark in line. */
const NO_ICON = <span aria-hidden className={CLASSES.icon} />

/**
 * Decides where the mark of a checkbox row goes. With no place chosen, a checked row shows the
 * check instead of its icon, and an unchecked one keeps its icon or an empty slot.
 */
function checkRowContent(
  content: RowContent,
  checked: boolean,
  { markAtEnd, markBox, markSwitch }: CheckMarkPlace,
): RowContent {
  const icon = isGiven(content.icon) ? content.icon : NO_ICON
  // The box or the switch is drawn by CheckboxItem beside the text, so the content needs no check
  // of its own.
  if (markSwitch || markBox) return { ...content, icon }
  if (!markAtEnd) return { ...content, icon: checked ? <CheckIcon15 aria-hidden className={CLASSES.icon} /> : icon }
  // At the end, the check replaces any trail the row had, and an unchecked row stays as it was
  // given, without the empty icon slot.
  return checked ? { ...content, trail: <CheckIcon15 aria-hidden data-menu-check-end="" /> } : content
}

/** The look's rows over one family of Radix menus; `prefix` begins their `data-slot`. */
export function makeMenuLookParts(Primitive: MenuPrimitives, prefix: string) {
  // The parts are created anew by each call, so call this once at module level. During a render it
  // would yield new component types, and React would remount the rows.
  return {
    Item(own: ItemProps) {
      const [content, { destructive, dimmed, ...props }] = splitRowContent(own)
      return (
        <ChoosableRow
          Item={Primitive.Item}
          data-slot={`${prefix}-item`}
          {...props}
          {...currentMarks(content.current)}
          className={menuLookItemClass({ destructive, dimmed })}
        >
          <MenuLookRowText {...content} />
        </ChoosableRow>
      )
    },

    SubTrigger(own: SubTriggerProps) {
      const [{ current, ...content }, { check, picked, ...props }] = splitRowContent(own)
      // A disabled row has no toggle, which turns its box into a mere picture and sends Space to
      // the caller's handler.
      const toggle = props.disabled ? undefined : check?.onCheckedChange
      function onKeyDown(event: KeyboardEvent<HTMLDivElement>) {
        if (!toggle || event.key !== ' ' || isImeKey(event)) return props.onKeyDown?.(event)
        // Radix skips its own key handling once the default is prevented, so Space toggles the box
        // and doesn't open the submenu. The caller's onKeyDown isn't told of this press; other
        // keys, and those of an input method, still reach it.
        event.preventDefault()
        toggle(!check?.checked)
      }
      const pickMark = <CheckIcon15 aria-hidden data-pick-check="" className={CLASSES.icon} />
      return (
        <Primitive.SubTrigger
          data-slot={`${prefix}-sub-trigger`}
          {...props}
          {...sparingTyping(props)}
          {...currentMarks(current)}
          {...(picked && { 'data-state-picked': '', 'aria-current': true })}
          {...(check && { role: 'menuitemcheckbox', 'aria-checked': check.checked })}
          className={CLASSES.item}
          onKeyDown={onKeyDown}
        >
          {check && <MenuBox checked={check.checked} onToggle={toggle} label={check.label} spokenByRow />}
          <MenuLookRowText {...content} icon={picked ? pickMark : content.icon} />
          <ChevronRightIcon15 aria-hidden className={CLASSES.chevron} />
        </Primitive.SubTrigger>
      )
    },

    CheckboxItem(own: PropsOf<'CheckboxItem'> & RowContent & CheckMarkPlace) {
      const [content, { markAtEnd, markBox, markSwitch, ...props }] = splitRowContent(own)
      // Radix also allows "indeterminate", which is drawn here as unchecked, though the primitive
      // still receives the original value.
      const checked = props.checked === true
      return (
        <Primitive.CheckboxItem
          {...props}
          {...sparingTyping(props)}
          {...currentMarks(content.current)}
          className={CLASSES.item}
        >
          {markBox && !markSwitch && <MenuBox checked={checked} />}
          <MenuLookRowText {...checkRowContent(content, checked, { markAtEnd, markBox, markSwitch })} />
          {markSwitch && <MenuSwitch checked={checked} disabled={props.disabled} />}
        </Primitive.CheckboxItem>
      )
    },

    // The hint's span and its mark appear together, and only when a description is given.
    Label({ description, children, ...props }: PropsOf<'Label'> & { description?: ReactNode }) {
      return (
        <Primitive.Label {...props} data-has-hint={flag(isGiven(description))} className={CLASSES.sectionLabel}>
          {children}
          {isGiven(description) && <span className={CLASSES.hint}>{description}</span>}
        </Primitive.Label>
      )
    },

    Separator(props: PropsOf<'Separator'>) {
      return <Primitive.Separator {...props} className={CLASSES.divider} />
    },
  }
}
