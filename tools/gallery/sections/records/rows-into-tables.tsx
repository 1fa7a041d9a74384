/*
 * Shows how rows found in plain text, delimited text or a ready grid reach the save and import
 * panels. One sample text feeds the live list of candidates and the first save panel, and its
 * first candidate, read once as the module loads, feeds the import into the store's orders. The
 * examples share one records store through the provider, so the switch for losing a batch acts on
 * the store behind all of them.
 */
import { ImportPanel } from '@quendal/records-ui/import-panel'
import { RecordsProvider } from '@quendal/records-ui/reads'
import { SaveToTable } from '@quendal/records-ui/save-to-table/save-to-table'
import { readTableCandidates } from '@quendal/records-ui/table-candidates'
import { useState } from 'react'
import { Example } from '../../example'
import { recordsStore } from '../../records-store'
import { LONG_NAME } from '../../samples'

export const title = 'Rows into tables'

const COLUMN = 'max-w-2xl flex-col flex-nowrap items-stretch'

/**
 * The last table row holds a word where the other rows have an amount and a due day, so those
 * columns are not uniform. The 17 in the second Due value can only be a day, which settles that
 * the month comes first.
 */
const TEXT = `## This week
| Name | Amount | Status | Customer | Due |
|---|---|---|---|---|
| Sails | €1,200 | Open | Acme | 3/9/2026 |
| Ropes | €90 | Late | Nova | 3/17/2026 |
| Anchor | dear | Paid | Twin | soon |

What is missing:
- Flags — two of them
- A compass — for the bridge

Name: ${LONG_NAME.slice(0, 80)}
Harbor: ميناء`

/**
 * Gives a header line and 1000 rows, from "Guest 1,Table 0" to "Guest 1000,Table 0", since 999 % 9
 * is 0 again.
 */
const MANY = `Name,Place\n${Array.from({ length: 1000 }, (_, index) => `Guest ${index + 1},Table ${index % 9}`).join('\n')}`

/**
 * The defaults keep the module loading when no candidate is found: headers and rows are then empty
 * arrays.
 */
const [{ headers = [], rows = [] } = {}] = readTableCandidates(TEXT)
const ROWS = { name: 'This week', parsed: { headers, rows }, text: JSON.stringify(rows) }

function Typed() {
  const [text, setText] = useState(TEXT)
  return (
    <>
      <textarea
        aria-label="A text with rows"
        value={text}
        rows={6}
        onChange={({ target }) => setText(target.value)}
        className="focus-ring rounded-md border bg-card px-3 py-2 font-mono text-footnote"
      />
      <ul className="text-callout">
        {readTableCandidates(text).map(({ name, said, at }) => (
          <li key={at?.start ?? 0} className="wrap-anywhere">
            {name && `${name} — `}
            {said}
          </li>
        ))}
      </ul>
    </>
  )
}

export default function RowsIntoTables() {
  // Held in state so that ticking the box renders again with the same store and the same orders
  // id.
  const [store] = useState(recordsStore)
  const [isLost, setLost] = useState(false)
  return (
    <RecordsProvider config={store.config}>
      <Example title="Rows in a text" className={COLUMN}>
        <Typed />
      </Example>
      <Example title="Save to table" className={COLUMN}>
        <SaveToTable source={{ content: TEXT, title: 'This week' }} onClose={() => {}} />
      </Example>
      <Example title="Into the orders there are" className={COLUMN}>
        <ImportPanel tableId={store.orders.id} source={ROWS} onDone={() => {}} />
      </Example>
      <Example title="A thousand rows" className={COLUMN}>
        <label className="flex items-center gap-2 text-callout">
          <input
            type="checkbox"
            checked={isLost}
            onChange={({ target }) => {
              setLost(target.checked)
              // The state above moves just the tick; the store has to be told separately. Ticking
              // passes 1, the second batch when counted from zero, and unticking passes -1.
              store.loseBatch(target.checked ? 1 : -1)
            }}
          />
          The second batch gets lost
        </label>
        <SaveToTable source={{ content: MANY, title: 'Guests' }} onClose={() => {}} />
      </Example>
      <Example title="Long names" className={COLUMN}>
        <SaveToTable
          source={{ grid: { headers: [LONG_NAME, 'ميناء'], rows: [[LONG_NAME, 'لشبونة']] }, title: LONG_NAME }}
        />
      </Example>
      <Example title="Nothing to save">
        <SaveToTable source={{ content: 'Only words.' }} />
      </Example>
    </RecordsProvider>
  )
}
