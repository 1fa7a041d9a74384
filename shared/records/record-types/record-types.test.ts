/*
 * Checks the lookups from tables and other names to record types, and that the features named by
 * types exist.
 */
import { FEATURE_TABLE } from '@quendal/icons'
import { expect, test } from 'vitest'
import { RECORD_TYPE_TOKENS, RECORD_TYPES, recordTypeForTable, resolveRecordType } from '.'

// The last row shows that a name inherited by plain objects finds nothing.
test.for([
  ['projects', 'tasks', 'task'],
  ['files', 'files', 'file'],
  ['custom', 'record', 'record'],
  ['custom', 'constructor', undefined],
] as const)('%s.%s holds %s', ([schema, table, type]) => expect(recordTypeForTable(schema, table)).toBe(type))

test('other names lead to a type, and nothing else does', () => {
  const names = ['task', 'picklist', 'custom.record', 'workflow.review_issue', 'constructor', '', null]
  expect(names.map(resolveRecordType)).toEqual([
    'task',
    'pick_list',
    'record',
    'workflow_review_issue',
    undefined,
    undefined,
    undefined,
  ])
})

test('every type has an entry, whose feature area exists', () => {
  expect(RECORD_TYPES.size).toBe(RECORD_TYPE_TOKENS.length)
  // A type without a feature adds an empty list, which `flatMap` removes, so only named features
  // are checked.
  const features = [...RECORD_TYPES.values()].flatMap(({ feature }) => feature ?? [])
  expect(features.filter((feature) => !Object.hasOwn(FEATURE_TABLE, feature))).toEqual([])
})
