import { expect, onTestFinished, test, vi } from 'vitest'
import { onRecordsChanged } from '../../signals'
import { dataOf, errorOf } from '../../testing/results'
import { refused, type StoreScript, scriptedRecords } from '../../testing/scripted-store'

function announcedRecords(): string[] {
  const ids: string[] = []
  onTestFinished(onRecordsChanged((id) => ids.push(id)))
  return ids
}

test("a batch goes in the store's form under one op id, and its records are announced", async () => {
  const announced = announcedRecords()
  const { records, sent } = scriptedRecords({ record_change_many: [{ id: 'a' }, {}] })
  await records.recordChangeMany({
    table_id: 't',
    changes: [
      { op: 'insert', data: { a: 1 } },
      { op: 'update', record_id: 'r', patch: {}, expected_version: null },
      { record_id: 's' },
    ],
  })
  expect(sent[0]?.args.p_changes).toStrictEqual([
    { op: 'insert', data: { a: 1, _op_id: 'op' } },
    { op: 'update', record_id: 'r', patch: { _op_id: 'op' } },
    { op: 'archive', record_id: 's' },
  ])
  expect({ opId: sent[0]?.options?.opId, announced }).toEqual({ opId: 'op', announced: ['a'] })
})

test('a page is not left without a word while it writes, and freely afterwards, also after a refusal', async () => {
  const page = new EventTarget()
  vi.stubGlobal('window', page)
  vi.stubGlobal('document', { documentElement: { dataset: {} } })
  onTestFinished(() => void vi.unstubAllGlobals())
  const asksBeforeLeaving = () => !page.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  const response = Promise.withResolvers<unknown>()
  const { records } = scriptedRecords({ record_write: () => response.promise, record_delete: refused('42501') })
  const writing = records.recordWrite({ table_id: 't', data: { name: 'A' } })
  await records.recordDelete({ record_id: 'r' })
  expect(asksBeforeLeaving()).toBe(true)
  response.resolve('a')
  await writing
  expect(asksBeforeLeaving()).toBe(false)
})

const SEEDING = { do: 'add_row', token: 'task', add: { columns: {}, custom: {} } }

test.for<[StoreScript, object, string[]]>([
  [{ button_press: { do: 'run_automation' } }, { data: { do: 'run_automation' } }, ['pressed']],
  [{ button_press_answered: { do: 'run_action', result: { records: [{ record_id: 'a' }, {}] } } }, { ok: true }, ['a']],
  [{ button_press_answered: refused('23514'), button_press: {} }, { error: { code: 'refused_by_rule' } }, []],
  [{ button_press: { do: 'add_row', record_id: 'new' } }, { ok: true }, ['new']],
  [{ button_press: SEEDING, entity_row_seed: { id: 'seed' } }, { data: { token: 'task', record_id: 'seed' } }, []],
  [{ button_press: SEEDING, entity_row_seed: refused('42501') }, { error: { code: 'door' } }, []],
])('a button press over %j', async ([script, result, changed]) => {
  const announced = announcedRecords()
  const press = scriptedRecords(script).records.buttonPress({ record_id: 'pressed', field_id: 'f', answers: { a: 1 } })
  expect({ result: await press, announced }).toMatchObject({ result, announced: changed })
})

test('without a row a capture gives null, but a token is neither issued nor called invalid', async () => {
  const { records, reports } = scriptedRecords({ capture_submit: [], anon_token_verify: [], anon_token_issue: {} })
  expect(await dataOf(records.captureSubmit({ sheet_id: 's', client_key: 'k' }))).toBeNull()
  const refusals = [
    await errorOf(records.anonTokenVerify({ secret: 's', origin: 'o' })),
    await errorOf(records.anonTokenIssue({ mode: 'read' })),
  ]
  expect({ refusals, reports }).toMatchObject({ refusals: [{ code: 'internal' }, { code: 'internal' }], reports: [] })
})

test('a field sent for approval is declared as any other', async () => {
  const { records, argsOf } = scriptedRecords({ work_approval_request: {} })
  await records.workApprovalRequest({
    subject_id: 's',
    change: { kind: 'field_add', field: { key: ' a ', type: 'List', allow_other: true } },
  })
  expect(argsOf('work_approval_request')).toEqual([
    {
      p_organization_id: 'org',
      p_subject_id: 's',
      p_change: { kind: 'field_add', field: { key: 'a', type: 'list', config: { allow_other: true } } },
      p_note: null,
      p_approver_id: null,
      p_origin: 'person',
      p_conversation_id: null,
    },
  ])
})

test('the door without icons is asked when the one with icons refuses or returns nothing', async () => {
  for (const withIcons of [[], refused('42501')]) {
    const { records } = scriptedRecords({
      relation_words_with_icons_many: withIcons,
      relation_words_many: [{ record_id: 'a', words: 'A', archived: true, table_icon: 'box' }],
    })
    expect(await records.relationWordsMany({ field_id: 'f', record_ids: ['a'] })).toEqual({
      ok: true,
      data: { a: 'A' },
      archived: ['a'],
      icons: { a: { icon: null, tableIcon: 'box' } },
    })
  }
})
