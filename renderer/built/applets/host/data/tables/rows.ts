// Records of the store as the rows that applets see.
import type { LabelledLink } from '@quendal/applets/contract'
import type { DataPortRow } from '@quendal/data/entity'
import { isRelation, type RecordValues, type TableField } from '@quendal/data/types'
import { ownValue } from '@quendal/kit/own-key'
import type { RecordsClient } from '@quendal/records/client'
import type { ColumnFrame } from '@quendal/records/data-port/columns'
import { linkLabels } from '@quendal/records/link-labels'
import { linksOf, linkTokensOf, type RecordLink } from '@quendal/records/values'

export interface StoredRecord {
  readonly id: string
  readonly document: RecordValues
  readonly version?: number | null
  readonly organization_id?: string | null
}

const nameOf = ({ token, id }: RecordLink) => `${token}:${id}`

/** By `nameOf`. What can't be read has no label. */
type Labels = ReadonlyMap<string, string>

async function readLabels(records: RecordsClient, field: TableField, links: readonly RecordLink[]): Promise<Labels> {
  const distinct = [...new Map(links.map((link) => [nameOf(link), link])).values()]
  if (distinct.length === 0) return new Map()
  async function labelOf(): Promise<(link: RecordLink) => string | undefined> {
    if (linkTokensOf(field).length > 0) {
      const { dataSource, organizationId } = records.config
      const read = await linkLabels(dataSource, organizationId, distinct)
      const labels = new Map(read.ok ? read.data.map(({ label }, index) => [distinct[index], label]) : [])
      return (link) => labels.get(link)
    }
    const read = await records.relationWordsMany({ field_id: field.id, record_ids: distinct.map(({ id }) => id) })
    const words = new Map(read.ok ? Object.entries(read.data) : [])
    return ({ id }) => words.get(id)
  }
  const found = await labelOf()
  return new Map(
    distinct.flatMap((link) => {
      const label = found(link)
      return label ? [[nameOf(link), label] as const] : []
    }),
  )
}

/** The records as rows, with the labels of their links. */
export async function rowsOf(
  records: RecordsClient,
  { fields }: ColumnFrame,
  stored: readonly StoredRecord[],
): Promise<DataPortRow[]> {
  const relations = [...fields].filter(([, field]) => isRelation(field))
  const labels = new Map(
    await Promise.all(
      relations.map(async ([key, field]) => {
        const links = stored.flatMap(({ document }) => linksOf(ownValue(document, key)))
        return [key, await readLabels(records, field, links)] as const
      }),
    ),
  )
  function shownValue(key: string, value: unknown): unknown {
    const known = labels.get(key)
    if (!known) return value ?? null
    return linksOf(value).map((link): LabelledLink => ({ ...link, label: known.get(nameOf(link)) ?? null }))
  }
  return stored.map(({ id, document, version, organization_id }) => ({
    ...Object.fromEntries([...fields.keys()].map((key) => [key, shownValue(key, ownValue(document, key))])),
    _id: id,
    _version: version ?? 0,
    _organization_id: organization_id ?? records.config.organizationId ?? '',
  }))
}
