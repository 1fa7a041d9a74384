import { expect, test } from 'vitest'
import { readFields, valueInWords, withRest, withRestInLine } from '.'

const NAMES = { title: ['name', 'label'], time: ['duration'], steps: ['tasks'] }

test.for([
  [{ title: 'A', name: 'B' }, { title: 'A' }, { name: 'B' }],
  [{ title: ' ', Name: 'B' }, { title: 'B' }, {}],
  [{ name: 'A', DURATION: 5, steps: [], tasks: ['x'] }, { title: 'A', time: 5, steps: ['x'] }, {}],
  [{ id: 1, task_id: 2, taskId: 3, color: 'red', number: 4, __kind: 'a', owner: null }, {}, {}],
  [{ number: 'four', additionalDetails: { place: 'Oslo' } }, {}, { number: 'four', place: 'Oslo' }],
  [{ steps: [] }, { steps: [] }, {}],
] as const)('%j', ([record, fields, rest]) => {
  const read = readFields(record, NAMES)
  expect(JSON.parse(JSON.stringify(read))).toEqual({ fields, rest })
})

test('what no reader knows is said in words', () => {
  expect(withRest('Sail', { cost: { adults: 5, children: [1, 2], isFree: false }, prepTime: '2 h', empty: {} })).toBe(
    'Sail\nCost: adults: 5, children: 1, 2, is free: no\nPrep time: 2 h',
  )
  expect(
    withRest('', { caption: 'Our quay', parts: [{ heading: 'Tides', content: 'Twice a day' }, { name: 'Moon' }] }),
  ).toBe('Our quay\nParts: Tides: Twice a day; Moon')
  expect(withRest('', { summary: 'Calm', placeholder: true, content: 5 })).toBe('Calm\nPlaceholder: yes\nContent: 5')
  expect(valueInWords([{ a: 1 }, { b: 'two' }, null])).toBe('a: 1; b: two')
})

test.for([
  [{ submitLabel: 'Go', shuffle_questions: true, maxLength: 20, required: false }, ''],
  [{ required: true, status: 'in_progress', progress: 30 }, 'Required · Status: in progress · Progress: 30%'],
  [{ status: 'Wartet auf Post', time_limit_minutes: 10 }, 'Status: Wartet auf Post · Time limit: 10 minutes'],
  [{ next: [{ title: 'First song', week: 4 }], week: 'the fourth' }, 'Next: First song: week 4 · Week: the fourth'],
] as const)('what programs read is said as people do: %j', ([rest, words]) => {
  expect(withRestInLine('', rest)).toBe(words)
})
