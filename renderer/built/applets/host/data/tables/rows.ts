// Records of the store as the rows that applets see.
import type { LabelledLink } from '@quendal/applets/contract'
import { forgetOnPersonChange } from '@quendal/auth/custody/person-change'
import type { DataPortRow } from '@quendal/data/entity'
import { remember } from '@quendal/data/remember'
import { mapData } from '@quendal/data/results'
import { isRelation, type RecordsResult, type RecordValues, type TableField } from '@quendal/data/types'
import { ownValue } from '@quendal/kit/own-value'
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

/** By `nameOf`. What the person may not see has none. */
type Labels = ReadonlyMap<string, string | undefined>

/** The read got no response, which says nothing about what the person may see. */
const WITHOUT_RESPONSE = ['unreachable', 'timed_out']
const LABELS_MAX = 10_000

/**
 * Reads the labels of links, and keeps them. Offline, a row can come from what is stored of an earlier read while its
 * labels were never asked for in just that request. They are then as they were last read.
 */
export class LinkLabels {
  readonly #last = new Map<string, string | undefined>()

  constructor() {
    forgetOnPersonChange(this, (labels) => labels.#last.clear())
  }

  async of(records: RecordsClient, field: TableField, links: readonly RecordLink[]): Promise<Labels> {
    const distinct = new Map(links.map((link) => [nameOf(link), link]))
    if (distinct.size === 0) return new Map()
    const keyOf = (name: string) => `${field.id} ${name}`
    const read = await readLabels(records, field, [...distinct.values()])
    if (!read.ok && WITHOUT_RESPONSE.includes(read.error.code))
      return new Map([...distinct.keys()].map((name) => [name, this.#last.get(keyOf(name))]))

    const labels: Labels = read.ok ? read.data : new Map()
    for (const name of distinct.keys()) remember(this.#last, keyOf(name), labels.get(name), LABELS_MAX)
    return labels
  }
}

async function readLabels(
  records: RecordsClient,
  field: TableField,
  links: readonly RecordLink[],
): Promise<RecordsResult<Labels>> {
  if (linkTokensOf(field).length > 0) {
    const { dataSource, organizationId } = records.config
    const read = await linkLabels(dataSource, organizationId, links)
    return mapData(read, (labels) => new Map(links.map((link, index) => [nameOf(link), labels[index]?.label])))
  }
  const read = await records.relationWordsMany({ field_id: field.id, record_ids: links.map(({ id }) => id) })
  return mapData(read, (words) => new Map(links.map((link) => [nameOf(link), ownValue(words, link.id)])))
}

/** The records as rows, with the labels of their links. */
export async function rowsOf(
  records: RecordsClient,
  labelsOfLinks: LinkLabels,
  { fields }: ColumnFrame,
  stored: readonly StoredRecord[],
): Promise<DataPortRow[]> {
  const relations = [...fields].filter(([, field]) => isRelation(field))
  const labels = new Map(
    await Promise.all(
      relations.map(async ([key, field]) => {
        const links = stored.flatMap(({ document }) => linksOf(ownValue(document, key)))
        return [key, await labelsOfLinks.of(records, field, links)] as const
      }),
    ),
  )
  function shownValue(key: string, value: unknown): unknown {
    const known = labels.get(key)
    if (!known) return value ?? null
    return linksOf(value).map((link): LabelledLink => ({ ...link, label: known.get(nameOf(link)) || null }))
  }
  return stored.map(({ id, document, version, organization_id }) => ({
    ...Object.fromEntries([...fields.keys()].map((key) => [key, shownValue(key, ownValue(document, key))])),
    _id: id,
    _version: version ?? 0,
    _organization_id: organization_id ?? records.config.organizationId ?? '',
  }))
}
