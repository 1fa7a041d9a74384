/*
 * Checks that a zone read for an organization reaches its datetime fields, and the relative date
 * filters that name no zone of their own.
 */
import { consoleLines } from '@quendal/data/testing/console'
import { expect, test, vi } from 'vitest'
import { refused, scriptedRecords } from '../testing/scripted-store'
import { fieldPresentationVersion, presentFields, readyFieldPresentations } from './presentation'

test("an organization's zone reaches its time fields once it is read, and the windows of its totals", async () => {
  consoleLines('error')
  const organization_id = crypto.randomUUID()
  const script = { agg_calendar: { time_zone: 'Asia/Tokyo' }, record_aggregate: [] }
  const { records, argsOf } = scriptedRecords(script, { organizationId: organization_id })
  // Made later, but its person may not read this organization's calendar.
  const stranger = scriptedRecords({ agg_calendar: refused('42501') })
  const fields = ['datetime', 'date'].map((kind) => ({ id: kind, key: kind, config: { kind }, organization_id }))
  expect(presentFields('t', fields)).toBe(fields)

  const rose = vi.fn()
  fieldPresentationVersion.subscribe(rose)
  // The id is given twice, yet listeners hear once: whichever read ends second finds the same zone
  // stored and returns before raising the version.
  await readyFieldPresentations([organization_id, organization_id])
  expect(rose).toHaveBeenCalledOnce()
  expect(presentFields('t', fields).map((field) => field.display_format?.options)).toEqual([
    { businessZone: 'Asia/Tokyo' },
    undefined,
  ])

  // The stranger was asked and refused, yet the zone arrived, so one client's refusal does not end
  // the search.
  expect(stranger.doors()).toEqual(['agg_calendar'])

  await records.recordAggregate({
    table_id: 't',
    filter: { a: { relative: 'today' }, b: { relative: 'today', tz: 'UTC' } },
  })
  expect(argsOf('record_aggregate')[0]?.p_filter).toMatchObject({ a: { tz: 'Asia/Tokyo' }, b: { tz: 'UTC' } })
})
