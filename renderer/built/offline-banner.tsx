import { useSyncExternalStore } from 'react'
import { offlineFlag } from './offline-keep'

export function OfflineBanner() {
  if (!useSyncExternalStore(offlineFlag.subscribe, offlineFlag.get)) return null
  // It lies over the page, so that nothing moves under the pointer when the network goes.
  return (
    <div className="fixed inset-x-0 top-0 z-10 bg-content">
      <p
        role="status"
        data-built-offline=""
        className="bg-warning/12 px-4 py-1.5 text-center text-callout text-warning-ink"
      >
        Offline. Showing what this app last had; live data needs a connection.
      </p>
    </div>
  )
}
