import { useSyncExternalStore } from 'react'
import { AtBottomEdge } from './bottom-edge'
import { offlineFlag } from './offline-flag'

export function OfflineBanner() {
  const isOffline = useSyncExternalStore(offlineFlag.subscribe, offlineFlag.get)
  if (!isOffline) return null
  // It lies over the page, so that nothing moves under the pointer when the network goes, and lets presses through. At the
  // top it would cover the site's menu.
  return (
    <AtBottomEdge>
      <div className="order-first flex justify-center px-4 pb-3">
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
    </AtBottomEdge>
  )
}
