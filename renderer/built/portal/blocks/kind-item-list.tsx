/*
 * Draws rows that have been read as values of a kind. A complete row becomes a box of labelled
 * texts made by textOf; a row that lacks something becomes a sentence from missingSentence with a
 * link to its record. Both forms can stand in the same list.
 */
import { PropertyRow } from '@quendal/design-system/property-row'
import { humanizeLabel } from '@quendal/kit/format'
import { inQuotes } from '@quendal/kit/text-direction'
import { isRecord } from '@quendal/kit/unknown-value'
import { addressPart } from '../../site-model/texts'
import type { KindRow } from '../items/rows-as-kinds'
import { searchText } from '../record-words/search'
import type { ShownField } from '../record-words/shown-field'
import { valueText } from '../record-words/value-text'
import { BlockBox, DashedNote } from './block-frame'
import type { KindItemProps } from './parts'

/** What a value of a kind says. A record in it is called by its name. */
function textOf(value: unknown, zone: string | null): string {
  // Entries without a text are dropped before joining, so that no stray commas remain. Nested
  // lists go through the same steps.
  if (Array.isArray(value)) {
    const texts = value.map((entry) => textOf(entry, zone))
    return texts.filter(Boolean).join(', ')
  }
  // A value of a kind comes without a portal field, so a plain text field stands in, carrying only
  // the time zone for valueText.
  const field: ShownField = { key: '', label: '', type: 'text', editable: false, format: null, zone }
  return valueText(isRecord(value) ? searchText(value) : value, field)
}

/**
 * Joins as English does: two names give "A and B", three give "A, B, and C".
 */
const inWords = (names: readonly string[]) => new Intl.ListFormat('en', { type: 'conjunction' }).format(names)

function missingSentence({ missing = [], missingLabels = [], title }: KindRow): string {
  // Labels belong to keys by place. With the keys a, b and the labels "Phone", " ", the first is
  // called Phone; the second label is blank, so the humanized key is used, or the key itself if
  // that is empty.
  const names = missing.map((key, place) => missingLabels[place]?.trim() || humanizeLabel(key) || key)
  return `${title ? inQuotes(title) : 'This entry'} has no ${inWords(names)}`
}

/** Rows as values of their kind, in plain words. */
export function KindItemList({ rows, recordPrefix, zone, link: Link }: KindItemProps) {
  // One missing field is enough to show the note in place of all the row's values. In a complete
  // row, keys that begin with an underscore are given no text, so the filter drops them along with
  // empty values.
  return (
    <ul data-portal-kind-block="" className="flex flex-col gap-3">
      {rows.map((row) => (
        <li key={row.recordId} data-portal-kind={row.kind}>
          {row.missing?.length ? (
            <DashedNote>
              {missingSentence(row)} — open it to add.{' '}
              <Link
                href={recordPrefix + addressPart(row.recordId)}
                className="focus-ring rounded-sm text-primary-ink underline"
              >
                Open to add
              </Link>
            </DashedNote>
          ) : (
            <BlockBox className="grid gap-x-6 gap-y-3 p-4 sm:grid-cols-2">
              {Object.entries(row.value)
                .map(([key, value]) => ({ key, text: key.startsWith('_') ? '' : textOf(value, zone) }))
                .filter(({ text }) => text)
                .map(({ key, text }) => (
                  <PropertyRow key={key} label={humanizeLabel(key) || key} value={text} />
                ))}
            </BlockBox>
          )}
        </li>
      ))}
    </ul>
  )
}
