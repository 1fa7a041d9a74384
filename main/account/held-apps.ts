import type { InstalledApps } from '../installed-apps'
import { heldFrom, installationOf } from './switch-plan'

/** How far the installed apps are on their way to another person. Never saved: a start begins anew. */
export type SwitchStep =
  | { readonly at: 'rest' }
  /** The person's list could not be read, and is asked for again. */
  | { readonly at: 'held'; readonly person: string }
  /** It is known which apps are the person's. These have yet to be emptied or removed. */
  | { readonly at: 'settling'; readonly person: string; readonly keys: readonly string[] }

interface WhoseApps {
  /** Null when nobody is recorded: before a first sign-in, or where that was forgotten. */
  readonly owner: string | null
  readonly ownerUnknown: boolean
  /** Who was signed in to the account when that was last looked at. */
  readonly present: string | null
  readonly step: SwitchStep
}

/** For whom the installed apps are kept shut, since only their list can tell which are theirs. */
export function awaitedPerson({ owner, ownerUnknown, present, step }: WhoseApps): string | null {
  const isOwned = owner !== null || ownerUnknown
  const hasListCome = step.at === 'settling' && step.person === present
  if (present !== null && isOwned && present !== owner && !hasListCome) return present
  return step.at === 'held' ? step.person : null
}

/** Which of the installed apps may not open now, as they are another person's, or may be. */
export class HeldApps {
  readonly #installed: InstalledApps
  #present: string | null = null
  #step: SwitchStep = { at: 'rest' }

  constructor(installed: InstalledApps) {
    this.#installed = installed
  }

  get step(): SwitchStep {
    return this.#step
  }

  has(key: string): boolean {
    if (this.#step.at === 'settling' && this.#step.keys.includes(key)) return true
    const person = this.#awaited()
    return person !== null && heldFrom(person, installationOf(this.#installed)).includes(key)
  }

  notePresent(person: string | null): void {
    this.#present = person
    this.#tellAwaited()
  }

  turnTo(step: SwitchStep): void {
    this.#step = step
    this.#tellAwaited()
  }

  /** The app is the new person's now, although others have yet to be settled. */
  release(key: string): void {
    if (this.#step.at !== 'settling') return
    this.#step = { ...this.#step, keys: this.#step.keys.filter((other) => other !== key) }
  }

  #awaited(): string | null {
    const installed = this.#installed
    return awaitedPerson({
      owner: installed.person(),
      ownerUnknown: installed.ownerUnknown(),
      present: this.#present,
      step: this.#step,
    })
  }

  /** What they add while they wait is theirs. */
  #tellAwaited(): void {
    this.#installed.holdFor(this.#awaited())
  }
}
