/*
 * Adds a few tables, grants and functions to a local database, reads the catalog once and checks
 * the declarations and file texts made from it. The tests share that catalog and do not change it.
 */
import { Database } from '@quendal/local-platform/database'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { type Catalog, readCatalog } from './catalog'
import { tableDoorOf } from './declare'
import { doorFiles } from './files'

// What the platform's own schema does not have yet.
const ADDED = [
  `create table custom.links (a integer, b integer, label text, share_token text, is_archived boolean,
    project_id uuid unique references projects.projects, primary key (b, a))`,
  'grant select (a, b) on custom.links to anon',
  'grant select (a, b, label), update (a, b, label, is_archived) on custom.links to authenticated',
  'create table custom.closed (id integer)',
  `create function custom.links_of(p_ids uuid[], p_limit integer default 1) returns setof custom.links
    language sql as 'table custom.links'`,
  'create function custom.size(p_text text) returns integer language sql immutable return 1',
  'create function custom.size(p_list jsonb) returns integer language sql return 1',
  'create function custom.peek() returns boolean language sql stable return true',
]

let database: Database
let catalog: Catalog
beforeAll(async () => {
  database = await Database.open()
  // One at a time and in order, because the grants and `links_of` need the table to exist.
  for (const statement of ADDED) await database.rows(statement)
  catalog = await readCatalog(database)
})
afterAll(() => database.close())

/**
 * Runs of white space become one space, so the expected texts do not depend on line breaks.
 */
const generated = (name: string) => doorFiles(catalog)[`shared/data/tables/${name}.generated.ts`]?.replace(/\s+/g, ' ')

test('grants by column reach the declaration, and a table without a grant gets none', () => {
  const doors = catalog.relations.filter(({ name }) => ['links', 'closed'].includes(name)).map(tableDoorOf)
  // `closed` has no grant and is missing from the catalog. A list must match in length too, so the
  // single entry proves that.
  expect(doors).toMatchObject([
    {
      pk: ['b', 'a'],
      archive: 'is_archived',
      anonRead: true,
      anonColumns: ['a', 'b'],
      readColumns: ['a', 'b', 'label'],
      readOnlyColumns: ['share_token', 'project_id'],
      openColumns: ['a', 'b', 'label', 'is_archived', 'project_id'],
    },
  ])
})

test('functions are typed by their arguments and rows, overloads as one door', () => {
  // `links_of` returns a set and is not marked stable or immutable, hence `mayWrite`. The default
  // of `p_limit` makes it optional.
  expect(generated('custom')).toMatch(
    /links_of: FunctionDoor< \{ p_ids: readonly string\[\] \| null p_limit\?: number \| null \}, \{ a: number .*? \}\[\] > = \{[^}]*mayWrite: true/,
  )
  // The overload with `p_list` sorts before the one with `p_text`. Both answer with an integer, so
  // that type is written once.
  expect(generated('custom')).toContain(
    'size: FunctionDoor< { p_list: unknown } | { p_text: string | null }, number | null >',
  )
})

test('a function reads only when every overload is marked so', () => {
  // One overload of `size` is immutable but the other is unmarked, so `size` is not listed as
  // reading.
  expect(generated('door-list')?.match(/'custom\.(links_of|size|peek)'/g)).toEqual(["'custom.peek'"])
})

test('a unique foreign key embeds one row', () => {
  // `project_id` is unique, so a project has at most one link; otherwise the code would be `n`.
  expect(generated('embed-maps')).toContain("['projects.projects>links', '1']")
  // `links` has `is_archived` but neither `deleted_at` nor `archived_at`, which leaves the single
  // letter f.
  expect(generated('embed-maps')).toContain("['links', 'f']")
})
