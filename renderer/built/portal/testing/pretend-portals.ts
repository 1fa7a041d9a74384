// Portals as a client's page has read them.
import { readPortalItems } from '../items/portal-item'
import type { OwnPortalRead } from '../own-portals/read-own-portals'
import { type PortalMembership, parsePortalMe } from '../reads/membership'
import type { PortalTableRead } from '../reads/portal-table'
import type { ShownField } from '../record-words/shown-field'

/**
 * The zone is set here, so a sample moment such as 17:30 UTC on June 18 reads as 10:30 in the
 * morning, Los Angeles being seven hours behind in summer.
 */
const field = (key: string, label: string, given: Partial<ShownField> = {}): ShownField => ({
  key,
  label,
  type: 'text',
  editable: false,
  format: null,
  zone: 'America/Los_Angeles',
  ...given,
})

const MONEY = { format: { id: 'currency', options: { currency: 'USD' } } }

/**
 * Row keys in ROWS and the stage's `field` must match the field keys here. `repairs` already has a
 * beginning (`at`) and a status (`state`) by the rules of appointmentFields; a field with
 * "service" in its key or label could make it count as a table of appointments.
 */
const TABLES = {
  invoices: {
    name: 'Client invoices',
    fields: [
      field('title', 'For'),
      field('total', 'Total', MONEY),
      field('due', 'Due date', { type: 'date' }),
      field('paid', 'Paid', { type: 'boolean' }),
    ],
    stage: null,
  },
  repairs: {
    name: 'Repairs',
    fields: [
      field('what', 'What'),
      field('state', 'Status'),
      field('at', 'Visit time', { type: 'timestamptz' }),
      field('photo', 'Photo', { type: 'file' }),
    ],
    stage: {
      field: 'state',
      stages: [
        { key: 'new', label: 'New' },
        { key: 'visit', label: 'Visit planned' },
        { key: 'done', label: 'Done' },
      ],
    },
  },
}

/**
 * A row's place becomes its record id, so the first repair is 'repairs-0'. The sample files, owed
 * items and kind rows name rows by these ids, and reordering would leave them pointing at other
 * rows. The second repair has no `at`, which gives a row with a missing value.
 */
const ROWS: Record<keyof typeof TABLES, readonly Record<string, unknown>[]> = {
  invoices: [
    { title: 'Berth 14, May', total: 420, due: '2026-05-31', paid: true },
    { title: 'Berth 14, June', total: 420, due: '2026-06-30', paid: false },
    { title: 'New mooring lines', total: 86.5, due: '2026-07-15', paid: false },
  ],
  repairs: [
    { what: 'Bilge pump runs dry', state: 'visit', at: '2026-06-18T17:30:00Z' },
    { what: 'Navigation light', state: 'new' },
    { what: 'Loose cleat on the port side', state: 'done', at: '2026-05-02T16:00:00Z' },
  ],
}

/**
 * The id is built from the record and the name, so the photo in the table read and the one among
 * the documents share 'repairs-0-bilge-pump.jpg', though only the former names its field.
 */
const portalFile = (record_id: string, name: string, field_key: string | null = null) => ({
  file_id: `${record_id}-${name}`,
  name,
  record_id,
  field_key,
})

/**
 * Ids count from the documents passed in, not from ROWS: given only the third repair, that one
 * becomes 'repairs-0' and gets the pump's photo. An empty list gives a table with neither records
 * nor files.
 */
export function tableRead(tableId: keyof typeof TABLES, documents = ROWS[tableId]): PortalTableRead {
  const { name, fields, stage } = TABLES[tableId]
  const records = documents.map((document, place) => ({ id: `${tableId}-${place}`, document }))
  return {
    table: {
      table_id: tableId,
      name,
      stage,
      names_via: null,
      visible_fields: fields.map(({ key }) => key),
      editable_fields: [],
      comments: false,
    },
    fields,
    records,
    files: tableId === 'repairs' && records.length > 0 ? [portalFile('repairs-0', 'bilge-pump.jpg', 'photo')] : [],
  }
}

/**
 * Starts from what parsePortalMe makes of a small raw answer, so settings not named here hold the
 * parser's own values. `given` is spread last and wins over the sample client and switches.
 */
function membershipOf(slug: string, given: Partial<PortalMembership>): PortalMembership {
  const [membership] = parsePortalMe({
    portals: [
      { organization_id: 'harbor', portal_id: slug, slug, title: `Portal ${slug}`, organization: 'Harbor & Pine' },
    ],
  }).portals
  // The parser may give back no portal for this input; throwing here names the cause, where
  // spreading undefined would quietly build a membership with most of its settings gone.
  if (!membership) throw new Error('The sample portal could not be read.')
  return { ...membership, client: 'Ada Lindqvist', documents: true, pay: true, ...given }
}

/** A portal with everything that a list of tables shows. */
export function pretendPortal(
  slug: string,
  reads: readonly PortalTableRead[] = [tableRead('invoices'), tableRead('repairs')],
  {
    membership,
    ...given
  }: Partial<Omit<OwnPortalRead, 'membership'>> & { membership?: Partial<PortalMembership> } = {},
): OwnPortalRead {
  // What the caller gives replaces whole properties: passing `details` drops all the sample
  // details. The membership is the exception, merged setting by setting. Its `tables` and the
  // reads below both come from `reads`, so a caller who overrides one of them must keep the other
  // in step. In the details, `credit` is marked hidden and has no value in the document.
  return {
    membership: membershipOf(slug, { tables: reads.map(({ table }) => table), ...membership }),
    tables: reads.map((data) => ({ tableId: data.table.table_id, data })),
    listed: [],
    details: {
      kind: 'read',
      fields: [
        field('name', 'Name'),
        field('since', 'Client since', { type: 'date' }),
        field('credit', 'Credit limit', MONEY),
        field('phone', 'Phone', { format: { id: 'phone' }, editable: true }),
      ],
      document: { name: 'Ada Lindqvist', since: '2021-04-01', phone: '+12065550100', _hidden: { credit: true } },
      editable: new Set(['phone']),
      version: 3,
    },
    documents: [
      { ...portalFile('ada', 'berth-agreement.pdf'), headline: 'Ada Lindqvist', tableName: 'Your record', own: true },
      {
        ...portalFile('repairs-0', 'bilge-pump.jpg'),
        headline: 'Bilge pump runs dry',
        tableName: 'Repairs',
        own: false,
      },
    ],
    owed: {
      items: [
        { ...OWED, recordId: 'invoices-1', headline: 'Berth 14, June', amountCents: 42_000 },
        { ...OWED, recordId: 'invoices-2', headline: 'New mooring lines', amountCents: 8650, state: 'pending' },
        { ...OWED, recordId: 'invoices-3', headline: 'Winter storage', amountCents: 180_000, currency: 'JPY' },
        { ...OWED, recordId: 'repairs-0', headline: 'Bilge pump runs dry', amountCents: null, state: 'unpriced' },
      ],
      payRefusal: null,
      unmarkedMoney: false,
      business: { phone: '+1 206 555 0199' },
    },
    charts: new Map(),
    kindRows: new Map(),
    failed: [],
    ...given,
  }
}

/**
 * Spread first into each owed item, which then overrides what differs. Amounts are in hundredths
 * for the dollar items: 42_000 is the 420 of 'invoices-1' and 8650 the 86.5 of 'invoices-2'.
 * pretendPortal reads this constant only when it is called, so a call at the top level of this
 * module must stand below it, or it throws.
 */
const OWED = {
  currency: 'USD',
  description: 'Payment',
  word: '',
  state: 'owed',
  payable: true,
  tableName: 'Client invoices',
} as const

/** An item of every kind, some of which cannot be worked out. */
export const PORTAL_ITEMS = readPortalItems([
  { kind: 'kpi', table_id: 'invoices', title: 'Invoices' },
  { kind: 'kpi', table_id: 'invoices', title: 'Billed this year', measure_op: 'sum', measure_key: 'total' },
  { kind: 'kpi', table_id: 'elsewhere' },
  { kind: 'bar', table_id: 'repairs', title: 'Repairs by status', group_by: 'state' },
  {
    kind: 'donut',
    table_id: 'invoices',
    title: 'Billed by invoice',
    group_by: 'title',
    measure_op: 'sum',
    measure_key: 'total',
  },
  { kind: 'line', table_id: 'invoices', title: 'By owner', group_by: 'owner' },
  { kind: 'cards', table_id: 'repairs' },
  { kind: 'table', table_id: 'invoices' },
  { kind: 'list', table_id: 'repairs', title: 'Repairs by name', fields: ['what'] },
  { kind: 'kind', table_id: 'repairs', title: 'Repairs in full' },
  { kind: 'block', block: { kind: 'video' } },
  { kind: 'block' },
  { kind: 'list', table_id: 'broken' },
])

/**
 * Keyed by table id, with record ids that match the sample repairs. The first row has a full
 * value; the second has an empty one and names two missing keys but only one label, so keys and
 * labels cannot be paired by place. pretendPortal starts with an empty map, so a caller has to
 * pass these in as `kindRows`.
 */
export const KIND_ROWS: OwnPortalRead['kindRows'] = new Map([
  [
    'repairs',
    [
      {
        recordId: 'repairs-0',
        kind: 'repair',
        value: {
          __kind: 'repair',
          what: 'Bilge pump runs dry',
          visit_at: '2026-06-18T17:30:00Z',
          parts: ['Pump', 'Hose'],
        },
      },
      {
        recordId: 'repairs-1',
        kind: 'repair',
        value: {},
        missing: ['visit_at', 'price'],
        missingLabels: ['Visit time'],
        title: 'Navigation light',
      },
    ],
  ],
])
