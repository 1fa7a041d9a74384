// What every stack of notices shares: its limits, and how look-alikes are grouped and old ones folded.

export const NOTICE_STACK_LIMITS = { infoMs: 4000, errorMs: 8000, maxVisible: 3, widthRem: 24 } as const

const identities = new WeakMap<object, number>()
let lastIdentity = 0

function partOf(value: unknown): string | number {
  if (value === null || value === undefined || typeof value === 'boolean') return ''
  if (typeof value !== 'object' && typeof value !== 'function') return String(value)
  const identity = identities.get(value) ?? ++lastIdentity
  identities.set(value, identity)
  return identity
}

/** Equal for notices that read the same. A title or line that is an element equals only itself. */
export function noticeFingerprint(tone: unknown, title: unknown, line?: unknown): string {
  return JSON.stringify([tone, title, line].map(partOf))
}

export interface NoticeGroup<Item> {
  /** The newest member. */
  readonly item: Item
  readonly members: readonly Item[]
  readonly count: number
}

/** The items by key, in the order in which each key first occurs. An item without a key stays alone. */
export function groupNotices<Item>(
  items: readonly Item[],
  keyOf: (item: Item) => string | null | undefined,
): NoticeGroup<Item>[] {
  const groups = new Map<string | symbol, { item: Item; members: Item[] }>()
  for (const item of items) {
    const key = keyOf(item) ?? Symbol()
    const members = groups.get(key)?.members ?? []
    members.push(item)
    groups.set(key, { item, members })
  }
  return [...groups.values()].map((group) => ({ ...group, count: group.members.length }))
}

/** The newest items, and how many older ones were left out. */
export function foldNotices<Item>(
  items: readonly Item[],
  maximum: number = NOTICE_STACK_LIMITS.maxVisible,
): { shown: Item[]; folded: number } {
  const folded = Math.max(0, items.length - maximum)
  return { shown: items.slice(folded), folded }
}
