/*
 * Reads a record as a nested kind value, going down through the fields that hold contained
 * records. For each such field it loads the target table's facts and rows, then calls itself for
 * each row before the parent value is assembled. All levels push to the caller's one `withheld`
 * array, which therefore keeps its notes even when the read fails. Missing access becomes a note,
 * while other failures end the whole read.
 */
import { failure, mapData, success } from '@quendal/data/results'
import { NO_ACCESS } from '@quendal/data/results/codes'
import { filledOr, recordOf, textOr } from '@quendal/data/stored-values'
import type { RecordsResult, TableField } from '@quendal/data/types'
import { summarizeError } from '@quendal/kit/net-errors'
import { ownValue } from '@quendal/kit/own-value'
import type { SplitDocument } from '../documents'
import { relationIdsOf } from '../values/relation-value'
import { childKindOf, type KindFacts, type KindValue, settingOf } from './facts'
import { type ContainedValue, recordAsKindValue } from './own-value'
import type { KindReaderPort, WithheldField } from './port'

const MOST_LEVELS = 16

const invalid = (message: string) => failure({ code: 'invalid_argument', message })

function withheldFieldOf(record_id: string, field_key: string, note: unknown): WithheldField {
  const { reason, needs, or } = recordOf(note)
  return { record_id, field_key, reason: filledOr(reason, 'sensitive'), needs: textOr(needs, ''), or: textOr(or, '') }
}

async function readTarget(port: KindReaderPort, tableId: string, ids: readonly string[]) {
  const facts = await port.tableKindFacts(tableId)
  if (!facts.ok) return facts
  return mapData(await port.readMany(tableId, ids), (rows) => ({ facts: facts.data, rows }))
}

/**
 * The record as a kind value, with the records that it contains. What the person may not see of any of them is added
 * to `withheld`.
 */
export async function readContainedRecords(
  port: KindReaderPort,
  recordId: string,
  facts: KindFacts,
  { document, hidden }: SplitDocument,
  kind: string | undefined,
  withheld: WithheldField[],
  depth: number,
): Promise<RecordsResult<KindValue>> {
  // Depth 16 is still read and 17 is refused, which also ends a cycle of records that contain each
  // other.
  if (depth > MOST_LEVELS) {
    return invalid(
      `record ${recordId} holds contained records more than ${MOST_LEVELS} levels deep; a kind value is a tree, so this is refused rather than read without end.`,
    )
  }
  withheld.push(...Object.entries(hidden).map(([key, note]) => withheldFieldOf(recordId, key, note)))

  async function childrenIn(field: TableField): Promise<RecordsResult<ContainedValue[]>> {
    const { key } = field
    const [childKind, ids] = [childKindOf(field), relationIdsOf(ownValue(document, key))]
    // A hidden field already has its note from the push above, so it yields no children and no
    // second note.
    if (!childKind || ids.length === 0 || Object.hasOwn(hidden, key)) return success([])
    const tableId = filledOr(settingOf(field, 'target_table_id'), undefined)
    if (!tableId) {
      return invalid(
        `the Field '${key}' holds contained '${childKind}' records but names no table they live in, so they cannot be read back.`,
      )
    }
    const target = await readTarget(port, tableId, ids)
    if (!target.ok) {
      if (target.error.sqlstate !== NO_ACCESS) return target
      withheld.push(
        withheldFieldOf(recordId, key, { reason: target.error.message, needs: `access to table ${tableId}` }),
      )
      return success([])
    }
    // Rows are looked up by id, so the order of the relation's ids decides each position. With ids
    // a, b, c and no row for b, the children get positions 0 and 2 and b is noted as withheld.
    const rows = new Map(target.data.rows.map((row) => [row.id, row]))
    const children: ContainedValue[] = []
    for (const [position, id] of ids.entries()) {
      const row = rows.get(id)
      const child =
        row && (await readContainedRecords(port, id, target.data.facts, row, childKind, withheld, depth + 1))
      if (!child) withheld.push(withheldFieldOf(id, key, { reason: 'This record is archived, or not yours to open.' }))
      else if (child.ok) children.push([key, position, child.data])
      else return child
    }
    return success(children)
  }

  const children: ContainedValue[] = []
  // Without a kind no contained records are read, and the value becomes the table's own
  // `table:<id>` kind.
  for (const field of kind ? facts.fields : []) {
    const read = await childrenIn(field)
    if (!read.ok) return read
    children.push(...read.data)
  }
  // Text that does not parse in a JSON field throws here. It becomes a failed result, which fails
  // every enclosing record too.
  try {
    return success(recordAsKindValue(facts, document, { kind, children, withheld: Object.keys(hidden) }))
  } catch (thrown) {
    return invalid(`record ${recordId} cannot be read as '${kind}': ${summarizeError(thrown)}`)
  }
}
