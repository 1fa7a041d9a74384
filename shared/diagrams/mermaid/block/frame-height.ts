import { isIslandPresentation } from '@quendal/rich-content/blocks/full-screen'
import { useSyncExternalStore } from 'react'

const FULL_SCREEN_PX = 900
const [LEAST_PX, MOST_PX, BEFORE_MEASURING_PX] = [320, 720, 520]

/** The highest that a diagram may be in its block, in pixels; nothing where it may be as high as it likes. */
export function inlineDiagramMaxHeight(height: number, isFullScreen: boolean, isAlone: boolean): number | undefined {
  if (isFullScreen) return Math.max(height, FULL_SCREEN_PX)
  return isAlone ? undefined : height
}

function followWindow(listener: () => void): () => void {
  window.addEventListener('resize', listener)
  return () => window.removeEventListener('resize', listener)
}

const roomInWindow = () => Math.min(MOST_PX, Math.max(LEAST_PX, Math.round(window.innerHeight * 0.6)))

export function useFrameHeight(isFullScreen: boolean): number | undefined {
  const height = useSyncExternalStore(followWindow, roomInWindow, () => BEFORE_MEASURING_PX)
  return inlineDiagramMaxHeight(height, isFullScreen, isIslandPresentation())
}
