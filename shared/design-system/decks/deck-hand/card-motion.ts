// How a card moves: with the hand, off the screen, back to its place, and in. Only its transform and opacity change.
import { DECK_DIRECTIONS, DIRECTION_VECTORS, type Direction } from '@quendal/design-system/deck-rules/directions'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import type { Offset } from './attach-deck-drag'

type Layer = HTMLElement | null | undefined

const MAX_TILT_DEG = 14
const RETURN_MS = 240
const STILL_MS = 90
const ARRIVING = 'cubic-bezier(.2,.8,.2,1)'

export const cardTilt = (dx: number): number => Math.max(-MAX_TILT_DEG, Math.min(MAX_TILT_DEG, dx / 20))

/** The bars that travel with the card. Written there and not above, or a whole subtree is styled anew each frame. */
const washesOf = (layer: Element): NodeListOf<HTMLElement> | [] =>
  layer.closest('.orvek-sd')?.querySelectorAll<HTMLElement>('.orvek-sd-wash-bg') ?? []

/** What is drawn of the card: a layer without a colour of its own is larger than its card. */
function cardBox(layer: HTMLElement): DOMRect {
  const { backgroundColor } = getComputedStyle(layer)
  const isPainted = backgroundColor !== 'transparent' && backgroundColor !== 'rgba(0, 0, 0, 0)'
  return (isPainted ? layer : (layer.querySelector('.orvek-sd-card') ?? layer)).getBoundingClientRect()
}

/** Tells the washes where the card lies, once for each drag. */
export function measureCardBox(layer: Layer): void {
  const root = layer?.closest('.orvek-sd')?.getBoundingClientRect()
  if (!layer || !root) return
  const { left, right, top, bottom } = cardBox(layer)
  for (const { style } of washesOf(layer)) {
    style.setProperty('--sd-box-l', `${left - root.left}px`)
    style.setProperty('--sd-box-r', `${right - root.left}px`)
    style.setProperty('--sd-box-t', `${top - root.top}px`)
    style.setProperty('--sd-box-b', `${bottom - root.top}px`)
  }
}

export function dragCard(layer: Layer, dx: number, dy: number): void {
  if (!layer) return
  if (!layer.style.transform) measureCardBox(layer)
  const tilt = cardTilt(dx).toFixed(2)
  for (const { style } of washesOf(layer)) {
    style.setProperty('--sd-dx', `${dx}px`)
    style.setProperty('--sd-dy', `${dy}px`)
    style.setProperty('--sd-tilt', `${tilt}deg`)
  }
  layer.style.transition = 'none'
  layer.style.transform = dx === 0 && dy === 0 ? '' : `translate3d(${dx}px,${dy}px,0) rotate(${tilt}deg)`
  layer.style.opacity = ''
}

/** Drops the card back into its place without motion. */
export function restCard(layer: Layer): void {
  if (!layer) return
  Object.assign(layer.style, { transition: '', transform: '', opacity: '' })
  for (const { style } of washesOf(layer)) {
    for (const name of ['--sd-dx', '--sd-dy', '--sd-tilt']) style.removeProperty(name)
  }
}

const returning = new WeakMap<HTMLElement, ReturnType<typeof setTimeout>>()

export function returnCard(layer: Layer): void {
  if (!layer) return
  // It may have been caught on an earlier way back.
  clearTimeout(returning.get(layer))
  if (prefersReducedMotion() || !layer.style.transform) {
    restCard(layer)
    return
  }
  layer.style.transition = `transform ${RETURN_MS}ms ${ARRIVING}, opacity ${RETURN_MS}ms linear`
  layer.style.transform = 'translate3d(0,0,0)'
  layer.style.opacity = ''
  const { transition } = layer.style
  returning.set(
    layer,
    setTimeout(() => layer.style.transition === transition && restCard(layer), RETURN_MS),
  )
}

/** Ends whatever moves the card, which stays where it is. The answer is its offset there; nothing when it was at rest. */
export function catchCard(layer: Layer): Offset | undefined {
  const motions = layer?.getAnimations?.() ?? []
  if (!layer || motions.length === 0) return undefined
  const { e, f } = new DOMMatrixReadOnly(getComputedStyle(layer).transform)
  // A running animation would win over the inline styles of the drag.
  for (const motion of motions) motion.cancel()
  restCard(layer)
  measureCardBox(layer)
  dragCard(layer, e, f)
  return { dx: e, dy: f }
}

/** Settles when the card is gone, by a timer: an engine that skips the transition must not hold up the answer. */
export function flyCardOut(layer: Layer, direction: Direction, speed = 0, duration?: number): Promise<void> {
  if (!layer || prefersReducedMotion()) return new Promise((resolve) => setTimeout(resolve, STILL_MS))
  const { x, y } = DIRECTION_VECTORS[direction]
  const ms = duration ?? Math.round(Math.min(260, Math.max(150, 260 - 60 * speed)))
  layer.style.transition = `transform ${ms}ms cubic-bezier(.4,0,1,1), opacity ${ms}ms linear`
  layer.style.transform = `translate3d(${x * 120}vw,${y * 110}vh,0) rotate(${x * MAX_TILT_DEG}deg)`
  layer.style.opacity = '0'
  return new Promise((resolve) => setTimeout(resolve, ms))
}

const canAnimate = (layer: Layer): layer is HTMLElement =>
  typeof layer?.animate === 'function' && !prefersReducedMotion()

export function enterCard(layer: Layer, direction?: Direction | null): void {
  if (!canAnimate(layer)) return
  const vector = direction && DIRECTION_VECTORS[direction]
  if (!vector) {
    layer.animate(
      [
        { transform: 'scale(.95)', opacity: 0 },
        { transform: 'none', opacity: 1 },
      ],
      { duration: 260, easing: ARRIVING },
    )
    return
  }
  const { x, y } = vector
  layer.animate(
    [
      { transform: `translate3d(${x * 100}vw,${y * 100}vh,0) rotate(${x * 10}deg)`, opacity: 0.3 },
      { transform: 'none', opacity: 1 },
    ],
    { duration: 320, easing: ARRIVING },
  )
}

/** Hints at a direction. */
export function nudgeCard(layer: Layer, direction: Direction): Animation | undefined {
  if (!canAnimate(layer)) return undefined
  const { x, y } = DIRECTION_VECTORS[direction]
  return layer.animate(
    [
      { transform: 'none' },
      { transform: `translate3d(${x * 24}px,${y * 24}px,0) rotate(${x * 1.2}deg)`, offset: 0.3 },
      { transform: 'none', offset: 0.6 },
      { transform: `translate3d(${x * 10}px,${y * 10}px,0)`, offset: 0.8 },
      { transform: 'none' },
    ],
    { duration: 1100, easing: 'ease-in-out' },
  )
}

export type EdgeButtons = Partial<Record<Direction, HTMLElement | null>>

/** Lights the button of the direction that would be answered, and no other. */
export function lightEdge(buttons: EdgeButtons, direction?: Direction | null): void {
  for (const edge of DECK_DIRECTIONS) buttons[edge]?.toggleAttribute('data-hot', edge === direction)
}

/** Whether the person has a mouse, which clicks where a finger holds. */
export const hasFinePointer = (): boolean => window.matchMedia?.('(pointer: fine)').matches === true
