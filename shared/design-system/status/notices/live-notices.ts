// Not loaded lazily: a danger notice must raise the error count at once, or a slow press that posted it
// would read the old count and tell the failure a second time.
import { createListeners } from '@quendal/kit/listeners'
import { toast } from '@quendal/kit/notify'
import type { FixReference } from './fix-registry'
import { NOTICE_STACK_LIMITS, noticeFingerprint } from './lists'
import { resolveFix } from './resolve-fix'
import { afterTime, afterTimeInFront } from './time-in-front'

export type NoticeTone = 'info' | 'success' | 'warning' | 'danger'

export interface NoticeAction {
  readonly label: string
  run(): unknown
}

export interface DesignNotice {
  readonly tone: NoticeTone
  readonly title: string
  readonly line?: string
  readonly action?: NoticeAction
  /** The other answer that the notice offers, such as "Use newer". */
  readonly cancel?: NoticeAction
  /** The person has closed it, which ends what it tells of. */
  readonly onClose?: () => void
  /** The way through, when there is no `action`. */
  readonly fix?: FixReference
  /** A new notice replaces every live one with its key. */
  readonly key?: string
  /** Without a time limit. */
  readonly stays?: boolean
  /** The error state that a card hands to the page's error actions. */
  readonly state?: string
}

export interface LiveNotice extends DesignNotice {
  readonly id: number
  /** When it was posted. */
  readonly at: number
  /** The fix that became its action. */
  readonly fixToken?: string
}

const TOAST_LEVELS = { info: 'info', success: 'success', warning: 'warning', danger: 'error' } as const
/** Time enough to read a notice and reach its button. */
const WAY_THROUGH_MIN_MS = 8000

let notices: readonly LiveNotice[] = []
let lastId = 0
/** Above zero while this module is calling the toast: a host that posts notices would otherwise never end. */
let forwardingDepth = 0
const { subscribe, tell } = createListeners('[design-system] a reader of notices threw')
/** What ends the wait for each notice's time to be over. */
const expiries = new Map<number, () => void>()

/** Oldest first; the same list until it changes. */
export const liveNotices = (): readonly LiveNotice[] => notices

export const subscribeNotices = subscribe

/** Posts a notice and answers its id. */
export function showNotice(posted: DesignNotice): number {
  if (forwardingDepth > 0) return notices.at(-1)?.id ?? 0

  const duration = timeLimitOf(posted)
  const notice = addNotice({ ...posted, ...wayThrough(posted) }, duration)
  const { tone, title, line, action } = notice
  forward(() =>
    toast[TOAST_LEVELS[tone]](title, {
      id: toastIdOf(notice),
      ...(line && { description: line }),
      ...(action && { action: { label: action.label, onClick: () => action.run() } }),
      duration,
    }),
  )
  return notice.id
}

/** Shows what the toast was asked to tell, for the page's host, and answers its id there. The toast is not told again. */
export function showToastNotice(posted: DesignNotice, durationMs: number): string | undefined {
  // It came from `showNotice`, and stands in the list already.
  if (forwardingDepth > 0) return undefined
  return toastIdOf(addNotice({ ...posted, stays: durationMs === Number.POSITIVE_INFINITY }, durationMs))
}

/** Takes away the notice that the toast knows by that id; without one, all. */
export function dismissToastNotice(toastId?: string): void {
  takeAway((notice) => toastId === undefined || toastIdOf(notice) === toastId)
}

function addNotice(posted: Omit<LiveNotice, 'id' | 'at'>, durationMs: number): LiveNotice {
  const notice: LiveNotice = { ...posted, id: ++lastId, at: Date.now() }
  if (notice.key) takeAway(({ key }) => key === notice.key)
  if (!notice.stays) {
    // Only itself: an equal notice posted later has its own time.
    const expire = () => takeAway(({ id }) => id === notice.id)
    const isFailure = notice.tone === 'warning' || notice.tone === 'danger'
    expiries.set(notice.id, isFailure ? afterTimeInFront(durationMs, expire) : afterTime(durationMs, expire))
  }
  setNotices([...notices, notice])
  return notice
}

/** Takes the notice away, and with it all that read the same. */
export function dismissNotice(id: number): void {
  const notice = notices.find((each) => each.id === id)
  if (!notice) return
  const look = lookOf(notice)
  takeAway((each) => each.key === notice.key && lookOf(each) === look)
}

const lookOf = ({ tone, title, line }: LiveNotice) => noticeFingerprint(tone, title, line)

const toastIdOf = ({ key, id }: LiveNotice) => key || `design-notice-${id}`

function wayThrough({ action, fix }: DesignNotice): Pick<LiveNotice, 'action' | 'fixToken'> | undefined {
  try {
    const resolved = action ? null : resolveFix(fix)
    return resolved ? { action: { label: resolved.label, run: resolved.run }, fixToken: resolved.token } : undefined
  } catch (error) {
    console.error("notices: a notice's fix could not load, so it shows without its button", error)
    return undefined
  }
}

function timeLimitOf({ tone, stays, action, fix }: DesignNotice): number {
  if (stays) return Number.POSITIVE_INFINITY
  const byTone = tone === 'warning' || tone === 'danger' ? NOTICE_STACK_LIMITS.errorMs : NOTICE_STACK_LIMITS.infoMs
  return action || fix ? Math.max(byTone, WAY_THROUGH_MIN_MS) : byTone
}

function takeAway(goes: (notice: LiveNotice) => boolean): void {
  const gone = notices.filter(goes)
  if (gone.length === 0) return
  setNotices(notices.filter((notice) => !gone.includes(notice)))
  for (const notice of gone) {
    expiries.get(notice.id)?.()
    expiries.delete(notice.id)
    forward(() => toast.dismiss(toastIdOf(notice)))
  }
}

function setNotices(next: readonly LiveNotice[]): void {
  notices = next
  tell()
}

function forward(call: () => unknown): void {
  forwardingDepth += 1
  try {
    call()
  } finally {
    forwardingDepth -= 1
  }
}
