import type { CSSProperties } from 'react'
import type { InlineSize } from './inline-size'

/** Of an inline frame whose page has not told its height yet, in pixels. */
export const INLINE_MIN_HEIGHT = 120

const CANVAS_STYLE: CSSProperties = { minHeight: 300, height: 400 }

interface FrameLook {
  readonly mode?: string
  readonly fill?: boolean
  readonly className?: string
  readonly style?: CSSProperties
}

/** The styles of a frame and of the box around it. */
export function frameBoxOf({ mode, fill = false, className, style }: FrameLook, size: InlineSize | undefined) {
  if (mode === 'inline') {
    const height = size?.height ?? INLINE_MIN_HEIGHT
    const width = className === undefined ? { width: '100%' } : {}
    return {
      fills: false,
      frame: { ...style, ...width, boxSizing: 'border-box' as const, height, minHeight: 0 },
      wrapper: {},
    }
  }
  const { height, minHeight, ...frame } = style ?? CANVAS_STYLE
  if (fill) return { fills: true, frame: { ...frame, height: 'auto', minHeight: 0 }, wrapper: { height, minHeight } }
  return { fills: false, frame: { ...frame, height, minHeight }, wrapper: { height, minHeight } }
}
