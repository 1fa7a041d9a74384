/*
 * Checks the sentence that each kind of malformed address gets, and null for the well-formed ones.
 * The first table goes through kindAddressProblem, the second through the stricter
 * tableRecordAddressProblem, and the last test covers what recordRelationAddress builds.
 */
import { expect, test } from 'vitest'
import { kindAddressProblem, recordRelationAddress, tableRecordAddressProblem } from './addresses'

/**
 * Ends in a capital A, so the rows that expect null also show that ids in capitals are accepted.
 */
const ID = '00000000-0000-4000-8000-00000000000A'
const relation = (members: object) => ({ __kind: 'relation', ...members })

// Rows that break two rules fix the order of the checks. With table:x and copy the table id is
// named first; with kindDefinitionId x and copy it is the odd key. A run with snapshot and copy
// gets the snapshot sentence, as that key stands first.
test.for<[unknown, string | null]>([
  [[], 'A kind address is an object.'],
  [{ __kind: 'a', list: [{ __kind: '' }] }, 'A __kind is named or absent, never blank (rule 31).'],
  [{}, 'A kind address names its kind in __kind.'],
  [{ __kind: 1 }, 'A __kind is a kind slug.'],
  [{ __kind: 'Task' }, 'Task is not a kind slug.'],
  [{ __kind: 'a.b-c_1', any: 1 }, null],
  [
    { kindDefinitionId: 'x', copy: 1 },
    'A saved-shape address holds kindDefinitionId, instanceId, kind and title only, not copy.',
  ],
  [{ kindDefinitionId: ID }, 'A saved-shape address names its kindDefinitionId and instanceId as ids.'],
  [{ kindDefinitionId: ID, instanceId: ID, kind: ' ' }, 'A saved-shape address names its kind, or leaves it out.'],
  [{ kindDefinitionId: ID, instanceId: ID, title: 1 }, null],
  [{ __kind: 'table:x', copy: 1 }, 'A table kind is table:<the table id>.'],
  [
    { __kind: `table:${ID}`, copy: 1 },
    'A table record address holds its record id and a label only, not copy: the values are read live.',
  ],
  [{ __kind: `table:${ID}` }, 'A table record address names the record by its id (_record_id).'],
  [{ __kind: `table:${ID}`, _record_id: ID }, null],
  [relation({ token: 'run', snapshot: 1, copy: 1 }), 'A slot keeps a relation, never a copy of the record (snapshot).'],
  [relation({ token: 'run', name: 1 }), 'A run address holds _record_id, node and label only, not name.'],
  [
    relation({ token: 'run', _record_id: null }),
    'A run address names the run by its id (_record_id), or leaves it out for the run the page shows.',
  ],
  [relation({ token: 'run', node: '' }), 'A run address names its node, or leaves it out.'],
  [relation({ token: 'run' }), null],
  [relation({ token: 'operation' }), 'An operation address names the operation by its id (_record_id).'],
  [relation({ token: 'page_value', name: ' ' }), 'A page value address names the value (name).'],
  [relation({ token: 'page_value', name: 'a', label: 1 }), "A relation's label is words."],
  [relation({ record_id: ID }), 'A relation names the record it points at by its id (_record_id).'],
  [{ __kind: 'platform_record', record_id: ID }, null],
  [relation({ _record_id: ID, copy: 1 }), 'A relation holds _record_id, token, table_id and label only, not copy.'],
  [relation({ _record_id: ID, token: 'Run' }), 'A relation\'s token is "record" or an entity token.'],
  [relation({ _record_id: ID, table_id: 'x' }), "A relation's table_id is a table id."],
])('the address %j: %s', ([value, problem]) => {
  expect(kindAddressProblem(value)).toBe(problem)
})

const COPY = 'A Rivoro kind block keeps an address (a relation or a table record), never a copy.'
// The first two values are well formed but point at no record, so they get the caller's sentence;
// a relation without an id keeps its own problem. In the last row the spaces around the id are
// trimmed and the table x is dropped, since either would make the address malformed.
test.for<[unknown, string | null]>([
  [{ __kind: 'task' }, COPY],
  [relation({ token: 'run' }), COPY],
  [relation({}), 'A relation names the record it points at by its id (_record_id).'],
  [recordRelationAddress(` ${ID} `, 'x'), null],
])('as the address of a record, %j: %s', ([value, problem]) => {
  expect(tableRecordAddressProblem(value)).toBe(problem)
})

test('the address of a record names its table only by an id', () => {
  // As x is no id, the table_id key is left out.
  expect(recordRelationAddress(ID, 'x')).toEqual({ __kind: 'relation', token: 'record', _record_id: ID })
  expect(recordRelationAddress(ID, ID)).toHaveProperty('table_id', ID)
})
