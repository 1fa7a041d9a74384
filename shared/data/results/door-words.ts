/*
 * Rewrites the set phrases in which a refusal names a function of the store. The whole phrases are
 * replaced before the bare name, because once the name had become "that", they would no longer
 * match.
 */
import { escapeRegExp } from '@quendal/kit/format'

const WITHOUT_ORGANIZATION =
  /^custom: .*? was called without an organization, and the store is keyed \(organization_id, id\)\./s

function doorPattern(where: string): string {
  // `custom.recordRead` gives two labels, with and without its schema. An empty label must stay
  // out, since it would match at every position.
  const labels = new Set([where, where.replace(/^custom\./, '')].filter((label) => /^[\w.]+$/.test(label)))
  // Labels are escaped, so the dot in `a.b` matches nothing but a dot.
  return `(?:${[String.raw`custom\.[a-z0-9_]+`, ...[...labels].map(escapeRegExp)].join('|')})`
}

/** A refusal's words without the names of doors, which mean nothing to a person. */
export function plainDoorWords(words: string, where: string): string {
  const door = doorPattern(where)
  const every = (pattern: string) => new RegExp(pattern, 'g')
  return words
    .replace(
      every(String.raw`, so ${door} has nothing to do there( until an owner restores it)?\.`),
      ', so there is nothing for you to do there$1.',
    )
    .replace(every(String.raw`, so ${door} has nothing to show you\.`), ', so there is nothing to show you.')
    .replace(every(String.raw`, so ${door} may not write to it\.`), ', so you cannot change it.')
    .replace(every(`, and ${door} needs `), ', and changing it needs ')
    .replace(every(String.raw`, so ${door} is not taking writes\.`), ', so it is not taking changes.')
    .replace(WITHOUT_ORGANIZATION, 'Say which organization you are working in.')
    .replace(every(String.raw`\b${door} needs `), 'That needs ')
    .replace(every(String.raw`\b${door}\b`), 'that')
}
