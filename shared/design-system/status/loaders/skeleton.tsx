/*
 * Draws a placeholder box from words that are looked up in the scales. The shape decides which of
 * the size words count, and the tone decides whether the colour comes from a class or from an
 * inline style. A word that is missing from its table never reaches the class list: it gives a
 * default or nothing.
 */
import { knownWord, type Word, type WordOf } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { MOTION_PULSE, MOTION_SHIMMER } from '@quendal/design-system/layers/motion'
import { ownValue } from '@quendal/kit/own-value'
import type { ClassValue } from 'clsx'
import type { ComponentProps } from 'react'
import {
  SKELETON_FIXED_WIDTHS,
  SKELETON_HEIGHTS,
  SKELETON_MAX_WIDTHS,
  SKELETON_RADII,
  SKELETON_SHAPES,
  SKELETON_WIDTHS,
} from './skeleton-scales'
import { SKELETON_FILL, type SkeletonTint, skeletonTone } from './skeleton-tone'

/**
 * These tones paint by class, and the tint has no effect on them.
 */
const PLAIN_TONES = { primary: SKELETON_FILL, muted: 'bg-foreground/10' }

interface SkeletonSize {
  shape?: WordOf<typeof SKELETON_SHAPES>
  height?: WordOf<typeof SKELETON_HEIGHTS>
  width?: WordOf<typeof SKELETON_WIDTHS>
  /** Only without a shape. */
  radius?: WordOf<typeof SKELETON_RADII>
}

export interface SkeletonProps extends ComponentProps<'div'>, SkeletonSize {
  animated?: boolean
  motion?: Word<'pulse' | 'shimmer'>
  maxWidth?: WordOf<typeof SKELETON_MAX_WIDTHS>
  /** Any other word is a chip tone. */
  tone?: WordOf<typeof PLAIN_TONES>
  tint?: SkeletonTint
}

/**
 * An unknown shape is treated as none. Then height and width apply just as given, and this is the
 * one case in which the radius is read.
 */
function sizeClasses({ shape: word, height, width, radius }: SkeletonSize): ClassValue {
  const shape = knownWord(SKELETON_SHAPES, word)
  const [high, wide] = [ownValue(SKELETON_HEIGHTS, height), ownValue(SKELETON_WIDTHS, width)]
  if (!shape) return [high, wide, ownValue(SKELETON_RADII, radius) ?? SKELETON_RADII.md]
  // Fixed squares: height and width are ignored.
  if (shape === 'glyph' || shape === 'tile') return SKELETON_SHAPES[shape]
  // Only the height counts, and the aspect ratio makes the width follow: 40 px each way by
  // default.
  if (shape === 'circle') return [SKELETON_SHAPES.circle, high ?? SKELETON_HEIGHTS.xs]
  // Of the shapes left, only a block takes a height, 80 px by default. A fixed width is capped, so
  // "md" with its 56 px shrinks to 50 in a 50 px parent.
  return [
    SKELETON_SHAPES[shape],
    shape === 'block' && (high ?? SKELETON_HEIGHTS.xl),
    wide ?? SKELETON_WIDTHS.full,
    ownValue(SKELETON_FIXED_WIDTHS, width) && 'max-w-full',
  ]
}

/** Keeps the room of something that is still loading. */
export function Skeleton({
  animated = true,
  motion = 'pulse',
  shape,
  height,
  width,
  maxWidth,
  radius,
  tone = 'primary',
  tint = 'soft',
  className,
  style,
  ...props
}: SkeletonProps) {
  // Undefined for a chip tone, which is then painted inline. The caller's style is spread after it
  // and wins.
  const plainTone = ownValue(PLAIN_TONES, tone)
  return (
    <div
      data-slot="skeleton"
      data-shape={shape}
      data-motion={animated ? motion : undefined}
      data-tone={tone === 'primary' ? undefined : tone}
      className={cn(
        plainTone,
        sizeClasses({ shape, height, width, radius }),
        ownValue(SKELETON_MAX_WIDTHS, maxWidth),
        animated && (motion === 'shimmer' ? MOTION_SHIMMER : MOTION_PULSE),
        className,
      )}
      style={plainTone ? style : { ...skeletonTone(tone, { fill: tint }), ...style }}
      {...props}
    />
  )
}
