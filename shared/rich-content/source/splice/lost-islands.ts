import { bisect } from '../code-ranges/positions'
import type { IslandType, SourceIsland } from '../scanner'
import { inWords, nameOf, SourceSpliceError, type SpliceEdit, spanKey } from './edits'
import { mapSplicedPosition, type SpliceChange } from './positions'

/** An island that no edit named and that the new text lost. */
export interface DisturbedIsland {
  readonly islandType: IslandType
  readonly inline: boolean
  readonly start: number
  readonly end: number
  /** Where it should now start. */
  readonly mappedStart: number
}

/** The islands that the new text lost though no edit came near them. Throws for those that an edit's text spoilt. */
export function lostIslands(
  islands: readonly SourceIsland[],
  newIslands: readonly SourceIsland[],
  changes: readonly SpliceChange[],
  edits: readonly SpliceEdit[],
): DisturbedIsland[] {
  const replaced = new Set(edits.filter(({ island }) => island).map(spanKey))
  const blockEdits = edits.filter(({ island }) => !island)
  const newRaws = new Map(newIslands.map(({ start, raw }) => [start, raw]))
  const spoilt: SourceIsland[] = []
  const disturbed: DisturbedIsland[] = []
  for (const island of islands) {
    const { islandType, inline, start, end, raw } = island
    const mappedStart = mapSplicedPosition(changes, start).pos
    if (replaced.has(spanKey(island)) || newRaws.get(mappedStart) === raw) continue
    const edit = blockEdits[bisect(blockEdits.length, (index) => (blockEdits[index]?.end ?? 0) < end)]
    if (edit && edit.start <= start) spoilt.push(island)
    else disturbed.push({ islandType, inline, start, end, mappedStart })
  }
  const [first] = spoilt
  if (!first) return disturbed
  const more = spoilt.length > 1 ? ` (and ${spoilt.length - 1} more)` : ''
  throw new SourceSpliceError(
    'island_edit',
    `the edit changes the protected ${nameOf(first)} island at ${inWords(first)} — its bytes survive only as ordinary text${more}; islands change only through islandEdit()`,
  )
}
