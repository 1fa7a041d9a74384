import { bisect } from '../code-ranges/positions'

/** A stretch of the old text and what stands there now, in UTF-16 units and in code points. */
export interface SpliceChange {
  /** The span of the edit that made the change. */
  readonly blockStart: number
  readonly blockEnd: number
  readonly oldStart: number
  readonly oldEnd: number
  readonly newStart: number
  readonly newEnd: number
  readonly oldStartCp: number
  readonly oldEndCp: number
  readonly newStartCp: number
  readonly newEndCp: number
}

export interface MapPositionOptions {
  /** On which side of a text inserted right there the position stays: behind it (1), or before it (-1). */
  readonly assoc?: 1 | -1
  /** Reads and answers UTF-16 units unless this says code points. */
  readonly unit?: 'codepoint'
}

/** Carries a caret from the old text into the new one. */
export function mapSplicedPosition(
  changes: readonly SpliceChange[],
  pos: number,
  { assoc = 1, unit }: MapPositionOptions = {},
): { pos: number; deleted: boolean } {
  const boundsOf = (change: SpliceChange) =>
    unit === 'codepoint'
      ? ([change.oldStartCp, change.oldEndCp, change.newStartCp, change.newEndCp] as const)
      : ([change.oldStart, change.oldEnd, change.newStart, change.newEnd] as const)
  const index = bisect(changes.length, (other) => {
    const change = changes[other]
    return change !== undefined && boundsOf(change)[1] < pos
  })
  const change = changes[index]
  const above = changes[index - 1]
  if (!change || pos < boundsOf(change)[0]) {
    const [, oldEnd, , newEnd] = above ? boundsOf(above) : [0, 0, 0, 0]
    return { pos: pos + newEnd - oldEnd, deleted: false }
  }
  const [oldStart, oldEnd, newStart, newEnd] = boundsOf(change)
  const isInside = pos > oldStart && pos < oldEnd
  const staysBefore = isInside || oldStart === oldEnd ? assoc < 0 : pos === oldStart
  return { pos: staysBefore ? newStart : newEnd, deleted: isInside }
}
