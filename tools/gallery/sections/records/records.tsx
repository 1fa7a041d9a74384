/*
 * Shows how records appear in their smaller parts: failed reads, refusals, ids, links, an archive
 * filter, typed values and table colours. Most examples pass fixed data straight to a component.
 * TypedValues and Archive hold state, and StyledTable works out its colours from a style and two
 * rows. One ID serves all the ids and links, so the examples differ only in how they present it.
 */
import { ArchiveFilter, type ArchiveFilterValue } from '@quendal/design-system/archive-filter'
import { ReadFailure, ReadGate, StaleDataNotice } from '@quendal/design-system/read-state'
import { RecordId } from '@quendal/design-system/record-id'
import {
  cellColour,
  rowColour,
  type StyledRow,
  TABLE_STYLE_TINTS,
  type TableStyle,
} from '@quendal/design-system/table-style'
import { formatFieldValue } from '@quendal/design-system/value-formats'
import type { RecordsError, TableField } from '@quendal/records'
import { fieldTypeEntry, fieldTypeLabel, fieldTypeOf } from '@quendal/records/field-kinds'
import { RefusalLine, RefusalNotice } from '@quendal/records-ui/notices'
import { valueFromTypedText } from '@quendal/records-ui/typed-values'
import { fieldValueText, formatForField } from '@quendal/records-ui/values'
import { EntityRefChip, OwnResourceChip } from '@quendal/rich-content/own-resource-chip'
import { useState } from 'react'
import { Example } from '../../example'
import { FiveHundred, LONG_NAME, work } from '../../samples'

export const title = 'Records'

const COLUMN = 'max-w-xl flex-col flex-nowrap items-stretch'
const ID = '2f1d1c5e-8f0b-4f2f-9d6a-1b2c3d4e5f60'

/**
 * The three errors differ in what they carry: STALE has a sentence for the reader, TIMEOUT only
 * its code, and NAMED a database message together with an sqlstate.
 */
const STALE: RecordsError = {
  code: 'stale_write',
  message: 'This record was changed by somebody else since it was read.',
}
const TIMEOUT: RecordsError = { code: 'timed_out', message: '' }
const NAMED: RecordsError = { code: 'already_exists', sqlstate: '23505', message: 'violates "orders_slug_key"' }

/**
 * The label doubles as id and key, so labels must be unique among FIELDS, where the id is also the
 * React key. A field is plain text unless more sets another type.
 */
const field = (label: string, more: Partial<TableField>): TableField => ({
  id: label,
  key: label,
  label,
  type: 'text',
  ...more,
})
/**
 * Several fields share the type 'range' and are told apart by format or config: Amount is a
 * currency, Due a date, and Year founded a bare number. Address and Site keep the type 'text' and
 * add a format.
 */
const FIELDS = [
  field('Amount', { type: 'range', format: 'currency', unit: 'CAD' }),
  field('Share', { type: 'range', format: 'percent' }),
  field('Year founded', { type: 'range' }),
  field('Due', { type: 'range', config: { kind: 'date' } }),
  field('Length', { type: 'range', format: 'duration' }),
  field('Stars', { type: 'range', format: 'rating' }),
  field('Paid', { type: 'boolean' }),
  field('Status', { type: 'list', public_choices: [{ key: 'open', label: 'Open' }] }),
  field('Address', { format: 'address' }),
  field('Site', { format: 'url' }),
]

/**
 * Reads one typed text as every field in FIELDS, again on each keystroke, so the same input can be
 * a value in one row and refused in another. Nothing but the text is kept as state; the values
 * follow from it.
 */
function TypedValues() {
  const [text, setText] = useState('CA$1,250.50')
  return (
    <>
      <input
        aria-label="Type a value"
        value={text}
        onChange={({ target }) => setText(target.value)}
        className="focus-ring rounded-md border bg-card px-3 py-1.5"
      />
      <table className="text-callout [&_td]:py-1 [&_td]:pe-4 [&_th]:pe-4">
        <tbody>
          {FIELDS.map((one) => {
            const { value, refusal } = valueFromTypedText(one, text)
            const look = formatForField(one)
            // The format is used only when the field has one and the text gave a value. Without
            // either, fieldValueText takes over, so an undefined value does not reach
            // formatFieldValue. A refusal, if there is one, is shown in place of this text.
            const shown = look && value !== undefined ? formatFieldValue(value, look).text : fieldValueText(one, value)
            return (
              <tr key={one.id} className="border-t">
                <th
                  scope="row"
                  className="text-start font-normal"
                  title={fieldTypeEntry(fieldTypeOf(one))?.explanation}
                >
                  {one.label} <span className="text-muted-foreground">{fieldTypeLabel(one)}</span>
                </th>
                <td className="wrap-anywhere">{refusal ?? shown}</td>
              </tr>
            )
          })}
        </tbody>
      </table>
    </>
  )
}

/**
 * Keeps the chosen filter only. The counts are fixed, with zero archived, and do not change with
 * the choice.
 */
function Archive() {
  const [value, setValue] = useState<ArchiveFilterValue>('active')
  return <ArchiveFilter value={value} onValueChange={setValue} counts={{ active: 41, archived: 0 }} />
}

/**
 * Sets colour in three ways at once: a rule for a whole row, a colour by status for single cells,
 * and a fixed slate for the city column.
 */
const STYLE: TableStyle = {
  version: 1,
  rules: [{ id: 'late', field: 'status', op: 'is', value: 'late', color: 'red', target: 'row' }],
  colorBy: { field: 'status', target: 'cell' },
  columns: { city: 'slate' },
}
const ROWS: readonly StyledRow[] = [
  { id: '1', data: { status: 'Open', city: 'Lisbon' } },
  { id: '2', data: { status: 'Late', city: 'Porto' } },
]

/**
 * Colours the table in two passes: one colour for the row, then one for each cell. The functions
 * return colour names, and TABLE_STYLE_TINTS turns a name into classes, with separate ones for
 * rows and cells.
 */
function StyledTable() {
  return (
    <table className="text-callout [&_td]:px-3 [&_td]:py-1">
      <tbody>
        {ROWS.map((row) => {
          // The callback gives no colour for the row. If rowColour finds none either, ofRow is
          // undefined, the lookup is skipped and the row gets no class.
          const ofRow = rowColour(STYLE, row, () => undefined)
          return (
            <tr key={row.id} className={ofRow && TABLE_STYLE_TINTS[ofRow].row}>
              {['status', 'city'].map((key) => {
                // Here the callback answers 'teal' for whatever it is asked, where the row's
                // callback answers undefined.
                const ofCell = cellColour(STYLE, row, key, () => 'teal')
                return (
                  <td key={key} className={ofCell && TABLE_STYLE_TINTS[ofCell].cell}>
                    {String(row.data[key])}
                  </td>
                )
              })}
            </tr>
          )
        })}
      </tbody>
    </table>
  )
}

/**
 * The states are set by props, so no request is made: onOpen, for one, resolves to 'forbidden' at
 * once. The swatches at the end are read from TABLE_STYLE_TINTS, so a colour added there shows up
 * without a change here.
 */
export default function Records() {
  return (
    <>
      <Example title="Reads" className={COLUMN}>
        <ReadFailure what="the orders" error={true} onRetry={work} />
        <ReadFailure what="the orders" error={new TypeError('Load failed')} />
        <StaleDataNotice hasData what="the orders" onRetry={work} detail="Pick a date." />
        <StaleDataNotice hasData={false} what="the customers" onRetry={work} retrying />
        <StaleDataNotice hasData partial what={LONG_NAME} onRetry={work} />
        <ReadGate status="loading" isEmpty what="the orders" />
      </Example>
      <Example title="Refusals" className={COLUMN}>
        <RefusalNotice error={STALE} onRetry={work} onKeepEditing={work} onDiscard={work} />
        <RefusalNotice warning error={NAMED} />
        <RefusalLine error={TIMEOUT} onRetry={work} />
        <RefusalLine error={{ code: 'not_found', message: '', detail: { archived: true } }} />
      </Example>
      <Example title="Ids">
        <RecordId value={ID} label="Order" labelled />
        <RecordId value={ID} look="chip" onOpen={async () => 'forbidden'} />
        <RecordId value={ID} href="https://www.orvek.example/o/1" />
        <RecordId value={ID} forbidden />
        <RecordId value={ID} look="icon" />
        <RecordId value={null} />
        <RecordId value={ID} label={LONG_NAME} labelled show="full" />
      </Example>
      <Example title="Links to records">
        <OwnResourceChip hit={{ token: 'table', id: ID, href: `/data/${ID}`, label: 'Table' }}>Orders</OwnResourceChip>
        <EntityRefChip token="task" id={ID} name="Call Ada" href={`/tasks/${ID}`} />
        <EntityRefChip token="task" id={ID} />
        <EntityRefChip token="task" id={ID} name={LONG_NAME} href={`/tasks/${ID}`} className="max-w-60" />
      </Example>
      <Example title="Archive">
        <Archive />
      </Example>
      <Example title="Typed values" className="max-w-2xl flex-col flex-nowrap items-stretch">
        <TypedValues />
      </Example>
      <Example title="Colours of tables">
        <StyledTable />
        {Object.entries(TABLE_STYLE_TINTS).map(([name, { swatch }]) => (
          <span key={name} title={name} className={`size-5 rounded-full ${swatch}`} />
        ))}
      </Example>
      <FiveHundred draw={() => <RecordId value={ID} />} />
    </>
  )
}
