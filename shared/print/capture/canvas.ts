import { copyImageToClipboard } from '@quendal/kit/clipboard'
import { readColorScheme } from '@quendal/rich-content/html/sandbox/html-frame/color-scheme'
import type { Options } from 'html2canvas-pro'
import { canvasToBlob } from './canvas-blob'
import { unfoldFlipFaces } from './flip-faces'
import { imageEnd } from './image-end'

const IMAGE_WAIT_MS = 5000

export interface CanvasOptions extends Omit<Partial<Options>, 'onclone'> {
  /** Changes the copy that is drawn, after it was laid out. */
  readonly onclone?: (page: Document, copy: HTMLElement) => unknown
}

export const loadCanvasLibrary = () => import('html2canvas-pro')

/** The element and what is around it, also across the borders of shadow trees. */
function lineageOf(element: Element): ReadonlySet<Node | null> {
  const lineage = new Set<Node | null>()
  for (let node: Node | null = element; node; node = node.parentNode ?? (node as Partial<ShadowRoot>).host ?? null) {
    lineage.add(node)
  }
  return lineage
}

/**
 * Leaves out what the picture doesn't show, since the library copies the whole page for each picture. An image that
 * is still loading goes too: the library would wait for it without end.
 */
function leavesOut(element: Element): (other: Element) => boolean {
  const lineage = lineageOf(element)
  return (other) => {
    if (lineage.has(other) || /^(?:head|style|link)$/.test(other.localName)) return false
    const isBeside = other.parentNode !== element && lineage.has(other.parentNode)
    return isBeside || (other.localName === 'img' && !(other as HTMLImageElement).complete)
  }
}

/** Without its neighbours the copy would take their room, and one that scrolls shows only a part of itself. */
function standAlone(copy: HTMLElement, width: number): void {
  Object.assign(copy.style, {
    transition: 'none',
    boxSizing: 'border-box',
    flex: 'none',
    width: `${width}px`,
    minWidth: '0',
    maxWidth: 'none',
  })
  if (copy.scrollHeight > copy.clientHeight && copy.clientHeight > 0) {
    Object.assign(copy.style, { height: 'auto', maxHeight: 'none', overflow: 'visible' })
  }
}

/** The element as the page draws it, with both sides of each flip card beside one another. */
export async function captureCanvas(element: HTMLElement, options: CanvasOptions = {}): Promise<HTMLCanvasElement> {
  const { default: draw } = await loadCanvasLibrary()
  await Promise.all(Array.from(element.querySelectorAll('img'), (image) => imageEnd(image, IMAGE_WAIT_MS)))
  const isLeftOut = leavesOut(element)
  return draw(element, {
    scale: 2,
    logging: false,
    useCORS: true,
    ...options,
    ignoreElements: (other) => isLeftOut(other) || Boolean(options.ignoreElements?.(other)),
    onclone: async (page, copy) => {
      standAlone(copy, element.offsetWidth)
      unfoldFlipFaces(copy)
      await options.onclone?.(page, copy)
    },
  })
}

export const PAPER = '#ffffff'
const DARK_PAPER = '#111827'

/** What lies behind an element: white, and in a dark page the dark that its light text needs. */
export const paperBehind = (element: HTMLElement): string =>
  readColorScheme(element.ownerDocument, element) === 'dark' ? DARK_PAPER : PAPER

/** Answers whether the picture was copied. */
export function captureToClipboardImage(element: HTMLElement): Promise<boolean> {
  // The clipboard gets the promise, since a browser lets nobody copy who comes long after the press.
  const picture = captureCanvas(element, { backgroundColor: paperBehind(element) }).then((canvas) =>
    canvasToBlob(canvas),
  )
  return copyImageToClipboard(picture)
}
