/*
 * Checks when a card's first view already holds everything that its new records will contain.
 */
import { expect, test } from 'vitest'
import { areShownWhole } from './shown-items'

const task = { title: 'Ask Ben to drive the van' }

// The cut text is 30 letters four times over, so its 120 letters exceed the limit of 80 for title
// and text together. A project_id of null hides nothing, as empty values are skipped.
test.for([
  ['a title and a short text', [{ ...task, description: 'Friday, seven in the morning' }], true],
  ['short facts', [{ ...task, due_date: '2026-03-02', priority: 'high', project_id: null }], true],
  ['a text that is cut', [{ ...task, description: 'Friday, seven in the morning. '.repeat(4) }], false],
  ['a text beside facts', [{ ...task, due_date: '2026-03-02', description: 'Friday' }], false],
  ['what names another record', [{ ...task, project_id: '0b9e7c0a-7f2f-4a55-8c11-52f4f2b7a009' }], false],
  ['a list', [{ ...task, labels: ['van', 'fair'] }], false],
  ['more than its first items', [task, task, task, task], false],
] as const)('whether a card shows %s whole: %j', ([, items, isWhole]) => {
  expect(areShownWhole(items)).toBe(isWhole)
})
