/*
 * Shows the JSON source of a chart as a form and writes the edited form back as splices in that
 * same text. The source is parsed twice, once for what the chart means and once for where its
 * members stand, and both readings travel together to the code that shows and writes. Writing
 * builds the old model anew and compares it with the edited one, so that only differences become
 * edits. Rows find their old objects by the index in `source`, while colours and number columns go
 * by the key of their series.
 */
import { ownValue } from '@quendal/kit/own-value'
import { type ChartSpec, parseChartSource } from '@quendal/rich-content/figures/chart-spec'
import {
  type ControlField,
  type ControlModel,
  type ControlRefusal,
  type ControlRow,
  controlThatReads,
  rowsAt,
  shownText,
  sourceOf,
  textAt,
} from './definition'
import {
  applySplices,
  editJsonMembers,
  exactJsonMember,
  itemSeparatorOf,
  type JsonArray,
  type JsonChange,
  type JsonNode,
  type JsonObject,
  parsePositionedJson,
  rewriteObjects,
  type Splice,
  shownMember,
  textChange,
} from './positioned-json'

/**
 * Given when the chart parser accepts the source but there is no positioned object with an array
 * of objects under `data`, since edits need those positions.
 */
const NOT_PLAIN: ControlRefusal = { error: 'Only a plain JSON chart can be edited with controls.' }

const TYPES = [
  { value: 'pie', label: 'Pie' },
  { value: 'bar', label: 'Bar' },
  { value: 'line', label: 'Line' },
  { value: 'area', label: 'Area' },
]
/**
 * Offered only while the model's type is already scatter, so another type cannot be switched to
 * it.
 */
const SCATTER = { value: 'scatter', label: 'Scatter' }

interface Series {
  readonly key: string
  readonly label: string
  /** Nothing for a pie, whose slices have no colours of their own. */
  readonly color?: string
}

/**
 * One source read in two ways: `spec` has the meaning, `root` and `data` the places in the text.
 * The offsets hold only for the exact source they were parsed from.
 */
interface ReadChart {
  readonly spec: ChartSpec
  readonly root: JsonObject
  readonly data: JsonArray
  readonly labelKey: string
  readonly series: readonly Series[]
}

/**
 * Brings hex colours to six lower-case digits, so `#AbC` becomes `#aabbcc`. Any other notation,
 * such as `red`, comes back unchanged.
 */
function normalColor(color: string): string {
  const short = /^#([\da-f])([\da-f])([\da-f])$/i.exec(color)
  const long = short
    ? `#${short
        .slice(1)
        .map((digit) => digit + digit)
        .join('')}`
    : color
  return /^#[\da-f]{6}$/i.test(long) ? long.toLowerCase() : long
}

/**
 * A key that occurs twice gives one entry, at the place of the first but with the label and colour
 * of the last, because the map keeps its order when a value is overwritten. A label equal to its
 * key gets a capital, so `sales` shows as `Sales`.
 */
function seriesOf({ type, pie, series }: ChartSpec): Series[] {
  if (type === 'pie') return pie ? [{ key: pie.valueKey, label: 'Value' }] : []
  const byKey = new Map(series.map((one) => [one.key, one]))
  return [...byKey.values()].map(({ key, label, color }) => ({
    key,
    label: label === key ? key.charAt(0).toUpperCase() + key.slice(1) : label,
    color: normalColor(color),
  }))
}

// Charts are drawn from members of exactly their names, so those are the ones to change.
function readChart(source: string): ReadChart | ControlRefusal {
  // The chart parser goes first so that its own, more precise error is the one returned.
  const spec = parseChartSource(source)
  if ('error' in spec) return spec
  const root = parsePositionedJson(source)
  const data = exactJsonMember(root ?? undefined, 'data')?.value
  if (root?.kind !== 'object' || data?.kind !== 'array') return NOT_PLAIN
  if (!data.items.every(({ kind }) => kind === 'object')) return NOT_PLAIN
  return { spec, root, data, labelKey: spec.pie?.labelKey ?? spec.xKey, series: seriesOf(spec) }
}

/** The row's entry for a key of the data. The row's place has the name `source`, which a chart's column may have too. */
const entryOf = (key: string) => (key === 'source' || key === 'from' ? `data:${key}` : key)

/**
 * The prefix keeps a colour apart from the model's other entries: a series with the key `title`
 * gets `color:title`.
 */
const colorKey = (key: string) => `color:${key}`

/** A text that is no number has none to show. */
function numberIn(source: string, item: JsonNode | undefined, key: string): number | '' {
  // An empty text counts as 0, as `Number('')` does, while `n/a` gives an empty entry. rowChanges
  // compares with this same reading, so what was shown and left alone is no change.
  const value = Number(shownMember(source, item, key, exactJsonMember))
  return Number.isFinite(value) ? value : ''
}

/** The columns of numbers. A chart may plot its own labels; they are edited as labels. */
const valueKeysOf = ({ series, labelKey }: Pick<ReadChart, 'series' | 'labelKey'>) =>
  series.map(({ key }) => key).filter((key) => key !== labelKey)

function modelOf(source: string, chart: ReadChart): ControlModel {
  const { spec, data, labelKey, series } = chart
  // Only a series with a colour gets a `color:` entry, and that entry is what makes fieldsOf show
  // a colour field.
  const colors = series.flatMap(({ key, color }) => (color === undefined ? [] : [[key, color] as const]))
  return {
    type: spec.type,
    title: spec.title ?? '',
    stacked: Boolean(exactJsonMember(chart.root, 'stacked') && spec.stacked),
    labelKey,
    valueKeys: series.map(({ key }) => key),
    valueLabels: series.map(({ label }) => label),
    colors: Object.fromEntries(colors),
    ...Object.fromEntries(colors.map(([key, color]) => [colorKey(key), color])),
    rows: data.items.map((item, index) => ({
      source: index,
      ...Object.fromEntries(valueKeysOf(chart).map((key) => [entryOf(key), numberIn(source, item, key)])),
      [entryOf(labelKey)]: shownMember(source, item, labelKey, exactJsonMember),
    })),
  }
}

const listAt = (model: ControlModel, key: string): string[] => {
  const list = ownValue(model, key)
  return Array.isArray(list) ? list.map(shownText) : []
}

/**
 * Works from the model alone, which is why modelOf stores the series as parallel lists of keys and
 * labels. The fields follow the type in the model, not the one in the source.
 */
function fieldsOf(model: ControlModel): ControlField[] {
  const type = textAt(model, 'type')
  const labelKey = textAt(model, 'labelKey')
  const labels = listAt(model, 'valueLabels')
  const series = listAt(model, 'valueKeys').map((key, index) => ({ key, label: labels[index] || key }))
  // The label column is left out, as in valueKeysOf, because both columns would otherwise share
  // one entry of the row.
  const values = series.filter(({ key }) => key !== labelKey)
  const inline = type === 'pie'
  return [
    { kind: 'choice', key: 'type', label: 'Type', options: type === 'scatter' ? [...TYPES, SCATTER] : TYPES },
    { kind: 'text', key: 'title', label: 'Title', inline: true },
    ...((type === 'bar' || type === 'area') && series.length > 1
      ? [{ kind: 'toggle', key: 'stacked', label: 'Stacked' } as const]
      : []),
    ...series
      .filter(({ key }) => ownValue(model, colorKey(key)) !== undefined)
      .map(({ key, label }) => ({ kind: 'color', key: colorKey(key), label }) as const),
    {
      kind: 'rows',
      key: 'rows',
      label: 'Data',
      minRows: 1,
      columns: [
        { kind: 'text', key: entryOf(labelKey), label: 'Label', inline },
        ...values.map(({ key, label }) => ({ kind: 'number', key: entryOf(key), label, inline }) as const),
      ],
      // With two rows present, the new one is labelled `Item 3` and has 0 in its number columns.
      // It carries no `source`, so rowChanges writes all of its members.
      newRow: (rows) => ({
        ...Object.fromEntries(values.map(({ key }) => [entryOf(key), 0])),
        [entryOf(labelKey)]: `Item ${rows.length + 1}`,
      }),
    },
  ]
}

/**
 * Gives the differing members for a row with an old object, and the label and every number for a
 * new row.
 */
function rowChanges(source: string, chart: ReadChart, row: ControlRow): JsonChange[] {
  const place = sourceOf(row)
  const item = place === undefined ? undefined : chart.data.items[place]
  const { labelKey } = chart
  const label = textAt(row, entryOf(labelKey))
  const changes: JsonChange[] =
    item && label === shownMember(source, item, labelKey, exactJsonMember) ? [] : [{ key: labelKey, value: label }]
  for (const key of valueKeysOf(chart)) {
    const value = ownValue(row, entryOf(key))
    // A member without a readable number shows as empty and keeps its text in the source as long
    // as the row's entry stays empty.
    if (item && value === numberIn(source, item, key)) continue
    changes.push({ key, value: value ?? 0 })
  }
  return changes
}

/**
 * JSON.stringify drops an undefined member, so an entry without a colour is just `{"key":"a"}`.
 */
const seriesEntry = (key: string, color?: string) => JSON.stringify({ key, color })

/** The series list with the changed colours: as a change of the root when there is no list yet, else within the list. */
function colorEdits(source: string, { root, series }: ReadChart, changed: ReadonlyMap<string, string>) {
  const list = exactJsonMember(root, 'series')?.value
  if (list?.kind !== 'array') {
    // With the series a and b and only b changed, this is `[{"key":"a"},
    // {"key":"b","color":"#ff0000"}]`. Leaving a out would make the new list name b alone.
    const raw = `[${series.map(({ key }) => seriesEntry(key, changed.get(key))).join(', ')}]`
    return { changes: [{ key: 'series', raw }], splices: [] }
  }
  // An object with this key wins over a bare scalar such as `"a"`, wherever the two stand in the
  // list.
  const entryFor = (key: string) =>
    list.items.find((item) => {
      const named = exactJsonMember(item, 'key')?.value
      return named?.kind === 'scalar' && named.value === key
    }) ?? list.items.find((item) => item.kind === 'scalar' && item.value === key)
  const splices: Splice[] = []
  // A list that names some series is taken for all of them, so one that named none gets them all.
  const namesNone = series.every(({ key }) => !entryFor(key))
  const missing: string[] = namesNone ? series.map(({ key }) => seriesEntry(key, changed.get(key))) : []
  // An object gets only its colour edited, and a bare key is replaced by an object. A series
  // without an entry is appended, unless `missing` already has the full set, which would name it
  // twice.
  for (const [key, color] of changed) {
    const entry = entryFor(key)
    if (entry?.kind === 'object')
      splices.push(...editJsonMembers(source, entry, [{ key: 'color', value: color }], exactJsonMember))
    else if (entry) splices.push({ start: entry.start, end: entry.end, text: seriesEntry(key, color) })
    else if (!namesNone) missing.push(seriesEntry(key, color))
  }
  const last = list.items.at(-1)
  if (missing.length > 0) {
    // A list with fewer than two items has no gap between items to copy, so a comma and a space
    // serve. After a last item the addition starts with the separator; in an empty list it
    // replaces whatever stands between the brackets.
    const separator = list.items.length > 1 ? itemSeparatorOf(source, list) : ', '
    const addition = missing.join(last ? separator : ', ')
    splices.push(
      last
        ? { start: last.end, end: last.end, text: separator + addition }
        : { start: list.start + 1, end: list.end - 1, text: addition },
    )
  }
  return { changes: [], splices }
}

/**
 * Edits are collected as splices against the offsets of the unedited source and applied together
 * at the end. Applying some of them earlier would shift the places of the rest.
 */
function write(model: ControlModel, source: string, chart: ReadChart): string {
  const { root, series } = chart
  const before = modelOf(source, chart)
  const changes: JsonChange[] = []
  const type = textAt(model, 'type')
  if (type !== before.type) {
    // A chart that states its type only as `chartType` keeps that member instead of getting a
    // second one beside it.
    const key = !exactJsonMember(root, 'type') && exactJsonMember(root, 'chartType') ? 'chartType' : 'type'
    changes.push({ key, value: type })
  }
  const title = textAt(model, 'title')
  if (title !== before.title) changes.push(textChange('title', title))
  if (Boolean(model.stacked) !== before.stacked) changes.push({ key: 'stacked', value: Boolean(model.stacked) })
  const rows = rowsAt(model, 'rows').map((row) => ({ source: sourceOf(row), changes: rowChanges(source, chart, row) }))
  const splices = rewriteObjects(source, chart.data, rows, exactJsonMember)
  // The series and their colours were read under the old type, so colours are written only when
  // the type stays the same.
  if (type === before.type) {
    const changed = new Map<string, string>()
    for (const { key, color } of series) {
      const chosen = textAt(model, colorKey(key))
      // An emptied colour counts as unchanged, and so does one that differs only in case, such as
      // `#FF0000` for `#ff0000`.
      const isChanged = color !== undefined && chosen.trim() !== '' && chosen.toLowerCase() !== color.toLowerCase()
      if (isChanged) changed.set(key, chosen)
    }
    if (changed.size > 0) {
      const edits = colorEdits(source, chart, changed)
      changes.push(...edits.changes)
      splices.push(...edits.splices)
    }
  }
  return applySplices(source, [...editJsonMembers(source, root, changes, exactJsonMember), ...splices])
}

export const chartControl = controlThatReads({ type: 'chart', read: readChart, modelOf, fields: fieldsOf, write })
