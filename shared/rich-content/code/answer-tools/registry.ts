// Rows for the menus of whole answers and of pieces of them. A host may add rows of its own.
import { DuplicateActionError } from '@quendal/kit/actions'
import { globalSlot } from '@quendal/kit/global-slot'
import { listen, tellEach } from '@quendal/kit/listeners'
import type { MenuItem } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { readHostCapability } from '../../host/store'

declare module '@quendal/rich-content/store' {
  interface HostCapabilities {
    /** Registers the host's own rows. It runs once in a page, before the first look at the registry. */
    ensureRichDocumentRegistrations(): void
  }
}

export interface RichDocumentActionContext {
  readonly content: string
  readonly source: { readonly type: string }
  readonly metadata: Readonly<Record<string, unknown>>
  dispatch(action: unknown): unknown
  getState(): unknown
  readonly organizationId: string | null
  readonly isAuthenticated: boolean
  readonly isAdmin: boolean
  readonly isCreator: boolean
  readonly surfaceKey: string | null
  onClose(): void
  instanceKey(id: string): string
  readonly sourceAdapter: { instanceKeyPrefix(): string }
}

export interface RichDocumentAction {
  readonly id: string
  readonly label: string | ((context: RichDocumentActionContext) => string)
  readonly icon?: MenuItem['icon']
  readonly iconColor?: string
  readonly category: string
  readonly supportedSources: readonly string[]
  readonly renderSlot: string
  /** From the lowest; 0 when absent. */
  readonly order?: number
  readonly requiresAuth?: boolean
  visible?(context: RichDocumentActionContext): boolean
  run(context: RichDocumentActionContext): unknown
}

/**
 * Holds the actions by id and the functions to tell when one is added. A Map keeps the order of
 * insertion, which listRichDocumentActions passes on and which decides ties when the menu sorts.
 */
const registry = () =>
  globalSlot('quendal.rich-document.actions', () => ({
    actions: new Map<string, RichDocumentAction>(),
    listeners: new Set<() => void>(),
  }))

/**
 * Maps an owner to the ids it has claimed through registerOwnedRichDocumentAction; the plain
 * registration leaves no trace here.
 */
const ownIds = () => globalSlot('quendal.rich-document.own-action-ids', () => new Map<string, Set<string>>())

const ensured = () => globalSlot('quendal.rich-content.rich-document.registrations-ensured', () => ({ done: false }))

function ensureHostRegistrations(): void {
  const ensure = readHostCapability('ensureRichDocumentRegistrations')
  // While the capability is missing the flag stays false, so a host that supplies it later is
  // still asked.
  if (ensured().done || !ensure) return
  // Set before the call, because the host's function may itself look up an action, and that would
  // come back here without end.
  ensured().done = true
  ensure()
}

export function registerRichDocumentAction(action: RichDocumentAction): void {
  const { actions, listeners } = registry()
  // Throws before anything is changed or told, so the first row with an id stays.
  if (actions.has(action.id)) throw new DuplicateActionError(action.id, 'rich-document', 'rich-document')
  actions.set(action.id, action)
  // Told after the action is in the map, so a listener that lists the rows finds it there.
  tellEach(listeners, '[rich-content] a listener of the rows for answers threw', (listener) => listener())
}

/** Leaves a row of somebody else as it is, and answers whether it registered. */
export function registerOwnedRichDocumentAction(action: RichDocumentAction, owner = 'host'): boolean {
  const own = ownIds().get(owner) ?? new Set()
  // An id taken by another owner, or by the plain registration, answers false: once "host" has
  // code-block-broken, "another" gets false and the row stays as it was.
  if (registry().actions.has(action.id) && !own.has(action.id)) return false
  ownIds().set(owner, own.add(action.id))
  registerRichDocumentAction(action)
  return true
}

export function getRichDocumentAction(id: string): RichDocumentAction | undefined {
  ensureHostRegistrations()
  return registry().actions.get(id)
}

export function listRichDocumentActions(): RichDocumentAction[] {
  ensureHostRegistrations()
  // A fresh array, so a caller may sort or filter it without touching the registry.
  return [...registry().actions.values()]
}

export const listenRichDocumentActions = (listener: () => void): (() => void) => listen(registry().listeners, listener)
