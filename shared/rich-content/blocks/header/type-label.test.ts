/*
 * Checks the words for block types and kinds, first as made from the name alone, then with a
 * registry that supplies labels and table names.
 */
import { registerKindHost } from '@quendal/rich-content/host'
import type { HostCapabilities } from '@quendal/rich-content/store'
import { freshHost } from '@quendal/rich-content/testing/fresh-host'
import { beforeEach, expect, test } from 'vitest'
import { blockTypeLabelWords } from './type-label'

const TABLE = 'table:0d3f6ad2-7c1b-4a55-9d0e-2f6b1c9e8a44'

beforeEach(freshHost)

// "constructor" is a property that plain objects inherit, so the lookup of special words must look
// at own keys only.
test.for([
  ['tasks', 'Task list'],
  ['progress_v12', 'Progress tracker'],
  ['Recipe', 'Cooking recipe'],
  ['comparison_table', 'Comparison table'],
  ['directive_v1_action_send-mail', 'Send mail'],
  ['constructor', 'Constructor'],
  [TABLE, 'Table record'],
])('%s reads "%s"', ([type = '', words]) => {
  expect(blockTypeLabelWords(type)).toBe(words)
})

test('what the registry calls a kind, or its table, goes before', () => {
  const kindRegistry = {
    // The blank label is empty once trimmed, so "study_pack" falls back to the words of its own
    // name.
    getKindLabel: (kind: string) => (kind === 'quiz_set' ? ' Quiz ' : ' '),
    getDefinition: (kind: string) => ({ kind, table: { name: ' Boats ' } }),
  } as unknown as HostCapabilities['kindRegistry']
  registerKindHost({ kindRegistry })
  expect(['quiz_set', 'study_pack', TABLE].map(blockTypeLabelWords)).toEqual(['Quiz', 'Study pack', 'Boats'])
})
