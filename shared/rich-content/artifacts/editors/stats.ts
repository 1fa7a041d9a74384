/*
 * Lets a JSON list of stats, alone or as the `stats` member of an object, be edited as rows of
 * text fields. `readStats` finds the list and the names its items use; `modelOf` and `write` both
 * work from that result, which holds positions in the source and so fits just the text it was read
 * from. The chosen names travel in the model to `fieldsOf`, and `write` turns what differs into
 * splices, so unchanged members keep their text.
 */
import {
  type ControlField,
  type ControlModel,
  type ControlRefusal,
  type ControlRow,
  controlThatReads,
  rowsAt,
  sourceOf,
  textAt,
} from './definition'
import {
  applySplices,
  editJsonMembers,
  findJsonMember,
  type JsonArray,
  type JsonNode,
  type JsonObject,
  parsePositionedJson,
  rewriteObjects,
  shownMember,
  textChange,
  textMember,
  writtenText,
} from './positioned-json'

const NOT_PLAIN: ControlRefusal = { error: 'Only a plain JSON stats block can be edited with controls.' }
const MIXED: ControlRefusal = { error: 'This stats block mixes field names and cannot be edited with controls.' }

const LABEL_KEYS = ['label', 'name']
const VALUE_KEYS = ['value', 'amount', 'count']

interface ReadStats {
  /** The object around the list; nothing when the list stands alone. */
  readonly holder?: JsonObject
  readonly list: JsonArray
  readonly labelKey: string
  readonly valueKey: string
}

const hasKey = (item: JsonNode, key: string) => item.kind === 'object' && item.members.some((one) => one.key === key)

/** The first of the names that the items use, and whether some items use another one in its place. */
function keyAmong(items: readonly JsonNode[], names: readonly string[]) {
  // Where no item uses any of the names, the first one stands in: items that hold just `change`
  // get `label` and `value`.
  const key = names.find((name) => items.some((item) => hasKey(item, name))) ?? names[0] ?? ''
  // An item may hold two of the names, but not another one instead of the chosen one. `[{label},
  // {name}]` gives `label` and is mixed, since the second item has just `name` and would show an
  // empty field.
  return { key, isMixed: items.some((item) => !hasKey(item, key) && names.some((name) => hasKey(item, name))) }
}

function readStats(source: string): ReadStats | ControlRefusal {
  const root = parsePositionedJson(source)
  const list = root?.kind === 'object' ? findJsonMember(root, 'stats')?.value : root
  if (list?.kind !== 'array' || list.items.length === 0) return NOT_PLAIN
  if (!list.items.every(({ kind }) => kind === 'object')) return NOT_PLAIN
  const label = keyAmong(list.items, LABEL_KEYS)
  const value = keyAmong(list.items, VALUE_KEYS)
  if (label.isMixed || value.isMixed) return MIXED
  return { holder: root?.kind === 'object' ? root : undefined, list, labelKey: label.key, valueKey: value.key }
}

const titleOf = ({ holder }: ReadStats): string => textMember(holder, 'title') ?? ''

function modelOf(source: string, stats: ReadStats): ControlModel {
  const { list, labelKey, valueKey, holder } = stats
  return {
    title: titleOf(stats),
    hasTitleSlot: holder !== undefined,
    labelKey,
    valueKey,
    rows: list.items.map((item, index) => ({
      source: index,
      ...Object.fromEntries([labelKey, valueKey, 'change'].map((key) => [key, shownMember(source, item, key)])),
    })),
  }
}

function fieldsOf(model: ControlModel): ControlField[] {
  const labelKey = textAt(model, 'labelKey')
  const valueKey = textAt(model, 'valueKey')
  const rows: ControlField = {
    kind: 'rows',
    key: 'rows',
    label: 'Stats',
    minRows: 1,
    columns: [
      { kind: 'text', key: labelKey, label: 'Label', inline: true },
      { kind: 'text', key: valueKey, label: 'Value', inline: true },
      { kind: 'text', key: 'change', label: 'Change', inline: true },
    ],
    newRow: ({ length }) => ({ [labelKey]: `Metric ${length + 1}`, [valueKey]: '0', change: '' }),
  }
  return model.hasTitleSlot ? [{ kind: 'text', key: 'title', label: 'Title', inline: true }, rows] : [rows]
}

function write(model: ControlModel, source: string, stats: ReadStats): string {
  const { list, labelKey, valueKey, holder } = stats
  const changesOf = (row: ControlRow) => {
    // A new row has no item of its own, so the last one shows which members a stat of this list
    // has.
    const item = list.items[sourceOf(row) ?? list.items.length - 1]
    return [labelKey, valueKey, 'change'].flatMap((key) => {
      const text = textAt(row, key)
      const member = findJsonMember(item, key)
      const isNew = sourceOf(row) === undefined
      const isChanged = isNew || text !== writtenText(source, member?.value)
      // An empty field is written just where the member exists. A new row without a change gets an
      // empty `change` if the last item has that member, and none otherwise.
      return isChanged && (text !== '' || member) ? [{ key, value: text }] : []
    })
  }
  const rows = rowsAt(model, 'rows').map((row) => ({ source: sourceOf(row), changes: changesOf(row) }))
  const splices = rewriteObjects(source, list, rows)
  const title = textAt(model, 'title')
  // A missing title also reads as an empty one, so leaving it empty adds no member.
  if (holder && title !== titleOf(stats)) {
    splices.push(...editJsonMembers(source, holder, [textChange('title', title)]))
  }
  return applySplices(source, splices)
}

export const statsControl = controlThatReads({ type: 'stats', read: readStats, modelOf, fields: fieldsOf, write })
