// How far a run through a diagram is with each of its boxes.
import type { Tone } from './diagram-block/elements/tones'

export const NODE_STATUSES = {
  idle: { label: 'Idle', tone: 'slate' },
  pending: { label: 'Pending', tone: 'slate' },
  running: { label: 'Running', tone: 'blue' },
  done: { label: 'Done', tone: 'green' },
  warning: { label: 'Warning', tone: 'amber' },
  failed: { label: 'Failed', tone: 'red' },
  skipped: { label: 'Skipped', tone: 'slate' },
} as const satisfies Readonly<Record<string, { readonly label: string; readonly tone: Tone }>>

export type NodeStatus = keyof typeof NODE_STATUSES

/** The words of legends. */
export const NODE_STATUS_LABELS: Readonly<Record<string, string>> = Object.fromEntries(
  Object.entries(NODE_STATUSES).map(([status, { label }]) => [status, label]),
)
