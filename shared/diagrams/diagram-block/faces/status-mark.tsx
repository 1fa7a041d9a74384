import { accentStyle } from '@quendal/design-system/accents'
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
import { NODE_STATUSES, type NodeStatus } from '../../node-status'

/** How far a run is with one box. */
export interface NodeRun {
  readonly status?: NodeStatus
  /** The run stands here. */
  readonly current?: boolean
  readonly picked?: boolean
}

/** Of all boxes, by their ids. */
export type RunStatus = ReadonlyMap<string, NodeRun>

export const RunStatusContext = sharedContext<RunStatus>('quendal.diagram-block.run-status', new Map())

const ICONS: Readonly<Record<Exclude<NodeStatus, 'idle'>, Glyph>> = {
  pending: ClockGlyph,
  running: LoaderCircleGlyph,
  done: CheckGlyph,
  warning: TriangleAlertGlyph,
  failed: XGlyph,
  skipped: SkipForwardGlyph,
}

/** Lies over a box while something runs through the diagram. */
export function NodeStatusMark({ id }: { readonly id: string }) {
  const run = useContext(RunStatusContext).get(id)
  if (!run) return null
  const { status, current, picked } = run
  const look = status && NODE_STATUSES[status]
  const Icon = status && status !== 'idle' ? ICONS[status] : undefined
  const isRunning = status === 'running'
  const { style, ...accent } = accentStyle(look && { id: look.tone })
  return (
    <div
      className={cn(
        'pointer-events-none absolute inset-0 z-10 rounded-[inherit]',
        status === 'skipped' && 'bg-background/50',
        isRunning && 'motion-safe:animate-pulse',
      )}
      style={{ ...style, boxShadow: shadowOf(run) }}
      {...accent}
      data-graph-node-status={status ?? ''}
      data-graph-node-current={flag(current)}
      data-graph-node-picked={flag(picked)}
    >
      {look && Icon && (
        <span
          role="img"
          aria-label={look.label}
          className="absolute top-1 right-1 grid size-4 place-items-center rounded-full bg-primary text-background"
        >
          <Icon size={12} className={isRunning ? 'motion-safe:animate-spin' : undefined} />
        </span>
      )}
    </div>
  )
}

function shadowOf({ status, current, picked }: NodeRun): string | undefined {
  if (current) return '0 0 0 3px hsl(var(--primary) / 0.5)'
  if (picked) return '0 0 0 2px hsl(var(--foreground))'
  return status && status !== 'idle' && status !== 'skipped' ? '0 0 0 2px hsl(var(--primary) / 0.4)' : undefined
}
