import type { DataPort } from '@quendal/data/entity'
import { type AppletChannel, appletRefusal } from '../../contract'

const refusal = appletRefusal('no_frame', 'This part of the Applet is not inside an AppletFrame.')
const refuse = async () => refusal
const reject = () => Promise.reject(refusal.error)
const nothing = async () => undefined

const refuseData = async () =>
  ({
    ok: false,
    error: { code: 'not_supported', message: refusal.error.message, diagnostic: refusal.error.code },
  }) as const

const data: DataPort = {
  sources: refuseData,
  columns: refuseData,
  list: refuseData,
  get: refuseData,
  create: refuseData,
  update: refuseData,
  archive: refuseData,
  restore: refuseData,
  aggregate: refuseData,
  subscribe: () => () => {},
}

/** What parts outside any frame meet: each call says what is missing, and none breaks the page. */
export const detachedChannel: AppletChannel = {
  kind: 'detached',
  appletId: '',
  hostId: 'detached',
  viewer: reject,
  record: reject,
  child: reject,
  kinds: { definition: refuse, component: refuse },
  pages: { definition: refuse },
  data,
  intelligence: {
    describe: refuse,
    run: refuse,
    result: refuse,
    answer: refuse,
    rejoin: refuse,
    continue: refuse,
    hasRequest: refuse,
    turns: refuse,
    stop: refuse,
    listRuns: refuse,
    createSoft: refuse,
  },
  surface: {
    mount: refuse,
    unmount: nothing,
    getValue: nothing,
    setValue: reject,
    listActions: async () => [],
    runAction: refuse,
    completeAction: nothing,
  },
  nav: { go: reject, current: async () => ({ path: [], params: {} }) },
  events: { on: reject, off: nothing },
  reportError() {},
  receive: () => () => {},
  forHost: () => null,
}
