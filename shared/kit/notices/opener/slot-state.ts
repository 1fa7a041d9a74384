import { type GlobalSlotKey, globalSlot } from '../../values/global-slot'

export interface OpenerHost<Request, Answer> {
  /** The host calls `settle` once with the answer; later calls have no effect. */
  show(request: Request, settle: (answer: Answer) => void): void
}

export interface Entry<Request, Answer> {
  readonly request: Request
  readonly dedupeKey: string | undefined
  settled: boolean
  readonly settle: (answer: Answer) => void
}

export interface SlotState<Request, Answer> {
  host: OpenerHost<Request, Answer> | undefined
  /** Opened while there was no host, oldest first. */
  queue: Entry<Request, Answer>[]
  readonly inFlight: Map<string, { readonly entry: Entry<Request, Answer>; readonly promise: Promise<Answer> }>
  warnTimer: ReturnType<typeof setTimeout> | undefined
  /** Whether the warning was given since the last registration. */
  warned: boolean
  /** When a lazily mounted host was first told that it is wanted. */
  hostToldAt: number | undefined
  readonly wanted: Set<() => void>
}

export const firstState = <Request, Answer>(): SlotState<Request, Answer> => ({
  host: undefined,
  queue: [],
  inFlight: new Map(),
  warnTimer: undefined,
  warned: false,
  hostToldAt: undefined,
  wanted: new Set(),
})

export const slotState = <Request, Answer>(slot: GlobalSlotKey) => globalSlot(slot, firstState<Request, Answer>)
