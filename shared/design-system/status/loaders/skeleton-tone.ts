import type { WordOf } from '@quendal/design-system/attributes'
import { ownValue } from '@quendal/kit/own-value'
import type { CSSProperties } from 'react'

/** The fill of whatever still loads, also where no `Skeleton` can stand, such as within a line. */
export const SKELETON_FILL = 'bg-primary/15'

export const SKELETON_FILL_ALPHA = {
  wash: 0.04,
  faint: 0.1,
  soft: 0.15,
  medium: 0.25,
  strong: 0.4,
  solid: 0.5,
  full: 1,
} as const

export type SkeletonTint = WordOf<typeof SKELETON_FILL_ALPHA>

export interface SkeletonToneOptions {
  /** False leaves the surface without a fill. */
  fill?: SkeletonTint | false
  /** The fill fades into the muted colour towards the lower right. */
  wash?: boolean
  edge?: SkeletonTint
  ink?: SkeletonTint
}

function chipColor(tone: string, tint: SkeletonTint): string {
  // The tone may come from a record, and becomes part of a style.
  const hue = /^[\w-]+$/.test(tone) ? `var(--orvek-chip-${tone}, var(--primary))` : 'var(--primary)'
  return `hsl(${hue} / ${ownValue(SKELETON_FILL_ALPHA, tint) ?? SKELETON_FILL_ALPHA.soft})`
}

/** The inline style of a surface tinted in a chip tone. */
export function skeletonTone(
  tone: string,
  { fill = 'soft', wash, edge, ink }: SkeletonToneOptions = {},
): CSSProperties {
  const color = fill && chipColor(tone, fill)
  return {
    ...(color &&
      (wash
        ? {
            backgroundImage: `linear-gradient(to bottom right, ${color}, hsl(var(--muted) / 0.6) 50%, hsl(var(--muted) / 0.6))`,
          }
        : { backgroundColor: color })),
    ...(edge && { borderColor: chipColor(tone, edge) }),
    ...(ink && { color: chipColor(tone, ink) }),
  }
}
