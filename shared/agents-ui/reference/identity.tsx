import { kindNoun } from '@quendal/content-ir/directives'
import { FeatureLine } from '@quendal/icons/app-icons/feature'
import { BoxesGlyph } from '@quendal/icons/glyphs'
import type { ComponentType } from 'react'
import { useDirectives } from '../directives/host'
import { fromHost } from '../directives/host-calls'
import { areaOfType } from './areas'

type IdentityIcon = ComponentType<{ className?: string; size?: number; strokeWidth?: number }>

/** How the records of a noun look and what they are called. */
export interface ReferenceIdentity {
  readonly icon: IdentityIcon
  readonly color: string
  readonly label: string
}

const DEFAULT_COLOR = '#64748b'

const areaIcons = new Map<string, IdentityIcon>()

function areaIcon(id: string): IdentityIcon {
  const icon = areaIcons.get(id) ?? ((props) => <FeatureLine id={id} decorative {...props} />)
  areaIcons.set(id, icon)
  return icon
}

/** The look of the area that the noun belongs to. */
export function fallbackIdentityOf(noun: string): Partial<ReferenceIdentity> | undefined {
  const area = areaOfType(noun)
  return area && { icon: areaIcon(area.id), color: area.color }
}

export function useReferenceIdentity(noun: string, fallback?: Partial<ReferenceIdentity>): ReferenceIdentity {
  const { referenceIdentity, nouns } = useDirectives()
  const known = fromHost('referenceIdentity', referenceIdentity, noun) ?? fallback
  return {
    icon: known?.icon ?? BoxesGlyph,
    color: known?.color || DEFAULT_COLOR,
    label: known?.label || kindNoun(noun, (slug) => fromHost('nouns', nouns, slug)),
  }
}

const mixed = (color: string, percent: number) => `color-mix(in srgb, ${color} ${percent}%, transparent)`

export const washOf = (color: string, from: number, to: number): string =>
  `linear-gradient(135deg, ${mixed(color, from)}, ${mixed(color, to)})`

export const edgeOf = (color: string, percent: number): string => mixed(color, percent)

/** The square with a noun's icon. */
export function IdentityTile({ icon: Icon, color, size }: Omit<ReferenceIdentity, 'label'> & { size: number }) {
  return (
    <span
      aria-hidden
      className="inline-flex shrink-0 items-center justify-center text-white"
      style={{
        width: size,
        height: size,
        borderRadius: Math.round(size * 0.28),
        background: `linear-gradient(135deg, rgb(255 255 255 / 22%), transparent 60%), ${color}`,
        boxShadow: `0 1px 4px ${mixed(color, 40)}`,
      }}
    >
      <Icon size={Math.round(size / 2)} strokeWidth={2.25} />
    </span>
  )
}
