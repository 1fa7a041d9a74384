import { readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { fieldOf, isFiniteNumber } from '@quendal/kit/unknown-value'

const FILE = 'zoom.json'
const STEP = 1.1
const MOST_STEPS = 11
const LEAST_STEPS = -7

const withinLimits = (steps: number) => Math.min(MOST_STEPS, Math.max(LEAST_STEPS, Math.round(steps)))

/**
 * How far a person has enlarged the pages of each profile, in steps of the View menu. It holds for the pages that open later
 * too, also after a restart: whoever sees badly would have to enlarge an app each time it opens.
 */
export class Zoom {
  readonly #dataFolder: () => string
  #steps: Record<string, unknown> | undefined

  constructor(dataFolder: () => string) {
    this.#dataFolder = dataFolder
  }

  factorOf(profile: string): number {
    return STEP ** this.#stepsOf(profile)
  }

  /** By so many steps; back to the size that the page was made for without any. */
  change(profile: string, by: number | null): void {
    const steps = by === null ? 0 : withinLimits(this.#stepsOf(profile) + by)
    this.#steps = { ...this.#steps, [profile]: steps }
    // On a full disk it holds until the application quits.
    nullIfThrown(() => writeFileSync(this.#file, JSON.stringify(this.#steps), { mode: 0o600 }))
  }

  get #file(): string {
    return join(this.#dataFolder(), FILE)
  }

  #stepsOf(profile: string): number {
    this.#steps ??= { ...nullIfThrown(() => JSON.parse(readFileSync(this.#file, 'utf8'))) }
    const steps = fieldOf(this.#steps, profile)
    return isFiniteNumber(steps) ? withinLimits(steps) : 0
  }
}
