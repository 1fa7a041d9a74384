import { SCOPE_ENTRIES } from '../scope/entries'

/**
 * What stored code may not do. The platform's save trigger and the agent service hold copies that must equal this one
 * byte for byte, so every list is in the plain order of its characters.
 */
export const SOURCE_GATE_LISTS = {
  _comment: [
    'What components that are stored in the database may import, and what they may not name, call or read.',
    'They run inside the signed-in page. The page, the save trigger and the agent service hold the same lists.',
  ],
  allowedImports: SCOPE_ENTRIES.map(({ path }) => path).toSorted(),
  bannedGlobals: [
    'EventSource',
    'WebSocket',
    'XMLHttpRequest',
    'fetch',
    'importScripts',
    'localStorage',
    'sessionStorage',
  ],
  bannedCallables: ['Function', 'eval'],
  bannedMemberAccess: [
    'EventSource',
    'Function',
    'WebSocket',
    'XMLHttpRequest',
    'cookie',
    'eval',
    'fetch',
    'importScripts',
    'sendBeacon',
  ],
  bannedMemberCalls: ['constructor'],
  bannedComputedAccess: ['globalThis', 'self', 'window'],
  bannedSyntax: ['dynamicImport'],
  bannedWindowCalls: ['alert', 'confirm', 'open', 'print', 'prompt'],
  bannedBareCalls: ['alert', 'confirm', 'prompt'],
  bannedReflection: ['Reflect'],
  bannedStringTimers: ['setInterval', 'setTimeout'],
} as const satisfies Readonly<Record<string, readonly string[]>>

/** What would reach the person's session or the network. The rest only does nothing in a page. */
export const SECURITY_NAMES: readonly string[] = [
  ...SOURCE_GATE_LISTS.bannedGlobals,
  ...SOURCE_GATE_LISTS.bannedCallables,
  ...SOURCE_GATE_LISTS.bannedMemberAccess,
  ...SOURCE_GATE_LISTS.bannedMemberCalls,
  ...SOURCE_GATE_LISTS.bannedComputedAccess,
  ...SOURCE_GATE_LISTS.bannedReflection,
  ...SOURCE_GATE_LISTS.bannedStringTimers,
]
