import type { SaveSource } from '@quendal/rich-content/blocks/table-hooks'
import { candidateFromGrid, type TableCandidate } from './candidate'
import { candidateFromJson } from './json-rows'
import { readTableCandidates } from './scan'

/** All that a block's source offers to save, in the order of its content. */
export function candidatesFromSource({ content, value, grid, title }: SaveSource): TableCandidate[] {
  const name = title?.trim() ?? ''
  return [
    ...readTableCandidates(content),
    value === undefined ? undefined : candidateFromJson(value, name),
    grid && candidateFromGrid(grid.headers, grid.rows, { name }),
  ].filter((candidate) => candidate !== undefined)
}
