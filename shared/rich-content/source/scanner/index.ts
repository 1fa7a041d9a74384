/*
 * Turns a text into blocks in three steps: a scanner holds the text and its options, a cutter
 * divides it into cuts, and each cut becomes a block with its places in UTF-16 units and in code
 * points. For a text that is still arriving, islands that could yet change are held back in
 * between.
 */
import { detectBlockUncached } from './block-detectors'
import type { SourceBlock, SourceIsland, SourceSpan } from './blocks'
import { codePointMap } from './code-points'
import { SourceCutter } from './cuts'
import { holdUndecided } from './hold'
import { provisionalStart } from './provisional'
import { type Island, type ScanOptions, SourceScanner } from './scanner'

export {
  type BlockIslandType,
  blocksText,
  type InlineIslandType,
  type IslandMeta,
  type IslandType,
  type SourceBlock,
  type SourceIsland,
  type SourceSpan,
  sourceIslands,
} from './blocks'
export { type CodePointMap, codePointMap } from './code-points'
export type { Meter, ScanOptions } from './scanner'

/**
 * Cuts the text of a message, an answer or a document into prose, islands and the gaps between them. Joined again, the
 * cuts give the text.
 */
export function scanContentSource(text: string, options: ScanOptions = {}): SourceBlock[] {
  const scanner = new SourceScanner(text, options, detectBlockUncached)
  // Has to be set before the cutter runs, since `scanInline` reads no islands from this offset on,
  // and `holdUndecided` compares with it again.
  if (scanner.streaming) scanner.provisionalFrom = provisionalStart(scanner)
  const { cuts } = new SourceCutter(scanner)

  const { toCodePoint } = codePointMap(text)
  const spanOf = ({ start, end }: { start: number; end: number }): SourceSpan => ({
    start,
    end,
    startCp: toCodePoint(start),
    endCp: toCodePoint(end),
    raw: text.slice(start, end),
  })
  const inlineOf = (island: Island): SourceIsland => ({
    islandType: island.type,
    inline: true,
    complete: island.complete,
    meta: island.meta,
    ...spanOf(island),
  })
  // Prose and gaps have no island, so they count as complete, with a null type and empty meta.
  return (scanner.streaming ? holdUndecided(scanner, cuts) : cuts).map((cut) => ({
    kind: cut.kind,
    islandType: cut.island?.type ?? null,
    complete: cut.island?.complete ?? true,
    meta: cut.island?.meta ?? {},
    inlines: cut.inlines.map(inlineOf),
    ...spanOf(cut),
  }))
}
