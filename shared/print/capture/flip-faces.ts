// A card that turns around shows one of its faces. On paper both lie side by side.

const isHidden = (style: CSSStyleDeclaration) => style.backfaceVisibility === 'hidden'

const isThreeDimensional = (style: CSSStyleDeclaration) =>
  style.transformStyle === 'preserve-3d' ||
  isHidden(style) ||
  !['none', ''].includes(style.perspective) ||
  style.transform.startsWith('matrix3d')

interface Drawn {
  readonly element: HTMLElement
  readonly style: CSSStyleDeclaration
}

function drawnIn(root: HTMLElement): Drawn[] {
  const view = root.ownerDocument.defaultView
  if (!view) return []
  return [root, ...root.querySelectorAll<HTMLElement>('*')].flatMap((element) =>
    // Not `instanceof`: the copy lives in a window of its own.
    'offsetWidth' in element ? { element, style: view.getComputedStyle(element) } : [],
  )
}

const isFace = ({ element, style }: Drawn) => element.hasAttribute('data-flip-face') || isHidden(style)

function matrixOf(transform: string): DOMMatrix {
  try {
    return new DOMMatrix(transform)
  } catch {
    // It can't be read, and so turns nothing.
    return new DOMMatrix()
  }
}

function isShown(face: HTMLElement, root: HTMLElement): boolean {
  const mark = face.getAttribute('data-flip-face')
  if (mark) return mark === 'shown'
  const view = root.ownerDocument.defaultView
  let turn = new DOMMatrix()
  for (let element: HTMLElement | null = face; element; element = element === root ? null : element.parentElement) {
    if (view) turn = matrixOf(view.getComputedStyle(element).transform).multiply(turn)
  }
  return turn.m33 >= 0
}

/** Whether the element would be drawn otherwise than the page shows it. */
export const hasFlipFaces = (root: HTMLElement): boolean => drawnIn(root).some(isFace)

/** Lays the faces of each flip card in the copy side by side, the one that shows first. */
export function unfoldFlipFaces(root: HTMLElement): void {
  const drawn = drawnIn(root)
  const turned = drawn.filter(({ style }) => isThreeDimensional(style)).map(({ element }) => element)
  const faces = drawn.filter(isFace).map(({ element }) => ({ element, shown: isShown(element, root) }))
  const cards = Map.groupBy(faces, ({ element }) => element.parentElement)

  // All is measured before anything moves.
  const boxes = [...cards.keys()].flatMap((card) => [card, card?.parentElement])
  const heights = new Map(
    boxes.flatMap((box) => (box && box !== root && root.contains(box) ? [[box, box.offsetHeight] as const] : [])),
  )
  const scrolling = faces.flatMap(({ element }) => [...element.querySelectorAll<HTMLElement>('*')].filter(isCutOff))

  for (const element of turned) {
    Object.assign(element.style, {
      // Else the copy would be drawn while it still turns.
      transition: 'none',
      transform: 'none',
      transformStyle: 'flat',
      perspective: 'none',
      backfaceVisibility: 'visible',
    })
  }
  for (const [box, height] of heights) {
    Object.assign(box.style, { minHeight: `${height}px`, height: 'auto', maxHeight: 'none' })
  }
  for (const [card, { length }] of cards) {
    if (card && length > 1) {
      Object.assign(card.style, {
        display: 'grid',
        gridTemplateColumns: `repeat(${length}, minmax(0, 1fr))`,
        gap: '8px',
      })
    }
  }
  for (const element of scrolling) {
    if (/px$/.test(element.style.height) || element.scrollHeight > element.clientHeight) element.style.height = 'auto'
    Object.assign(element.style, { overflow: 'visible', maxHeight: 'none' })
  }
  for (const { element, shown } of faces) {
    Object.assign(element.style, {
      visibility: 'visible',
      position: 'relative',
      inset: 'auto',
      height: 'auto',
      overflow: 'visible',
      order: shown ? '1' : '2',
    })
  }
}

const isCutOff = (element: HTMLElement) =>
  ['auto', 'scroll', 'hidden'].includes(element.ownerDocument.defaultView?.getComputedStyle(element).overflowY ?? '')
