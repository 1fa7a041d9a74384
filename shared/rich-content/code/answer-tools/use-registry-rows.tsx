/*
 * Gives React the answer tools for a piece of code and the panel that goes with them. The main
 * hook keeps two states, the last run status and whether the chart is open; the rows change them
 * through callbacks in the block, and the panel is drawn from them. A version number that moves
 * with the registry and the host makes the memoised rows rebuild when either changes.
 */
import { lazyWithRecovery } from '@quendal/kit/lazy'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import {
  useActiveOrganizationId,
  useHostDispatch,
  useHostGetState,
  useIsAuthenticated,
} from '@quendal/rich-content/blocks/app-bindings/people'
import { BlockLoadingFrame } from '@quendal/rich-content/blocks/failures'
import { useOpenSaveToTable } from '@quendal/rich-content/blocks/table-hooks'
import { type DelimitedTable, parseDelimitedTable } from '@quendal/rich-content/figures/table-chart'
import { loadTableChartPanel } from '@quendal/rich-content/late-parts'
import { type ReactNode, Suspense, useEffect, useMemo, useReducer, useState } from 'react'
import { hostStoreVersion, subscribeHost } from '../../host/store'
import type { CodeRunStatus } from './code-block-entry'
import { readCodeBlockDoors } from './doors'
import { codeBlockRegistryMenuItems } from './menu-items'
import { listenRichDocumentActions } from './registry'

const CodeRunOutput = lazyWithRecovery(() => import('./code-run-output'))
const TableChartPanel = lazyWithRecovery(loadTableChartPanel)

const CHART_HEIGHT_PX = 160

/** Data as a chart; nothing once it is no table any more. */
function CodeChart({ code, onClose }: { code: string; onClose: () => void }) {
  // While the code doesn't parse as a table this draws nothing, but the caller's isCharted stays
  // set, so the chart comes back once the code is a table again.
  const table = useMemo(() => parseDelimitedTable(code), [code])
  if (!table) return null
  return (
    <Suspense fallback={<BlockLoadingFrame family="chart" minHeight={CHART_HEIGHT_PX} />}>
      <TableChartPanel table={table} onClose={onClose} />
    </Suspense>
  )
}

/** Counts the changes of the registry and of the host's doors. */
function useRegistryVersion(): number {
  const [version, changed] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    // The doors can be different ones after the host changes, so this subscription is replaced
    // below rather than kept for good.
    let stopDoors = readCodeBlockDoors().subscribe?.(changed)
    const stops = [
      listenRichDocumentActions(changed),
      subscribeHost(() => {
        // The old subscription ends before the new one starts; otherwise doors that are no longer
        // in use could still call changed.
        stopDoors?.()
        stopDoors = readCodeBlockDoors().subscribe?.(changed)
        changed()
      }),
    ]
    return () => {
      stopDoors?.()
      for (const stop of stops) stop()
    }
  }, [])
  return version + hostStoreVersion()
}

/** The "Answer tools" for a piece of code, and what they show under it. */
export function useCodeBlockRegistryRows(code: string, language: string): { items: MenuItem[]; panel: ReactNode } {
  const [run, setRun] = useState<CodeRunStatus | null>(null)
  const [isCharted, setCharted] = useState(false)
  const isAuthenticated = useIsAuthenticated()
  const dispatch = useHostDispatch()
  const getState = useHostGetState()
  const organizationId = useActiveOrganizationId() ?? null
  const version = useRegistryVersion()
  const openSaveToTable = useOpenSaveToTable()

  // biome-ignore lint/correctness/useExhaustiveDependencies: The version stands for the registry and the doors.
  const items = useMemo(() => {
    const onToggleChart = () => setCharted((now) => !now)
    const block = {
      ...{ code, language, onRunResult: setRun, onToggleChart },
      ...(openSaveToTable && {
        // Cells are turned into text, so a 3 goes on as '3'. Where openSaveToTable is missing the
        // callback is left out, and the row with it.
        onSaveToTable: ({ headers, rows }: DelimitedTable) =>
          openSaveToTable({ grid: { headers, rows: rows.map((row) => row.map(String)) } }),
      }),
    }
    return codeBlockRegistryMenuItems(block, isAuthenticated, { dispatch, getState, organizationId })
  }, [code, language, isAuthenticated, dispatch, getState, organizationId, version, openSaveToTable])

  // Chart and output can be open together, with the chart above.
  const panel = (run || isCharted) && (
    <>
      {isCharted && <CodeChart code={code} onClose={() => setCharted(false)} />}
      {run && (
        <Suspense>
          <CodeRunOutput state={run} onClose={() => setRun(null)} />
        </Suspense>
      )}
    </>
  )
  return { items, panel }
}
