import { globalSlot } from '@quendal/kit/global-slot'
import type { ComponentProps, ComponentType } from 'react'

export interface TapTargetLinkProps extends ComponentProps<'a'> {
  href: string
  prefetch?: boolean
}

export type TapTargetLinkComponent = ComponentType<TapTargetLinkProps>

const linkSlot = () =>
  globalSlot<{ component: TapTargetLinkComponent | null }>('@quendal/tap-target:link-component', () => ({
    component: null,
  }))

/** Registers how this page draws a link to one of its own addresses; replaces an earlier one. */
export function setTapTargetLinkComponent(component: TapTargetLinkComponent | null): void {
  linkSlot().component = component
}

export function getTapTargetLinkComponent(): TapTargetLinkComponent | null {
  return linkSlot().component
}
