/*
 * Draws an organization as a square: a ready-made logo first, else the image at logoUrl, else up
 * to three letters on the colours from organizationColor. Its one piece of state is the address
 * that failed last, which onError sets so that the next render falls through to the letters. In
 * both forms the caller's style and attributes are spread last and override the ones set here.
 */
import { cn } from '@quendal/design-system/cn'
import { type ComponentProps, type CSSProperties, type ReactNode, useState } from 'react'
import { organizationColor } from './color'

export const ORGANIZATION_MARK_SIZES = { xs: 16, sm: 20, md: 24, lg: 28, xl: 36, '2xl': 48, '3xl': 64 } as const

export interface OrganizationMarkProps extends Omit<ComponentProps<'span'>, 'id' | 'color' | 'children'> {
  /** The organization's, not the element's. */
  id?: string | null
  name?: string | null
  abbreviation?: string | null
  logoUrl?: string | null
  color?: string | null
  /** A ready-made logo. */
  logo?: ReactNode
  size?: keyof typeof ORGANIZATION_MARK_SIZES | 'fill'
}

const SQUARE = 'inline-grid shrink-0 place-items-center overflow-hidden rounded-[22%] align-top'

/** An organization's logo, or its letters on a square of its colour. */
export function OrganizationMark(props: OrganizationMarkProps) {
  const { id, name, abbreviation, logoUrl, color, logo, size = 'sm', className, style, ...attributes } = props
  // Holds the address and not a mere flag: a new logoUrl differs from it and is tried without any
  // reset.
  const [failedUrl, setFailedUrl] = useState<string>()
  const pixels = size === 'fill' ? undefined : ORGANIZATION_MARK_SIZES[size]
  // 'fill' has no pixels, so the square takes its size from the element around it.
  const box = { width: pixels ?? '100%', height: pixels ?? '100%' }
  const marks = { 'data-slot': 'organization-mark', 'data-mark-size': size, ...attributes }

  if (logo || (logoUrl && logoUrl !== failedUrl)) {
    return (
      <span
        data-mark-logo={logo ? 'resolved' : 'url'}
        className={cn(SQUARE, 'grid-cols-1 grid-rows-1', className)}
        style={{ ...box, ...style }}
        {...marks}
      >
        {logo ||
          (logoUrl && (
            <img
              src={logoUrl}
              alt={name ?? ''}
              draggable={false}
              className="size-full object-contain"
              onError={() => setFailedUrl(logoUrl)}
            />
          ))}
      </span>
    )
  }

  // Destructuring a string takes its first code point, and a name that is missing or blank leaves
  // the default '?'.
  const [initial = '?'] = name?.trim() ?? ''
  // Spreading splits by code point, so the cut to three cannot halve a surrogate pair. A blank
  // abbreviation counts as none and gives way to the initial.
  const characters = [...(abbreviation?.trim() || initial)].slice(0, 3)
  const letters = characters.join('').toUpperCase()
  const share = characters.length === 3 ? 36 : 44
  const lettersSize = pixels ? `${Math.round((pixels * share) / 100)}px` : `${share}cqw`
  return (
    // The letters are painted, not written: in a row they would else become part of its text.
    <span
      role="img"
      aria-label={`Organization abbreviation ${letters}`}
      data-letters={letters}
      className={cn(
        SQUARE,
        '@container font-semibold leading-none before:text-(length:--letters-size) before:whitespace-nowrap before:content-[attr(data-letters)]',
        className,
      )}
      style={
        {
          ...box,
          ...organizationColor(id || name || '', color),
          '--letters-size': lettersSize,
          ...style,
        } as CSSProperties
      }
      {...marks}
    />
  )
}
