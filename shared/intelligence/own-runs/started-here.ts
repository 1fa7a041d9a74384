import { globalSlot } from '@quendal/kit/global-slot'
import { nap } from '@quendal/kit/nap'
import { type PageStorage, pageStorage } from '@quendal/kit/page-storage'
import { pageWindow } from '@quendal/kit/page-window'
import { fieldOf, isRecord } from '@quendal/kit/unknown-value'

const KEY = 'orvek.intelligence.started-requests'
const STARTED_HERE_CAP = 200
const WHO_HOLDS_WAIT_MS = 150

/** What is used of a `BroadcastChannel`. */
export interface PageChannel {
  addEventListener(type: 'message', listener: (message: { readonly data: unknown }) => void): void
  postMessage(message: unknown): void
}

interface StartedHere {
  note(requestId: string): void
  has(requestId: string): boolean
  /** The window's id, once it is certain that no other window has the same. */
  tabId(): Promise<string>
}

const newId = (): string => crypto.randomUUID?.() ?? `${Date.now()}-${Math.random()}`

/**
 * The runs that this window has started. The list outlives a reload and ends with the window. A window that was copied
 * from another one inherits its list, notices that, and begins with one of its own.
 */
export function createStartedHere(storage: PageStorage | undefined, channel: PageChannel | undefined): StartedHere {
  let tab = newId()
  let inherited: readonly string[] = []
  /** Runs that this page has started itself. They stay in the list when the inherited ones are dropped. */
  let own: readonly string[] = []

  try {
    const stored: unknown = JSON.parse(storage?.getItem(KEY) ?? 'null')
    if (isRecord(stored) && typeof stored.tab === 'string') {
      tab = stored.tab
      if (Array.isArray(stored.ids)) inherited = stored.ids.filter((id) => typeof id === 'string')
    }
  } catch (failure) {
    const stands = "this page's own runs still count"
    console.error(`intelligence: the tab's started-run list could not be read; ${stands}`, failure)
  }

  function store() {
    try {
      storage?.setItem(KEY, JSON.stringify({ tab, ids: [...inherited, ...own] }))
    } catch (failure) {
      console.error("intelligence: the tab's started-run list could not be kept for a reload", failure)
    }
  }

  async function settleTabId(others: PageChannel): Promise<void> {
    const asked = newId()
    let isHeldElsewhere = false
    others.addEventListener('message', ({ data }) => {
      if (fieldOf(data, 'tab') !== tab) return
      const kind = fieldOf(data, 'kind')
      const question = fieldOf(data, 'asked')
      if (kind === 'who-holds' && question !== asked) others.postMessage({ kind: 'held', tab, asked: question })
      if (kind === 'held' && question === asked) isHeldElsewhere = true
    })
    others.postMessage({ kind: 'who-holds', tab, asked })
    await nap(WHO_HOLDS_WAIT_MS)
    if (!isHeldElsewhere) return
    tab = newId()
    inherited = []
    store()
  }

  const ready = channel ? settleTabId(channel) : Promise.resolve()
  const has = (id: string) => inherited.includes(id) || own.includes(id)
  return {
    note(id) {
      if (has(id)) return
      own = [...own, id].slice(-STARTED_HERE_CAP)
      const room = STARTED_HERE_CAP - own.length
      inherited = room > 0 ? inherited.slice(-room) : []
      store()
    },
    has,
    tabId: () => ready.then(() => tab),
  }
}

const pageList = () =>
  globalSlot('quendal.intelligence.started-here', () =>
    createStartedHere(pageStorage('sessionStorage'), pageWindow() && new BroadcastChannel(KEY)),
  )

export const noteStartedHere = (requestId: string): void => pageList().note(requestId)
export const startedHere = (requestId: string): boolean => pageList().has(requestId)
export const startedHereTabId = (): Promise<string> => pageList().tabId()
