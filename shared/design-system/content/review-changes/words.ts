/*
 * Turns the raw data of a change into the words people read: labels of kinds, titles, counts and
 * lines about access. Titles and group nouns stay short until two in the same list collide, and
 * then the kind is added, which is why many functions take the whole list as well. mergeGroups
 * cleans the nouns and joins groups before they are worded. All functions are pure and build new
 * values, leaving their input as it was.
 */
import { capitalize } from '@quendal/kit/capitalize'
import { formatCount, pluralNoun } from '@quendal/kit/format'
import { ownValue } from '@quendal/kit/own-value'
import type { ChangeAccess, ChangeGroup, ChangeItem } from './preview'

/**
 * The verb "delete" is worded as archiving. The cast on its intro keeps the type wide, so the
 * entry is not tied to that one text.
 */
export const VERB_WORDS = {
  delete: {
    changes: 'Archived with it',
    commit: 'Archive',
    intro: 'Archive hides it and everything below. Nothing is deleted: Restore brings it all back.' as
      | string
      | undefined,
  },
  restore: { changes: 'Comes back with it', commit: 'Restore', intro: undefined },
  move: { changes: 'Moves with it', commit: 'Move', intro: undefined },
}

/**
 * Has the same fields as an entry above, so a caller can read either in the same way.
 */
export const OTHER_VERB_WORDS = { changes: 'Changes with it', commit: 'Apply', intro: undefined }

export type TypeNoun = (type: string) => string | null | undefined

type Typed = Pick<ChangeItem, 'type' | 'table'>

const spaced = (name: string) => name.replaceAll('_', ' ')

/** What kind of thing it is, in words; nothing when nobody says. */
export function typeLabel({ type, table }: Typed, typeNoun?: TypeNoun): string | undefined {
  const named = type ? typeNoun?.(type) : undefined
  // Uses || so that an empty answer from typeNoun falls through too. "public.kanban_cards" keeps
  // the part after the last dot and becomes "Kanban cards"; with neither type nor table the result
  // is undefined.
  return named || capitalize(spaced(type || table?.split('.').at(-1) || '')) || undefined
}

/** An item's name among others: those of one name say what they are. */
export function itemTitle(item: ChangeItem, among: readonly ChangeItem[], typeNoun?: TypeNoun): string {
  const title = item.title?.trim()
  const label = typeLabel(item, typeNoun)
  if (!title) return label ? `Untitled ${label.toLowerCase()}` : 'Untitled'
  // Compares by identity, so item must be the very object that is in the list; a copy would count
  // as its own twin.
  const hasTwin = among.some((other) => other !== item && other.title?.trim() === title)
  return hasTwin && label ? `${label}: ${title}` : title
}

/** A group's noun among the others. Two of one noun say of which kind they are. */
function kindBesideNoun(group: ChangeGroup, among: readonly ChangeGroup[], typeNoun?: TypeNoun): string {
  const label = typeLabel(group, typeNoun)
  // Nouns must match exactly, case included, and as with items the group itself must come from the
  // list.
  const hasTwin = among.some((other) => other !== group && other.noun === group.noun)
  // A label equal to the noun is left out, as "File (file)" would tell nothing apart.
  return hasTwin && label && label !== group.noun ? ` (${label.toLowerCase()})` : ''
}

export const groupLabel = (group: ChangeGroup, among: readonly ChangeGroup[], typeNoun?: TypeNoun): string =>
  group.noun + kindBesideNoun(group, among, typeNoun)

/** An estimate claims no more than two digits. */
function roundedEstimate(count: number): number {
  // toPrecision gives "1.2e+4" for 12,345, and Number turns that back into 12000.
  return count < 1000 ? count : Number(count.toPrecision(2))
}

const countOf = ({ count, count_is_estimate }: ChangeGroup) =>
  formatCount(count_is_estimate ? roundedEstimate(count) : count)

/** The count beside a group: "3", "about 1,200". */
export const groupCount = (group: ChangeGroup): string => `${group.count_is_estimate ? 'about ' : ''}${countOf(group)}`

/** "3 categories", "About 12,000 folders". */
export function countPhrase(group: ChangeGroup, among: readonly ChangeGroup[], typeNoun?: TypeNoun): string {
  const kind = kindBesideNoun(group, among, typeNoun)
  const noun = group.noun.toLowerCase()
  // A given plural is used only when no kind is added; otherwise, or when it is empty, the plural
  // is derived from the noun.
  const plural = (!kind && group.noun_plural?.toLowerCase()) || pluralNoun(noun)
  return `${group.count_is_estimate ? 'About ' : ''}${countOf(group)} ${group.count === 1 ? noun : plural}${kind}`
}

/** "public.note_items": "Note items". */
function plainNoun(noun: string): string {
  // Trimming comes first, since the pattern looks for the schema at the very start. It removes one
  // lower-case prefix up to its dot.
  const words = spaced(noun.trim().replace(/^[a-z][a-z0-9_]*\./, ''))
    .replace(/\s+/g, ' ')
    .trim()
    .toLowerCase()
  // Underscores must be spaces by now: in "kg_nodes" the underscore counts as a letter of the
  // word, and "kg" would not match.
  return capitalize(words.replace(/\bkg\b/g, 'knowledge graph'))
}

const SAMPLE_LENGTH = 5

/** A move names things as people do, and each of them once. */
export function mergeGroups(groups: readonly ChangeGroup[]): ChangeGroup[] {
  // Keyed by the cleaned noun; a Map keeps insertion order, so a merged group stays where its noun
  // first appeared.
  const merged = new Map<string, ChangeGroup>()
  for (const group of groups) {
    const noun = plainNoun(group.noun)
    const sample = (group.sample ?? []).filter(({ title }) => title)
    const first = merged.get(noun)
    // Later groups add their count and samples, while other fields stay those of the first. One
    // estimate makes the sum an estimate. The sample is cut only on joining, so a group that stays
    // alone keeps all its titled items.
    merged.set(
      noun,
      first
        ? {
            ...first,
            count: first.count + group.count,
            count_is_estimate: first.count_is_estimate || group.count_is_estimate,
            sample: [...(first.sample ?? []), ...sample].slice(0, SAMPLE_LENGTH),
          }
        : { ...group, noun, sample },
    )
  }
  return [...merged.values()]
}

/**
 * Each word completes "can …" in a line about members.
 */
const MEMBER_LEVELS = {
  viewer: 'view',
  commenter: 'comment',
  edit_content: 'edit the content',
  editor: 'edit',
  admin: 'manage',
}

const counted = (count: number, singular: string, plural: string) => `${count} ${count === 1 ? singular : plural}`
const people = (count: number) => counted(count, 'person', 'people')

/** Who will open the items, and who will not any more. */
export function accessLines(access: ChangeAccess | null | undefined): string[] {
  if (!access) return []
  const { lose, gain, stays } = access
  const from = access.from?.several ? 'several organizations' : access.from?.name || 'the old organization'
  const to = access.to?.name || 'the new organization'
  const these = access.roots === 1 ? 'this' : 'these'
  const atLeast = (source: { readonly at_least?: boolean } | null | undefined) => (source?.at_least ? 'at least ' : '')
  // Missing numbers become 0, which drops their lines below.
  const [admins, members, kept] = [gain?.admins ?? 0, gain?.members ?? 0, stays?.people ?? 0]
  const organizations = stays?.organizations ?? []
  // With 4 counted and 2 listed, 2 more are announced; a missing count gives zero or less and no
  // line.
  const more = (stays?.organizations_count ?? 0) - organizations.length
  const [links, containers] = [stays?.links ?? 0, stays?.container_links ?? 0]
  // Looks at own keys only, so an unknown level or an inherited name reads "open".
  const level = ownValue(MEMBER_LEVELS, gain?.member_level) ?? 'open'

  // Parts that don't apply come out as false, null or undefined, and the filter keeps the strings
  // in this order. Being public takes the place of the line about links.
  return [
    lose && lose.count > 0 && `${atLeast(lose)}${people(lose.count)} in ${from} will no longer open ${these}`,
    admins > 0 && `${atLeast(gain)}${counted(admins, 'admin', 'admins')} of ${to} will have full access`,
    members > 0 && `${atLeast(gain)}${counted(members, 'member', 'members')} of ${to} can ${level}`,
    kept > 0 && `Stays shared with ${people(kept)}`,
    ...organizations.map(({ name }) => `Stays shared with ${name || 'an organization'}`),
    more > 0 && `And ${counted(more, 'more organization', 'more organizations')}`,
    stays?.published === 'public'
      ? 'Still public on the web'
      : (stays?.published === 'link' || links > 0) && 'Still open to anyone with the link',
    containers > 0 && `Still linked to ${counted(containers, 'item', 'items')} in ${from}`,
  ].filter((line) => typeof line === 'string')
}
