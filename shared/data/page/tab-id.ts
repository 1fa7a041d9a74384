import { globalSlot } from '@quendal/kit/global-slot'
import { OP_ID_HEADER } from '../rest/headers'

const TAB_ID = 'quendal.auth.tab-id'

/** Gives this page its id, once. */
export const ensureTabId = () => globalSlot<string>(TAB_ID, () => crypto.randomUUID())

/** The op id of this page's writes that have none of their own; null until the page has connected. */
export function tabOpId(): string | null {
  const id: unknown = Reflect.get(globalThis, Symbol.for(TAB_ID))
  return typeof id === 'string' && id !== '' ? `tab:${id}` : null
}

/** Signs whatever may write, so that the page knows its own changes when they come back as notices. */
export function signingWrites(send: typeof fetch): typeof fetch {
  return (input, init) => {
    const opId = tabOpId()
    const headers = new Headers(init?.headers)
    const isRead = ['GET', 'HEAD'].includes(init?.method ?? 'GET')
    if (!opId || isRead || headers.has(OP_ID_HEADER)) return send(input, init)
    return send(input, { ...init, headers: { ...Object.fromEntries(headers), [OP_ID_HEADER]: opId } })
  }
}
