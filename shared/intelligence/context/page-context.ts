import type { ServerRecord } from '../turn/state'

/** How much of the page the agent may see in a turn. */
export interface PageContextRule {
  readonly mode: 'own' | (string & {})
  /** Takes the place of the list that the mode stands for. */
  readonly withheld?: readonly string[]
  /** The surface that the rule is about. */
  readonly surface?: string
}

export const PAGE_OFF_WITHHELD = ['route_brief', 'surface_chain', 'window_forms', 'surface_closed'] as const
export const OWN_CONVERSATION_WITHHELD = [...PAGE_OFF_WITHHELD, 'conversation'] as const

export const WORKING_DOCUMENT_CONTEXT_KEY = 'working_document'
export const CONVERSATION_DOCUMENT_CONTEXT_KEYS = [WORKING_DOCUMENT_CONTEXT_KEY, 'user_scratchpad'] as const
/** The beginning of an attached scratchpad's id follows. */
export const CONVERSATION_SCRATCHPAD_PREFIX = 'user_scratchpad_'

export const PERSON_CONTEXT_VALUES = ['user', 'client', 'organization', 'project', 'task', 'active_scopes'] as const

const NEVER_THE_PAGE: ReadonlySet<string> = new Set([...PERSON_CONTEXT_VALUES, ...CONVERSATION_DOCUMENT_CONTEXT_KEYS])

/** What belongs to the person or to the conversation, and so stays whatever a rule says about the page. */
export const neverThePage = (key: string): boolean =>
  NEVER_THE_PAGE.has(key) || key.startsWith(CONVERSATION_SCRATCHPAD_PREFIX)

export function pageContextWithheldKeys({ mode, withheld }: PageContextRule): ReadonlySet<string> {
  const keys = withheld ?? (mode === 'own' ? OWN_CONVERSATION_WITHHELD : PAGE_OFF_WITHHELD)
  return new Set(keys.filter((key) => !neverThePage(key)))
}

export interface ContextItemFacts {
  readonly origin?: string
  readonly surfaceKey?: string
  /** A surface of the page has declared the item. */
  readonly surfaceDeclared?: boolean
}

export function pageContextWithholds(
  rule: PageContextRule | null | undefined,
  key: string,
  { origin, surfaceKey, surfaceDeclared = false }: ContextItemFacts = {},
): boolean {
  if (!rule || neverThePage(key)) return false
  if (origin === 'surroundings' || pageContextWithheldKeys(rule).has(key)) return true
  if (rule.surface && surfaceKey !== rule.surface) return false
  return surfaceDeclared && surfaceKey !== undefined && surfaceKey !== '_default'
}

interface PageLocation {
  readonly pathname: string
  readonly search: string
  readonly title: string
}

interface RouteBrief {
  readonly url: string | null
  readonly title: string | null
  readonly route_kind: string
}

/** The first that a path begins with. */
const ROUTE_KINDS = [
  ['/chat', 'chat'],
  ['/intelligence/agents', 'agents'],
  ['/agent', 'agents'],
  ['/tasks', 'tasks'],
  ['/projects', 'projects'],
  ['/notes', 'notes'],
  ['/code', 'code'],
] as const

function routeKindOf(path: string): string {
  if (path === '' || path === '/') return 'home'
  return ROUTE_KINDS.find(([beginning]) => path.startsWith(beginning))?.[1] ?? 'other'
}

/** Tells the agent where the person is. An engineered page gives neither its title nor its query. */
export function routeBriefOf(
  location: PageLocation | null | undefined,
  { engineered = false, kind }: { readonly engineered?: boolean; readonly kind?: string } = {},
): RouteBrief {
  if (!location) return { url: null, title: null, route_kind: 'server' }
  const { pathname, search, title } = location
  return {
    url: engineered ? pathname : pathname + search,
    title: engineered ? null : title || null,
    route_kind: kind ?? routeKindOf(pathname),
  }
}

/** The person's clock and language. */
export function clientContextValue(surface: unknown, now: Date = new Date()): ServerRecord {
  const { timeZone } = Intl.DateTimeFormat().resolvedOptions()
  const { language } = (globalThis as { navigator?: { readonly language?: string } }).navigator ?? {}
  return { surface, now: now.toISOString(), timezone: timeZone || 'UTC', locale: language || 'en-US' }
}
