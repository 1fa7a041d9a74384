import { capitalize } from '@quendal/kit/capitalize'

/** A block type or kind in words: "comparison_table" reads "Comparison table". */
export function blockTypeLabelWords(type: string): string {
  const plain = type
    .replace(/^directive[_-]v\d+[_-]/i, '')
    .replace(/^action[_-]/i, '')
    .replace(/[_-]v\d+$/i, '')
  return capitalize(plain.replace(/[_-]+/g, ' ').trim())
}

export const useBlockTypeLabel = (type: string | null | undefined): string => (type ? blockTypeLabelWords(type) : '')

/** Marks the words in a block's header that say what type of block it is. */
export const BLOCK_TYPE_LABEL_ATTR = 'data-block-type-label'
