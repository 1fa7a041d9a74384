/*
 * Turns the store's loosely typed answers about moving a table to another organization into typed
 * facts with defaults. tableMoveFactsOf reads how things stand before a move, and tableMoveOf
 * reads the outcome of one; both return undefined when an id they need is absent. They share
 * namedOf, whose empty id is the sign that the store named nothing, and carriesOf for the counts.
 */
import { filledOr, numberOr, recordOf, recordsOf, type Stored, textsOf } from '@quendal/data/stored-values'

export interface Named {
  readonly id: string
  readonly name: string
}

/**
 * A missing count becomes 0. Where unknown has to differ from zero, call numberOr with null
 * instead.
 */
export const countOf = (stored: unknown) => numberOr(stored, 0)

/** Reads an id and a name. The id is empty where the store gives none. */
export function namedOf(stored: unknown, defaultName: string): Named {
  const { id, name } = recordOf(stored)
  return { id: filledOr(id, ''), name: filledOr(name, defaultName) }
}

/**
 * A missing id stays empty here, and tableMoveFactsOf then drops the destination. ok needs a
 * literal true; the text 'true' gives false.
 */
const destinationOf = (stored: Stored) => ({
  ...namedOf(stored, 'An organization'),
  slug: filledOr(stored.slug, null),
  role: filledOr(stored.role, 'member'),
  ok: stored.ok === true,
  why: filledOr(stored.why, null),
})

const carriesOf = (stored: Stored) => ({
  fields: countOf(stored.fields),
  records: countOf(stored.records),
  inTrash: countOf(stored.in_trash),
  choiceLists: countOf(stored.choice_lists),
  withIt: countOf(stored.with_it),
  tablesInside: countOf(stored.tables_inside),
  linksAcross: countOf(stored.links_across),
})

/** Where a table lives, and where it may move. */
export interface TableMoveFacts {
  readonly table: Named & { readonly version: number }
  readonly organization: Named
  readonly mayMove: boolean
  readonly whyNot: string | null
  readonly heldBy: readonly string[]
  readonly destinations: readonly ReturnType<typeof destinationOf>[]
  /** What would move with it. */
  readonly carries: ReturnType<typeof carriesOf>
}

export function tableMoveFactsOf(response: unknown): TableMoveFacts | undefined {
  const stored = recordOf(response)
  // The organization's default name is empty so that the check below can notice a missing name,
  // which a worded default would hide. A table without a name passes as 'This table'.
  const [table, organization] = [namedOf(stored.table, 'This table'), namedOf(stored.organization, '')]
  if (!table.id || !organization.id || !organization.name) return undefined
  return {
    table: { ...table, version: countOf(recordOf(stored.table).version) },
    organization,
    mayMove: stored.may_move === true,
    whyNot: filledOr(stored.why_not, null),
    heldBy: textsOf(stored.held_by),
    destinations: recordsOf(stored.destinations)
      .map(destinationOf)
      .filter(({ id }) => id),
    carries: carriesOf(recordOf(stored.carries)),
  }
}

export interface TableMove {
  readonly table: Named
  readonly from: Named
  readonly to: Named
  readonly carried: TableMoveFacts['carries']
}

export function tableMoveOf(response: unknown): TableMove | undefined {
  const stored = recordOf(response)
  const [table, to] = [namedOf(stored.table, 'This table'), namedOf(stored.to, 'An organization')]
  // The table and its destination need ids, but the origin may come back with an empty id and a
  // default name.
  if (stored.moved !== true || !table.id || !to.id) return undefined
  return { table, from: namedOf(stored.from, 'its organization'), to, carried: carriesOf(recordOf(stored.carried)) }
}
