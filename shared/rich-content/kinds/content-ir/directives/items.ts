/*
 * Makes the words that show a directive and its items: a heading from class and noun, then a
 * title, a description and a few short facts for an item. What is known of a kind comes from the
 * lookup the caller passes in, and there is a fallback when it knows nothing. Item members may
 * hold anything, so they are checked and trimmed before use.
 */
import { humanizeLabel, isUuid } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import type { DirectiveItem } from './decode'
import { actionLabelOf, type DirectiveClass } from './grammar'

export type KindLookup = (
  slug: string,
) =>
  | { readonly label?: string | null; readonly family?: string | null; readonly titleColumn?: string | null }
  | null
  | undefined

/**
 * An empty label counts as missing, and the raw slug is the last resort should the humanized form
 * be empty too.
 */
export const kindNoun = (slug: string, lookup: KindLookup): string => lookup(slug)?.label || humanizeLabel(slug) || slug

export const kindFamily = (slug: string, lookup: KindLookup): string => lookup(slug)?.family ?? ''

export const kindTitleColumn = (slug: string, lookup: KindLookup): string | null => lookup(slug)?.titleColumn ?? null

export function directiveHeading(directiveClass: DirectiveClass, slug: string, lookup: KindLookup) {
  const noun = kindNoun(slug, lookup)
  const action = actionLabelOf(directiveClass)
  return { noun, family: kindFamily(slug, lookup), action, title: `${action} ${noun}` }
}

/**
 * The order is the preference: an item with both a label and a slug goes by its label. An item
 * with only a summary shows it as title and as description.
 */
const TITLE_KEYS = ['name', 'title', 'label', 'heading', 'slug', 'key', 'question', 'summary']
const DESCRIPTION_KEYS = ['description', 'about', 'summary', 'doc']

// biome-ignore format: a list of names reads better in rows
const NO_FACTS = new Set([
  KIND_KEY, ...TITLE_KEYS, 'id', 'description', 'about', 'notes', 'content', 'text', 'body', 'organization_id',
  'user_id', 'created_by', 'resource_type',
])

const FACT_LABELS: Readonly<Record<string, string>> = {
  variable_definitions: 'variables',
  context_policies: 'context',
  custom_tools: 'custom tools',
}

const LONGEST_FACT = 40

/**
 * The kind's own title column is tried first; if it is blank or no text, the common names follow.
 */
export const ownItemTitle = (item: DirectiveItem, titleKey?: string | null): string | undefined =>
  firstText(item, titleKey ? [titleKey, ...TITLE_KEYS] : TITLE_KEYS)

/** Items without a title go by their place in the list. */
export function itemTitle(item: DirectiveItem, titleKey: string | null | undefined, index: number, count: number) {
  return ownItemTitle(item, titleKey) ?? (count > 1 ? `Item ${index + 1} of ${count}` : 'Item')
}

export const itemDescription = (item: DirectiveItem): string | null => firstText(item, DESCRIPTION_KEYS) ?? null

/**
 * Numbers and blank strings are passed over, so the search goes on to the next key instead of
 * ending with an empty text.
 */
function firstText(item: DirectiveItem, keys: readonly string[]): string | undefined {
  for (const key of keys) {
    const value = ownValue(item, key)
    const text = typeof value === 'string' ? value.trim() : ''
    if (text) return text
  }
  return undefined
}

export interface ItemFact {
  readonly key: string
  readonly value: string
  readonly label: string
}

/** The first short details of an item, beside its title and description. */
export function itemFacts(item: DirectiveItem, most = 4): ItemFact[] {
  // Facts keep the member order of the item, and the limit applies after unfit members are gone,
  // so a skipped one takes no place.
  const facts = Object.entries(item).flatMap(([key, member]): ItemFact[] => {
    const value = NO_FACTS.has(key) ? undefined : factOf(member)
    // The value is a string by now, so "0" and "false" pass this test; only undefined and the
    // empty text drop out.
    return value ? [{ key, value, label: ownValue(FACT_LABELS, key) ?? key.replaceAll('_', ' ') }] : []
  })
  return facts.slice(0, most)
}

function factOf(member: unknown): string | undefined {
  // A list is told by its length, and an empty one is no fact.
  if (Array.isArray(member)) return member.length > 0 ? `${member.length}` : undefined
  if (typeof member === 'number' || typeof member === 'boolean') return `${member}`
  const text = typeof member === 'string' ? member.trim() : ''
  // Exactly 40 characters still fit. Null and nested objects arrive here as an empty text, which
  // the caller drops.
  return text.length > LONGEST_FACT || isUuid(text) ? undefined : text
}

/** The value with its kind as the first member; nothing when neither it nor the caller names one. */
export function withKind(
  { [KIND_KEY]: own, ...members }: DirectiveItem,
  fallback?: string | null,
): DirectiveItem | null {
  const kind = typeof own === 'string' && own ? own : fallback
  // The members were split from their own kind above, so spreading them cannot overwrite the
  // chosen one.
  return kind ? { [KIND_KEY]: kind, ...members } : null
}
