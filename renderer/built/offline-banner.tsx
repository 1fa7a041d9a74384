import { useSyncExternalStore } from 'react'
import { offlineFlag } from './offline-keep'

export function OfflineBanner() {
  if (!useSyncExternalStore(offlineFlag.subscribe, offlineFlag.get)) return null
  // It lies over the page, so that nothing moves under the pointer when the network goes, and lets presses through. At the
  // top it would cover the site's menu.
  return (
    <div className="pointer-events-none fixed inset-x-0 bottom-3 z-10 flex justify-center px-4">
      <div className="rounded-group bg-content shadow-popover">
        <p
          role="status"
          data-built-offline=""
          className="rounded-[inherit] bg-warning/12 px-4 py-1.5 text-balance text-center text-callout text-warning-ink"
        >
          Offline. Showing what this app last had; live data needs a connection.
        </p>
      </div>
    </div>
  )
}
