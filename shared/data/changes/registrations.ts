// Which views show which records, and the rest of the listener's page-wide state. It stands apart from the
// listener, so that a list can register without loading that.
import { globalSlot } from '@quendal/kit/global-slot'
import { listen, tellEach } from '@quendal/kit/listeners'
import type { ChangeReceipt, ReceiptScope } from './receipts/receipt'

/** An agent run of this page, a write that the page made itself, or a change notice. */
export type ReceiptSource = 'own-run' | 'page-write' | 'elsewhere'

export interface ReReadRegistration {
  readonly recordType: string
  /** When given, only receipts of this scope match. */
  readonly scope?: ReceiptScope
  reread(receipt: ChangeReceipt): unknown
  rereadAll?(): unknown
  /** True while the person edits that record in the view. The view calls `editEnded` afterwards. */
  editing?(receipt: ChangeReceipt): boolean | undefined
}

export interface HeldChange {
  readonly receipt: ChangeReceipt
  readonly registration: ReReadRegistration
}

export interface ChangeMark {
  readonly receipt: ChangeReceipt
  readonly at: number
}

/** An effect is prepared before the re-reads start, and then told whether they succeeded. */
export interface ChangeEffectHandle {
  landed(): void
  cancel(): void
}

type MaybePromise<Result> = Result | Promise<Result>

/** Returns nothing to leave the change to the generic effect. */
export type ChangeEffect = (
  receipt: ChangeReceipt,
  source: ReceiptSource,
) => MaybePromise<ChangeEffectHandle | null | undefined>

/** Returns true when it has told the person to refresh. */
export type ChangeFallback = (
  receipt: ChangeReceipt,
  source: ReceiptSource,
  run: { readonly startedHere: boolean },
) => MaybePromise<boolean | undefined>

export type ReReadListener = (receipt: ChangeReceipt, source: ReceiptSource) => void

export interface ChangeListenerState {
  readonly registrations: Set<ReReadRegistration>
  readonly registrationListeners: Set<() => void>
  /** The dedupe keys of the receipts that were handled. */
  readonly seen: Set<string>
  held: readonly HeldChange[]
  readonly heldListeners: Set<() => void>
  /** What a bulk change did not read again in a view that was being edited, by record id. */
  readonly skipped: WeakMap<ReReadRegistration, Map<string, ChangeReceipt>>
  marks: readonly ChangeMark[]
  readonly markListeners: Set<() => void>
  effect: ChangeEffect | null
  fallback: ChangeFallback | null
  readonly fallbackUses: Map<string, number>
  readonly rereadListeners: Set<ReReadListener>
  /** The listener's way in, for the effect: the listener loads the effect, so the effect cannot import it. */
  receive: ((receipt: ChangeReceipt) => Promise<unknown>) | null
}

const emptyState = (): ChangeListenerState => ({
  registrations: new Set(),
  registrationListeners: new Set(),
  seen: new Set(),
  held: [],
  heldListeners: new Set(),
  skipped: new WeakMap(),
  marks: [],
  markListeners: new Set(),
  effect: null,
  fallback: null,
  fallbackUses: new Map(),
  rereadListeners: new Set(),
  receive: null,
})

let completed: ChangeListenerState | undefined

export function listenerState(): ChangeListenerState {
  const state = globalSlot('quendal.surfaces.listener', emptyState)
  // An older copy of this module may have made it with fewer members.
  if (state !== completed) completed = Object.assign(state, { ...emptyState(), ...state })
  return state
}

/** Tells those who follow one part of the state that it has changed. */
export const tellChanged = (listeners: Set<() => void>, what: string, stands: string) =>
  tellEach(listeners, `[change-listener] a listener for ${what} threw; ${stands}`, (listener) => listener())

const tellRegistrations = () =>
  tellChanged(listenerState().registrationListeners, 'registrations', 'the registration itself stands')

export function setHeld(held: readonly HeldChange[]): void {
  const state = listenerState()
  if (held.length === state.held.length && held.every((entry, index) => entry === state.held[index])) return
  state.held = held
  tellChanged(state.heldListeners, 'held changes', 'the changes still wait for the edit to end')
}

/** Returns the function that unregisters the view and drops the changes held for it. */
export function registerReRead(registration: ReReadRegistration): () => void {
  const state = listenerState()
  state.registrations.add(registration)
  tellRegistrations()
  return () => {
    state.registrations.delete(registration)
    state.skipped.delete(registration)
    tellRegistrations()
    setHeld(state.held.filter((entry) => entry.registration !== registration))
  }
}

export const subscribeRegistrations = (listener: () => void) => listen(listenerState().registrationListeners, listener)

/** Of any scope, in the order of their registration. */
export const registrationsFor = (recordType: string) =>
  [...listenerState().registrations].filter((registration) => registration.recordType === recordType)

export const recordTypes = () => [...new Set([...listenerState().registrations].map(({ recordType }) => recordType))]

export const registeredFor = (recordType: string) => registrationsFor(recordType).length > 0

export const reReadsFor = ({ record_type, scope: own }: ChangeReceipt) =>
  registrationsFor(record_type).filter(({ scope }) => !scope || (scope.kind === own.kind && scope.id === own.id))

/** A view that cannot say counts as not being edited: it is read again rather than left behind. */
export function isEditing(registration: ReReadRegistration, receipt: ChangeReceipt): boolean {
  try {
    return registration.editing?.(receipt) === true
  } catch (failure) {
    console.error(`change-listener: a view of ${registration.recordType} could not say whether it is edited`, failure)
    return false
  }
}
