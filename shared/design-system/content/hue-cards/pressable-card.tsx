import { isGiven } from '@quendal/design-system/children'
import { HostLink } from '@quendal/design-system/links'
import { cloneElement, isValidElement, type MouseEvent, type ReactNode } from 'react'

export interface PressableCardProps {
  /** Makes the card a link. */
  path?: string
  /** Opens the link in a new tab. */
  external?: boolean
  onClick?(event: MouseEvent): void
  className?: string
  'data-tone'?: string
  'data-orvek-tile-card'?: string
  children?: ReactNode
}

/** A card that is a link, a button, or neither. */
export function PressableCard({ path, external, onClick, ...props }: PressableCardProps) {
  if (path) {
    const newTab = external ? { target: '_blank', rel: 'noopener noreferrer' } : {}
    return <HostLink href={path} onClick={onClick} {...newTab} {...props} />
  }
  return onClick ? <button type="button" onClick={onClick} {...props} /> : <div {...props} />
}

/** An icon at the card's own size, in pixels, unless it has another. */
export function sizedIcon(icon: ReactNode, size: number): ReactNode {
  if (!isValidElement<{ size?: unknown }>(icon) || icon.props.size !== undefined) return icon
  // An element of the page, such as a picture, knows no `size`.
  return typeof icon.type === 'string' ? icon : cloneElement(icon, { size })
}

export interface CardTexts {
  title?: ReactNode
  description?: ReactNode
  /** Shown when there is no description. */
  descriptionNode?: ReactNode
}

export const descriptionOf = ({ description, descriptionNode }: CardTexts): ReactNode =>
  isGiven(description) ? description : descriptionNode

/** Over a grid or a list of cards. */
export function CardsHeading({ title, description, className }: CardTexts & { className?: string }) {
  if (!isGiven(title) && !isGiven(description)) return null
  return (
    <div className={className ?? 'mb-3'}>
      {isGiven(title) && <h2 className="text-title-3">{title}</h2>}
      {isGiven(description) && <p className="text-muted-foreground text-sm">{description}</p>}
    </div>
  )
}
