import { expect, test } from 'vitest'
import { countTasks, isTicked, type TaskTreeItem, taskTreeOf, toggled } from './task-tree'

/** The tree with one line for each item. */
const drawn = (items: readonly TaskTreeItem[], indent = ''): string[] =>
  items.flatMap(({ id, title, type, bold, checked, children = [] }) => [
    `${indent}${checked ? 'x' : '-'} ${title} [${type} ${id}]${bold ? ' bold' : ''}`,
    ...drawn(children, `${indent}  `),
  ])

test.each<[string, unknown, string[]]>([
  [
    'progress',
    [
      { id: 'p', name: 'Build', steps: [{ id: 's', text: 'Saw', completed: true, optional: true }] },
      { id: 'q', name: 'Sail', steps: [{ id: 's', text: 'Go' }] },
      { id: 'r', name: 'Rest' },
    ],
    [
      'x Build [task task-0-p] bold',
      '  x Saw (optional) [subtask subtask-0-0-s]',
      '- Sail [task task-1-q] bold',
      '  - Go [subtask subtask-1-0-s]',
      'x Rest [task task-2-r] bold',
    ],
  ],
  [
    'timeline',
    [
      {
        period: 'Spring',
        events: [
          { id: 'e', title: 'Dig', date: 'May', description: 'Deep', status: 'completed' },
          { id: 'f', title: 'Fill', date: '', description: '' },
        ],
      },
    ],
    [
      '- Spring [section section-0]',
      '  x Dig (May) [task task-0-0-e]',
      '    - Deep [subtask subtask-0-0-desc]',
      '  - Fill [task task-0-1-f]',
    ],
  ],
  [
    'troubleshooting',
    [{ symptom: 'It leaks', solutions: [{ id: 's', title: 'Caulk', steps: [{ id: 1, title: 'Dry it' }] }] }],
    ['- Caulk (It leaks) [task task-0-0-s] bold', '  - Dry it [subtask subtask-0-0-0-1]'],
  ],
  ['timeline', 'no list', []],
])('the tasks of %s', (kind, data, lines) => expect(drawn(taskTreeOf({ kind, title: 'T', data }))).toEqual(lines))

const task = (id: string, children: TaskTreeItem[] = [], more: Partial<TaskTreeItem> = {}): TaskTreeItem => ({
  ...{ id, title: id, children },
  ...more,
})
const TREE = [
  task('s', [task('a', [task('a1'), task('a2')]), task('b', [task('b1')], { title: ' ' })], { type: 'section' }),
]
const [a1, a] = [task('a1'), task('a', [task('a1'), task('a2')])]

test('an item takes all below it along, and nothing comes without the one above it', () => {
  expect(countTasks(TREE, new Set())).toBe(3)
  const without = toggled(new Set(), a)
  expect(countTasks(TREE, without)).toBe(0)
  expect(countTasks(TREE, toggled(without, a1))).toBe(0)
  expect(countTasks(TREE, toggled(without, a))).toBe(3)
  expect(countTasks(TREE, new Set(), new Set(['a', 'a1']))).toBe(1)
})

test('a tick that a person took away counts', () => {
  const every: readonly Record<string, boolean>[] = [{}, { a: false }, { a: true }]
  expect(every.map((ticks) => isTicked(task('a', [], { checked: true }), ticks))).toEqual([true, false, true])
})
