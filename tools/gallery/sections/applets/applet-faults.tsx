import { useState } from 'react'
import type { FailureExtras } from '../../../../renderer/built/applets/pages/bridge/page-port'
import { AppletFaultPanel } from '../../../../renderer/built/applets/pages/faults/fault-panel'
import { type AppletFaults, createAppletFaults } from '../../../../renderer/built/applets/pages/faults/faults'
import { Example } from '../../example'
import { LONG_NAME, work } from '../../samples'

export const title = 'Faults of framed pages'

const THROWN = { kind: 'error', message: "Can't find variable: total", where: 'line 12:4', count: 3 } as const
const REFUSED = {
  code: 'undeclared_source',
  message: 'This Applet has no data source called "salaries".',
  refused: true,
}
const STALE = { code: 'stale_write', message: 'Somebody else changed this since you opened it.', refused: true }
const FAILED = { code: 'unreachable', message: "Couldn't reach Quendal. Try again in a moment.", refused: false }

/** The first try is refused again. */
function writeOver(): FailureExtras {
  let tries = 0
  return {
    fields: ['status', 'due'],
    async retry() {
      await work()
      tries += 1
      return tries > 1
        ? { ok: true, data: null }
        : { ok: false, error: { code: STALE.code, message: STALE.message, retryable: false } }
    },
  }
}

const CASES: Readonly<Record<string, (faults: AppletFaults) => void>> = {
  'A refusal': (faults) => faults.fromCall('rows', REFUSED),
  'Somebody else wrote first': (faults) => faults.fromCall('update', STALE, writeOver()),
  'An error of the page': (faults) => faults.fromPage(THROWN),
  'Several at once': (faults) => {
    faults.fromCall('rows', FAILED)
    faults.fromPage(THROWN)
    faults.fromPage({ ...THROWN, message: LONG_NAME })
    faults.fromCall('update', STALE, writeOver())
    faults.fromCall('rows', REFUSED)
  },
}

function Panel({ fill }: { fill: (faults: AppletFaults) => void }) {
  const [faults] = useState(() => {
    const store = createAppletFaults()
    fill(store)
    return store
  })
  return <AppletFaultPanel faults={faults} />
}

export default function AppletFaultPanels() {
  return Object.entries(CASES).map(([name, fill]) => (
    <Example key={name} title={name} className="flex-col items-stretch">
      <Panel fill={fill} />
    </Example>
  ))
}
