import { cn } from '@quendal/design-system/cn'
import { EdgeLabelRenderer } from '@xyflow/react'
import { type CSSProperties, useState } from 'react'
import { useLabelPlacement } from './edge-label-layout'

interface EdgeLabelProps {
  /** The line's id. */
  readonly id: string
  /** The line's SVG path. */
  readonly path: string
  /** Where the label stands until its place is found. */
  readonly x: number
  readonly y: number
  readonly label: unknown
  /** Shows it whole, for instance while the line is selected. */
  readonly open?: boolean
  readonly className?: string
  readonly style?: CSSProperties
  readonly testId?: string
}

/** The lines of a selected box are raised by so much, and would run through their own words. */
const ABOVE_LINES = 1000

/** The text of a line. Where it has no room it is a dot, which opens under the pointer. */
export function EdgeLabel({ id, path, x, y, label, open = false, className, style, testId }: EdgeLabelProps) {
  const text = typeof label === 'string' ? label.trim() : ''
  const placed = useLabelPlacement(id, path, text)
  const [isHovered, setHovered] = useState(false)
  const place = placed ?? { x, y, folded: false, hidden: false }
  const isOpen = open || isHovered
  if (!text || (place.hidden && !isOpen)) return null
  const isDot = place.folded && !isOpen
  return (
    <EdgeLabelRenderer>
      <div
        className="nodrag nopan pointer-events-auto absolute"
        style={{
          transform: `translate(-50%, -50%) translate(${place.x}px, ${place.y}px)`,
          zIndex: isOpen ? ABOVE_LINES + 1 : ABOVE_LINES,
        }}
        data-graph-edge-label={id}
        data-graph-edge-label-folded={isDot ? '' : undefined}
        onPointerEnter={() => setHovered(true)}
        onPointerLeave={() => setHovered(false)}
      >
        {isDot ? (
          <span
            role="img"
            aria-label={text}
            title={text}
            className="block size-3 rounded-full border-2 border-card shadow-sm"
            style={{ backgroundColor: style?.borderColor ?? 'hsl(var(--muted-foreground))' }}
          />
        ) : (
          <span
            dir="auto"
            className={cn(
              'block w-max max-w-42 text-balance rounded-md border bg-card px-1.5 py-0.5 text-center text-[0.6875rem] text-card-foreground leading-[0.9375rem]',
              className,
            )}
            style={style}
            data-testid={testId}
          >
            {text}
          </span>
        )}
      </div>
    </EdgeLabelRenderer>
  )
}
