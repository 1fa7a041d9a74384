/*
 * Lays a mark over a box that tells how a run stands with it: a ring or a tint, and a round icon
 * in the corner. The states of all boxes come down through RunStatusContext, and each mark looks
 * up its own by id. A box that isn't in the map has no mark. Status, current place and picked box
 * are independent, and where they compete for the ring, shadowOf settles which one shows.
 */
import { flag } from '@quendal/design-system/attributes'
import { cn } from '@quendal/design-system/cn'
import {
  CheckGlyph,
  ClockGlyph,
  type Glyph,
  LoaderCircleGlyph,
  SkipForwardGlyph,
  TriangleAlertGlyph,
  XGlyph,
} from '@quendal/icons/glyphs'
import { sharedContext } from '@quendal/kit/shared-context'
import { useContext } from 'react'
import { toneColor } from '../../graph-canvas/lines/tone-color'
import { NODE_STATUSES, type NodeStatus } from '../../node-status'

/** How far a run is with one box. */
interface NodeRun {
  readonly status?: NodeStatus
  /** The run stands here. */
  readonly current?: boolean
  readonly picked?: boolean
}

/** Of all boxes, by their ids. */
export type RunStatus = ReadonlyMap<string, NodeRun>

/**
 * Without a provider the map is empty, so no box is marked. Context reaches the marks through
 * memoised faces, so a run can move on without new props for the boxes. A change needs a new map;
 * altering the old one in place redraws nothing.
 */
export const RunStatusContext = sharedContext<RunStatus>('quendal.diagram-block.run-status', new Map())

/**
 * Since the record must be complete, a new status won't compile until it has an icon here.
 */
const ICONS: Readonly<Record<Exclude<NodeStatus, 'idle'>, Glyph>> = {
  pending: ClockGlyph,
  running: LoaderCircleGlyph,
  done: CheckGlyph,
  warning: TriangleAlertGlyph,
  failed: XGlyph,
  skipped: SkipForwardGlyph,
}

interface StatusMarkProps {
  readonly id: string
  /** How the box is cut out, as CSS says it. Without it, it is a card. */
  readonly clipPath?: string
}

/** Lies over a box while something runs through the diagram. */
export function NodeStatusMark({ id, clipPath }: StatusMarkProps) {
  const run = useContext(RunStatusContext).get(id)
  if (!run) return null
  const { status, current, picked } = run
  const look = status && NODE_STATUSES[status]
  const Icon = status && status !== 'idle' ? ICONS[status] : undefined
  const isRunning = status === 'running'
  // A box can be current without having a status, so a colour is worked out even when `look` is
  // undefined.
  const color = toneColor(look?.tone)
  // The overlay takes no clicks, so the box below stays usable. Its corners are inherited, so it
  // must remain a direct child of the face's root. On a cut-out box a mere status has no tint, and
  // just the icon tells it.
  return (
    <div
      className="pointer-events-none absolute inset-0 z-10 rounded-[inherit]"
      data-graph-node-status={status ?? ''}
      data-graph-node-current={flag(current)}
      data-graph-node-picked={flag(picked)}
    >
      <span
        aria-hidden
        className={cn(
          'absolute inset-0 rounded-[inherit]',
          status === 'skipped' && 'bg-background/50',
          isRunning && 'motion-safe:animate-pulse',
        )}
        style={clipPath ? { clipPath, background: tintOf(run, color) } : { boxShadow: shadowOf(run, color) }}
      />
      {look && Icon && (
        <span
          role="img"
          aria-label={look.label}
          className="absolute top-1 right-1 grid size-4 place-items-center rounded-full text-background"
          style={{ backgroundColor: color }}
        >
          <Icon size={12} className={isRunning ? 'motion-safe:animate-spin' : undefined} />
        </span>
      )}
    </div>
  )
}

/** A ring would go round the corners that were cut off. */
const tintOf = ({ current, picked }: NodeRun, color: string): string | undefined =>
  current || picked ? `color-mix(in srgb, ${current ? color : 'hsl(var(--foreground))'} 25%, transparent)` : undefined

function shadowOf({ status, current, picked }: NodeRun, color: string): string | undefined {
  // The order matters: a box that is done, current and picked has the 4px ring in the colour of
  // its status, not the 3px one for picked.
  if (current) return `0 0 0 4px ${color}`
  if (picked) return '0 0 0 3px hsl(var(--foreground))'
  // Skipped boxes are veiled instead of ringed, and idle ones look untouched.
  return status && status !== 'idle' && status !== 'skipped' ? `0 0 0 2px ${color}` : undefined
}
