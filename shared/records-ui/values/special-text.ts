/*
 * Writes the values of special formats, such as durations, addresses, people, ratings and rich
 * text, as plain text. specialValueText chooses by the field's format, and undefined means that
 * the caller has to show the value in another way.
 */
import { numberOr } from '@quendal/data/stored-values'
import { formatDurationSeconds } from '@quendal/kit/format-time'
import { isRecord, textFieldOf } from '@quendal/kit/unknown-value'
import { type KindField, ratingMaxOf, specialFormatOf } from '@quendal/records/field-kinds'
import { withDatedItems, withoutDatedItems } from '@quendal/rich-content/dated-lines'

const ADDRESS_PARTS = ['street', 'city', 'region', 'postal_code', 'country']

function addressText(value: unknown): string | undefined {
  if (typeof value === 'string') return value.trim() || undefined
  // A single key outside the address parts turns the record down, so that its content is not
  // silently left out.
  if (!isRecord(value) || !Object.keys(value).every((key) => ADDRESS_PARTS.includes(key))) return undefined
  // The names follow the order of ADDRESS_PARTS, so both must change together. A full address
  // reads like "1 Main St, Springfield, IL 62704, USA".
  const [street, city, region, code, country] = ADDRESS_PARTS.map((part) => textFieldOf(value, part).trim())
  const regionAndCode = [region, code].filter(Boolean).join(' ')
  return [street, city, regionAndCode, country].filter(Boolean).join(', ') || undefined
}

const ACTORS = new Map([
  ['system', 'System'],
  ['agent', 'Agent'],
])

/** Who made or changed a record: somebody, or something that worked for somebody. */
export function personText(value: unknown): string | undefined {
  const actor = ACTORS.get(textFieldOf(value, 'actor'))
  const name = textFieldOf(value, 'name').trim()
  if (actor) return name ? `${actor} for ${name}` : actor
  // A record with an id but no name still counts as a person; without a text id there is no
  // answer.
  return isRecord(value) && typeof value.id === 'string' ? name || 'Not in this organization' : undefined
}

const LINK = /\[([^[\]\n]*)\]\([^()\n]*\)/g
const STRONG_AND_CODE = /\*\*|__|`/g
/**
 * The closing mark must be followed by a space, the end or punctuation, which leaves
 * snake_case_name as it is. Double marks have to be gone before this runs.
 */
const EMPHASIS = /([*_])(?=\S)([^*_\n]+)\1(?=\s|$|[.,;:!?])/g
const LINE_MARK = /^[ \t]*(?:#{1,3}|[-*+]|\d+[.)])[ \t]+/gm
/**
 * The lookbehind lets a match start only at the beginning of a run of white space, so several
 * blank lines become one separator.
 */
const LINE_BREAKS = /(?<!\s)\s*\n\s*/g

/** Markdown as one line. */
export const plainMarkdown = (text: string): string =>
  withDatedItems(withoutDatedItems(text.trim()).replace(LINE_MARK, ''))
    .replace(LINK, '$1')
    .replace(STRONG_AND_CODE, '')
    .replace(EMPHASIS, '$2')
    .replace(LINE_BREAKS, ' · ')
    .trim()

/** The value as plain text, for the formats that keep more than a text or a number; nothing for all others. */
export function specialValueText(field: KindField, value: unknown): string | undefined {
  if (value == null || value === '') return undefined
  switch (specialFormatOf(field)) {
    case 'duration': {
      const seconds = numberOr(value, undefined)
      return seconds === undefined
        ? undefined
        : formatDurationSeconds(Math.round(seconds), { granularity: 'minute', signed: true })
    }
    case 'address':
      return addressText(value)
    case 'created_by':
    case 'modified_by':
      return personText(value)
    case 'rich_text':
      return typeof value === 'string' ? plainMarkdown(value) : undefined
    case 'rating': {
      const stars = numberOr(value, undefined)
      // Zero stars are still a rating and read as "0 / 5" where the maximum is 5.
      return stars === undefined ? undefined : `${stars} / ${ratingMaxOf(field)}`
    }
    default:
      return undefined
  }
}
