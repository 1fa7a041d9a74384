import { sharedContext } from '@quendal/kit/shared-context'
import type { QueryClient } from '@tanstack/react-query'
import { type ReactNode, useContext, useMemo } from 'react'
import type { PortContext } from './row-source'

export interface DataPortScope extends PortContext {
  /** Keeps what is read through the port. */
  readonly queryClient: QueryClient
}

const ScopeContext = sharedContext<DataPortScope | null>('@quendal/records/data-port', null)

/** Gives the views below it an applet's port, so that they read and write its sources by their aliases. */
export function DataPortProvider({
  port,
  portKey,
  queryClient,
  events,
  children,
}: DataPortScope & { readonly children?: ReactNode }) {
  const scope = useMemo(
    () => ({ port, portKey, queryClient, ...(events && { events }) }),
    [port, portKey, queryClient, events],
  )
  return <ScopeContext value={scope}>{children}</ScopeContext>
}

/** The port of the applet that the component is in; null outside applets. */
export const useDataPort = (): DataPortScope | null => useContext(ScopeContext)
