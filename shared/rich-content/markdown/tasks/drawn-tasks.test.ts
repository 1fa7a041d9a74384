import { elementsOf } from '@quendal/rich-content/testing/elements'
import { expect, test } from 'vitest'
import { toggleTaskInSource } from './toggle-task'

const TASK = /dataTaskIndex="(\d+)" dataTaskText="([^"]*)" dataTaskAlikePlace="(\d+)" dataTaskAlikeCount="(\d+)"/g

/** The lines that change when each box of the page is ticked in turn; null where its task isn't found. */
function linesTicked(source: string) {
  return Array.from(elementsOf(source).matchAll(TASK), ([, index, text = '', place, count]) => {
    const alike = { place: Number(place), count: Number(count) }
    const next = toggleTaskInSource(source, { text, index: Number(index), alike, checked: true })
    const lines = source.split('\n')
    return next === null ? null : next.split('\n').findIndex((line, at) => line !== lines[at])
  })
}

const THREE = '- [ ] Call\n- [ ] Call\n- [ ] Call'

test.for([
  ['a task being typed', `- [ ] Pack\n- [ ]\n${THREE}`, [0, 2, 3, 4]],
  ['another task in a quote', `> - [ ] Pack\n\n${THREE}`, [null, 2, 3, 4]],
  ['the same task in a quote', `> - [ ] Call\n\n${THREE}`, [null, null, null, null]],
  ['the same task in a list of code', `Text\n\n    - [ ] Call\n\n${THREE}`, [null, null, null]],
] as const)('below %s, each box ticks its own task or none', ([, source, lines]) => {
  expect(linesTicked(source)).toEqual(lines)
})
