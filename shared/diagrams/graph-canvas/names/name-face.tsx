/*
 * Fills a box of the given size with its name, centred, in the font size and number of lines that
 * fitNameLabel finds for the current zoom. NamePieces sets where the text may break, and the line
 * clamp cuts what is left over.
 */
import { cn } from '@quendal/design-system/cn'
import type { Ref } from 'react'
import { useFaceZoom } from '../canvas/stepped-zoom'
import { fitNameLabel, NAME_FIT_METRICS } from './name-fit'
import { NamePieces } from './name-pieces'

interface NameFaceProps {
  readonly name: string
  readonly width: number
  readonly height: number
  readonly className?: string
  readonly ref?: Ref<HTMLDivElement>
}

/** A card with nothing but its name, as large as it fits. */
export function NameFace({ name, width, height, className, ref }: NameFaceProps) {
  // The fit subtracts 11 units on each side, which is the padding of 10 and the border of 1 in the
  // classes below; change them together. "Orders" on 240 by 92 at zoom 1 gets size 58, as 59 would
  // make the word wider than the 218 left.
  const { fontSize, lines } = fitNameLabel(name, { width, height }, useFaceZoom())
  return (
    <div
      ref={ref}
      title={name}
      className={cn(
        'flex items-center justify-center overflow-hidden rounded-xl border bg-card p-2.5 text-center font-semibold text-foreground',
        className,
      )}
      style={{ width, height }}
      data-graph-name-face
    >
      <span
        dir="auto"
        className="line-clamp-(--lines) max-w-full"
        style={{ fontSize, lineHeight: NAME_FIT_METRICS.lineHeight, ['--lines' as string]: lines }}
        data-graph-name-face-text
      >
        <NamePieces name={name} />
      </span>
    </div>
  )
}
