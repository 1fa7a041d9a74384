import { createListeners } from '@quendal/kit/listeners'
import { capture } from './capture'
import { type ActionContext, createActionContext } from './context'
import { menuEligibility } from './eligibility'
import { DuplicateActionError, DuplicateProviderError } from './errors'
import type { Action, ActionPorts, ActionProvider, ActionRestriction, Eligibility } from './types'

interface ResolvedAction {
  readonly action: Action
  readonly eligibility: Eligibility
}

export interface ActionRegistry {
  /** Answers the function that removes this registration. Throws for an id that is taken. */
  register(provider: ActionProvider): () => void
  /** The menu's actions, in the order of the providers. */
  resolve(context: ActionContext, restrict?: ActionRestriction): Promise<ResolvedAction[]>
  providers(): string[]
  /** The action, whether or not it is eligible. */
  get(id: string, context?: ActionContext): Promise<Action | null>
  /** As `get`, but it tells an action that nobody has from one that a failed provider may have. */
  lookUp(id: string, context?: ActionContext): Promise<Action | 'not_registered' | 'lookup_failed'>
  subscribe(listener: () => void): () => void
}

interface Registration {
  readonly provider: ActionProvider
  readonly declaredIds: ReadonlySet<string>
}

/** Keeps the providers of actions. It never throws on a provider's behalf: what fails is captured and left out. */
export function createActionRegistry({ ports }: { ports: ActionPorts }): ActionRegistry {
  const registrations = new Map<string, Registration>()
  const { subscribe, tell } = createListeners('[actions] a listener of the registry threw')

  const declaring = (id: string) => [...registrations.values()].filter(({ declaredIds }) => declaredIds.has(id))

  /** Nothing when the provider fails. */
  async function actionsOf({ provider }: Registration, context: ActionContext, detail?: { actionId: string }) {
    try {
      const actions = [...(await provider.actions(context))]
      return actions.map((action) => (action.provider === provider.id ? action : { ...action, provider: provider.id }))
    } catch (error) {
      capture(ports, error, { providerId: provider.id, stage: 'actions', ...detail })
      return undefined
    }
  }

  function register(provider: ActionProvider): () => void {
    if (registrations.has(provider.id)) throw new DuplicateProviderError(provider.id)
    const declaredIds = new Set<string>()
    for (const id of provider.declaredIds?.() ?? []) {
      const first = declaredIds.has(id) ? provider : declaring(id)[0]?.provider
      if (first) throw new DuplicateActionError(id, first.id, provider.id)
      declaredIds.add(id)
    }
    const registration = { provider, declaredIds }
    registrations.set(provider.id, registration)
    tell()
    return () => {
      if (registrations.get(provider.id) !== registration) return
      registrations.delete(provider.id)
      tell()
    }
  }

  async function resolve(context: ActionContext, restrict: ActionRestriction = {}): Promise<ResolvedAction[]> {
    // All are asked at once: a menu waits for its slowest provider, not for one after the other.
    const yielded = await Promise.all([...registrations.values()].map((one) => actionsOf(one, context)))
    const providerOf = new Map<string, string>()
    const offered: ResolvedAction[] = []
    for (const action of yielded.flatMap((actions) => actions ?? [])) {
      const { id, provider = '' } = action
      const first = providerOf.get(id)
      if (first !== undefined) {
        capture(ports, new DuplicateActionError(id, first, provider), { actionId: id })
        continue
      }
      providerOf.set(id, provider)
      try {
        const eligibility = menuEligibility(action, context, restrict, Boolean(ports.auth))
        if (eligibility) offered.push({ action, eligibility })
      } catch (error) {
        capture(ports, error, { actionId: id, stage: 'eligible' })
      }
    }
    return offered
  }

  const lookUp: ActionRegistry['lookUp'] = async (id, context = createActionContext()) => {
    const promising = declaring(id)
    let anyFailed = false
    for (const registration of promising.length > 0 ? promising : [...registrations.values()]) {
      const actions = await actionsOf(registration, context, { actionId: id })
      const found = actions?.find((action) => action.id === id)
      if (found) return found
      anyFailed ||= actions === undefined
    }
    return anyFailed ? 'lookup_failed' : 'not_registered'
  }

  return {
    register,
    resolve,
    lookUp,
    providers: () => [...registrations.keys()],
    async get(id, context) {
      const found = await lookUp(id, context)
      return typeof found === 'string' ? null : found
    },
    subscribe,
  }
}
