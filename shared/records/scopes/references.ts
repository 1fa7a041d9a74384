import { recordOf } from '@quendal/data/stored-values'
import { isUuid } from '@quendal/kit/format'
import { fieldOf, textFieldOf } from '@quendal/kit/unknown-value'
import type { StoredRow } from './scope'
import { pointsAtFiles } from './value-kind'

export interface ScopeReference {
  readonly id: string
  /** "scope", "table", "file", or the token of another kind of thing. */
  readonly type: string
  readonly label?: string
  readonly file_id?: string
}

/** What a stored value points at. The row carries its `field` and, by id, the store's `labels` and `files`. */
export function referencesOf({ value, field, labels, files }: StoredRow): ScopeReference[] {
  const usualType = pointsAtFiles(recordOf(fieldOf(field, 'data'))) ? 'file' : 'scope'
  return [value].flat().flatMap((item) => {
    const id = isUuid(item) ? item : textFieldOf(item, 'id')
    if (!id) return []
    const token = textFieldOf(item, 'token')
    const label = textFieldOf(labels, id) || textFieldOf(item, 'label')
    const fileId = textFieldOf(files, id)
    return {
      id,
      type: token === 'dataset' ? 'table' : token || usualType,
      ...(label && { label }),
      ...(fileId && { file_id: fileId }),
    }
  })
}

/** References as the fenced block in which the platform writes them into a text. */
export function referenceFence(references: readonly ScopeReference[]): string {
  const types = [...new Set(references.map(({ type }) => type))]
  const isMixed = types.length !== 1
  const items = references.map(({ id, type, label, file_id }) => {
    const labelled = label ? { label } : {}
    return type === 'file' && file_id ? { file_id, ...labelled } : { id, ...labelled, ...(isMixed && { type }) }
  })
  const block = { orvek_version: 1, kind: 'reference', type: isMixed ? 'mixed' : types[0], items }
  return ['```orvek', JSON.stringify(block, null, 2), '```'].join('\n')
}
