import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useEffect } from 'react'
import { waitForNetwork } from '../../jobs/wait-for-network'
import { errorOfQuery } from './queries'

/** Asks once more for what the network has refused, whenever that may be back. Nobody should have to press for it. */
export function useReadAgain(thrown: unknown, read: () => unknown): void {
  const latest = useLatestRef(read)
  useEffect(() => {
    if (!thrown || !errorOfQuery(thrown).retryable) return
    const left = new AbortController()
    waitForNetwork(left.signal).then(
      () => latest.current(),
      () => {},
    )
    return () => left.abort()
  }, [thrown, latest])
}
