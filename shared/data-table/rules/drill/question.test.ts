/*
 * Checks the rules of a drill question on plain values, without rows or a page. The cases run from
 * the texts that name dimensions, through labels, the choice of the next dimension and the way in
 * and back out of groups, to the sets that an answer needs. The last ones send questions through
 * the address and through JSON. Most share one list of dimensions, whose order and levels decide
 * many expected results, so a change there reaches far.
 */
import { expect, test } from 'vitest'
import {
  applyLevelShow,
  breakOut,
  drillInto,
  emptyQuestion,
  isCrossRef,
  nextDimension,
  offeredBreakouts,
  seeRecords,
} from './change-question'
import { backToCrumb, backToRoot, crumbs } from './crumbs'
import { dimensionLabel, dimensionRefs, splitGrain, splitSource, valueLabel } from './dimensions'
import { disambiguateLabels } from './group-labels'
import { groupingSets } from './groups'
import { isDrillQuestion } from './is-drill-question'
import type { DrillDimension, DrillQuestion, GroupValue, GroupValues } from './question'
import { addressHasQuestion, questionToAddress, readQuestionFromAddress } from './question-address'

/**
 * Status stands before owner although it has more groups, which lets declared order and order by
 * size be told apart. Paid names its own measures, and city names breakouts, one of them from a
 * source that this list does not hold.
 */
const DIMENSIONS: readonly DrillDimension[] = [
  { key: 'status', label: 'Status', kind: 'choice', cardinality: 'medium' },
  { key: 'owner', label: 'Owner', kind: 'choice', cardinality: 'low', labelFrom: 'ownerName' },
  { key: 'created', label: 'Created', kind: 'time' },
  { key: 'paid', label: 'Paid', kind: 'boolean', level: { show: ['total'] } },
  { key: 'city', label: 'City', kind: 'choice', level: { breakouts: ['crm:company', 'status', 'paid'] } },
]
/**
 * A field in the change replaces the whole field of the empty question; lists are not merged.
 */
const ask = (change: Partial<DrillQuestion> = {}): DrillQuestion => ({ ...emptyQuestion(), ...change })

// A grain is split off at the last colon, and just if it is a known one: "weekly" is not, so
// "created" is then read as a source. With nothing before the colon, neither split happens.
test.for([
  ['created:week', { key: 'created', grain: 'week' }, { ref: 'created:week' }],
  ['created:weekly', { key: 'created:weekly' }, { source: 'created', ref: 'weekly' }],
  ['crm:created:week', { key: 'crm:created', grain: 'week' }, { source: 'crm', ref: 'created:week' }],
  [':week', { key: ':week' }, { ref: ':week' }],
] as const)('"%s" names a dimension and a grain, or a source', ([ref, grained, sourced]) => {
  expect(splitGrain(ref)).toEqual(grained)
  expect(splitSource(ref)).toEqual(sourced)
})

test('a dimension whose key holds a colon lies in no other source', () => {
  expect(isCrossRef([{ key: 'crm:company', label: 'Company', kind: 'choice' }], 'crm:company')).toBe(false)
})

test('rows are grouped by each grain of a time, and by all else as it is', () => {
  const refs = dimensionRefs(DIMENSIONS)
  // Created declares no grains of its own and gets five refs, one fewer than TIME_GRAINS has.
  expect(refs.filter((ref) => ref.startsWith('created'))).toHaveLength(5)
  expect(refs.map((ref) => dimensionLabel(DIMENSIONS, ref))).toContain('Created by month')
})

// Empty text counts as no value, and a dimension that is not declared shows the value as it is.
test.for<[ref: string, value: GroupValue, label: string]>([
  ['paid', 'true', 'Yes'],
  ['paid', null, 'No value'],
  ['created:month', '2024-03-01', 'Mar 2024'],
  ['status', '', 'No value'],
  ['gone', 'x', 'x'],
])('a group of %s with %j is labelled "%s"', ([ref, value, label]) => {
  expect(valueLabel(DIMENSIONS, ref, value)).toBe(label)
})

test('groups of one name are told apart by a fact, else by a number', () => {
  const groups = ['1', '2', '3'].map((owner) => ({ key: owner, groups: { owner } }))
  const named = [{ key: 'owner', label: 'Owner', kind: 'choice', labelFor: () => 'Acme' }]
  const city = { read: ({ owner }: GroupValues): string => (owner === '3' ? 'Rome' : 'Oslo') }
  const labels = (attributes: readonly (typeof city)[]) => [
    ...disambiguateLabels(groups, 'owner', named, { attributes }).values(),
  ]
  // "Several" is the same for all three groups and tells none apart, so the city is taken. One
  // group that differs is enough: the two in Oslo keep the same label and get no number.
  expect(labels([{ read: () => 'Several' }, city])).toEqual(['Acme · Oslo', 'Acme · Oslo', 'Acme · Rome'])
  expect(labels([])).toEqual(['Acme (1)', 'Acme (2)', 'Acme (3)'])
})

// Without a path the next one follows in declared order, or in the order of the level's breakouts,
// passing over what is filtered or stands across. With a path it goes on after the present
// dimension and skips "gone", which is not declared. Once every dimension is filtered there is
// nowhere left to go.
test.for<[question: Partial<DrillQuestion>, next: string | null, paths?: readonly string[][]]>([
  [{}, 'status'],
  [{ by: ['owner'] }, 'created:month'],
  [{ by: ['created:month'] }, 'paid'],
  [{ by: ['city'], where: [{ dim: 'status', value: 'Open' }] }, 'paid'],
  [{ by: ['city'], across: 'paid' }, 'status'],
  [{ by: ['paid'], path: ['created:day', 'paid', 'gone', 'owner'] }, 'owner'],
  [{ by: ['status'] }, 'created:day', [['owner'], ['status', 'gone', 'created:day']]],
  [{ by: ['status'], where: DIMENSIONS.map(({ key }) => ({ dim: key, value: null })) }, null],
])('whoever goes into a group of %j comes to %s', ([question, next, paths]) => {
  expect(nextDimension(ask(question), DIMENSIONS, paths)).toBe(next)
})

test('going into a group keeps its values, and back along the trail the groups show again', () => {
  const asked = ask({
    by: ['status', 'owner'],
    across: 'paid',
    window: '2024-01-01..2024-02-01',
    compare: 'previous_period',
  })
  // Both values become filters in the order of the levels, the null one too. The measures change
  // to "total" because the level of paid asks for it.
  const inside = drillInto(asked, { status: 'Open', owner: null }, DIMENSIONS, 'paid')
  expect(inside).toMatchObject({
    by: ['paid'],
    across: null,
    show: ['total'],
    where: [
      { dim: 'status', value: 'Open' },
      { dim: 'owner', value: null },
    ],
  })
  expect(crumbs(inside, DIMENSIONS).map(({ label }) => label)).toEqual(['All records', 'Open', 'No value'])
  // Going back to the first crumb groups by the dimension of the filter that is dropped.
  // toMatchObject also compares the length of a list, so this fails if the filter on owner stays.
  expect(backToCrumb(inside, 0)).toMatchObject({ by: ['owner'], where: [{ dim: 'status' }] })
  // The last crumb is where one already stands, so the very same object is expected, not an equal
  // one.
  expect(backToCrumb(inside, 1)).toBe(inside)
  expect(backToRoot(inside)).toMatchObject({ by: ['status'], where: [], window: null, compare: null })
  expect(seeRecords(ask({ by: ['status'], across: 'paid' }), { status: 'Open' })).toMatchObject({
    by: [],
    across: null,
    where: [{ dim: 'status', value: 'Open' }],
  })
})

test('other groups show the measures of their level, and keep a sort that still means something', () => {
  const sorted = (key: string) => ask({ by: ['status'], show: ['count'], sort: { key, direction: 'desc' } })
  // The sort survives because "total", the measure within its key, is shown at the new level.
  // "count" no longer is, and "label" needs no measure.
  expect(breakOut(sorted('delta:total'), DIMENSIONS, 'paid')).toMatchObject({
    show: ['total'],
    sort: { key: 'delta:total' },
  })
  expect(breakOut(sorted('count'), DIMENSIONS, 'paid').sort).toBeNull()
  expect(breakOut(sorted('label'), DIMENSIONS, 'paid').sort).toMatchObject({ key: 'label' })
  expect(applyLevelShow(ask({ by: ['paid'] }), DIMENSIONS, true).show).toEqual(['count'])
})

test('breakouts are offered from few groups to many, times last, and in the declared order', () => {
  const cross = { label: (source: string, ref: string) => (source === 'crm' ? `By ${ref}` : null) }
  const owned = ask({ where: [{ dim: 'owner', value: 'Ann' }] })
  // Owner is filtered already. City, which states no cardinality, comes before status with its
  // medium one, and time is last despite being declared earlier.
  expect(offeredBreakouts(DIMENSIONS, owned, 'owner')).toEqual(['paid', 'city', 'status', 'created:day'])
  expect(offeredBreakouts(DIMENSIONS, ask(), 'city', cross)).toEqual(['crm:company', 'status', 'paid'])
  // Without the labels of other sources "crm:company" is not offered, and paid is filtered, which
  // leaves status.
  expect(offeredBreakouts(DIMENSIONS, ask({ where: [{ dim: 'paid', value: 'true' }] }), 'city')).toEqual(['status'])
})

test('an answer needs each level, and each level by the columns', () => {
  const keys = (question: Partial<DrillQuestion>) => groupingSets(ask(question)).map(({ key }) => key)
  // Three levels count, so "d" is missing. No level up to three levels makes four sets, and each
  // comes once without and once with the column dimension: eight in all.
  expect(keys({ by: ['a', 'b', 'c', 'd'], across: 'x' })).toEqual([
    '∅',
    'a',
    'a|b',
    'a|b|c',
    'x',
    'a|x',
    'a|b|x',
    'a|b|c|x',
  ])
  // The set of the columns alone would be "a" a second time, so it is listed once. With no levels,
  // the columns add nothing.
  expect(keys({ by: ['a'], across: 'a' })).toEqual(['∅', 'a', 'a|a'])
  expect(keys({ across: 'x' })).toEqual(['∅'])
})

const roundTrip = (question: DrillQuestion, before = '') => {
  const params = new URLSearchParams(before)
  const updates = questionToAddress(question, params, 'drill')
  // Empty text and null both remove the key, so the address holds just what is set.
  for (const [key, text] of Object.entries(updates)) text ? params.set(key, text) : params.delete(key)
  return params
}

// These are texts that could break the form: a comma, a percent code, names that plain objects
// already have, the word for none with and without a backslash, and outer blanks, which a filter
// keeps though list members are trimmed.
test.for<Partial<DrillQuestion>>([
  { by: ['created:week', 'a,b', '50%2C', '__proto__'].slice(0, 3), across: 'paid', show: ['count', 'total'] },
  { by: ['__proto__'], where: [{ dim: '__proto__', value: 'constructor' }] },
  { where: [null, '(none)', '\\(none)', ' a=b&c '].map((value, at) => ({ dim: `d${at}`, value })) },
  { sort: { key: 'across:count:(none)', direction: 'desc' }, share: true, compare: 'same_period_last_year' },
  { window: '2024-05-01T08:00Z..2024-05-02T08:00Z', path: ['b', 'a'], sort: { key: 'label', direction: 'asc' } },
])('the address keeps %j', (change) => {
  // Reading fills these fields with null or false, and toEqual tells null from a missing field, so
  // they are set here unless the change has them.
  const whole = { window: null, sort: null, share: false, compare: null, ...ask(change) }
  const params = roundTrip(whole, 'drill.f.gone=x&q=1')
  // Going through text and back also tests the escaping of "&" and "=", which the params object
  // alone would not show.
  expect(readQuestionFromAddress(new URLSearchParams(params.toString()), emptyQuestion(), 'drill')).toEqual(whole)
  expect([params.has('drill.f.gone'), params.get('q')]).toEqual([false, '1'])
})

test('an address is read for its form; without a question the fallback holds', () => {
  const read = (query: string) =>
    readQuestionFromAddress(new URLSearchParams(query), ask({ by: ['city'] }), 'drill', DIMENSIONS)
  // The empty member goes, " c " is trimmed, and "d" is cut as the fourth. The unknown comparison
  // becomes null and does not spoil the rest.
  expect(read('drill.by=a,,b, c ,d&drill.f.status=(none)&drill.cmp=ever')).toMatchObject({
    by: ['a', 'b', 'c'],
    compare: null,
    where: [{ dim: 'status', value: null }],
  })
  expect([read('drill.by=paid').show, read('drill.by=paid&drill.show=count').show]).toEqual([['total'], ['count']])
  expect(read('other.by=a').by).toEqual(['city'])
  expect(
    ['drill.f.x=1', 'drill.fx=1', 'drill.w=7d'].map((query) => addressHasQuestion(new URLSearchParams(query), 'drill')),
  ).toEqual([true, false, true])
  // A question without measures, levels or filters writes nothing but empty texts, and null for
  // the old filter, so the address ends up clear.
  expect(
    Object.values(questionToAddress(emptyQuestion([]), new URLSearchParams('drill.f.a=1'), 'drill')).some(Boolean),
  ).toBe(false)
})

test('a stored question is known by its form', () => {
  const stored: unknown = JSON.parse(JSON.stringify(ask({ by: ['a'], where: [{ dim: 'b', value: null }], sort: null })))
  expect(isDrillQuestion(stored)).toBe(true)
  // A filter must carry its value even when that is null: JSON keeps null, so a missing value
  // means another form.
  expect([null, {}, { ...ask(), by: 'a' }, { ...ask(), where: [{ dim: 'b' }] }].some(isDrillQuestion)).toBe(false)
})
