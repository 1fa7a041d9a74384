import { expect, test } from 'vitest'
import { allItems, type ChecklistItem, checklistTitle, parseChecklist } from './checklist'
import {
  changedBoxes,
  checklistCounts,
  followRows,
  isTicked,
  markedText,
  readKeptMarks,
  tickChanges,
  withMarks,
} from './marks'
import { addRow, renameRow } from './row-edits'
import { isEmptyTaskList, taskListTitle, taskListToMarkdown, tasksChecklistFrom } from './task-list-kind'

/** One line a row, indented by its depth. */
const outline = (items: readonly ChecklistItem[], depth = 0): string[] =>
  items.flatMap(({ type, title, checked, bold, children }) => [
    `${'  '.repeat(depth)}${type}${checked ? ' x' : ''}${bold ? ' bold' : ''}: ${title}`,
    ...outline(children, depth + 1),
  ])

test('a text is read as sections, tasks and subtasks', () => {
  const text = [
    '  - [ ] First',
    '- [ ] Pack\r',
    ' * [x] Socks\r',
    '- [X] Hat',
    '1. [ ] Coat',
    ' - [] Gloves',
    '[ ] Scarf',
    '- Boots\n  - [ ] Laces',
    '- [ ]',
    '### At sea',
    '  [ ] Look out',
    '\t- [ ] for buoys',
    '* [x] **Reef** early, **then** rest',
    '##No blank',
    'Ask *Mara*,\n\n- or Tom',
    '- [ ] Row\n  to the pier\n  - [ ] and back',
  ].join('\n')
  expect(outline(parseChecklist(text))).toEqual([
    'subtask: First',
    'task: Pack',
    '  subtask x: Socks',
    'task x: Hat',
    'task: Coat',
    'task: Gloves',
    'task: Scarf',
    'text: - Boots',
    '  subtask: Laces',
    'section: ### At sea',
    '  subtask: Look out',
    '    subtask: for buoys',
    '  task x bold: Reef early, **then** rest',
    'section: ##No blank',
    '  text: Ask *Mara*,\n\n- or Tom',
    '  task: Row',
    '    text: to the pier',
    '    subtask: and back',
  ])
})

test('the marked text has the ticks of the person, and no row that was put away', () => {
  const text = '## Closing\n- [] Register\n- [X] Vote\n  - [ ] signed\n  by all\n* [ ] Pay [x]\n\nThen rest.'
  const items = parseChecklist(text)
  expect(markedText(text, items, {})).toBe(text)
  const [register, vote, , pay] = allItems(items)
    .slice(1)
    .map(({ id }) => id)
  expect(markedText(text, items, { [`${register}`]: true, [`archived:${vote}`]: true, [`${pay}`]: true })).toBe(
    '## Closing\n- [x] Register\n* [x] Pay [x]\n\nThen rest.',
  )
})

test('the marked text has the words that somebody has given a row, and the rows that they have added', () => {
  const text = '# Trip\n\n## Bags\n- [x] **Pack**\n  - [ ] Socks\n\nBye.'
  const [bags, pack, socks] = allItems(parseChecklist(text)).map(({ id }) => id)
  const renamed = renameRow(renameRow(parseChecklist(text), `${bags}`, 'Luggage'), `${pack}`, 'Fill')
  const added = addRow(renamed, { title: 'Hat', isSubtask: true, anchorId: `${socks}`, place: 'above' })
  expect(markedText(text, added, { [`${pack}`]: false })).toBe(
    '# Trip\n\n## Luggage\n- [ ] **Fill**\n  - [ ] Hat\n  - [ ] Socks\n\nBye.',
  )
})

test('the only section names the list', () => {
  expect(
    ['## Trip\n- [ ] A', '## A\n## B', '- [ ] A', '##'].map((text) => checklistTitle(parseChecklist(text))),
  ).toEqual(['Trip', 'Tasks', 'Tasks', '##'])
})

const LIST = '- [ ] Pack\n  - [ ] Socks\n- [x] Call\n- [ ] Call'

test('ticking a task ticks what is below, and archived rows count no more', () => {
  const items = parseChecklist(LIST)
  const [pack] = items
  if (!pack) throw new Error('There is no task.')
  const ticked = tickChanges(pack, {})
  expect(ticked).toEqual({ 'task-0-Pack': true, 'subtask-1-Socks': true })
  expect(tickChanges(pack, ticked)).toEqual({ 'task-0-Pack': false })
  expect(checklistCounts(items, ticked)).toEqual({ tasks: 3, tasksDone: 2, all: 4, allDone: 3 })
  expect(checklistCounts(items, { ...ticked, 'archived:task-0-Pack': true })).toEqual({
    tasks: 2,
    tasksDone: 1,
    all: 2,
    allDone: 1,
  })
})

const NOTHING_KEPT = readKeptMarks({})

/** The titles of the rows that are ticked in this text. */
function tickedIn(text: string, kept: Parameters<typeof followRows>[0]) {
  const items = parseChecklist(text)
  const { checkboxState } = followRows(kept, items)
  return allItems(items).flatMap((item, place) => (isTicked(item, checkboxState) ? [`${place} ${item.title}`] : []))
}

test.for([
  ['- [ ] Pay\n- [ ] Call\n- [ ] Pack', { 'task-1-Call': true }, '- [ ] Sign\n- [ ] Pay\n- [ ] Call', ['2 Call']],
  ['- [ ] Call\n- [ ] Call', { 'task-1-Call': true }, '- [ ] Pay\n- [ ] Call\n- [ ] Call', ['2 Call']],
  ['- [ ] 牛乳\n- [ ] 野菜', { 'task-0---': true }, '- [ ] 肉類\n- [ ] 牛乳', ['1 牛乳']],
  ['- [ ] Pay', { 'task-0-Pay': true }, '- [ ] Pack', []],
  ['- [x] Pay', { 'task-0-Pay': false }, '- [ ] Call\n- [x] Pay', []],
] as const)('%j with %j, then %j', ([before, marks, after, ticked]) => {
  const kept = withMarks(NOTHING_KEPT, parseChecklist(before), marks)
  expect(tickedIn(after, kept)).toEqual(ticked)
  // The same holds after the marks were stored with the later text, and when the first text comes back.
  expect(tickedIn(after, withMarks(kept, parseChecklist(after), {}))).toEqual(ticked)
})

test('marks that were kept before rows had words follow what their id says', () => {
  const kept = readKeptMarks({ checkboxState: { 'task-0-Pay': true, 'archived:task-1-Call': true, other: 7 } })
  const items = parseChecklist('- [ ] Pack\n- [ ] Pay\n- [ ] Call')
  expect(followRows(kept, items).checkboxState).toEqual({ 'task-1-Pay': true, 'archived:task-2-Call': true })
})

test('a box that is changed in the text counts more than an earlier press', () => {
  const after = parseChecklist('- [ ] Sign\n- [x] Pack\n  - [ ] Socks\n- [x] Call\n- [ ] Call')
  expect(changedBoxes(parseChecklist(LIST), after)).toEqual({ 'task-1-Pack': true })
})

test('rows are renamed and added where they were meant to be', () => {
  const items = parseChecklist(LIST)
  const add = (place: 'above' | 'below' | 'inside', isSubtask: boolean, anchorId = 'task-0-Pack') =>
    outline(addRow(items, { title: 'New', isSubtask, anchorId, place }, 1)).join('\n')
  expect(outline(renameRow(items, 'subtask-1-Socks', 'Hat'))[1]).toBe('  subtask: Hat')
  expect(add('above', false)).toMatch(/^task: New\ntask: Pack/)
  expect(add('inside', true)).toMatch(/Socks\n {2}subtask: New\n/)
  expect(add('inside', false)).toMatch(/Socks\ntask: New\n/)
  expect(add('below', true, 'gone')).toBe(outline(items).join('\n'))
})

const taskList = (...items: unknown[]) => ({ __kind: 'task_list', items })

test.for([
  [[{ item_type: 'section', children: [{ text: 'A', done: true }, { title: 'B' }] }], '- [x] A\n- [ ] B'],
  [
    [{ title: 'A', children: [{ title: 'B', children: [{ title: 'C\r\n  D', bold: true }] }] }],
    '- [ ] A\n  - [ ] B\n  - [ ] **C D**',
  ],
  [[{ title: 'A', done: false, completed: true }, null, 'B'], '- [ ] A\n- [ ] B'],
  [[{ category: 'Food', items: [{ task: 'Rice', id: 4, due: 'May' }] }], '## Food\n- [ ] Rice\n  Due: May'],
  [[{ title: 'A' }, { title: 'Later', item_type: 'section' }], '- [ ] A\n\n## Later'],
  [[{ title: 'Now', item_type: 'section' }], '## Now'],
] as const)('the list %j', ([items, text]) => {
  expect(taskListToMarkdown(taskList(...items))).toBe(text)
  expect(tasksChecklistFrom(JSON.stringify(taskList(...items)))).toBe(text)
})

test('what was ticked stays ticked once more is known of the rows', () => {
  const list = taskList({ title: 'A', due: 'May' }, { title: 'B' })
  expect(tickedIn(taskListToMarkdown(list), readKeptMarks({ checkboxState: { 'task-1-B': true } }))).toEqual(['1 B'])
  expect([taskListTitle({ ...list, title: 'Trip' }), taskListTitle(JSON.stringify(list))]).toEqual(['Trip', undefined])
})

test('a checklist is found in a record, and an empty one is told apart', () => {
  expect([{ content: LIST }, { content: '' }, LIST, '{"a": 1}', '{', null, taskList()].map(tasksChecklistFrom)).toEqual(
    [LIST, ...Array(6).fill(null)],
  )
  expect([taskList(), JSON.stringify(taskList({})), taskList({ title: 'A' }), '{', LIST].map(isEmptyTaskList)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ])
})
