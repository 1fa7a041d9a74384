import { escapeHtml } from '@quendal/kit/escape-html'
import { DivIcon } from 'leaflet'

export interface MapBubble {
  readonly text: string
  readonly className?: string
}

const PIN_SVG =
  '<svg xmlns="http://www.w3.org/2000/svg" width="26" height="34" viewBox="0 0 26 34" aria-hidden="true"><path d="M13 34C13 34 26 20.5 26 13A13 13 0 1 0 0 13C0 20.5 13 34 13 34Z" fill="#4F46E5"/><circle cx="13" cy="13" r="5" fill="#fff"/></svg>'

/** Stands with its tip on the place. */
export const PIN = new DivIcon({
  html: PIN_SVG,
  className: '',
  iconSize: [26, 34],
  iconAnchor: [13, 34],
  popupAnchor: [0, -30],
})

/** A round badge with a short text, such as a number. */
export const bubbleIcon = ({ text, className = '' }: MapBubble): DivIcon =>
  new DivIcon({
    html: `<span class="orvek-map-bubble ${escapeHtml(className)}">${escapeHtml(text)}</span>`,
    className: '',
    iconSize: [28, 28],
    iconAnchor: [14, 14],
    popupAnchor: [0, -14],
  })
