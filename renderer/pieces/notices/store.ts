import { foldNotices, groupNotices } from '@quendal/design-system/notices/lists'
import { createListeners } from '@quendal/kit/listeners'

interface Notice {
  readonly id: string
  /** What it says. Notices with equal keys are drawn as one. */
  readonly key: string | undefined
  readonly dismiss: (() => void) | undefined
}

export interface DrawnGroup {
  readonly count: number
  dismissAll(): void
}

export interface NoticeStackSnapshot {
  /** By the id of the banner that draws the group: its newest. */
  readonly drawn: ReadonlyMap<string, DrawnGroup>
  /** The groups that are left out because there are too many. */
  readonly folded: number
  /** The notices that are not dismissed. */
  readonly total: number
}

export interface NoticeStackStore {
  /** A known notice keeps its place. */
  set(id: string, key?: string, dismiss?: () => void): void
  remove(id: string): void
  subscribe(listener: () => void): () => void
  snapshot(): NoticeStackSnapshot
  /** Draws every group, until the stack is empty again. */
  expand(): void
}

export const EMPTY_STACK: NoticeStackSnapshot = { drawn: new Map(), folded: 0, total: 0 }

const noticeStackKey = ({ id, key }: Pick<Notice, 'id' | 'key'>) => key ?? `id\0${id}`

export function createNoticeStackStore(): NoticeStackStore {
  const notices = new Map<string, Notice>()
  const { subscribe, tell } = createListeners('A stack of notices threw')
  let dismissed = new Set<string>()
  let expanded = false
  let snapshot = EMPTY_STACK

  function dismissAll(members: readonly Notice[]): void {
    for (const member of members) dismissed.add(noticeStackKey(member))
    recompute()
    for (const { dismiss } of members) if (typeof dismiss === 'function') dismiss()
  }

  function recompute(): void {
    const all = [...notices.values()]
    // A dismissed message that was gone may show again when it comes back.
    dismissed = new Set(all.map(noticeStackKey).filter((key) => dismissed.has(key)))
    const live = all.filter((notice) => !dismissed.has(noticeStackKey(notice)))
    const groups = groupNotices(live, ({ key }) => key)
    const { shown, folded } = expanded ? { shown: groups, folded: 0 } : foldNotices(groups)
    const drawn = new Map(
      shown.map(({ item, members, count }) => [item.id, { count, dismissAll: () => dismissAll(members) }]),
    )
    snapshot = { drawn, folded, total: live.length }
    tell()
  }

  return {
    set(id, key, dismiss) {
      const known = notices.get(id)
      if (known && known.key === key && known.dismiss === dismiss) return
      notices.set(id, { id, key, dismiss })
      recompute()
    },
    remove(id) {
      notices.delete(id)
      if (notices.size === 0) expanded = false
      recompute()
    },
    subscribe,
    snapshot: () => snapshot,
    expand() {
      expanded = true
      recompute()
    },
  }
}
