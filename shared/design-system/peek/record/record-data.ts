/*
 * Turns a record into a plain object for copying. The record's own fields go into a map first,
 * then the properties and sections of body and aside in their order, and last the collected facts
 * and the link. A key that comes again takes the new value but keeps its first place. Part blocks
 * are skipped, and tabs are not read.
 */
import { agentHintText } from '@quendal/design-system/tooltip/agent-hint'
import type { ReactNode } from 'react'
import { isPartBlock, isPropertyBlock, isSectionBlock, type PeekSectionBlock } from '../blocks/block'
import type { PeekRecord } from './record'

/** A title or a subtitle, which may be an element, as text. */
export const textOfTitle = (title: ReactNode): string =>
  typeof title === 'string' ? title : (agentHintText(title) ?? '')

/**
 * Missing and empty pieces are dropped, so no dash is left hanging: `r`, undefined, `(Done)` and
 * `/r` give `r — (Done) — /r`.
 */
const dashed = (...texts: (string | undefined)[]) => texts.filter(Boolean).join(' — ')
const withNote = (text: string, note: string | undefined) => (note ? `${text} (${note})` : text)

function sectionData({
  text,
  tags,
  items,
  choices,
  links,
  rows,
  code,
  field,
  toggle,
  token,
}: PeekSectionBlock): unknown {
  // The order here is the order in the copied object. The filter keeps `false` and empty lists, so
  // a toggle that is off is still told.
  const entries = Object.entries({
    text,
    tags,
    items,
    choices: choices?.options,
    links: links?.map((link) => dashed(link.text, link.href)),
    rows: rows?.map((row) => dashed(row.text, row.detail, row.status?.text && `(${row.status.text})`, row.href)),
    code: code?.text,
    value: field?.text,
    on: toggle?.on,
    token,
  }).filter(([, value]) => value != null && value !== '')
  // A single entry is given bare, so a section with only `tags: ['a']` becomes `['a']`; with none
  // the result is undefined, which `put` leaves out.
  return entries.length > 1 ? Object.fromEntries(entries) : entries[0]?.[1]
}

/** A record as a plain object, for copying. A later key replaces the value of an earlier one. */
export function peekRecordData(record: PeekRecord): Record<string, unknown> {
  // A map, since the keys come from outside and `__proto__` may be one.
  const data = new Map<string, unknown>(
    Object.entries({ kind: record.kind, id: record.id, name: textOfTitle(record.title) }),
  )
  // An undefined value adds no key and leaves an earlier value of that name alone.
  const put = (key: string, value: unknown) => value !== undefined && data.set(key, value)
  const { badge, callout } = record

  put('subtitle', textOfTitle(record.subtitle) || undefined)
  put('type', badge?.text)
  // A hint stands in for its line's text: title `Mind`, a line `a` with hint `A` and a line `b`
  // give `Mind — A — b`.
  put(
    'note',
    callout && dashed(callout.title, callout.text, ...(callout.lines ?? []).map((line) => line.hint || line.text)),
  )

  // Facts have no name to serve as a key, so they are gathered into one list.
  const facts: string[] = []
  for (const block of [...(record.body ?? []), ...(record.aside ?? [])]) {
    if (isPartBlock(block)) continue
    if (isPropertyBlock(block)) put(block.property, withNote(block.value, block.href))
    else if (isSectionBlock(block)) put(block.section, sectionData(block))
    else facts.push(dashed(withNote(block.fact, block.meta), block.href))
  }
  put('facts', facts.length > 0 ? facts : undefined)
  put('link', record.href || undefined)
  // `Object.fromEntries` defines own keys, so `__proto__` becomes an ordinary one and does not set
  // the prototype.
  return Object.fromEntries(data)
}
