import type { StoredFieldType } from '@quendal/data/types'

export const FIELD_TYPE_GROUPS = ['Words', 'Numbers and dates', 'Choices and people', 'Worked out'] as const

export interface FieldType {
  readonly id: string
  readonly group: (typeof FIELD_TYPE_GROUPS)[number]
  readonly label: string
  readonly hint?: string
  readonly explanation: string
}

type Row = readonly [id: string, label: string, explanation: string, hint?: string]

const WORDS: readonly Row[] = [
  ['text', 'Text', 'A short line of writing — a name, a reference, a title.'],
  ['long_text', 'Long text', 'Several lines — a description, notes, an address.'],
  ['rich_text', 'Formatted text', 'Notes with bold, lists and links.'],
  ['email', 'Email address', 'An email address, checked as you type and ready to write to.'],
  ['phone', 'Phone number', 'A phone number, checked as you type.'],
  ['url', 'Link', 'A web address that opens in a new tab when you click it.'],
  ['address', 'Address', 'A street address in parts, opened in maps.'],
  ['color_pair', 'Color', 'A color for light and dark, with a readability check.'],
  ['type_style', 'Type style', 'A font, weight and size, shown as a sample.'],
  ['shadow', 'Shadow', 'A shadow, shown on a card.'],
  ['json', 'JSON', 'Structured data — a list or a set of named values — shown folded.'],
  ['barcode', 'Barcode', 'A code a scanner reads, like a wristband or a box.'],
  ['button', 'Button', 'A button on each record that opens a link or runs an action.'],
]

const NUMBERS_AND_DATES: readonly Row[] = [
  ['number', 'Number', 'A plain number you can total up and sort by.'],
  ['currency', 'Money', 'An amount of money, shown with its currency wherever it appears.'],
  ['percent', 'Percentage', 'A number out of a hundred, kept between 0 and 100.'],
  ['rating', 'Rating', 'A score in stars, set with one click.'],
  ['duration', 'Duration', 'A length of time, typed as 45 min or 1:30.'],
  ['time', 'Time', 'A time of day with no date — a shift start, opening hours.'],
  ['measure', 'Size', 'A number with a unit: 16 px, 1.5 rem, 200 ms.'],
  ['datetime', 'Date', 'A day, or a day and a time. Dates are what the calendar view reads.'],
]

const CHOICES_AND_PEOPLE: readonly Row[] = [
  ['select', 'Choice', 'One answer from a list you write here. Choices are what the board view groups by.'],
  ['multi_select', 'Several choices', 'Any number of answers from a list you write here.'],
  ['status', 'Status', 'Choices grouped into To do, In progress and Done.'],
  ['checkbox', 'Yes / no', 'A box you tick. Left alone it stays unanswered, which is not the same as a no.'],
  ['member', 'Person', 'Somebody in this organization, picked from the people who are in it.'],
  ['attachment', 'File', 'A file or a picture kept with the record.'],
  [
    'signature',
    'Signature',
    "Somebody's sign-off on a document made from this record. Nobody types in it — it fills in when they sign.",
  ],
  [
    'relation',
    'Link to record',
    'Points at another record — the customer a job is for, the lines on an invoice.',
    'Points at another record',
  ],
  [
    'entity_reference',
    'Link to platform item',
    'Points at something else on the platform — a contact, a project, a task, a note, a flashcard deck.',
    'Points at something else on the platform',
  ],
]

const WORKED_OUT: readonly Row[] = [
  [
    'lookup',
    'Lookup',
    'Borrowed value — read from a record this one points at, kept in step with it.',
    'Borrowed value',
  ],
  [
    'rollup',
    'Rollup',
    'Total of linked records — a count or a total worked out from the records this one points at.',
    'Total of linked records',
  ],
  ['count', 'Count', 'Count of linked records — how many records this one points at.', 'Count of linked records'],
  [
    'formula',
    'Formula',
    'Worked out from other columns — a value this record works out for itself.',
    'Worked out from other columns',
  ],
  [
    'autonumber',
    'Record number',
    'A number the table gives each record, one after another, never reused. Records already here are numbered in the order they were made.',
  ],
  ['created_time', 'Created time', 'When each record was made. Nobody types it.'],
  ['modified_time', 'Last changed time', 'When each record last changed. Nobody types it.'],
  ['created_by', 'Created by', 'Who made each record. Nobody types it.'],
  ['modified_by', 'Last changed by', 'Who last changed each record. Nobody types it.'],
]

/** What a person can choose for a column, in the order in which it is offered. */
export const FIELD_TYPES: readonly FieldType[] = [WORDS, NUMBERS_AND_DATES, CHOICES_AND_PEOPLE, WORKED_OUT].flatMap(
  (rows, index) =>
    rows.map(([id, label, explanation, hint]) => ({
      id,
      group: FIELD_TYPE_GROUPS[index] ?? 'Words',
      label,
      ...(hint && { hint }),
      explanation,
    })),
)

const byId = new Map(FIELD_TYPES.map((entry) => [entry.id, entry]))

export const fieldTypeEntry = (id: string): FieldType | undefined => byId.get(id)

const TEXT_KINDS = 'address barcode button email json long_text phone rich_text signature text time url'
const STORED_KINDS: Readonly<Record<StoredFieldType, string>> = {
  text: TEXT_KINDS,
  boolean: 'checkbox',
  range: 'currency datetime duration number percent rating',
  list: 'multi_select select status',
  relation: 'attachment entity_reference member relation',
  formula: 'count created_by formula lookup modified_by rollup',
}

/** Each kind that the store has, with the type of field that keeps it. The others are known by their look or system value. */
export const FIELD_KIND_CATALOGUE: ReadonlyMap<string, StoredFieldType> = new Map(
  Object.entries(STORED_KINDS).flatMap(([type, kinds]) =>
    kinds.split(' ').map((kind) => [kind, type as StoredFieldType] as const),
  ),
)

export const isStoredKind = (id: string): boolean => FIELD_KIND_CATALOGUE.has(id)
