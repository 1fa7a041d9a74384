/*
 * Builds a drawable value from one record by handing a general reader a port, a set of methods
 * bound to one client core. The core that findFirst passes to the callback makes the port, so the
 * lookups for tables, kind facts, documents, contained records and relation words all run against
 * that same core. Errors that the reader wants kept travel back through the port and are filed by
 * a separate call to the data source.
 */
import { mapData } from '@quendal/data/results'
import { record_system_error } from '@quendal/data/tables/ops.generated'
import { recordRowOf, splitDocument } from '../../documents'
import { responseOf } from '../../doors/data-source'
import type { KindFacts } from '../../kinds/facts'
import type { KindReaderPort, SystemError } from '../../kinds/port'
import { readRecordAsKindWithRow } from '../../kinds/read-record'
import type { ClientCore } from '../core'
import { findFirst, type InOrganization } from '../fan-out'
import type { OfRecord } from '../reads/record'
import { relationWordsMany } from './words'

/**
 * Longer texts keep their beginning: of 4,500 characters the first 4,000 are filed.
 */
const MOST_ERROR_CHARS = 4000

async function fileSystemError(core: ClientCore, { kind, error_text, context }: SystemError): Promise<void> {
  const p_error = {
    kind,
    organization_id: core.organizationId,
    source_app: 'orvek-frontend',
    source_feature: 'records',
    route: '@quendal/records recordAsKind',
    error_type: kind,
    error_text: error_text.slice(0, MOST_ERROR_CHARS),
    context,
  }
  // The schema comes from the generated entry for the function, not from the core.
  const { schema, name } = record_system_error
  const { error } = await responseOf(() => core.config.dataSource.rpc(name, { p_error }, { schema }))
  // A failed filing goes to core.refuse and is not returned, so the caller gets no value that
  // tells it from a successful one.
  if (error) core.refuse({ code: 'internal', message: `could not file ${kind}: ${error.message}` }, 'recordAsKind.file')
}

function portOf(core: ClientCore): KindReaderPort {
  // Both document readers share this body and differ in the cache flag alone: readDocument passes
  // false, readTableDocument passes true.
  const reader = (cache: boolean) => async (id: string) => {
    const read = await core.ask('read_record', { p_record_id: id }, 'recordAsKind.read', { direct: true, cache })
    return mapData(read, splitDocument)
  }
  return {
    recordTable: (id) => core.ask<string>('record_table', { p_record_id: id }, 'recordAsKind.table'),
    tableKindFacts: (id) =>
      core.call<KindFacts>('table_kind_facts', { p_table_id: id }, 'recordAsKind.facts', { cache: true }),
    readDocument: reader(false),
    readTableDocument: reader(true),
    // Ids that the store leaves out of its answer are absent from the result. Nothing here fills
    // the gaps or puts the rows in the order of the ids.
    async readMany(tableId, ids) {
      const args = { p_table_id: tableId, p_record_ids: ids }
      const rows = await core.askRows('read_records_by_ids', args, 'recordAsKind.contained')
      return mapData(rows, (all) => all.map(recordRowOf))
    },
    relationWords: (field_id, record_ids) => relationWordsMany(core, { field_id, record_ids }),
    fileSystemError: (error) => fileSystemError(core, error),
  }
}

/** A record as a value that rich content can draw, with the records that it contains and links to. */
export const recordAsKind = (core: ClientCore, { record_id, organization_id }: OfRecord & InOrganization) =>
  findFirst(core, { id: record_id, named: organization_id }, (here) => readRecordAsKindWithRow(portOf(here), record_id))
