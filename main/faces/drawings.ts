import type { DesktopWindow, Picture, Size, WindowLayer } from '@quendal/window-layer/port'

const DRAW_WITHIN_MS = 5000

/** The share of a face's side that its tile fills. */
export const TILE_SHARE = 0.92

const LEAST_SQUARE_PX = 16

/** The markup of what is to be drawn, for a box of so many pixels. */
export type MarkupAt = (box: number) => string

/** The drawing was taken down before it was finished. Never a failure to record. */
export class FaceDrawingEnded extends Error {
  override readonly name = 'FaceDrawingEnded'

  constructor() {
    super('company-app: the face drawing ended (its window closed or My Orvek quit)')
  }
}

export interface FaceDrawings {
  /**
   * A transparent square of `side` px with a face whose tile covers `share` of it. It is drawn no larger than the
   * window, where one is given, and ends when that closes.
   */
  readonly drawSvg: (window: DesktopWindow | null, markupAt: MarkupAt, side: number, share?: number) => Promise<Picture>
  /** For the quit: ends the drawings under way, and refuses all later ones. */
  readonly endFaceDrawings: () => void
}

function facePage(markupAt: MarkupAt, { box, offset }: FaceSquare): string {
  // The box is a flex container, since a line of text around the face could make the page scroll.
  const place = `position:absolute;display:flex;left:${offset}px;top:${offset}px;width:${box}px;height:${box}px`
  return `<!doctype html><meta charset="utf-8"><body style="margin:0;background:transparent"><div style="${place}">${markupAt(box)}</div></body>`
}

/** Turns faces into bitmaps, which is all that menus, windows and the system's entries can show. */
export function makeFaceDrawings({ drawOffScreen, clock }: Pick<WindowLayer, 'drawOffScreen' | 'clock'>): FaceDrawings {
  const drawings = new Set<() => void>()
  let quitting = false

  return {
    async drawSvg(window, markupAt, side, share = TILE_SHARE) {
      if (quitting || window?.isDestroyed()) throw new FaceDrawingEnded()
      const layout = faceSquare(window?.contentSize() ?? { width: side, height: side }, side, share)
      const markup = facePage(markupAt, layout)

      const drawing = new AbortController()
      const end = () => drawing.abort(new FaceDrawingEnded())
      const late = () =>
        drawing.abort(new Error(`company-app: the face did not draw within ${DRAW_WITHIN_MS / 1000} s`))
      const unlisten = window?.once('closed', end)
      const cancelTimer = clock.after(DRAW_WITHIN_MS, late)
      drawings.add(end)
      try {
        const size = { width: layout.square, height: layout.square }
        const picture = await drawOffScreen({ markup, size, signal: drawing.signal })
        drawing.signal.throwIfAborted()
        return picture.resize({ width: side, height: side })
      } finally {
        drawings.delete(end)
        cancelTimer()
        unlisten?.()
      }
    },

    endFaceDrawings() {
      quitting = true
      for (const end of drawings) end()
    },
  }
}

interface FaceSquare {
  /** The side at which the face is drawn, before it is scaled to the side that was asked for. */
  readonly square: number
  /** The side of the face's box in that square. */
  readonly box: number
  /** From the square's top and left edges to the box. */
  readonly offset: number
}

/** Lays a face in the largest square that fits into the window, so that its tile covers `share` of it. */
export function faceSquare(content: Size, side: number, share: number): FaceSquare {
  const square = Math.max(LEAST_SQUARE_PX, Math.min(content.width, content.height, side))
  const box = Math.round((square * share) / TILE_SHARE)
  return { square, box, offset: Math.floor((square - box) / 2) }
}
