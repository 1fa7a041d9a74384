/*
 * Cuts a text into words, citations and cross-references. citationRuns finds the groups in
 * brackets and gives the stretches between them to mentionRuns. Known citations are resolved at
 * once by the state's engine, while cross-references only join a list in the state, because their
 * targets may come later in the text.
 */
import {
  CITATION_GROUP,
  type CiteItem,
  MENTION_START,
  MENTIONED_KEY,
  parseCitationGroup,
} from '../citations/citation-group'
import type { CrossReference, DocumentInline } from './document-tree'
import type { Draft, ParseState } from './parse-state'

const TARGET = String.raw`(?:fig|tbl|sec|eq):[\w-]+`
const GROUPED_TARGET = new RegExp(`^@(${TARGET})$`)
const MENTION = new RegExp(`${MENTION_START}(?:(${TARGET})|(${MENTIONED_KEY})(?: \\[([^[\\]@]+)\\])?)`, 'gu')

function crossReference(target: string, { crossReferences }: ParseState): DocumentInline {
  const reference: Draft<CrossReference> = { type: 'xref', target, label: target, resolved: false }
  // The same object goes into the text and the list, so a label written to it later shows in both.
  crossReferences.push(reference)
  return reference
}

function citation(items: readonly CiteItem[], { references, citations, notify }: ParseState): DocumentInline {
  const keys = items.map(({ key }) => key)
  const unknown = keys.filter((key) => !references.has(key))
  // One unknown key keeps the whole group from the engine. With only the first key known, the
  // label becomes `(constructor; nobody1999?)`.
  if (unknown.length === 0) return citations.resolve(items, false)
  notify({
    code: 'citation-unresolved',
    message: `No reference was found for ${unknown.map((key) => `@${key}`).join(', ')}.`,
    remedy:
      "Add it under `references:` in the settings at the top (id, title, author, issued), or fix the key's spelling.",
  })
  const label = keys.map((key) => (references.has(key) ? key : `${key}?`)).join('; ')
  return { type: 'cite', keys, label: `(${label})`, resolved: false }
}

/** The words between citations in brackets, where a reference may be named too. */
function mentionRuns(text: string, state: ParseState): DocumentInline[] {
  const inlines: DocumentInline[] = []
  let copied = 0
  for (const match of text.matchAll(MENTION)) {
    const [whole, target, key = '', locator] = match
    // An unknown name outside brackets stays in the words without a notice. As `copied` doesn't
    // move, the next slice takes it along.
    if (target === undefined && !state.references.has(key)) continue
    inlines.push(
      { type: 'text', value: text.slice(copied, match.index) },
      target === undefined
        ? state.citations.resolve([{ key, ...(locator && { locator: locator.trim() }), suppressAuthor: false }], true)
        : crossReference(target, state),
    )
    copied = match.index + whole.length
  }
  return [...inlines, { type: 'text', value: text.slice(copied) }]
}

/**
 * A text with its citations, and with its references to figures, tables and headings. The citation engine must hear of the
 * citations in the order of the text, so each stretch of words is finished before the brackets behind it.
 */
export function citationRuns(text: string, state: ParseState): DocumentInline[] {
  const runs: DocumentInline[][] = []
  let copied = 0
  for (const match of text.matchAll(CITATION_GROUP)) {
    const [whole, group = ''] = match
    const target = GROUPED_TARGET.exec(group)?.[1]
    const items = parseCitationGroup(group)
    // Brackets that are neither kind stay in the text, and mentionRuns still sees them with the
    // words around them.
    if (target === undefined && !items) continue
    runs.push(mentionRuns(text.slice(copied, match.index), state))
    runs.push([target === undefined ? citation(items ?? [], state) : crossReference(target, state)])
    copied = match.index + whole.length
  }
  return [...runs, mentionRuns(text.slice(copied), state)].flat()
}
