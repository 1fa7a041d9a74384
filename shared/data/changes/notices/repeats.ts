// A notice may come twice: through two subscriptions, or on both an organization's and a person's channel.
import { capAt, rememberKey } from '../../remember'
import { type ChangeNotice, scopeIdOf } from './notice'
import { noticeState } from './state'

export const MIRROR_WINDOW_MS = 5000

/** A notice without id and time has no key, because nothing tells it from the next one. */
function keyOf(notice: ChangeNotice): string | undefined {
  if (notice.id) return notice.id
  return (notice.at ?? '') === '' ? undefined : `${scopeIdOf(notice)}:${notice.entity_type}:${notice.at}`
}

/**
 * Whether the same change was told on the other channel, the organization's or the person's. Each notice cancels at
 * most one there.
 */
function isMirror({ entity_type, op, op_id, ids = [], organization_id }: ChangeNotice): boolean {
  const { said } = noticeState()
  const change = [entity_type, op, op_id, ids.toSorted().join(',')].join('|')
  const [ours, theirs] = organization_id ? [`org|${change}`, `person|${change}`] : [`person|${change}`, `org|${change}`]
  const now = Date.now()
  const recent = (key: string) => (said.get(key) ?? []).filter((at) => now - at < MIRROR_WINDOW_MS)

  const [mirrored, ...rest] = recent(theirs)
  if (mirrored === undefined) capAt(said.set(ours, [...recent(ours), now]))
  else if (rest.length > 0) said.set(theirs, rest)
  else said.delete(theirs)
  return mirrored !== undefined
}

/** Notes the notice, and returns whether its change was told before. */
export function isRepeat(notice: ChangeNotice): boolean {
  const { notices } = noticeState()
  const key = keyOf(notice)
  if (key !== undefined) {
    if (notices.has(key)) return true
    rememberKey(notices, key)
  }
  return isMirror(notice)
}
