// Whether a drag, as it was let go, gives an answer.
import { DIRECTION_VECTORS, type Direction, directionOf } from '@quendal/design-system/deck-rules/directions'

/** How far a drag must go to answer: a quarter of the surface's width, but never less or more than a hand can aim. */
export const commitDistance = (width: number): number => Math.min(160, Math.max(72, width / 4))

const FLICK_PX = 24
const FLICK_SPEED = 0.5
const REVERSED_SPEED = -0.1

const SAMPLES_KEPT = 8
const SAMPLE_MS = 100

interface Velocity {
  /** In px/ms. */
  readonly x: number
  readonly y: number
}

interface Sample {
  readonly at: number
  readonly x: number
  readonly y: number
}

/** The pointer's last places, from which the speed at the release is read. */
export class PointerTrail {
  #samples: Sample[] = []

  add({ timeStamp, clientX, clientY }: Pick<PointerEvent, 'timeStamp' | 'clientX' | 'clientY'>): void {
    this.#samples.push({ at: timeStamp, x: clientX, y: clientY })
    if (this.#samples.length > SAMPLES_KEPT) this.#samples.shift()
  }

  velocityAt(release: number): Velocity {
    const first = this.#samples.find(({ at }) => release - at <= SAMPLE_MS)
    const last = this.#samples.at(-1)
    const ms = first && last ? last.at - first.at : 0
    return first && last && ms > 0 ? { x: (last.x - first.x) / ms, y: (last.y - first.y) / ms } : { x: 0, y: 0 }
  }
}

export const speedTowards = (direction: Direction, velocity: Velocity): number =>
  velocity.x * DIRECTION_VECTORS[direction].x + velocity.y * DIRECTION_VECTORS[direction].y

/** The direction that the drag answers. Who is on the way back when letting go answers nothing, however far out. */
export function answeredDirection(
  dx: number,
  dy: number,
  velocity: Velocity,
  width: number,
  isAllowed: (direction: Direction) => boolean,
): Direction | undefined {
  const direction = directionOf(dx, dy)
  const speed = speedTowards(direction, velocity)
  const distance = Math.max(Math.abs(dx), Math.abs(dy))
  if (!isAllowed(direction) || speed <= REVERSED_SPEED) return undefined
  const flicked = distance >= FLICK_PX && speed >= FLICK_SPEED
  return flicked || distance >= commitDistance(width) ? direction : undefined
}
