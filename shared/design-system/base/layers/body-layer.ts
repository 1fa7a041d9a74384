import { useLayoutEffect, useState } from 'react'
import { getTopLayerHost } from './top-layer-host'

/** An element at the end of the page for overlays to open in. It lives as long as the caller and its `prepare`. */
export function useBodyLayer(prepare: (layer: HTMLElement) => void): HTMLElement | null {
  const [layer, setLayer] = useState<HTMLElement | null>(null)
  useLayoutEffect(() => {
    const element = document.createElement('div')
    prepare(element)
    ;(getTopLayerHost() ?? document.body).append(element)
    setLayer(element)
    return () => element.remove()
  }, [prepare])
  return layer
}
