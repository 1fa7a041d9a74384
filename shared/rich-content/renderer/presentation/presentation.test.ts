/*
 * Checks which title, full screen and menu rows a block gets, from its kind or from its fixed
 * type, and that a kind's own declaration wins over the page's table.
 */
import { registerKindHost } from '@quendal/rich-content/host'
import type { HostCapabilities } from '@quendal/rich-content/store'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { blockPresentation } from './'
import { FIXED_TYPE_OF_BLOCK } from './table'

beforeEach(freshHost)

// `study_plan` and `constructor` are in neither list of kinds, so they show the bare default.
// `web_search_results` is only in the set of kinds with own buttons, so its rows alone change, to
// [].
test.for([
  ['code', 'study_plan', 'type_label', true, null],
  ['code', 'constructor', 'type_label', true, null],
  ['code', 'chart', 'type_label', true, ['fullscreen', 'copy']],
  ['code', 'map', 'type_label', false, []],
  ['code', 'run_result', 'none', false, []],
  ['code', 'web_search_results', 'type_label', true, []],
  ['table', null, 'none', true, ['fullscreen', 'window', 'copy']],
  ['tasks', null, 'none', false, []],
] as const)('a %s block of kind %s', ([type, kind, title, fullScreen, rows]) => {
  expect(blockPresentation(type, kind)).toEqual({ title_fallback: title, full_screen: fullScreen, menu_rows: rows })
})

test('block types belong to the fixed types that are named after canvases', () => {
  const types = ['decision_tree', 'tsx', 'task', 'text', 'constructor']
  expect(types.map((type) => FIXED_TYPE_OF_BLOCK.get(type)?.canvasType)).toEqual([
    'decision-tree',
    'react',
    'tasks',
    undefined,
    undefined,
  ])
  expect(blockPresentation('text')).toBeUndefined()
})

test('what a kind declares goes before the table, member by member', () => {
  // The stub declares `menu_rows` alone, so `full_screen: false` has to come from the table's
  // entry for `map` and the title from the default.
  const kindRegistry = { getDeclaredPresentation: () => ({ menu_rows: ['copy'] }) }
  registerKindHost({ kindRegistry: kindRegistry as unknown as HostCapabilities['kindRegistry'] })
  expect(blockPresentation('code', 'map')).toEqual({
    title_fallback: 'type_label',
    full_screen: false,
    menu_rows: ['copy'],
  })
})
