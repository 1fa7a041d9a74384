import { Fragment, type ReactNode, useEffect } from 'react'
import { awaitHostLoader, useHostLoaderSettled } from './loader'

/** Mounts its children afresh once the host's loader has settled: host hooks are chosen once for each component. */
export function RemountWhenHostLands({ children }: { children: ReactNode }) {
  useEffect(() => void awaitHostLoader(), [])
  return <Fragment key={useHostLoaderSettled() ? 'host' : 'bare'}>{children}</Fragment>
}
