/*
 * Binds the write functions to one client and one source, so that callers pass only ids and
 * values. The writer keeps no state itself; creations under way are noted per client, so `archive`
 * also takes the id of a draft.
 */
import type { QueryClient } from '@tanstack/react-query'
import type { LiveSource, SourceResult, Values } from '../source'
import { archiveRow, restoreRow } from './archive'
import { createRow } from './create'
import { type UpdateOptions, updateRow } from './update'

/** A source's writes. Each shows in the cache at once, is taken back when refused, and returns the source's result. */
export interface RowWriter<Row, Refusal> {
  create(values: Values, options?: Values): Promise<SourceResult<Row, Refusal>>
  update(id: string, patch: Values, options?: UpdateOptions): Promise<SourceResult<Row, Refusal>>
  archive(id: string): Promise<SourceResult<unknown, Refusal>>
  /**
   * Nothing is drawn beforehand here: the lists and the row are invalidated once the store has
   * agreed.
   */
  restore(id: string): Promise<SourceResult<unknown, Refusal>>
}

export const rowWriterOf = <Row, Refusal>(
  client: QueryClient,
  source: LiveSource<Row, unknown, Refusal>,
): RowWriter<Row, Refusal> => ({
  create: (values, options) => createRow(client, source, values, options),
  update: (id, patch, options) => updateRow(client, source, id, patch, options),
  archive: (id) => archiveRow(client, source, id),
  restore: (id) => restoreRow(client, source, id),
})
