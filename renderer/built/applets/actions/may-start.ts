import { type ActionCaller, type AppletRefusal, appletRefusal } from '@quendal/applets/contract'
import type { FlatSurfaceAction } from '@quendal/kit/actions'

const CALLERS: Readonly<Record<ActionCaller, string>> = {
  person: 'a person',
  agent: 'an agent',
  applet: 'an applet',
  page: 'a page by itself',
}

const inWords = (caller: string) => new Map<string, string>(Object.entries(CALLERS)).get(caller) ?? caller

export const quotedLabel = ({ label, name }: Pick<FlatSurfaceAction, 'label' | 'name'>) => `"${label || name}"`

/** Why this caller may not start the action; nothing when it may. */
export function callerRefusal(action: FlatSurfaceAction, by: ActionCaller): AppletRefusal | undefined {
  const { name, triggeredBy, policy } = action
  const called = `${quotedLabel(action)} (${name})`
  const allowed = triggeredBy ?? []
  if (!allowed.includes(by)) {
    const list = allowed.map(inWords).join(', ') || 'no one'
    return appletRefusal('caller_not_allowed', `${called} can't be started by ${inWords(by)}; it allows ${list}.`)
  }
  if (policy !== 'manual' || by === 'person') return undefined
  return appletRefusal('manual_only', `${called} runs only when a person starts it.`)
}
