import { type IslandMeta, type ScanOptions, scanContentSource } from '../source/scanner'

interface Described {
  readonly complete: boolean
  readonly meta: IslandMeta
  readonly raw: string
}

/** A cut in one line: what it is, dots when it is still open, what it tells about itself, and its text. */
function describe(type: string, { complete, meta, raw }: Described): string {
  const told = Object.entries(meta).map(([key, value]) => (value === true ? key : `${key}=${value}`))
  const parts = [type, ...(complete ? [] : ['…']), ...(told.length > 0 ? [`(${told.join(' ')})`] : [])]
  return `${parts.join('')}: ${raw.replaceAll('\r', '␍').replaceAll('\n', '⏎')}`
}

/** The cuts of a text but for its gaps. The islands inside prose are indented below it. */
export function describeCuts(text: string, options?: ScanOptions): string[] {
  const blocks = scanContentSource(text, options).filter(({ kind }) => kind !== 'gap')
  return blocks.flatMap((block) => [
    describe(block.islandType ?? block.kind, block),
    ...block.inlines.map((island) => `  ${describe(island.islandType, island)}`),
  ])
}
