import { createContext, useContext } from 'react'
import { globalSlot } from '../../values/global-slot'

// Made while the module loads, so that whoever provides a hint finds the contexts in their slots.
const createHintContext = () => createContext<boolean | null>(null)
const ViewportHint = globalSlot('@quendal/kit/media-query#viewport-hint', createHintContext)
const ViewportPhoneHint = globalSlot('@quendal/kit/media-query#viewport-phone-hint', createHintContext)

/** Whether a first paint made outside the browser should assume a phone-sized viewport; null when nobody said. */
export function useViewportHint(): boolean | null {
  return useContext(ViewportHint)
}

export function useViewportPhoneHint(): boolean | null {
  return useContext(ViewportPhoneHint)
}
