import { custodyStoreOf } from '@quendal/auth/custody/registry'
import { textFieldOf } from '@quendal/kit/unknown-value'
import type { Db } from '../connection/db'
import { safeAuth } from '../connection/read-auth'
import type { WireAnswer } from '../rest/answer'
import type { BackendClient, RestRequest } from '../rest/client'
import { withSignal } from '../rest/requests'
import { questionOf } from './question-of'

interface Waiter {
  settle(answer: WireAnswer): void
  fail(failure: unknown): void
}

interface RequestOut {
  readonly waiters: Set<Waiter>
  /** The request has a controller of its own, so that one caller's abort does not end what others still wait for. */
  readonly controller: AbortController
}

type JoinTable = Map<string, RequestOut>

/** The outer key is what holds the session: one change of session then drops the requests of all its clients. */
const outNow = new WeakMap<object, WeakMap<BackendClient, JoinTable>>()

function joinTableOf(client: BackendClient): JoinTable {
  const holder = custodyStoreOf(client) ?? safeAuth(client) ?? client
  const tables = outNow.get(holder) ?? watch(holder, client)
  const table = tables.get(client) ?? new Map()
  tables.set(client, table)
  return table
}

function watch(holder: object, client: BackendClient): WeakMap<BackendClient, JoinTable> {
  const tables = new WeakMap<BackendClient, JoinTable>()
  outNow.set(holder, tables)
  // Requests in flight still serve those who wait for them, but the next person never joins them.
  safeAuth(client)?.onAuthStateChange?.((event) => {
    if (event !== 'INITIAL_SESSION') outNow.set(holder, new WeakMap())
  })
  return tables
}

/** The answer that the REST client itself gives for an aborted request. */
function abortedAnswer({ reason }: AbortSignal): WireAnswer {
  const name = textFieldOf(reason, 'name') || 'AbortError'
  const error = {
    message: `${name}: ${textFieldOf(reason, 'message') || 'This operation was aborted'}`,
    details: textFieldOf(reason, 'stack'),
    hint: 'Request was aborted (timeout or manual cancellation)',
    code: '',
  }
  return { data: null, error, count: null, status: 0, statusText: '' }
}

async function send(request: RestRequest, signal: AbortSignal | undefined, oneRow: boolean): Promise<WireAnswer> {
  const ready = withSignal(request, signal)
  return await (oneRow ? ready.maybeSingle() : ready)
}

/** Sends a read, unless an identical one is in flight: then it waits for that one's answer. */
export function sentOnce(db: Db, request: RestRequest, signal?: AbortSignal, oneRow = false): Promise<WireAnswer> {
  const question = signal?.aborted ? null : questionOf(db, request, oneRow)
  if (question === null || typeof db.client !== 'object') return send(request, signal, oneRow)

  const table = joinTableOf(db.client)
  const found = table.get(question)
  const out = found ?? { waiters: new Set(), controller: new AbortController() }
  const end = () => {
    if (table.get(question) === out) table.delete(question)
  }
  if (!found) {
    table.set(question, out)
    send(request, out.controller.signal, oneRow).then(
      (answer) => {
        end()
        // Each caller gets rows of its own, which it may change.
        const shared = out.waiters.size > 1
        for (const { settle } of out.waiters)
          settle(shared ? { ...answer, data: structuredClone(answer.data) } : answer)
      },
      (failure) => {
        end()
        for (const { fail } of out.waiters) fail(failure)
      },
    )
  }
  return waitFor(out, end, signal)
}

function waitFor(out: RequestOut, end: () => void, signal: AbortSignal | undefined): Promise<WireAnswer> {
  const { promise, resolve: settle, reject: fail } = Promise.withResolvers<WireAnswer>()
  const waiter = { settle, fail }
  out.waiters.add(waiter)
  if (!signal) return promise
  const leave = () => {
    out.waiters.delete(waiter)
    settle(abortedAnswer(signal))
    if (out.waiters.size > 0) return
    end()
    out.controller.abort(signal.reason)
  }
  signal.addEventListener('abort', leave, { once: true })
  return promise.finally(() => signal.removeEventListener('abort', leave))
}
