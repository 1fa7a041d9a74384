import { focusedElement } from '@quendal/design-system/focus/focus-moves'
import { safeHref } from '@quendal/design-system/links/safe-href'
import { isEditableElement } from '@quendal/kit/editable'
import { isPointerStill } from '@quendal/kit/presses/still-pointer'
import type { Menu } from 'radix-ui/internal'
import type { ComponentProps, ComponentType, DOMAttributes, ElementType, PointerEvent } from 'react'
import { MENU_PANEL } from './menu-panel'
import { linkItemSelect, reportingSelect, type SelectHandler } from './select'

export const ENABLED_MENU_ROW = '[role^="menuitem"]:not([data-disabled])'

/** The rows of a Radix menu; each of its families has its own. */
export interface MenuPrimitives {
  Item: ComponentType<ComponentProps<typeof Menu.Item>>
  CheckboxItem: ComponentType<ComponentProps<typeof Menu.CheckboxItem>>
  RadioItem: ComponentType<ComponentProps<typeof Menu.RadioItem>>
  ItemIndicator: ComponentType<ComponentProps<typeof Menu.ItemIndicator>>
  SubTrigger: ComponentType<ComponentProps<typeof Menu.SubTrigger>>
  Label: ComponentType<ComponentProps<typeof Menu.Label>>
  Separator: ComponentType<ComponentProps<typeof Menu.Separator>>
}

function isTypingInMenu(): boolean {
  const focused = focusedElement()
  return isEditableElement(focused) && Boolean(focused?.closest(`${MENU_PANEL}, [data-item-menu-panel-layer]`))
}

type HoverHandlers = Pick<DOMAttributes<HTMLDivElement>, 'onPointerMove' | 'onPointerLeave'>

/**
 * Radix moves the focus with the mouse. Out of a field, that would make the next letter a shortcut, so meanwhile
 * the row only lights up. A cancelled event is one that Radix leaves alone.
 */
export function sparingTyping({ onPointerMove, onPointerLeave }: HoverHandlers): HoverHandlers {
  function spare(event: PointerEvent<HTMLDivElement>, pointed: boolean) {
    const typing = event.pointerType === 'mouse' && isTypingInMenu()
    event.currentTarget.toggleAttribute('data-pointed', pointed && typing)
    if (typing || isPointerStill()) event.preventDefault()
  }
  return {
    onPointerMove(event) {
      onPointerMove?.(event)
      spare(event, true)
    },
    onPointerLeave(event) {
      onPointerLeave?.(event)
      spare(event, false)
    },
  }
}

/** Where a row leads, and how. A disabled row, and one with a script for an address, leads nowhere. */
export function rowLink({ href, target, rel, disabled }: ComponentProps<'a'> & { disabled?: boolean }) {
  const address = disabled ? undefined : safeHref(href)
  return address
    ? { href: address, target, rel: rel ?? (target === '_blank' ? 'noopener noreferrer' : undefined) }
    : undefined
}

export interface ChoosableRowProps extends Omit<ComponentProps<typeof Menu.Item>, 'onSelect'> {
  /** May answer a promise; its rejection is told to the person. */
  onSelect?: SelectHandler
  href?: string
  target?: string
}

interface OwnRowProps {
  Item: MenuPrimitives['Item']
  linkProps?: ComponentProps<'a'>
  as?: ElementType
}

/** A row that can be chosen; with `href`, a link. */
export function ChoosableRow({
  Item,
  as: Link = 'a',
  href,
  target,
  linkProps,
  ...own
}: ChoosableRowProps & OwnRowProps) {
  const { onSelect, children, ...props } = own
  const rowProps = {
    ...props,
    ...sparingTyping(props),
    onClick: props.disabled ? undefined : props.onClick,
    onPointerUp(event: PointerEvent<HTMLDivElement>) {
      props.onPointerUp?.(event)
      // Radix takes any release over a row for a choice.
      if (event.button !== 0) event.preventDefault()
    },
  }
  const link = rowLink({ href, target, ...linkProps, disabled: props.disabled })
  if (!link) {
    return (
      <Item {...rowProps} onSelect={reportingSelect(onSelect)}>
        {children}
      </Item>
    )
  }
  const select = linkItemSelect(onSelect)
  const onClick: ComponentProps<'a'>['onClick'] = (event) => {
    select.onClick(event)
    linkProps?.onClick?.(event)
  }
  return (
    <Item {...rowProps} asChild onSelect={select.onSelect}>
      <Link {...linkProps} {...link} onClick={onClick}>
        {children}
      </Link>
    </Item>
  )
}
