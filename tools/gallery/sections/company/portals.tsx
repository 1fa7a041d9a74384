/*
 * Draws a client's own portal in its different states, one example for each. The reads are made
 * once, while the module loads, by a helper that takes a name, the tables and the parts to
 * replace. Each read then goes to the portal list as a list of one. The states differ in their
 * parts: null, an empty list and "failed" are separate values and are shown side by side.
 */
import type { ComponentProps } from 'react'
import { OwnPortalList } from '../../../../renderer/built/portal/own-portals/own-portal-list'
import type { OwnPortalRead } from '../../../../renderer/built/portal/own-portals/read-own-portals'
import {
  KIND_ROWS,
  PORTAL_ITEMS,
  pretendPortal,
  tableRead,
} from '../../../../renderer/built/portal/testing/pretend-portals'
import { Example } from '../../example'
import { LONG_NAME, NUMBERS_TO_500 } from '../../samples'
import { useSwitches } from '../../switches'

export const title = 'Client portals'

const SiteLink = (props: ComponentProps<'a'>) => <a {...props} />

/**
 * The prop is renamed to name because title is already this module's export.
 */
const Portal = ({ title: name, note, read }: { title: string; note?: string; read: OwnPortalRead }) => (
  <Example title={name} note={note} className="block">
    <OwnPortalList read={[read]} link={SiteLink} />
  </Example>
)

const EVERYTHING = pretendPortal('everything')
/**
 * Undefined leaves the tables to the helper's default, while the object replaces the parts it
 * names.
 */
const ITEMS = pretendPortal('items', undefined, {
  membership: { items: PORTAL_ITEMS },
  details: null,
  documents: null,
  owed: null,
  kindRows: KIND_ROWS,
  failed: ['broken'],
})
/**
 * Here the tables, documents and owed items are there but hold no rows, unlike the null parts of
 * the next sample.
 */
const EMPTY = pretendPortal('empty', [tableRead('invoices', []), tableRead('repairs', [])], {
  details: null,
  documents: [],
  owed: { items: [], payRefusal: null, unmarkedMoney: false, business: null },
})
const NOTHING_SHARED = pretendPortal('nothing', [], { details: null, documents: null, owed: null })
const FAILED = pretendPortal('failed', undefined, {
  tables: [{ tableId: 'invoices', data: null }],
  details: { kind: 'refused', sentence: 'Your record is closed while it is being moved.' },
  documents: 'failed',
  owed: 'failed',
})
const REFUSED = pretendPortal('refused', [], { details: null, documents: null })
/**
 * The first row has a very large total and a long title; the second is in Arabic and has no due
 * date.
 */
const LONG = pretendPortal(
  'long',
  [
    tableRead('invoices', [
      { title: LONG_NAME, total: 1e15, due: '2026-05-31' },
      { title: 'فاتورة المرسى لشهر يونيو', total: 12 },
    ]),
  ],
  { membership: { client: LONG_NAME, title: LONG_NAME }, documents: null },
)
/**
 * The numbers are used twice, so the title counts places instead: the second half starts at
 * "Invoice 501" while its totals start over. Nineteen of the thousand titles contain "77".
 */
const MANY = pretendPortal(
  'many',
  [
    tableRead(
      'invoices',
      [...NUMBERS_TO_500, ...NUMBERS_TO_500].map((number, place) => ({ title: `Invoice ${place + 1}`, total: number })),
    ),
  ],
  { details: null, documents: null, owed: null },
)

/**
 * The example without payments borrows what is owed from the first sample and adds a refusal to
 * it. The check rules out null and "failed", which have no fields to spread. The long table is
 * drawn only while the many switch is on.
 */
export default function ClientPortals() {
  const { many } = useSwitches()
  return (
    <>
      <Portal title="Tables" note="What she owes, her documents, her details, and each table." read={EVERYTHING} />
      <Portal title="Items" note="What the organization has placed on its portal." read={ITEMS} />
      <Portal title="Empty" read={EMPTY} />
      <Portal title="Nothing shared" read={NOTHING_SHARED} />
      <Portal title="Failed" note="Each part that could not be read says so in its own place." read={FAILED} />
      <Portal
        title="No payments"
        read={{
          ...REFUSED,
          owed:
            EVERYTHING.owed && EVERYTHING.owed !== 'failed'
              ? { ...EVERYTHING.owed, payRefusal: 'Payments can’t be taken here yet.' }
              : null,
        }}
      />
      <Portal title="Long names" read={LONG} />
      {many && <Portal title="1,000 rows" note="Search for “77”." read={MANY} />}
    </>
  )
}
