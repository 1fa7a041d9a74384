// The look's panel and rows where no Radix menu drives them.

import type { Word } from '@quendal/design-system/attributes'
import { isGiven } from '@quendal/design-system/children'
import { rowLink } from '@quendal/design-system/menu-parts/row'
import { useMergedRefs } from '@quendal/kit/merge-refs'
import type { ComponentProps, ElementType, HTMLAttributes, ReactNode, Ref } from 'react'
import { MENU_LOOK_CLASSES as CLASSES, menuLookItemClass, type PanelLook, panelMarks, type RowTone } from './classes'
import { useRovingMenuFocus, withRovingKeys } from './roving'
import { currentMarks, MenuLookRowText, type RowContent, splitRowContent } from './row-text'

interface MenuLookPanelProps extends ComponentProps<'div'>, PanelLook {
  surface?: Word<'floating'>
  fillBelow?: string | number | boolean
  fit?: Word<'menu' | 'content'>
  roving?: boolean
}

export function MenuLookPanel(own: MenuLookPanelProps) {
  // The caller's props are spread first, so the look's class, the role and the wrapped key handler
  // win over them. `onKeyDown` stays in `props`, where the roving wrapper picks it up and calls it
  // before its own keys.
  const { size, density, surface = 'floating', fillBelow, fit, role = 'menu', roving, ref, ...props } = own
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its role is a prop.
    <div
      {...props}
      {...panelMarks('panel', { size, density })}
      ref={useMergedRefs<HTMLDivElement>(useRovingMenuFocus(roving), ref)}
      role={role}
      data-surface={surface}
      data-fit={fit}
      data-fill-below={fillBelow}
      onKeyDown={withRovingKeys(roving, props.onKeyDown)}
    />
  )
}

interface LinkChoice {
  href?: string
  /** The link component, in place of an anchor. */
  as?: ElementType
  linkProps?: ComponentProps<'a'>
}

export interface MenuLookItemProps extends HTMLAttributes<HTMLElement>, RowContent, RowTone, LinkChoice {
  ref?: Ref<HTMLButtonElement>
  pressed?: boolean
  disabled?: boolean
  target?: string
  rel?: string
}

export function MenuLookItem(own: MenuLookItemProps) {
  const [
    content,
    { pressed, destructive, dimmed, href, target, rel, as: Link = 'a', linkProps, role = 'menuitem', ...props },
  ] = splitRowContent(own)
  // A pressed row counts as current too, so `pressed` alone brings the check mark and
  // `aria-current`; `aria-pressed` goes on the button form only.
  const current = content.current || pressed
  // Both forms below share these props. `disabled` and `ref` are still inside `props`, so a
  // disabled row that was given an address becomes a button that is really disabled.
  const row = {
    ...props,
    ...currentMarks(current),
    role,
    className: menuLookItemClass({ destructive, dimmed }),
    children: <MenuLookRowText {...content} current={current} />,
  }
  // `linkProps` may replace the address, target and `rel`, but `disabled` comes after it and has
  // the last word: a disabled row with the address "/a" gets no link here.
  const link = rowLink({ href, target, rel, ...linkProps, disabled: props.disabled })
  // The order of the spreads matters. `linkProps` may replace the row's class or handlers, while
  // the address that `rowLink` let through comes last, so the raw `linkProps.href` does not
  // override it.
  return link ? <Link {...row} {...linkProps} {...link} /> : <button type="button" aria-pressed={pressed} {...row} />
}

interface MenuLookHeaderProps extends LinkChoice, Pick<HTMLAttributes<HTMLElement>, 'onClick'> {
  mark?: ReactNode
  title: ReactNode
  subtitle?: ReactNode
}

export function MenuLookHeader({
  mark,
  title,
  subtitle,
  href,
  as: Link = 'a',
  linkProps,
  onClick,
}: MenuLookHeaderProps) {
  const header = {
    'data-menu-look-header': '',
    className: CLASSES.header,
    onClick,
    children: (
      <>
        {isGiven(mark) && <span className={CLASSES.headerMark}>{mark}</span>}
        <span className={CLASSES.headerText}>
          <span dir="auto" className={CLASSES.headerTitle}>
            {title}
          </span>
          {isGiven(subtitle) && (
            <span dir="auto" className={CLASSES.headerSubtitle}>
              {subtitle}
            </span>
          )}
        </span>
      </>
    ),
  }
  // Without an address that `rowLink` accepts, the header is a `div` that still carries `onClick`.
  // In the link form, an `onClick` in `linkProps` replaces the header's own instead of running
  // beside it.
  const link = rowLink({ href, ...linkProps })
  return link ? <Link {...header} {...linkProps} {...link} /> : <div {...header} />
}

export function MenuLookDivider(props: ComponentProps<'hr'>) {
  // biome-ignore lint/a11y/noRedundantRoles: other code selects on the attribute.
  return <hr {...props} role="separator" className={CLASSES.divider} />
}
