import { isComponent } from '@quendal/icons/icon-component'
import { type ComponentType, isValidElement, type ReactNode } from 'react'

interface IconLook {
  className?: string
  strokeWidth?: number
}

/** An icon as a ready element, or as a component that is yet to be drawn. */
export type IconSource = ReactNode | ComponentType<IconLook>

/** A ready element is used as it is; a component is drawn with the look. */
export function drawIcon(icon: IconSource, look: IconLook = {}): ReactNode {
  if (isValidElement(icon) || !isComponent(icon)) return icon as ReactNode
  const Icon = icon as ComponentType<IconLook>
  return <Icon {...look} />
}
