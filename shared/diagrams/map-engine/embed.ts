// Pan, zoom and picking in a map that is drawn in a page.
import { toneColor } from '../graph-canvas/lines/tone-color'
import { NODE_STATUSES } from '../node-status'

/**
 * Words by the id of their box.
 */
type Words = Readonly<Record<string, string>>

/** What is told of the boxes beside their words. */
export interface MapNodeState {
  readonly status?: Words
  readonly current?: string | null
  readonly tone?: Words
}

export interface LegendEntry {
  readonly kind: 'status' | 'current' | 'tone'
  readonly key: string
}

export interface PickedNode {
  readonly id: string
  readonly label?: string
  readonly type?: string
}

export interface EmbedOptions {
  readonly selected?: string | null
  readonly fit: 'contain'
  /** Is told of picks by the events `diagram:node` and `diagram:clear`. */
  readonly container: HTMLElement
  onZoom(scale: number): void
  /** One finger moves the map, and not the page. */
  readonly oneFingerPan: boolean
  readonly nodeState?: MapNodeState
  /** In pixels. */
  readonly maxHeight?: number
}

export interface MapController {
  select(id: string | null): void
  setOneFingerPan(isOn: boolean): void
  setNodeState(state: MapNodeState | undefined): void
  legend(): readonly LegendEntry[]
  zoomIn(): void
  zoomOut(): void
  resetZoom(): void
  destroy(): void
}

const STEP = 1.4
const MOST = 8
/**
 * A press that moves no farther than this still counts as a click.
 */
const DRAG_PX = 3
const ARROW = 0.1
const KEYS: Readonly<Record<string, readonly [x: number, y: number]>> = {
  ArrowLeft: [-1, 0],
  ArrowRight: [1, 0],
  ArrowUp: [0, -1],
  ArrowDown: [0, 1],
}

const NODE = '.ovd-node'

/**
 * The view is held in scale and centre, the latter in map units. Whatever moves the map changes
 * these two and then calls show, which alone writes the viewBox.
 */
export function bindEmbed(svg: SVGSVGElement, options: EmbedOptions): MapController {
  const { container, onZoom, maxHeight } = options
  const whole = svg.viewBox.baseVal
  // Copied out as numbers, because baseVal is live and show rewrites the viewBox. The SVG has to
  // show the whole map when it is bound.
  const { width, height } = whole
  let scale = 1
  let centre = { x: width / 2, y: height / 2 }
  let oneFingerPan = options.oneFingerPan
  let legend: readonly LegendEntry[] = []

  Object.assign(svg.style, {
    display: 'block',
    width: '100%',
    height: maxHeight === undefined ? '100%' : 'auto',
    maxHeight: maxHeight === undefined ? '' : `${maxHeight}px`,
    // A small map is not blown up.
    maxWidth: maxHeight === undefined ? '' : `${Math.round(width * 1.25)}px`,
    margin: '0 auto',
  })

  // Keeps the view inside the map. With a length of 1000 and 500 shown, the centre stays between
  // 250 and 750; at scale 1 it can only be the middle.
  const within = (value: number, shown: number, length: number) =>
    Math.min(Math.max(value, shown / 2), length - shown / 2)

  function show(): void {
    const seen = { width: width / scale, height: height / scale }
    centre = { x: within(centre.x, seen.width, width), y: within(centre.y, seen.height, height) }
    const corner = [centre.x - seen.width / 2, centre.y - seen.height / 2]
    svg.setAttribute('viewBox', [...corner, seen.width, seen.height].join(' '))
    // With "none" the browser leaves a finger's moves to the handlers below. Otherwise one finger
    // scrolls the page, while a pinch still arrives here, as the browser may only pan.
    svg.style.touchAction = oneFingerPan && scale > 1 ? 'none' : 'pan-x pan-y'
  }

  /** The place on the map that is seen there. */
  function placeAt({ clientX, clientY }: { readonly clientX: number; readonly clientY: number }) {
    const matrix = svg.getScreenCTM()
    return matrix ? new DOMPoint(clientX, clientY).matrixTransform(matrix.inverse()) : new DOMPoint(centre.x, centre.y)
  }

  // Keeps the point `around` at its place on the screen, unless show has to push the view back
  // from an edge. From scale 1 to 2 around x 100, a centre at 300 moves to 200: half the distance
  // at twice the size. onZoom is told even when the limits leave the scale as it was.
  function zoomTo(next: number, around = new DOMPoint(centre.x, centre.y)): void {
    const zoomed = Math.min(MOST, Math.max(1, next))
    const factor = scale / zoomed
    centre = { x: around.x + (centre.x - around.x) * factor, y: around.y + (centre.y - around.y) * factor }
    scale = zoomed
    show()
    onZoom(scale)
  }

  const nodes = () => [...svg.querySelectorAll<SVGGElement>(NODE)]

  // Only marks the box and sends no event, so it can be called in answer to `diagram:node` without
  // a loop.
  function select(id: string | null): void {
    for (const node of nodes()) {
      const isPicked = id !== null && node.dataset.node === id
      node.toggleAttribute('data-selected', isPicked)
      node.setAttribute('aria-pressed', String(isPicked))
    }
  }

  // Each call replaces the whole state: what it leaves out is taken off the boxes, and undefined
  // clears them.
  function setNodeState({ status = {}, current, tone = {} }: MapNodeState = {}): void {
    const entries = new Map<string, LegendEntry>()
    // The joined key lists each mark once, in the order in which the boxes first show it.
    const add = (entry: LegendEntry) => entries.set(`${entry.kind} ${entry.key}`, entry)
    for (const node of nodes()) {
      const { node: id = '' } = node.dataset
      // Ids are free text, so one like "constructor" must not find what objects inherit.
      const word = Object.hasOwn(status, id) ? status[id] : undefined
      const key = Object.hasOwn(tone, id) ? tone[id] : undefined
      if (word && Object.hasOwn(NODE_STATUSES, word)) {
        node.dataset.status = word
        add({ kind: 'status', key: word })
      } else {
        delete node.dataset.status
      }
      node.toggleAttribute('data-current', current === id)
      if (current === id) add({ kind: 'current', key: 'current' })
      if (key) add({ kind: 'tone', key })
      const box = node.querySelector<SVGElement>('.ovd-box')
      // An empty string removes the inline colour, and the style sheet counts again.
      if (box) box.style.stroke = key ? toneColor(key) : ''
    }
    legend = [...entries.values()]
  }

  const tell = (type: string, detail?: PickedNode) => container.dispatchEvent(new CustomEvent(type, { detail }))

  // A click lands on a text or rectangle inside the group, so the box is looked for upwards.
  // Anywhere else counts as letting go of the pick.
  function pick(target: EventTarget | null): void {
    const node = target instanceof Element ? target.closest<SVGGElement>(NODE) : null
    const { node: id, label, type } = node?.dataset ?? {}
    if (id) tell('diagram:node', { id, label, type })
    else tell('diagram:clear')
  }

  // The latest event of each pointer that is down, a mouse included.
  const fingers = new Map<number, { readonly clientX: number; readonly clientY: number }>()
  let drag: { readonly from: PointerEvent; readonly centre: typeof centre; moved: boolean } | undefined
  let pinch: { readonly distance: number; readonly scale: number } | undefined

  // Takes the two pointers that have been down longest. The distance is never 0, because a pinch
  // divides by it.
  const spread = () => {
    const [first, second] = [...fingers.values()]
    if (!first || !second) return undefined
    return {
      distance: Math.hypot(second.clientX - first.clientX, second.clientY - first.clientY) || 1,
      middle: { clientX: (first.clientX + second.clientX) / 2, clientY: (first.clientY + second.clientY) / 2 },
    }
  }

  const answers = {
    wheel(event: WheelEvent) {
      // The wheel alone scrolls the page.
      if (!event.ctrlKey && !event.metaKey) return
      // Keeps the browser from zooming the page. This works only because the listeners are
      // registered as not passive.
      event.preventDefault()
      zoomTo(event.deltaY < 0 ? scale * 1.1 : scale / 1.1, placeAt(event))
    },
    pointerdown(event: PointerEvent) {
      fingers.set(event.pointerId, event)
      const two = spread()
      pinch = two && { distance: two.distance, scale }
      // At scale 1 the whole map is in view, so there is nothing to drag.
      const mayDrag = event.button === 0 && scale > 1 && (event.pointerType !== 'touch' || oneFingerPan)
      drag = two || !mayDrag ? undefined : { from: event, centre, moved: false }
    },
    pointermove(event: PointerEvent) {
      if (!fingers.has(event.pointerId)) return
      if (event.buttons === 0) {
        // The button was let go outside of the map.
        fingers.delete(event.pointerId)
        drag = undefined
        return
      }
      fingers.set(event.pointerId, event)
      const two = spread()
      if (two && pinch) {
        // Reckoned from the start of the pinch and not from the last move, so errors don't add up:
        // fingers that go from 100 to 200 pixels apart turn a scale of 1.5 into 3.
        zoomTo((pinch.scale * two.distance) / pinch.distance, placeAt(two.middle))
        return
      }
      if (!drag) return
      const dx = event.clientX - drag.from.clientX
      const dy = event.clientY - drag.from.clientY
      // Once past the limit it stays a drag, even if the pointer comes back to its start.
      if (!drag.moved && Math.hypot(dx, dy) <= DRAG_PX) return
      drag.moved = true
      // Screen pixels per map unit. At 2, a pointer that goes 100 pixels to the right moves the
      // centre 50 units to the left, so the map follows it.
      const unit = svg.getScreenCTM()?.a || 1
      centre = { x: drag.centre.x - dx / unit, y: drag.centre.y - dy / unit }
      show()
    },
    // The drag is not cleared here, because the click comes after pointerup and has to know
    // whether the map was moved.
    pointerup: (event: PointerEvent) => void fingers.delete(event.pointerId),
    pointercancel: (event: PointerEvent) => void fingers.delete(event.pointerId),
    click(event: MouseEvent) {
      const wasDrag = drag?.moved
      drag = undefined
      if (!wasDrag) pick(event.target)
    },
    keydown(event: KeyboardEvent) {
      const [x, y] = KEYS[event.key] ?? []
      // A group with the role of a button gets no click from the keyboard by itself, and the space
      // bar would scroll the page.
      if (event.key === 'Enter' || event.key === ' ') {
        event.preventDefault()
        pick(event.target)
      } else if (x !== undefined && y !== undefined && scale > 1) {
        event.preventDefault()
        // Divided by the scale, a step is a tenth of what is seen: 50 units where 500 of 1000 are
        // shown.
        centre = { x: centre.x + (x * ARROW * width) / scale, y: centre.y + (y * ARROW * height) / scale }
        show()
      }
    },
    /** A box that is reached by the keyboard has to be seen. */
    focusin(event: FocusEvent) {
      const node = event.target instanceof SVGGElement && scale > 1 ? event.target.getBBox() : undefined
      // Focus that comes from a mouse press must not move the map under the pointer.
      if (!node || !event.target || !(event.target as Element).matches(':focus-visible')) return
      centre = { x: node.x + node.width / 2, y: node.y + node.height / 2 }
      show()
    },
  }
  // One signal takes off all listeners at once. The marks and the current view stay on the SVG
  // after destroy.
  const listening = new AbortController()
  for (const [type, answer] of Object.entries(answers)) {
    svg.addEventListener(type, answer as (event: Event) => void, { signal: listening.signal, passive: false })
  }

  // Sets the first view without telling onZoom, so the caller has to assume a scale of 1.
  show()
  select(options.selected ?? null)
  setNodeState(options.nodeState)
  return {
    select,
    setNodeState,
    setOneFingerPan(isOn) {
      oneFingerPan = isOn
      show()
    },
    // A function, because setNodeState puts a new list in place of the old one.
    legend: () => legend,
    zoomIn: () => zoomTo(scale * STEP),
    zoomOut: () => zoomTo(scale / STEP),
    resetZoom: () => zoomTo(1),
    destroy: () => listening.abort(),
  }
}
