import { expect, test } from 'vitest'
import {
  doneSteps,
  overallProgress,
  parseProgressTracker,
  readProgressState,
  readProgressTracker,
  shownPhases,
  withChangedBoxes,
  withPhase,
} from './progress-data'

const tracker = readProgressTracker({
  title: 'Learn to sail',
  phases: [
    {
      id: 'shore',
      name: 'On shore',
      steps: [
        { id: 'knots', text: 'Knots', completed: true, priority: 'high' },
        { id: 'knots', text: 'More knots' },
        'Tides',
      ],
    },
    { id: 'shore', name: 'At sea', steps: [{ text: 'Tack' }, { text: 'Gybe' }] },
    { name: 'Later' },
  ],
})
if (!tracker) throw new Error('It could not be read.')
const [shore, sea] = tracker.phases

test('each phase and each step has an id of its own', () => {
  expect(tracker.phases.map(({ id, steps }) => [id, ...steps.map((step) => step.id)])).toEqual([
    ['shore', 'knots', 'knots (2)', 'phase-1-step-3'],
    ['shore (2)', 'phase-2-step-1', 'phase-2-step-2'],
    ['phase-3'],
  ])
  expect(readProgressTracker({ title: 'A' })).toBeUndefined()
})

test('phases and steps have their words under whichever names', () => {
  const plan = readProgressTracker({
    title: 'Umzug',
    Budget: 900,
    phases: [
      { title: 'Vorher', owner: 'Jonas', tasks: ['Kartons', { task: 'Strom', status: 'done' }] },
      { phase: 'Danach', goals: ['Ruhe'], steps: [{ title: 'Auspacken', done: true, status: 'open', due: 'Mai' }] },
    ],
  })
  expect([plan?.description, ...(plan?.phases ?? []).map(({ name, description }) => [name, description])]).toEqual([
    'Budget: 900',
    ['Vorher', 'Owner: Jonas'],
    ['Danach', 'Goals: Ruhe'],
  ])
  expect(plan?.phases.flatMap(({ steps }) => steps.map(({ text, completed }) => [text, completed]))).toEqual([
    ['Kartons', false],
    ['Strom', true],
    ['Auspacken · Status: open · Due: Mai', true],
  ])
})

test('the tracker says what is done until somebody ticks, and only what is there counts', () => {
  expect(doneSteps(tracker, readProgressState({}))).toEqual(['knots'])
  expect(doneSteps(tracker, readProgressState({ completed: [] }))).toEqual([])
  const done = doneSteps(tracker, readProgressState({ completed: ['gone', 'knots', 'phase-2-step-1', 7] }))
  expect(overallProgress(tracker, done)).toEqual({ done: 2, total: 5, percent: 40 })
})

test('filters, and whole phases', () => {
  const shown = (filter: object) =>
    shownPhases(tracker, ['knots', 'phase-2-step-2'], { priority: 'all', completedOnly: false, ...filter }).map(
      ({ steps }) => steps.map(({ text }) => text),
    )
  expect([shown({}), shown({ priority: 'high' }), shown({ completedOnly: true })]).toEqual([
    [['Knots', 'More knots', 'Tides'], ['Tack', 'Gybe'], []],
    [['Knots']],
    [['Knots'], ['Gybe']],
  ])
  if (!shore || !sea) throw new Error('A phase is missing.')
  const all = withPhase(['knots', 'phase-2-step-1'], sea, true)
  expect(all).toEqual(['knots', 'phase-2-step-1', 'phase-2-step-2'])
  expect(withPhase(all, sea, false)).toEqual(['knots'])
})

test('a tracker can be written as a list', () => {
  const text =
    '### Moving\r\nBefore June.\r\n\r\n**Now**\r\n- [x] Sort books {High} (2h)\r\n- [ ] Call [optional] (15 min)\r\n**Then**'
  const step = { priority: '', optional: false, estimated_hours: 0 }
  const phase = { description: '', color: '' }
  expect(readProgressTracker(parseProgressTracker(text))).toEqual({
    title: 'Moving',
    description: 'Before June.',
    phases: [
      {
        ...phase,
        id: 'category-1',
        name: 'Now',
        steps: [
          { ...step, id: 'Sort books', text: 'Sort books', completed: true, priority: 'high', estimated_hours: 2 },
          { ...step, id: 'Call', text: 'Call', completed: false, optional: true, estimated_hours: 0.25 },
        ],
      },
      { ...phase, id: 'category-2', name: 'Then', steps: [] },
    ],
  })
  expect(readProgressTracker(parseProgressTracker('- [ ] a'))?.phases).toMatchObject([
    { name: 'Steps', steps: [{ id: 'a' }] },
  ])
  expect(readProgressTracker(parseProgressTracker('Only words'))).toBeUndefined()
})

test('a box that is changed in the text counts more than an earlier press', () => {
  const trackerOf = (text: string) => {
    const read = readProgressTracker(parseProgressTracker(text))
    if (!read) throw new Error('It could not be read.')
    return read
  }
  const before = trackerOf('- [ ] a\n- [x] b\n- [ ] c')
  expect(withChangedBoxes(['b', 'c'], before, trackerOf('- [x] d\n- [x] a\n- [ ] b\n- [ ] c'))).toEqual(['c', 'a'])
})
