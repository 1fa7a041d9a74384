import { lazyWithRecovery } from '@quendal/kit/lazy'
import type { MenuItem } from '@quendal/rich-content/app-bindings/app-record'
import {
  useActiveOrganizationId,
  useHostDispatch,
  useHostGetState,
  useIsAuthenticated,
} from '@quendal/rich-content/app-bindings/people'
import { type ReactNode, Suspense, useEffect, useMemo, useReducer, useState } from 'react'
import { hostStoreVersion, subscribeHost } from '../../host/store'
import type { CodeRunStatus } from './code-block-entry'
import { readCodeBlockDoors } from './doors'
import { codeBlockRegistryMenuItems } from './menu-items'
import { listenRichDocumentActions } from './registry'

const CodeRunOutput = lazyWithRecovery(() => import('./code-run-output'))

/** Counts the changes of the registry and of the host's doors. */
function useRegistryVersion(): number {
  const [version, changed] = useReducer((count: number) => count + 1, 0)
  useEffect(() => {
    let stopDoors = readCodeBlockDoors().subscribe?.(changed)
    const stops = [
      listenRichDocumentActions(changed),
      subscribeHost(() => {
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
  const isAuthenticated = useIsAuthenticated()
  const dispatch = useHostDispatch()
  const getState = useHostGetState()
  const organizationId = useActiveOrganizationId() ?? null
  const version = useRegistryVersion()

  // biome-ignore lint/correctness/useExhaustiveDependencies: The version stands for the registry and the doors.
  const items = useMemo(() => {
    const block = { code, language, onRunResult: setRun }
    return codeBlockRegistryMenuItems(block, isAuthenticated, { dispatch, getState, organizationId })
  }, [code, language, isAuthenticated, dispatch, getState, organizationId, version])

  const panel = run && (
    <Suspense>
      <CodeRunOutput state={run} onClose={() => setRun(null)} />
    </Suspense>
  )
  return { items, panel }
}
