/*
 * Reads from a table what a conversation's actions did, and shares the result among all components
 * that show it. The hook follows a ledger held by conversation id: the first follower starts the
 * reading, later ones find its state, and the last one to leave drops it. Rows become receipts on
 * the way, and those without a usable message are left out. When the person changes, each held
 * ledger is emptied and read again.
 */
import { onPersonChange } from '@quendal/auth/custody/person-change'
import { type DirectiveClass, directiveKind } from '@quendal/content-ir/directives'
import { type Db, dbOverHost, listAll, platform } from '@quendal/data'
import { createListeners } from '@quendal/kit/listeners'
import { messageOf } from '@quendal/kit/message-of'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isRecord, stringOrEmpty } from '@quendal/kit/unknown-value'
import { useCallback, useSyncExternalStore } from 'react'
import { annotationsDb, annotationsHasSession } from './annotation-access'

/** What one action of a conversation has done. */
export interface ActionReceipt {
  readonly ledgerKey: string
  readonly directive: string
  readonly message: string
  readonly createdAt: string
  readonly outcome: 'pending' | 'applied'
  readonly thread?: Readonly<Record<string, unknown>>
  readonly resourceKind?: string
  readonly resourceIds?: readonly string[]
  readonly detail?: Readonly<Record<string, unknown>>
}

export interface ConversationReceipts {
  readonly receipts: readonly ActionReceipt[]
  /** They have been read once, or that has failed. */
  readonly loaded: boolean
  /** Reads them again. False when that failed. */
  refresh(): Promise<boolean>
}

const COLUMNS = ['key', 'kind', 'type', 'message', 'receipt', 'created_at'] as const
type LedgerRow = Pick<platform.OrvekActionLedgerRow, (typeof COLUMNS)[number]>

/**
 * For the three operations the type repeats the kind: "create" with "create:task" gives the noun
 * "task", cut off after 7 letters. With other kinds the whole type is the noun. The result is null
 * when the prefix doesn't fit or no directive can be built, and the caller then uses the bare
 * type.
 */
function directiveOfRow(kind: string, type: string): string | null {
  const names = ['create', 'update', 'delete'].includes(kind)
  if (names && !type.startsWith(`${kind}:`)) return null
  const noun = names ? type.slice(kind.length + 1) : type
  return nullIfThrown(() => directiveKind(kind as DirectiveClass, noun))
}

function receiptOfRow(row: LedgerRow): ActionReceipt | undefined {
  const message = stringOrEmpty(row.message).trim()
  // The query drops only null messages; blank ones end here.
  if (!message || row.kind === 'action_door') return undefined
  const raw = isRecord(row.receipt) ? row.receipt : {}
  const type = row.type ?? ''
  const resourceKind = stringOrEmpty(raw.resource_kind)
  // Kind and ids are passed on only together. Ids of [1] leave an empty list after filtering, and
  // then the receipt has neither field.
  const resourceIds = Array.isArray(raw.resource_ids) ? raw.resource_ids.filter((id) => typeof id === 'string') : []
  return {
    ledgerKey: String(row.key),
    directive: directiveOfRow(row.kind ?? '', type) ?? type,
    message,
    createdAt: row.created_at,
    outcome: raw.status === 'pending' ? 'pending' : 'applied',
    ...(isRecord(raw.thread) && { thread: raw.thread }),
    ...(resourceKind && resourceIds.length > 0 && { resourceKind, resourceIds }),
    ...(isRecord(raw.detail) && { detail: raw.detail }),
  }
}

export async function readActionLedger(db: Db, conversationId: string): Promise<ActionReceipt[]> {
  let rows: LedgerRow[]
  try {
    rows = await listAll(
      db,
      platform.orvek_action_ledger,
      (ledger) => ledger.eq('conversation_id', conversationId).not('message', 'is', null),
      { columns: COLUMNS, orderBy: 'created_at' },
    )
  } catch (cause) {
    throw new Error(`Could not load what this conversation's actions did (${messageOf(cause)}).`, { cause })
  }
  // A row without a receipt becomes an empty list and vanishes, while the others keep their order
  // by creation time.
  return rows.flatMap((row) => receiptOfRow(row) ?? [])
}

interface LedgerState {
  readonly receipts: readonly ActionReceipt[]
  readonly loaded: boolean
}

/**
 * One shared object, because useSyncExternalStore compares snapshots by identity; a new one on
 * each read would make it render without end.
 */
const UNREAD: LedgerState = Object.freeze({ receipts: [], loaded: false })

/** One conversation's ledger. All who show it share one reading. */
class ConversationLedger {
  state = UNREAD
  readonly listeners = createListeners('[directive receipts] a listener of the action ledger threw')
  /**
   * Numbers the readings, so that a late one can be recognised; 0 means that none has begun.
   */
  #reads = 0

  constructor(private readonly conversationId: string) {}

  /**
   * An arrow field, so that the hook can hand it out on its own with `this` intact.
   */
  readonly refresh = async (): Promise<boolean> => {
    const read = ++this.#reads
    try {
      // With nobody signed in, an empty ledger counts as a successful reading.
      const receipts = (await annotationsHasSession())
        ? await readActionLedger(dbOverHost(await annotationsDb()), this.conversationId)
        : []
      // Of two overlapping readings only the one begun last may set the state. The earlier one
      // still answers true, but its receipts are dropped.
      if (read === this.#reads) this.#set({ receipts, loaded: true })
      return true
    } catch (failure) {
      console.error('[directive receipts] the action ledger could not be read', failure)
      // Receipts already shown survive a failure, and `loaded` still turns true so that nobody
      // waits on.
      if (read === this.#reads) this.#set({ ...this.state, loaded: true })
      return false
    }
  }

  ensureRead(): void {
    // A failed reading counts as well: a new follower doesn't repeat it, only a refresh does.
    if (this.#reads === 0) void this.refresh()
  }

  /** Another person has taken over the page. */
  forget(): void {
    // Emptied first, so that the former person's receipts go before the new reading ends. The
    // refresh also outdates any reading still under way.
    this.#set(UNREAD)
    void this.refresh()
  }

  #set(state: LedgerState): void {
    this.state = state
    this.listeners.tell()
  }
}

/** The ledgers that somebody shows. */
const ledgers = new Map<string, ConversationLedger>()

onPersonChange(() => {
  for (const ledger of ledgers.values()) ledger.forget()
})

function ledgerOf(conversationId: string): ConversationLedger {
  const ledger = ledgers.get(conversationId) ?? new ConversationLedger(conversationId)
  ledgers.set(conversationId, ledger)
  return ledger
}

function followLedger(conversationId: string, listener: () => void): () => void {
  const ledger = ledgerOf(conversationId)
  const stop = ledger.listeners.subscribe(listener)
  ledger.ensureRead()
  return () => {
    stop()
    // The identity check keeps a second call of this cleanup from removing a newer ledger with the
    // same id.
    if (ledger.listeners.size === 0 && ledgers.get(conversationId) === ledger) ledgers.delete(conversationId)
  }
}

const DONE = Promise.resolve(true)

export function useActionLedgerReceipts(conversationId: string | null): ConversationReceipts {
  const subscribe = useCallback(
    (listener: () => void) => (conversationId ? followLedger(conversationId, listener) : () => {}),
    [conversationId],
  )
  // Nothing is held until the subscription has run, so the first render may get the unread state.
  const read = () => (conversationId && ledgers.get(conversationId)?.state) || UNREAD
  const state = useSyncExternalStore(subscribe, read, () => UNREAD)
  const readAlone = useCallback(
    () => (conversationId ? new ConversationLedger(conversationId).refresh() : DONE),
    [conversationId],
  )
  // The same function for all who show the ledger, so that those who wait for one thing can join their readings.
  const refresh = (conversationId && ledgers.get(conversationId)?.refresh) || readAlone
  return { ...state, refresh }
}
