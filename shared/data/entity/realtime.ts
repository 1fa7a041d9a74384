// Which rows of an entity type changed, in batches. However many watch a type in an organization, it is one channel.

import { tellEach } from '@quendal/kit/listeners'
import { isRecord } from '@quendal/kit/unknown-value'
import type { ChangeNotice } from '../changes/notices/notice'
import type { AnyTable } from '../doors/declarations'
import { batchTimer } from '../live/batch-timer'
import { pageChannels } from '../live/channels'
import type { ChannelHandle, LiveChannels } from '../live/port'
import { declareRealtimeChannel } from '../live/registry'
import { getOrMake } from '../remember'
import { projects } from '../tables'
import { ENTITY_LOG } from './log'

export interface EntityListener {
  /** Null when everything is to be read again. */
  rows(ids: string[] | null): void
  /** Every notice, as it comes. */
  notice?(notice: ChangeNotice): void
  lost?(organizationId: string): void
}

export interface EntityRealtime {
  /** Returns the function that ends the subscription. It drops a batch that is still being gathered. */
  subscribe(
    watched: { readonly token: string; readonly organizationIds: readonly string[] },
    listener: EntityListener,
  ): () => void
}

export interface EntityRealtimeOptions {
  /** A batch is told after so long without another notice. */
  readonly batchMs?: number
  /** The longest wait from a batch's first notice. */
  readonly maxWaitMs?: number
  /** Where channels are opened: `manager`, else the host's `managers`, else the page's own. */
  readonly manager?: LiveChannels
  readonly managers?: LiveChannels
}

/** The entity types by the tables that hold their rows. A test compares it with the platform's list. */
export const ENTITY_TABLES: ReadonlyMap<string, AnyTable> = new Map([['project', projects.projects]])

export const sendsLiveUpdates = (token: string) => ENTITY_TABLES.get(token)?.realtime === true

const entityChangesChannel = declareRealtimeChannel({
  namespace: 'entity-changes',
  parts: ['organizationId', 'token'],
  description: 'Which rows of one entity type changed in one organization, never any value.',
})

interface Watcher {
  notice(notice: ChangeNotice): void
  backfill(): void
  lost(organizationId: string): void
}

function batchingWatcher(token: string, listener: EntityListener, batchMs: number, maxWaitMs: number) {
  let ids: Set<string> | null = new Set()
  const timer = batchTimer(tellBatch, batchMs, maxWaitMs)

  function tellBatch() {
    const batch = ids && [...ids]
    timer.cancel()
    ids = new Set()
    listener.rows(batch)
  }

  const watcher: Watcher = {
    notice(notice) {
      if (notice.entity_type && notice.entity_type !== token) return
      const complaint = `${ENTITY_LOG} a reader of ${token} notices threw; the list still re-reads`
      tellEach([listener], complaint, (reader) => reader.notice?.(notice))
      if (Array.isArray(notice.ids) && notice.ids.length > 0) for (const id of notice.ids) ids?.add(id)
      else ids = null
      timer.poke()
    },
    backfill() {
      ids = null
      tellBatch()
    },
    lost: (organizationId) => listener.lost?.(organizationId),
  }
  return { watcher, cancel: timer.cancel }
}

export function createEntityRealtime(options: EntityRealtimeOptions = {}): EntityRealtime {
  const { batchMs = 150, maxWaitMs = 1000, managers = pageChannels, manager = managers } = options
  const channels = new Map<string, { readonly watchers: Set<Watcher>; readonly handle: ChannelHandle }>()

  function openChannel(topic: string, organizationId: string) {
    const watchers = new Set<Watcher>()
    const tell = (what: (watcher: Watcher) => void) =>
      tellEach(
        watchers,
        `${ENTITY_LOG} a reader of ${topic} threw`,
        (watcher) => watchers.has(watcher) && what(watcher),
      )
    const handle = manager.open({
      topic,
      event: 'entity.changed',
      notice: (payload) => tell((watcher) => watcher.notice(isRecord(payload) ? payload : {})),
      backfill: () => tell((watcher) => watcher.backfill()),
      status: (status) => status === 'disconnected' && tell((watcher) => watcher.lost(organizationId)),
    })
    return { watchers, handle }
  }

  function watch(token: string, organizationId: string, watcher: Watcher): () => void {
    const topic = entityChangesChannel.topic({ organizationId, token })
    const { watchers, handle } = getOrMake(channels, topic, () => openChannel(topic, organizationId))
    watchers.add(watcher)
    return () => {
      if (!watchers.delete(watcher) || watchers.size > 0) return
      channels.delete(topic)
      handle.close()
    }
  }

  return {
    subscribe({ token, organizationIds }, listener) {
      if (!sendsLiveUpdates(token)) return () => {}
      const { watcher, cancel } = batchingWatcher(token, listener, batchMs, maxWaitMs)
      const stops = [...new Set(organizationIds)].map((organizationId) => watch(token, organizationId, watcher))
      return () => {
        cancel()
        for (const stop of stops) stop()
      }
    },
  }
}
