/*
 * Draws a name in a small box, on one line or folded onto two. Font size and lines are first
 * estimated by fitNameChip; after layout the real text is measured, and if it is too long the fit
 * is asked for again with that knowledge. The measured result is kept as state under a key of what
 * it was measured for.
 */
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import { useLayoutEffect, useRef, useState } from 'react'
import { fitNameChip, fitsChip } from './chip-fit'
import { CHIP_METRICS } from './chip-size'
import { NamePieces } from './name-pieces'

interface NameChipProps {
  readonly name: string
  readonly width: number
  readonly height?: number
  readonly selected?: boolean
  readonly className?: string
  /** Kept free for the fold button. */
  readonly endRoom?: number
  readonly zoom?: number
}

/** A box as small as its name. */
export function NameChip({
  name,
  width,
  height = CHIP_METRICS.height,
  selected = false,
  className,
  endRoom = 0,
  zoom = 1,
}: NameChipProps) {
  // Height and zoom are left out of the key, so an overflow found once still holds when zooming,
  // and the chip doesn't flip between one line and two.
  const fitKey = JSON.stringify([name, width, endRoom])
  // Holding the key rather than a yes or no needs no reset: another name, width or end room no
  // longer matches, and the estimate counts again.
  const [overflowedKey, setOverflowedKey] = useState<string>()
  const { lines, fontSize, raised } = fitNameChip(name, width, {
    endRoom,
    height,
    overflowed: overflowedKey === fitKey,
    zoom,
  })
  const line = useRef<HTMLSpanElement>(null)
  // The estimate knows no font. What turns out to be too long is written on two lines.
  useLayoutEffect(() => {
    // The ref is set on the one-line span alone, so a folded name isn't measured. That span
    // truncates, which makes its scroll width exceed its client width when letters are hidden.
    const { current } = line
    if (!raised && current && current.scrollWidth > current.clientWidth) setOverflowedKey(fitKey)
  }, [raised, fitKey])

  // Errs towards a tooltip: a folded or raised name gets its title even if all of it happens to
  // show.
  const isWhole = lines === 1 && !raised && fitsChip(name, width, endRoom, fontSize)
  return (
    <div
      title={isWhole ? undefined : name}
      className={cn(
        'flex items-center overflow-hidden rounded-md border bg-card font-semibold text-foreground',
        selected && 'border-primary shadow-md ring-2 ring-primary',
        className,
      )}
      style={{
        width,
        height,
        fontSize,
        lineHeight: lines === 2 || raised ? 1 : 1.2,
        paddingLeft: CHIP_METRICS.padX,
        paddingRight: CHIP_METRICS.padX + endRoom,
      }}
      data-graph-name-chip
      data-selected={flag(selected)}
      data-graph-name-raised={flag(raised)}
    >
      {lines === 1 ? (
        <span ref={line} dir="auto" className="min-w-0 truncate">
          {name}
        </span>
      ) : (
        <span dir="auto" className={raised ? 'line-clamp-2' : undefined} data-graph-name-folded>
          <NamePieces name={name} />
        </span>
      )}
    </div>
  )
}
