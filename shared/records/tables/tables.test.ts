/*
 * Checks how the readers treat incomplete or wrongly typed store answers, and under which section
 * a table is listed. The readers get plain objects, so no store is needed. One small accepted
 * answer is the base that the copy tests change or extend.
 */
import { expect, test } from 'vitest'
import {
  copiesUnderWayOf,
  isSystemTable,
  tableCatalogue,
  tableCopyProgressOf,
  tableCopyResultOf,
  tableLaneOf,
  tableMoveFactsOf,
} from '.'

/**
 * The least that both copy readers accept. Each case below replaces one member, so that member
 * alone explains the undefined.
 */
const COPY = { duplicated: true, status: 'done', table: { id: 'c' } }

test.for([{ duplicated: 'true' }, { status: 'paused' }, { table: {} }])(
  'with %j it is no answer about a copy',
  (change) => {
    const response = { ...COPY, ...change }
    expect({ progress: tableCopyProgressOf(response), result: tableCopyResultOf(response) }).toEqual({
      progress: undefined,
      result: undefined,
    })
  },
)

test('what the store leaves out has its default', () => {
  expect(tableCopyProgressOf(COPY)).toMatchObject({
    tableName: 'The copy',
    step: '',
    pass: null,
    fields: { done: 0 },
    records: null,
  })
  expect(
    tableCopyResultOf({ ...COPY, left_behind: { archived_records: 2, hidden_columns: { pay: '3' } } }),
  ).toMatchObject({
    path: '/data/c',
    organization: null,
    from: { id: '', name: 'the table it was copied from' },
    archivedRecordsLeft: 2,
    recordsNotYoursLeft: null,
    hiddenColumns: { pay: 3 },
  })
  // The first entry says 'done' and is still listed as 'copying'; the empty one has no table id
  // and is dropped.
  expect(copiesUnderWayOf([COPY, {}])).toMatchObject([{ tableId: 'c', tableName: 'A copy', status: 'copying' }])
  const home = {
    table: { id: 't' },
    organization: { id: 'o', name: 'O' },
    destinations: [{ id: 'd', ok: 'true' }, { name: 'x' }],
  }
  expect(tableMoveFactsOf(home)).toMatchObject({
    mayMove: false,
    destinations: [{ name: 'An organization', role: 'member', ok: false }],
  })
})

// Several cases fit two sections and so pin the order of the checks in tableLaneOf: ' list ' is
// trimmed and wins over platform_owned, while a filled kept_for wins over the kind 'form'.
test.for<[object, string]>([
  [{ kind: 'list', kept_for: 'agent_output' }, 'agent_outputs'],
  [{ kind: ' list ', platform_owned: true }, 'lists'],
  [{ kind: 'form', kept_for: 'context' }, 'platform_tables'],
  [{ platformOwned: true }, 'platform_tables'],
  [{ kind: 'form' }, 'built_on'],
  [{ kind: 'prompt_block', one_page: true }, 'prompt_blocks'],
  [{ one_page: true }, 'one_page'],
  [{ kind: '', kept_for: ' ' }, 'tables'],
])('%j is listed under %s', ([table, lane]) => {
  // This holds because no case sets is_kernel or kept_by_the_app, which make a table a system
  // table whatever its lane.
  const isSystem = lane === 'platform_tables'
  expect({ lane: tableLaneOf(table), isSystem: isSystemTable(table) }).toEqual({ lane, isSystem })
})

// The list comes first in the input, so the result shows that the order of TABLE_SECTIONS decides.
test("the catalogue puts the organization's own tables first", () => {
  expect(tableCatalogue([{ kind: 'list' }, {}]).map(({ section }) => section)).toEqual(['tables', 'lists'])
})
