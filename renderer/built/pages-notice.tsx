import type { BuiltBridge } from '@quendal/bridges/contract'
import { companyAppBridge } from '@quendal/data'
import { createStore } from '@quendal/kit/listeners'
import { whenReloadIsFree } from '@quendal/kit/self-reload-holds'
import { useEffect, useState, useSyncExternalStore } from 'react'
import { KitButton } from '../pieces/button'
import { KitSpinner } from '../pieces/spinner'
import { Bar } from './bottom-bar'
import { AtBottomEdge } from './bottom-edge'

const waitsForPart = createStore(false, 'A reader of the notice threw')

/**
 * To be called when a part has arrived that the installer leaves out. A page that still counted as waiting would later
 * reload over what was typed.
 */
export const partArrived = () => waitsForPart.set(false)

/** Says which bundle the page is drawn from, that a part of it is on its way, or that a newer one is there. */
export function PagesNotice() {
  const [bridge] = useState(() => companyAppBridge<BuiltBridge>())
  const [version, setVersion] = useState<string | null>(null)
  const [updated, setUpdated] = useState(false)
  const waiting = useSyncExternalStore(waitsForPart.subscribe, waitsForPart.get)

  useEffect(() => {
    if (!bridge) return
    bridge.pagesVersion().then(setVersion, () => setVersion(null))
    let callOff = () => {}
    const leave = bridge.onPages((message) => {
      if ('waiting' in message) waitsForPart.set(true)
      // All parts come at once, so whatever else the page waits for is there too.
      else if ('arrived' in message) partArrived()
      else if (waitsForPart.get()) {
        callOff()
        callOff = whenReloadIsFree(() => {
          if (waitsForPart.get()) void bridge.reload()
          else setUpdated(true)
        })
      } else setUpdated(true)
    })
    return () => {
      callOff()
      leave()
    }
  }, [bridge])

  return (
    <AtBottomEdge>
      <div data-pages-version={version ?? ''} className="contents">
        {waiting && (
          <Bar>
            <KitSpinner />
            Getting part of this app. It shows here as soon as it arrives; this needs a connection once.
          </Bar>
        )}
        {updated && !waiting && (
          <Bar>
            This app was updated.
            <KitButton size="sm" onClick={() => bridge?.reload()}>
              Reload
            </KitButton>
          </Bar>
        )}
      </div>
    </AtBottomEdge>
  )
}
