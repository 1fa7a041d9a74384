/*
 * Holds the wording for each column type that a person can choose, and finds an entry by its id.
 * One table keyed by id is the source; the ordered list and the lookup map are both derived from
 * it once, when the module loads. Because the table must have a key for each FieldTypeId, a type
 * added to the kinds without an entry here doesn't compile. The order of the table's keys is also
 * the order of the list.
 */
import type { FieldTypeId } from './kinds'

/**
 * The tuple is also the source of the group type, so renaming a group here makes the helpers below
 * fail to compile until they follow. The catalogue's entries are written in the same group order.
 */
export const FIELD_TYPE_GROUPS = ['Words', 'Numbers and dates', 'Choices and people', 'Worked out'] as const

/**
 * One choice as it is shown to people. The texts are for reading only; code should tell types
 * apart by id, since wording may change.
 */
export interface FieldType {
  readonly id: FieldTypeId
  readonly group: (typeof FIELD_TYPE_GROUPS)[number]
  /**
   * fieldTypeLabel may add " (many)" to it, so it has to read well with that suffix, as "Text
   * (many)" does.
   */
  readonly label: string
  /**
   * Present on six entries only, the links to records or platform items and four worked-out types.
   * There it repeats the words before the dash in the explanation, so change both together.
   */
  readonly hint?: string
  readonly explanation: string
}

/**
 * Takes the group first and returns a maker of entries, so each entry below names only its own
 * words. The hint comes last because few entries have one; when it is left out, the entry has no
 * hint key at all rather than one that holds undefined.
 */
const inGroup = (group: FieldType['group']) => (label: string, explanation: string, hint?: string) => ({
  group,
  label,
  ...(hint && { hint }),
  explanation,
})

/**
 * One maker per group. The group of a type is decided by which of these its entry calls, not by
 * its place in the table, so moving an entry to another group means changing the call as well.
 */
const words = inGroup('Words')
const numbersAndDates = inGroup('Numbers and dates')
const choicesAndPeople = inGroup('Choices and people')
const workedOut = inGroup('Worked out')

/**
 * The Record type demands each id once and refuses unknown ones. The order of the keys matters:
 * Object.entries keeps the order in which such names are written, so moving an entry moves it in
 * the list that people are offered.
 */
const CATALOGUE: Readonly<Record<FieldTypeId, Omit<FieldType, 'id'>>> = {
  text: words('Text', 'A short line of writing — a name, a reference, a title.'),
  long_text: words('Long text', 'Several lines — a description, notes, an address.'),
  rich_text: words('Formatted text', 'Notes with bold, lists and links.'),
  email: words('Email address', 'An email address, checked as you type and ready to write to.'),
  phone: words('Phone number', 'A phone number, checked as you type.'),
  url: words('Link', 'A web address that opens in a new tab when you click it.'),
  address: words('Address', 'A street address in parts, opened in maps.'),
  color_pair: words('Color', 'A color for light and dark, with a readability check.'),
  type_style: words('Type style', 'A font, weight and size, shown as a sample.'),
  shadow: words('Shadow', 'A shadow, shown on a card.'),
  json: words('JSON', 'Structured data — a list or a set of named values — shown folded.'),
  barcode: words('Barcode', 'A code a scanner reads, like a wristband or a box.'),
  button: words('Button', 'A button on each record that opens a link or runs an action.'),
  number: numbersAndDates('Number', 'A plain number you can total up and sort by.'),
  currency: numbersAndDates('Money', 'An amount of money, shown with its currency wherever it appears.'),
  percent: numbersAndDates('Percentage', 'A number out of a hundred, kept between 0 and 100.'),
  rating: numbersAndDates('Rating', 'A score in stars, set with one click.'),
  duration: numbersAndDates('Duration', 'A length of time, typed as 45 min or 1:30.'),
  time: numbersAndDates('Time', 'A time of day with no date — a shift start, opening hours.'),
  measure: numbersAndDates('Size', 'A number with a unit: 16 px, 1.5 rem, 200 ms.'),
  datetime: numbersAndDates('Date', 'A day, or a day and a time. Dates are what the calendar view reads.'),
  select: choicesAndPeople(
    'Choice',
    'One answer from a list you write here. Choices are what the board view groups by.',
  ),
  multi_select: choicesAndPeople('Several choices', 'Any number of answers from a list you write here.'),
  status: choicesAndPeople('Status', 'Choices grouped into To do, In progress and Done.'),
  checkbox: choicesAndPeople(
    'Yes / no',
    'A box you tick. Left alone it stays unanswered, which is not the same as a no.',
  ),
  member: choicesAndPeople('Person', 'Somebody in this organization, picked from the people who are in it.'),
  attachment: choicesAndPeople('File', 'A file or a picture kept with the record.'),
  signature: choicesAndPeople(
    'Signature',
    "Somebody's sign-off on a document made from this record. Nobody types in it — it fills in when they sign.",
  ),
  relation: choicesAndPeople(
    'Link to record',
    'Points at another record — the customer a job is for, the lines on an invoice.',
    'Points at another record',
  ),
  entity_reference: choicesAndPeople(
    'Link to platform item',
    'Points at something else on the platform — a contact, a project, a task, a note, a flashcard deck.',
    'Points at something else on the platform',
  ),
  lookup: workedOut(
    'Lookup',
    'Borrowed value — read from a record this one points at, kept in step with it.',
    'Borrowed value',
  ),
  rollup: workedOut(
    'Rollup',
    'Total of linked records — a count or a total worked out from the records this one points at.',
    'Total of linked records',
  ),
  count: workedOut(
    'Count',
    'Count of linked records — how many records this one points at.',
    'Count of linked records',
  ),
  formula: workedOut(
    'Formula',
    'Worked out from other columns — a value this record works out for itself.',
    'Worked out from other columns',
  ),
  autonumber: workedOut(
    'Record number',
    'A number the table gives each record, one after another, never reused. Records already here are numbered in the order they were made.',
  ),
  created_time: workedOut('Created time', 'When each record was made. Nobody types it.'),
  modified_time: workedOut('Last changed time', 'When each record last changed. Nobody types it.'),
  created_by: workedOut('Created by', 'Who made each record. Nobody types it.'),
  modified_by: workedOut('Last changed by', 'Who last changed each record. Nobody types it.'),
}

/** What a person can choose for a column, in the order in which it is offered. */
export const FIELD_TYPES: readonly FieldType[] = Object.entries(CATALOGUE).map(([id, entry]) => ({
  id: id as FieldTypeId,
  ...entry,
}))

/**
 * Shares its entry objects with FIELD_TYPES. Being a Map keyed by plain strings, it finds nothing
 * for a word such as "constructor", which a lookup on the table object itself would find.
 */
const byId: ReadonlyMap<string, FieldType> = new Map(FIELD_TYPES.map((entry) => [entry.id, entry]))

/**
 * Accepts any string, so a caller may pass an id that is not checked yet and must handle
 * undefined; fieldTypeLabel turns that into an empty label.
 */
export const fieldTypeEntry = (id: string): FieldType | undefined => byId.get(id)
