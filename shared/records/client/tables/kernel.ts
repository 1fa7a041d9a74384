// An organization's tables and fields are themselves records, of the two kernel tables.

import { mapData, success } from '@quendal/data/results'
import { textOr } from '@quendal/data/stored-values'
import type { RecordRow, RecordsResult } from '@quendal/data/types'
import { recordRowOf } from '../../documents'
import type { ClientCore } from '../core'
import { type ArchivedRow, listArchived } from '../reads/archived'

export const KERNEL_PAGE_SIZE = 500

interface Paging<Row> {
  readonly size: number
  readonly mostPages?: number
  /** Called with each page. It returns true when no further page is needed. */
  readonly isEnough?: (page: readonly Row[]) => boolean
}

/** Reads page after page until one is short. */
async function readPages<Row>(
  read: (offset: number) => Promise<RecordsResult<readonly Row[]>>,
  { size, mostPages = Number.POSITIVE_INFINITY, isEnough }: Paging<Row>,
): Promise<RecordsResult<Row[]>> {
  const rows: Row[] = []
  for (let index = 0; index < mostPages; index++) {
    const page = await read(index * size)
    if (!page.ok) return page
    rows.push(...page.data)
    if (page.data.length < size || isEnough?.(page.data)) break
  }
  return success(rows)
}

export const fieldKernelId = (core: ClientCore, where: string) => core.call<string>('field_kernel_id', {}, where)

export function kernelRows(core: ClientCore, kernelId: string, where: string): Promise<RecordsResult<RecordRow[]>> {
  const read = async (offset: number) => {
    const args = { p_table_id: kernelId, p_limit: KERNEL_PAGE_SIZE, p_offset: offset }
    return mapData(await core.askRows('read_records', args, where), (rows) => rows.map(recordRowOf))
  }
  return readPages(read, { size: KERNEL_PAGE_SIZE })
}

export function archivedKernelRows(core: ClientCore, kernelId: string, paging: Paging<ArchivedRow>) {
  const read = async (offset: number) =>
    mapData(await listArchived(core, { table_id: kernelId, limit: paging.size, offset }), ({ rows }) => rows)
  return readPages(read, paging)
}

/** A search for one archived table or field gives up after so many pages. */
export const ARCHIVE_SEARCH = { size: 200, mostPages: 25 }

export const sortedByName = <Named extends { readonly name?: unknown }>(named: readonly Named[]) =>
  named.toSorted((one, other) => textOr(one.name, '').localeCompare(textOr(other.name, '')))
