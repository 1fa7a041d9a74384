import { expect, test, vi } from 'vitest'
import { scriptedRecords } from '../testing/scripted-store'
import { fieldPresentationVersion, presentFields, readyFieldPresentations } from './presentation'

test("an organization's zone reaches its time fields once it is read, and the windows of its totals", async () => {
  const organization_id = crypto.randomUUID()
  const script = { agg_calendar: { time_zone: 'Asia/Tokyo' }, record_aggregate: [] }
  const { records, argsOf } = scriptedRecords(script, { organizationId: organization_id })
  const fields = ['datetime', 'date'].map((kind) => ({ id: kind, key: kind, config: { kind }, organization_id }))
  expect(presentFields('t', fields)).toBe(fields)

  const rose = vi.fn()
  fieldPresentationVersion.subscribe(rose)
  await readyFieldPresentations([organization_id, organization_id])
  expect(rose).toHaveBeenCalledOnce()
  expect(presentFields('t', fields).map((field) => field.display_format?.options)).toEqual([
    { businessZone: 'Asia/Tokyo' },
    undefined,
  ])

  await records.recordAggregate({
    table_id: 't',
    filter: { a: { relative: 'today' }, b: { relative: 'today', tz: 'UTC' } },
  })
  expect(argsOf('record_aggregate')[0]?.p_filter).toMatchObject({ a: { tz: 'Asia/Tokyo' }, b: { tz: 'UTC' } })
})
