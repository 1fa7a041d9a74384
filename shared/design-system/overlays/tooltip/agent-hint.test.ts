/*
 * Checks in table rows that inline tags join their text, other tags set it apart, and a component
 * yields no hint unless an explicit hint replaces the content.
 */
import { createElement as h } from 'react'
import { expect, test } from 'vitest'
import { agentHintText } from './agent-hint'

const Component = () => 'unseen'

test.for([
  [['Sa', h('b', { key: 1 }, 've'), h('kbd', { key: 2 }, 'Ctrl+', 5)], undefined, 'Save Ctrl+5'],
  [['Save ', h(Component, { key: 1 })], undefined, undefined],
  [h(Component, { key: 1 }), ' Save\n now ', 'Save now'],
  ['Save', false, undefined],
  [[null, true, ' '], undefined, undefined],
] as const)('hint %#', ([content, hint, text]) => {
  expect(agentHintText(content, hint)).toBe(text)
})
