import { useLayoutEffect, useState } from 'react'
import { moveKept } from '../kept-portal/move-kept'
import { getTopLayerHost, subscribeTopLayerHost } from './top-layer-host'

/** An element at the end of the page for overlays to open in. It lives as long as the caller and its `prepare`. */
export function useBodyLayer(prepare: (layer: HTMLElement) => void): HTMLElement | null {
  const [layer, setLayer] = useState<HTMLElement | null>(null)
  useLayoutEffect(() => {
    const element = document.createElement('div')
    prepare(element)
    const host = getTopLayerHost()
    ;(host ?? document.body).append(element)
    setLayer(element)
    // A full-screen view that has closed would keep it, and all that opens in it, out of sight.
    const unsubscribe = subscribeTopLayerHost(() => getTopLayerHost() !== host && moveKept(element, document.body))
    return () => {
      unsubscribe()
      element.remove()
    }
  }, [prepare])
  return layer
}
