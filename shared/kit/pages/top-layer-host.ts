import { globalSlot } from '../values/global-slot'
import type { PageElement } from './page-window'

interface TopLayerHost<Box> {
  /** The element that the page shows in the browser's top layer. Whatever must be seen meanwhile goes inside it. */
  box: Box | null
  readonly listeners: Set<() => void>
}

export const topLayerHostSlot = <Box = PageElement>() =>
  globalSlot<TopLayerHost<Box>>('quendal.design-system.top-layer-host', () => ({ box: null, listeners: new Set() }))
