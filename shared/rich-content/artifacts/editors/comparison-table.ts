/*
 * Shows a JSON comparison as a form of items and criteria and writes the edits back into its
 * source. The values of a criterion have no names and belong to the items by position, so reading
 * refuses a source where the two do not match in number. Each old item and criterion carries its
 * index as `source`, which lets the writing side find the old text after rows were moved, added or
 * removed. Unchanged items and cells are copied as they were written, and one list of items drives
 * both the item texts and the values of each criterion, which keeps them parallel.
 */
import { isFiniteNumber } from '@quendal/kit/unknown-value'
import {
  type ControlField,
  type ControlModel,
  type ControlRefusal,
  type ControlRow,
  controlThatReads,
  isNumberText,
  rowsAt,
  sourceOf,
  textAt,
} from './definition'
import {
  applySplices,
  applySplicesWithin,
  editJsonMembers,
  findJsonMember,
  type JsonArray,
  type JsonChange,
  type JsonNode,
  type JsonObject,
  type JsonScalar,
  jsonTextOf,
  numberJson,
  parsePositionedJson,
  rewriteTexts,
  shownMember,
  textChange,
  textMember,
  writtenText,
} from './positioned-json'

const NOT_PLAIN: ControlRefusal = {
  error: 'Only a plain JSON comparison with matching items and values can be edited with controls.',
}

const TYPES = [
  { value: '', label: 'Auto' },
  { value: 'cost', label: 'Cost' },
  { value: 'rating', label: 'Rating' },
  { value: 'text', label: 'Text' },
  { value: 'boolean', label: 'Boolean' },
]

/**
 * A criterion that passed readCriterion, so `values.items[i]` is a scalar and belongs to item i.
 */
interface Criterion {
  readonly object: JsonObject
  readonly values: JsonArray
}

/**
 * `criteria[i]` is the checked form of `list.items[i]`; the two have the same length.
 */
interface ReadComparison {
  readonly root: JsonObject
  readonly items: JsonArray
  readonly list: JsonArray
  readonly criteria: readonly Criterion[]
}

const isScalar = (node: JsonNode | undefined): node is JsonScalar => node?.kind === 'scalar'

/**
 * Gives undefined both for a missing member and for one that holds an object or array. A null in
 * the source stays null and so counts as present.
 */
const scalarIn = (node: JsonNode | undefined, key: string) => {
  const value = findJsonMember(node, key)?.value
  return isScalar(value) ? value.value : undefined
}

function readCriterion(object: JsonNode, width: number): Criterion | undefined {
  const values = findJsonMember(object, 'values')?.value
  if (object.kind !== 'object' || scalarIn(object, 'name') === undefined) return undefined
  // With two items, `[1, null]` passes, while `[1]` and `[1, [2]]` do not.
  return values?.kind === 'array' && values.items.length === width && values.items.every(isScalar)
    ? { object, values }
    : undefined
}

function readComparison(source: string): ReadComparison | ControlRefusal {
  const root = parsePositionedJson(source)
  const items = findJsonMember(root ?? undefined, 'items')?.value
  const list = findJsonMember(root ?? undefined, 'criteria')?.value
  if (root?.kind !== 'object' || items?.kind !== 'array' || list?.kind !== 'array') return NOT_PLAIN
  // A criterion that fails is dropped here, so a length below that of the list shows a failure,
  // and the whole source is refused rather than edited in part.
  const criteria = list.items.flatMap((item) => readCriterion(item, items.items.length) ?? [])
  return items.items.every(isScalar) && criteria.length === list.items.length
    ? { root, items, list, criteria }
    : NOT_PLAIN
}

/**
 * A type outside the list shows as Auto. As editedCriterion compares with this same reading, such
 * a type stays in the source until another one is chosen.
 */
const typeOf = ({ object }: Criterion): string => {
  const type = textMember(object, 'type') ?? ''
  return TYPES.some(({ value }) => value === type) ? type : ''
}

/**
 * Only a JSON number counts. A weight written as a text shows as empty and stays as it is until a
 * number is entered.
 */
const weightOf = ({ object }: Criterion): number | '' => {
  const weight = scalarIn(object, 'weight')
  return typeof weight === 'number' ? weight : ''
}

const nameIn = (source: string, { object }: Criterion) => shownMember(source, object, 'name')

/** The entry of a criterion's row that holds its value for the item. */
const valueKey = (item: ControlRow): string => {
  // The item at index 1 gives `v1`, the name modelOf uses for its values. A new item with id 1
  // gives `vn1`, so the two cannot meet.
  const place = sourceOf(item)
  return place === undefined ? `vn${textAt(item, 'id')}` : `v${place}`
}

/**
 * `hasDescription` keeps a missing description apart from an empty one: without it fieldsOf shows
 * no field and write leaves the member alone.
 */
function modelOf(source: string, { root, items, criteria }: ReadComparison): ControlModel {
  const description = textMember(root, 'description')
  return {
    title: textMember(root, 'title') ?? '',
    description: description ?? '',
    hasDescription: description !== undefined,
    items: items.items.map((item, index) => ({ source: index, name: writtenText(source, item) })),
    rows: criteria.map((criterion, index) => ({
      source: index,
      name: nameIn(source, criterion),
      type: typeOf(criterion),
      weight: weightOf(criterion),
      ...Object.fromEntries(criterion.values.items.map((value, item) => [`v${item}`, writtenText(source, value)])),
    })),
  }
}

/**
 * The value columns come from the items in the model, so an added item has its column before it is
 * in the source.
 */
function fieldsOf(model: ControlModel): ControlField[] {
  const items = rowsAt(model, 'items')
  return [
    { kind: 'text', key: 'title', label: 'Title', inline: true },
    ...(model.hasDescription ? [{ kind: 'text', key: 'description', label: 'About' } as const] : []),
    {
      kind: 'rows',
      key: 'items',
      label: 'Items',
      minRows: 1,
      columns: [{ kind: 'text', key: 'name', label: 'Item' }],
      // The id is one above the highest present, because a count could repeat one: with ids 1 and
      // 3 left, the next is 4. Items from the source have no id and count as 0.
      newRow: (rows) => ({
        id: Math.max(0, ...rows.map(({ id }) => (isFiniteNumber(id) ? id : 0))) + 1,
        name: `Item ${rows.length + 1}`,
      }),
    },
    {
      kind: 'rows',
      key: 'rows',
      label: 'Criteria',
      minRows: 1,
      columns: [
        { kind: 'text', key: 'name', label: 'Criterion', line: 'criterion' },
        ...items.map(
          (item) =>
            ({ kind: 'text', key: valueKey(item), label: textAt(item, 'name') || 'Item', line: 'values' }) as const,
        ),
        { kind: 'choice', key: 'type', label: 'Type', options: TYPES, line: 'kind' },
        { kind: 'number', key: 'weight', label: 'Weight', line: 'kind' },
      ],
      newRow: ({ length }) => ({
        name: `Criterion ${length + 1}`,
        type: '',
        weight: '',
        ...Object.fromEntries(items.map((item) => [valueKey(item), ''])),
      }),
    },
  ]
}

/**
 * Zero and false are values, not blanks. A blank says nothing about the type of its cell or
 * criterion.
 */
const isBlank = (node: JsonNode) =>
  isScalar(node) && (node.value === null || (typeof node.value === 'string' && node.value.trim() === ''))

/** The type that a criterion without one gets from its values. */
function typeByValues({ values }: Criterion): string {
  // Blanks are skipped, so `[4, null, 5]` gives `rating`. A mix such as `[4, "x"]`, or texts
  // alone, gives no type.
  const types = new Set(values.items.flatMap((item) => (isBlank(item) || !isScalar(item) ? [] : typeof item.value)))
  if (types.size !== 1) return ''
  if (types.has('number')) return 'rating'
  return types.has('boolean') ? 'boolean' : ''
}

/** The cell's JSON: of the type that the old value had, else of the type of its criterion. */
function cellJson(text: string, replaced: JsonNode | undefined, type: string): string {
  // A blank old value is treated as none, so filling it goes by the type of the criterion.
  const old = replaced && !isBlank(replaced) ? replaced : undefined
  const before = isScalar(old) ? old.value : undefined
  const isNumberType = type === 'rating' || type === 'cost'
  // Typing 4.5 over the number 3 gives a number, but over the text `"3"` it gives `"4.5"`,
  // whatever the criterion's type is.
  if (isNumberText(text) && (typeof before === 'number' || (!old && isNumberType))) {
    return numberJson(text) ?? String(Number(text))
  }
  const word = text.trim().toLowerCase()
  const isTruth = typeof before === 'boolean' || (!old && type === 'boolean')
  // `TRUE` over a boolean becomes `true`; any other word, such as `yes`, is written as a quoted
  // text.
  return isTruth && (word === 'true' || word === 'false') ? word : JSON.stringify(text)
}

function newCriterion(row: ControlRow, items: readonly ControlRow[]): string {
  // Auto is written as `text` for a new criterion, so a 5 typed into one of its cells becomes
  // `"5"`.
  const type = textAt(row, 'type') || 'text'
  const values = items.map((item) => cellJson(textAt(row, valueKey(item)), undefined, type)).join(', ')
  const weight = isFiniteNumber(row.weight) ? `, "weight": ${row.weight}` : ''
  return `{"name": ${JSON.stringify(textAt(row, 'name'))}, "values": [${values}], "type": ${JSON.stringify(type)}${weight}}`
}

/**
 * Returns the new text of the whole criterion, made by splices within the old object instead of
 * building it afresh as newCriterion does.
 */
function editedCriterion(source: string, criterion: Criterion, row: ControlRow, items: readonly ControlRow[]): string {
  const { object, values } = criterion
  const changes: JsonChange[] = []
  const name = textAt(row, 'name')
  // An emptied name is ignored, so the old one stays.
  if (name.trim() !== '' && name !== nameIn(source, criterion)) changes.push({ key: 'name', value: name })
  const type = textAt(row, 'type')
  if (type !== typeOf(criterion)) changes.push({ key: 'type', value: type || undefined })
  if (isFiniteNumber(row.weight) && row.weight !== weightOf(criterion)) {
    // A weight that is a text counts for nothing, so it becomes a number.
    changes.push({ key: 'weight', raw: String(row.weight) })
  }
  // This type matters for cells that were blank or are new. The chosen type comes first, then the
  // one in the source, which typeOf may show as Auto, and last the one the values suggest.
  const effective = type || textMember(object, 'type') || typeByValues(criterion)
  const entries = items.map((item) => {
    const place = sourceOf(item)
    // The index of the item is also the index of its value, which holds because readCriterion
    // checked the length.
    const old = place === undefined ? undefined : values.items[place]
    const text = textAt(row, valueKey(item))
    const isSame = old && text === writtenText(source, old)
    // Copying the source keeps the notation of an untouched cell, so `1.50` does not turn into
    // `1.5`.
    return { source: place, text: isSame ? source.slice(old.start, old.end) : cellJson(text, old, effective) }
  })
  const splices = [...editJsonMembers(source, object, changes), ...rewriteTexts(source, values, entries)]
  return applySplicesWithin(source, object, splices)
}

function write(model: ControlModel, source: string, comparison: ReadComparison): string {
  const { root, list, criteria } = comparison
  const before = modelOf(source, comparison)
  const changes: JsonChange[] = []
  const title = textAt(model, 'title')
  // A title cannot be emptied, whereas a description that exists can.
  if (title.trim() !== '' && title !== before.title) changes.push(textChange('title', title))
  const description = textAt(model, 'description')
  if (before.hasDescription && description !== before.description) {
    changes.push(textChange('description', description))
  }
  // Without any items in the model the old ones are used, as the criteria would otherwise lose all
  // their values. If the first of two items was removed, the one left has `source` 1, and each old
  // criterion keeps its value at index 1.
  const items = rowsAt(rowsAt(model, 'items').length > 0 ? model : before, 'items')
  const itemTexts = items.map((item) => {
    const place = sourceOf(item)
    const old = place === undefined ? undefined : comparison.items.items[place]
    const name = textAt(item, 'name')
    if (!old) return { source: place, text: JSON.stringify(name.trim() === '' ? 'Item' : name) }
    // An old item whose name was emptied keeps its old text, while a new one without a name
    // becomes `Item`.
    const isKept = name.trim() === '' || name === writtenText(source, old)
    return { source: place, text: isKept ? source.slice(old.start, old.end) : jsonTextOf(name, old) }
  })
  const criterionTexts = rowsAt(model, 'rows').map((row) => {
    const place = sourceOf(row)
    const criterion = place === undefined ? undefined : criteria[place]
    return {
      source: place,
      text: criterion ? editedCriterion(source, criterion, row, items) : newCriterion(row, items),
    }
  })
  // The three groups of splices touch separate parts of the source, and their offsets all refer to
  // the unedited text, so they are applied in one go.
  return applySplices(source, [
    ...editJsonMembers(source, root, changes),
    ...rewriteTexts(source, comparison.items, itemTexts),
    ...rewriteTexts(source, list, criterionTexts),
  ])
}

export const comparisonTableControl = controlThatReads({
  type: 'comparison_table',
  read: readComparison,
  modelOf,
  fields: fieldsOf,
  write,
})
