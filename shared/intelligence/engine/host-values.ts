import { onPersonChange } from '@quendal/auth/custody/person-change'
import { globalSlot } from '@quendal/kit/global-slot'
import { tellEach } from '@quendal/kit/listeners'
import type { ServerRecord } from '../turn/state'

/** A screen that supplies values for the variables of a mandate, such as the record it shows. */
export interface HostValueProvider {
  /** Milliseconds since 1970; null for ever. */
  readonly expiresAt: number | null
  /** Answers the sentence with which it forbids the send. */
  readonly refuse?: () => string | null | undefined
  /** Values go with every turn, and not with the first alone. */
  readonly everyTurn?: boolean
  read(): ServerRecord
  /** Values that the launcher has given stay. */
  readonly launcherWins?: boolean
  /** It is used up by one send. */
  readonly once?: boolean
  readonly hostSuppliesContext?: boolean
}

interface HostValues {
  /** By the key of the mandate, oldest first. */
  readonly providers: Map<string, HostValueProvider[]>
  readonly listeners: Set<() => void>
  readonly conversationMandates: Map<string, string>
  readonly launcherNames: Map<string, readonly string[]>
  readonly hostFramed: Set<string>
}

/** The values that the page's screens supply. */
export const hostValues = (): HostValues =>
  globalSlot('quendal.intelligence.host-values', () => {
    const slot: HostValues = {
      providers: new Map(),
      listeners: new Set(),
      conversationMandates: new Map(),
      launcherNames: new Map(),
      hostFramed: new Set(),
    }
    // A page can live on with another person, who must not find these values.
    onPersonChange(() => {
      for (const memory of [slot.providers, slot.conversationMandates, slot.launcherNames, slot.hostFramed]) {
        memory.clear()
      }
      tellListeners()
    })
    return slot
  })

function tellListeners() {
  tellEach(hostValues().listeners, '[host-values] a listener threw', (listener) => listener())
}

/** The newest provider that is still there. Expired ones are removed. */
function newestProvider(mandateKey: string): HostValueProvider | undefined {
  const { providers } = hostValues()
  const live = providers.get(mandateKey)?.filter(({ expiresAt }) => expiresAt === null || expiresAt > Date.now()) ?? []
  if (live.length > 0) providers.set(mandateKey, live)
  else providers.delete(mandateKey)
  return live.at(-1)
}

function isFilled(value: unknown): boolean {
  if (value === null || value === undefined) return false
  if (typeof value === 'string') return value.trim() !== ''
  if (typeof value === 'number') return Number.isFinite(value)
  return !Array.isArray(value) || value.length > 0
}

/** Returns the function that puts the provider back where it was. */
function usedUp(mandateKey: string, provider: HostValueProvider): () => void {
  const { providers } = hostValues()
  const before = providers.get(mandateKey) ?? []
  const left = before.filter((one) => one !== provider)
  if (left.length > 0) providers.set(mandateKey, left)
  else providers.delete(mandateKey)
  tellListeners()
  return () => {
    const now = providers.get(mandateKey) ?? []
    // Those that came later still win over it.
    const place = now.findIndex((one) => !before.includes(one))
    if (!now.includes(provider))
      providers.set(mandateKey, now.toSpliced(place === -1 ? now.length : place, 0, provider))
  }
}

type HostValueVerdict =
  | { readonly kind: 'none' }
  | { readonly kind: 'refused'; readonly reason: string }
  | {
      readonly kind: 'values'
      readonly values: ServerRecord
      readonly everyTurn: boolean
      readonly hostSuppliesContext: boolean
      /** Brings back what this send has used up. Called when nothing was sent. */
      readonly giveBack?: () => void
    }

interface HostValueQuestion {
  readonly mandateKey: string | null | undefined
  readonly isNew: boolean
  /** The variables that the launcher has given. */
  readonly launcherNames: readonly string[]
  readonly isPreview: boolean
}

const NONE: HostValueVerdict = { kind: 'none' }

export function hostValuesFor({ mandateKey, isNew, launcherNames, isPreview }: HostValueQuestion): HostValueVerdict {
  const provider = mandateKey ? newestProvider(mandateKey) : undefined
  if (!mandateKey || !provider) return NONE
  const reason = provider.refuse?.()
  if (reason) return { kind: 'refused', reason }
  const { everyTurn = false, launcherWins = false, once = false, hostSuppliesContext = false } = provider
  if (!everyTurn && !isNew) return NONE
  const values = Object.fromEntries(
    Object.entries(provider.read()).filter(
      ([name, value]) => isFilled(value) && !(launcherWins && launcherNames.includes(name)),
    ),
  )
  const giveBack = once && !isPreview ? usedUp(mandateKey, provider) : undefined
  return { kind: 'values', values, everyTurn, hostSuppliesContext, ...(giveBack && { giveBack }) }
}
