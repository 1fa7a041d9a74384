// What both tiles share: their root, how their choice is told, and what a press does.
import { isAriaTrue } from '@quendal/design-system/attributes'
import { inertChild } from '@quendal/design-system/inert'
import { Slot } from 'radix-ui'
import type { ComponentProps, ReactNode } from 'react'

const CHECKED_ROLES = ['radio', 'menuitemradio']
const SELECTED_ROLES = ['treeitem', 'option', 'tab', 'gridcell']

/** The choice as the role tells it to a screen reader. */
export function choiceAttributes(role: string | undefined, selected: boolean | undefined, asChild?: boolean) {
  if (selected === undefined) return undefined
  if (role && CHECKED_ROLES.includes(role)) return { 'aria-checked': selected }
  if (role && SELECTED_ROLES.includes(role)) return { 'aria-selected': selected }
  return asChild ? undefined : { 'aria-pressed': selected }
}

export const isInert = (props: { readonly disabled?: boolean; readonly 'aria-disabled'?: unknown }): boolean =>
  Boolean(props.disabled) || isAriaTrue(props['aria-disabled'])

interface ChildRootProps extends ComponentProps<'button'> {
  /** The one child that becomes the root. */
  child: ReactNode
}

/** A tile's root that the caller brings, a link for instance. Switched off it opens nothing, by no button. */
export function ChildRoot({ child, disabled, type: _ofButtons, tabIndex, children, ...props }: ChildRootProps) {
  const inert = isInert({ ...props, disabled })
  const root = inert ? inertChild(child, disabled ? -1 : (tabIndex ?? 0)) : child
  return (
    <Slot.Root {...props} tabIndex={tabIndex} {...(disabled && { 'aria-disabled': true })}>
      <Slot.Slottable child={root}>{() => children}</Slot.Slottable>
    </Slot.Root>
  )
}
