/*
 * Checks the step from an access level to what a person may do, and the sentences that explain a
 * refusal. It covers the plain levels, the tables with rules of their own, and levels that could
 * not be read.
 */
import type { RecordTable } from '@quendal/records'
import { expect, test } from 'vitest'
import { accessSentence, levelFromAnswer, rightsFromLevel, tableRights, UNKNOWN_TABLE_RIGHTS, withAdmin } from '.'

const table = (more: object = {}): RecordTable => ({ id: 't', organization_id: 'o', ...more })
/**
 * Lists the fields that are exactly true, so `level` and `why` fall out while `known` shows up
 * beside the actions.
 */
const allowed = (rights: object) => Object.entries(rights).flatMap(([name, value]) => (value === true ? name : []))

test('each level may do what the ones below it may', () => {
  expect(allowed(rightsFromLevel('commenter'))).toEqual(['read', 'comment', 'known'])
  expect(allowed(rightsFromLevel('editor'))).toEqual([
    'read',
    'comment',
    'write',
    'add',
    'organise',
    'remove',
    'share',
    'known',
  ])
  // While the level is not known, even an admin is offered nothing.
  expect(allowed(rightsFromLevel('admin', false))).toEqual([])
})

test('sentences name what a person has and what it takes, unless both are called the same', () => {
  expect(accessSentence('structure', 'editor')).toBe(
    'You have Edit access here, and it takes Full access to change the columns of this table. Ask somebody with Full access on it to move you up.',
  )
  expect(accessSentence('remove', 'edit_content')).toBe(
    'Your Edit access here is not enough to archive this. Ask somebody with Full access on it to move you up.',
  )
  expect(accessSentence('read', null)).toMatch(/^You have not been given this/)
})

test('tables have exceptions of their own', () => {
  expect([{}, { members_add_rows: false }].map((more) => tableRights(table(more), 'viewer', true).add)).toEqual([
    true,
    false,
  ])
  expect(withAdmin(tableRights(table({ is_kernel: true }), 'admin', true)).reason).toMatch(/the platform ships/)
  // The lock takes away only changes to the columns: `admin` turns false while `share`, which
  // needs just an editor, stays.
  const locked = withAdmin(tableRights(table({ metadata: { locked: true } }), 'admin', true))
  expect([locked.admin, locked.share, locked.reason]).toEqual([
    false,
    true,
    expect.stringMatching(/^This database is locked/),
  ])
  expect(UNKNOWN_TABLE_RIGHTS.reason).toBe('Checking what you may do here. Nothing is offered until then.')
})

test('a level that can’t be read leaves the decision to the store', () => {
  const answers = [{ code: 'door' }, { code: 'unreachable' }, undefined] as const
  // A `door` refusal means no access, an unreachable store counts as editor whatever level came
  // along, and without a refusal the level itself holds.
  expect(answers.map((refusal) => levelFromAnswer(refusal, 'viewer'))).toEqual([undefined, 'editor', 'viewer'])
  // A level name that is not recognized counts as editor, but a missing level stays missing.
  expect([levelFromAnswer(null, 'owner' as never), levelFromAnswer(null, null)]).toEqual(['editor', undefined])
})
