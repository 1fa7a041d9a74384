import { type DivIcon, type Icon, Marker, type PopupEvent } from 'leaflet'
import { type ReactNode, useEffect, useState } from 'react'
import { createPortal } from 'react-dom'
import { useMap } from './map-box'

interface PlaceMarkerProps {
  lat: number
  lng: number
  icon: Icon | DivIcon
  title: string
  /** What a press on the marker opens. */
  children?: ReactNode
}

export function PlaceMarker({ lat, lng, icon, title, children }: PlaceMarkerProps) {
  const map = useMap()
  // The keyboard stays on the marker, so that screen readers say the text only as news.
  const [text] = useState(() => Object.assign(document.createElement('div'), { role: 'status' }))
  const [marker, setMarker] = useState<Marker | null>(null)
  const hasText = Boolean(children)

  // biome-ignore lint/correctness/useExhaustiveDependencies: a marker that moves or changes its icon stays, with its open text.
  useEffect(() => {
    const made = new Marker([lat, lng], { icon, title }).addTo(map)
    /** The keyboard goes back to the marker whose text closes around it. */
    made.on('popupclose', ({ popup }: PopupEvent) => {
      made.getElement()?.setAttribute('aria-expanded', 'false')
      if (popup.getElement()?.contains(document.activeElement)) made.getElement()?.focus()
    })
    made.on('popupopen', () => made.getElement()?.setAttribute('aria-expanded', 'true'))
    setMarker(made)
    return () => void made.remove()
  }, [map, title])
  useEffect(() => void marker?.setLatLng([lat, lng]), [marker, lat, lng])
  useEffect(() => {
    if (marker && marker.options.icon !== icon) marker.setIcon(icon)
  }, [marker, icon])
  useEffect(() => {
    if (!marker || !hasText) return
    marker.bindPopup(text)
    marker.getElement()?.setAttribute('aria-haspopup', 'dialog')
    return () => void marker.unbindPopup()
  }, [marker, hasText, text])
  return createPortal(children, text)
}
