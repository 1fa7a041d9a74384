import type { Bounds, Size } from '@quendal/window-layer/port'

const WIDEST = 420
const NARROWEST = 280
const SHARE = 0.45
const NOTICE_HEIGHT = 32

export function panelWidth(contentWidth: number): number {
  return Math.min(WIDEST, Math.max(NARROWEST, Math.floor(contentWidth * SHARE)))
}

/** At the window's right edge, from `top` down. */
export function panelLayout(
  content: Size,
  top: number,
  withNotice: boolean,
  textScale = 1,
): { notice: Bounds; chat: Bounds } {
  const width = panelWidth(content.width)
  const x = content.width - width
  const noticeHeight = Math.round(NOTICE_HEIGHT * textScale)
  const y = withNotice ? top + noticeHeight : top
  return {
    notice: { x, y: top, width, height: noticeHeight },
    chat: { x, y, width, height: Math.max(0, content.height - y) },
  }
}
