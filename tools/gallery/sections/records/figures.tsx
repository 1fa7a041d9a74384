/*
 * Shows single figures as tiles and in running text, in the states a figure can be in. The tiles
 * go from plain values with a trend, a tone or a goal to loading, failed, missing and zero. A
 * missing value is left out while zero is passed as 0, which keeps the two apart. The grid of
 * fixed height is told its count, 5, which has to match the tiles inside it.
 */
import { KpiGrid, KpiInline, KpiTile, KpiValue } from '@quendal/design-system/kpi'
import { useState } from 'react'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'

export const title = 'Figures'

const WEEKS = [12, 15, 11, 18, 24, 21, 30, 34]
/**
 * One failed read shared by several figures. The last one spreads it and adds hasData, to show a
 * failure while an older value is still there.
 */
const FAILED = { status: 'error', error: true, onRetry: work }

/**
 * The two tiles share one label as their state, so exactly one is selected at a time. Pressing
 * "Closed" deselects "Open", and pressing the selected tile again changes nothing.
 */
function PickedTiles() {
  const [picked, setPicked] = useState('Open')
  return ['Open', 'Closed'].map((label) => (
    <KpiTile key={label} label={label} value="17" selected={picked === label} onSelect={() => setPicked(label)} />
  ))
}

export default function Figures() {
  return (
    <>
      <Example title="Tiles" className="block">
        <KpiGrid fill>
          <KpiTile
            label="Orders this week"
            value="1,204"
            hint="from 1,180 records"
            title="All orders that came in since Monday."
            href="#orders"
            trend={{ values: WEEKS, period: '8 weeks' }}
          />
          <KpiTile label="Paid" value="$84,120" tone="good" goal={{ label: 'May', current: 84, target: 80 }} />
          <KpiTile label="Late" value="31" tone="warn" hint="7 of them by more than a week" />
          <KpiTile label="Refused" value="4" tone="bad" goal={{ label: 'At most 10', current: 4, target: 10 }} />
          <PickedTiles />
        </KpiGrid>
      </Example>
      <Example title="Without a figure" className="block">
        <KpiGrid fill>
          <KpiTile label="Still loading" loading hint="Its place is kept" />
          <KpiTile label="Not read" read={FAILED} href="#never" />
          <KpiTile label="Nothing entered" hint="Unlike a zero" title="Nobody has entered a figure yet." />
          <KpiTile label="Zero" value={0} />
        </KpiGrid>
      </Example>
      <Example title="Rows of one height" className="block">
        <KpiGrid fixed count={5}>
          <KpiTile label={LONG_NAME} value="5" title="A name of 500 letters." hint={LONG_NAME} />
          <KpiTile label="Customers in Lisbon, Porto and on the islands" value="381" />
          <KpiTile label="Late" value="31" tone="warn" />
          <KpiTile label="Open" value="6" />
          <KpiTile label="Fifth" value="5" />
        </KpiGrid>
      </Example>
      <Example title="In a line">
        <KpiInline label="open tasks" value="12" />
        <KpiInline label="open tasks" read={{ status: 'loading' }} />
        <KpiInline label="open tasks" read={FAILED} reason="The task list is offline." />
        <KpiInline label="open tasks" />
        <KpiValue label="Open tasks" value="12" read={{ ...FAILED, hasData: true }} />
      </Example>
    </>
  )
}
