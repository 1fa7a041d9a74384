import type { TableCells } from '@quendal/rich-content/artifacts/editors'
import { type EditedRow, type EditedTable, editedTableOf } from './edited-table'
import { putBack } from './restore'

/**
 * For each text of the new list, its place in the old one. Texts that occur only once are found again; if as many texts
 * lie between two of those as before, these count as the same ones, changed.
 */
function formerPlaces(before: readonly string[], now: readonly string[]): readonly (number | undefined)[] {
  const places = new Map<string, number | undefined>()
  for (const [place, text] of before.entries()) places.set(text, places.has(text) ? undefined : place)
  const former = Array<number | undefined>(now.length).fill(undefined)
  let last = { before: -1, now: -1 }
  const meetAt = (next: typeof last) => {
    const gap = next.now - last.now
    for (let step = 1; next.before - last.before === gap && step < gap; step++) {
      former[last.now + step] = last.before + step
    }
    last = next
  }
  for (const [index, text] of now.entries()) {
    const place = places.get(text)
    if (place === undefined || place <= last.before) continue
    former[index] = place
    meetAt({ before: place, now: index })
  }
  meetAt({ before: before.length, now: now.length })
  return former
}

/** The table that others have made of `before`. What was there already keeps its id. */
function withFormerIds(before: EditedTable, { headers, rows }: TableCells, firstId: number): EditedTable {
  let nextId = firstId
  const formerColumns = formerPlaces(
    before.columns.map(({ header }) => header),
    headers,
  )
  const shared = formerColumns.flatMap((was, column) => (was === undefined ? [] : [{ was, column }]))
  const formerRows = formerPlaces(
    before.rows.map(({ cells }) => JSON.stringify(shared.map(({ was }) => cells[was] ?? ''))),
    rows.map((cells) => JSON.stringify(shared.map(({ column }) => cells[column] ?? ''))),
  )
  return {
    columns: headers.map((header, place) => ({
      id: before.columns[formerColumns[place] ?? -1]?.id ?? nextId++,
      header,
    })),
    rows: rows.map((cells, place) => ({ id: before.rows[formerRows[place] ?? -1]?.id ?? nextId++, cells })),
    nextId,
  }
}

/** Finds a cell by the ids of its row and column; nothing where the table has no such place. */
function cellFinder({ columns, rows }: EditedTable) {
  const places = new Map(columns.map(({ id }, place) => [id, place]))
  const cellsById = new Map(rows.map(({ id, cells }) => [id, cells]))
  return (row: number, column: number): string | undefined => {
    const [cells, place] = [cellsById.get(row), places.get(column)]
    return cells && place !== undefined ? (cells[place] ?? '') : undefined
  }
}

interface Versions<Item> {
  readonly base: readonly Item[]
  readonly mine: readonly Item[]
  readonly theirs: readonly Item[]
}

/**
 * The items that were kept or added here, with those that others have added. What others removed goes, unless it was
 * changed here.
 */
function mergedItems<Item extends { readonly id: number }>(
  { base, mine, theirs }: Versions<Item>,
  isChangedHere: (item: Item) => boolean,
): readonly Item[] {
  const known = new Set(base.map(({ id }) => id))
  const left = new Set(theirs.map(({ id }) => id))
  const kept = mine.filter((item) => !known.has(item.id) || left.has(item.id) || isChangedHere(item))
  const added = theirs.filter(({ id }) => !known.has(id))
  return added.reduce<readonly Item[]>((items, item) => putBack(items, theirs, item).items, kept)
}

/**
 * The text of a table was changed by others while the person edited the table `before`. This keeps both changes; where
 * both changed the same cell, the person's own counts.
 */
export function withOthersChanges(before: TableCells, mine: EditedTable, others: TableCells): EditedTable {
  const base = editedTableOf(before)
  const theirs = withFormerIds(base, others, mine.nextId)
  const cellBefore = cellFinder(base)
  const cellHere = cellFinder(mine)
  const cellThere = cellFinder(theirs)
  const isChangedHere = (row: number, column: number) => {
    const was = cellBefore(row, column)
    return was !== undefined && (cellHere(row, column) ?? was) !== was
  }

  const headersBefore = new Map(base.columns.map(({ id, header }) => [id, header]))
  const headersThere = new Map(theirs.columns.map(({ id, header }) => [id, header]))
  const columns = mergedItems(
    { base: base.columns, mine: mine.columns, theirs: theirs.columns },
    ({ id, header }) => header !== headersBefore.get(id) || mine.rows.some((row) => isChangedHere(row.id, id)),
  ).map(({ id, header }) => ({
    id,
    header: header === headersBefore.get(id) ? (headersThere.get(id) ?? header) : header,
  }))

  const isRowChangedHere = ({ id }: EditedRow) => mine.columns.some((column) => isChangedHere(id, column.id))
  const rowsThere = new Map(theirs.rows.map((row) => [row.id, row]))
  const hasTheirColumns =
    columns.length === theirs.columns.length && columns.every(({ id }, place) => id === theirs.columns[place]?.id)
  const rows = mergedItems({ base: base.rows, mine: mine.rows, theirs: theirs.rows }, isRowChangedHere).map((row) => {
    const there = rowsThere.get(row.id)
    // An unchanged row is handed on as it is, so that its line in the text stays the same.
    if (there && hasTheirColumns && !isRowChangedHere(row)) return there
    const cells = columns.map(({ id }) => {
      const [here, other] = [cellHere(row.id, id), cellThere(row.id, id)]
      return (isChangedHere(row.id, id) ? here : (other ?? here)) ?? ''
    })
    const beyond = there ? there.cells.slice(theirs.columns.length) : row.cells.slice(mine.columns.length)
    return { id: row.id, cells: [...cells, ...beyond] }
  })
  return { columns, rows, nextId: theirs.nextId }
}
