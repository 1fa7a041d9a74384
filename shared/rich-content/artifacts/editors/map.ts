/*
 * Lets a JSON map with a list of places be edited as a table of rows, and writes the edits back
 * into the source text. `readMap` parses the text and finds the list, `modelOf` turns it into rows
 * that remember their index as `source`, and `fieldsOf` chooses the columns. `write` later uses
 * those indexes to find each place again, so it needs the same source and parsed map that the
 * model came from. Edits are gathered as splices against the unedited text and applied together at
 * the end.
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
  type JsonChange,
  type JsonNode,
  type JsonObject,
  parsePositionedJson,
  rewriteObjects,
  shownMember,
  textChange,
  textMember,
} from './positioned-json'

const NOT_PLAIN: ControlRefusal = { error: 'Only a plain JSON map with a list of places can be edited with controls.' }

const LABEL_KEYS = ['label', 'name']
const LATITUDE_KEYS = ['lat', 'latitude']
const LONGITUDE_KEYS = ['lng', 'lon', 'longitude']

interface ReadMap {
  /** The object around the list; nothing when the list stands alone. */
  readonly holder?: JsonObject
  readonly places: JsonArray
  readonly hasCoordinates: boolean
}

/**
 * The order of `names` decides, not the order in the object: a place with both `name` and `label`
 * gives `label`. Anything but an object gives nothing.
 */
const keyIn = (place: JsonNode | undefined, names: readonly string[]): string | undefined =>
  names.find((name) => place?.kind === 'object' && place.members.some(({ key }) => key === name))

/** How this place names what the fields show. */
const namesIn = (place: JsonNode | undefined) => ({
  label: keyIn(place, LABEL_KEYS) ?? 'label',
  lat: keyIn(place, LATITUDE_KEYS) ?? 'lat',
  lng: keyIn(place, LONGITUDE_KEYS) ?? 'lng',
  description: 'description',
})

function readMap(source: string): ReadMap | ControlRefusal {
  const root = parsePositionedJson(source)
  const lists = ['markers', 'places'].map((key) => findJsonMember(root ?? undefined, key)?.value)
  // A bare array is the list itself. Within an object the first key that holds an array wins, so
  // `places` counts only when `markers` is missing or is no array.
  const places = root?.kind === 'array' ? root : lists.find((list) => list?.kind === 'array')
  // An empty list is refused because `rowChanges` takes the last place as the pattern for a new
  // one.
  if (places?.kind !== 'array' || places.items.length === 0) return NOT_PLAIN
  if (!places.items.every(({ kind }) => kind === 'object')) return NOT_PLAIN
  return {
    holder: root?.kind === 'object' ? root : undefined,
    places,
    hasCoordinates: places.items.every((place) => keyIn(place, LATITUDE_KEYS) && keyIn(place, LONGITUDE_KEYS)),
  }
}

const titleOf = ({ holder }: ReadMap): string => textMember(holder, 'title') ?? ''

function modelOf(source: string, map: ReadMap): ControlModel {
  const { holder, places, hasCoordinates } = map
  return {
    title: titleOf(map),
    hasTitle: holder !== undefined,
    hasCoordinates,
    rows: places.items.map((place, index) => {
      // Names are looked up for each place, so one list may mix `lat` with `latitude`. A place
      // `{"name": "A", "latitude": 1, "lon": 2}` is read through `name`, `latitude` and `lon`.
      const names = namesIn(place)
      return {
        source: index,
        label: shownMember(source, place, names.label),
        lat: hasCoordinates ? shownMember(source, place, names.lat) : '',
        lng: hasCoordinates ? shownMember(source, place, names.lng) : '',
        description: shownMember(source, place, names.description),
      }
    }),
  }
}

function fieldsOf({ hasTitle, hasCoordinates }: ControlModel): ControlField[] {
  const coordinates = [
    { kind: 'number', key: 'lat', label: 'Lat' },
    { kind: 'number', key: 'lng', label: 'Lng' },
  ] as const
  const rows: ControlField = {
    kind: 'rows',
    key: 'rows',
    label: 'Places',
    minRows: 1,
    columns: [
      { kind: 'text', key: 'label', label: 'Label' },
      ...(hasCoordinates ? coordinates : []),
      { kind: 'text', key: 'description', label: 'Note' },
    ],
    // With three places the next is "Place 4". The zeros go unused when the list has no coordinate
    // columns, since `rowChanges` then skips both keys.
    newRow: ({ length }) => ({ label: `Place ${length + 1}`, lat: 0, lng: 0, description: '' }),
  }
  return hasTitle ? [{ kind: 'text', key: 'title', label: 'Title', inline: true }, rows] : [rows]
}

/**
 * Text that is no finite number becomes 0: "12.5" gives 12.5, while "abc", "" and "Infinity" give
 * 0.
 */
const coordinateOf = (text: string) => (Number.isFinite(Number(text)) ? Number(text) : 0)

function rowChanges(source: string, { places, hasCoordinates }: ReadMap, row: ControlRow): JsonChange[] {
  const isNew = sourceOf(row) === undefined
  // A new row has no source and borrows the last place, so its values are written under the key
  // names that place uses.
  const place = places.items[sourceOf(row) ?? places.items.length - 1]
  const names = namesIn(place)
  // Comparing with the shown text keeps untouched members out of the changes. A new row counts as
  // changed throughout, or it would keep the values of the place it copies.
  const isChanged = (key: keyof typeof names) => isNew || textAt(row, key) !== shownMember(source, place, names[key])
  const changes: JsonChange[] = isChanged('label') ? [{ key: names.label, value: textAt(row, 'label') }] : []
  for (const key of hasCoordinates ? (['lat', 'lng'] as const) : []) {
    if (isChanged(key)) changes.push({ key: names[key], value: coordinateOf(textAt(row, key)) })
  }
  if (isChanged('description')) {
    const note = textAt(row, 'description')
    // A new place is a copy of the last one, whose note says nothing about it.
    changes.push({ key: names.description, value: isNew && note === '' ? undefined : note })
  }
  return changes
}

function write(model: ControlModel, source: string, map: ReadMap): string {
  const { holder, places } = map
  const rows = rowsAt(model, 'rows').map((row) => ({ source: sourceOf(row), changes: rowChanges(source, map, row) }))
  const splices = rewriteObjects(source, places, rows)
  const title = textAt(model, 'title')
  // A list that stands alone has no object to carry a title, so nothing is written for it.
  if (holder && title !== titleOf(map)) {
    splices.push(...editJsonMembers(source, holder, [textChange('title', title)]))
  }
  return applySplices(source, splices)
}

export const mapControl = controlThatReads({ type: 'map', read: readMap, modelOf, fields: fieldsOf, write })
