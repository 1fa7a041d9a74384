import { isTableKindSlug } from '@quendal/content-ir/kind-slugs'
import { capitalize } from '@quendal/kit/capitalize'
import { ownValue } from '@quendal/kit/own-value'
import { kindRegistry } from '@quendal/rich-content/kinds/registries'
import { useKindVersion } from '@quendal/rich-content/kinds/registries/use-kind-version'
import { useEffect } from 'react'

/** Types whose names alone would say too little. */
const TYPE_LABEL_WORDS = { tasks: 'task list', progress: 'progress tracker', recipe: 'cooking recipe' }

const tableNameOf = (kind: string): string => kindRegistry.getDefinition(kind)?.table?.name?.trim() ?? ''

/** A block type or kind in words: "comparison_table" reads "Comparison table". */
export function blockTypeLabelWords(type: string): string {
  const isTable: boolean = isTableKindSlug(type)
  if (isTable) return tableNameOf(type) || 'Table record'
  // A registry that knows no kinds has no labels either.
  const ofKind = kindRegistry.getKindLabel?.(type)?.trim()
  if (ofKind) return ofKind
  const plain = type
    .replace(/^directive[_-]v\d+[_-]/i, '')
    .replace(/^action[_-]/i, '')
    .replace(/[_-]v\d+$/i, '')
  const words = ownValue(TYPE_LABEL_WORDS, plain.toLowerCase().replace(/[-\s]+/g, '_'))
  return capitalize(words ?? plain.replace(/[_-]+/g, ' ').trim())
}

/** The same, as it is now: a kind's label can arrive later. */
export function useBlockTypeLabel(type: string | null | undefined): string {
  useKindVersion(type)
  const lacksName = isTableKindSlug(type) && !tableNameOf(type)
  useEffect(() => {
    if (type && lacksName) kindRegistry.requestSchema(type)
  }, [type, lacksName])
  return type ? blockTypeLabelWords(type) : ''
}

/** Marks the words in a block's header that say what type of block it is. */
export const BLOCK_TYPE_LABEL_ATTR = 'data-block-type-label'
