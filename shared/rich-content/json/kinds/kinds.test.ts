/*
 * Pins down the pure parts of the kind view with small made-up kinds and schemas: the wording and
 * order of schema differences, the counting of mistakes, and the merging of definitions with rows.
 * Nothing here reads the tables.
 */
import type { KindEntry } from '@quendal/content-ir/tables'
import { expect, test } from 'vitest'
import { compareKindSchemas } from './compare-schemas'
import { buildKindCatalog } from './kind-catalog'
import { mismatchesOf } from './mismatches'

const object = (properties: object, required: string[] = []) => ({ type: 'object', properties, required })
const TEXT = { type: 'string' }

test('two schemas are compared field by field', () => {
  // One field for each outcome: a.b differs in type, c is extra, d differs in being required, and
  // e is missing.
  const here = object({ a: object({ b: TEXT }), c: TEXT, d: TEXT }, ['d'])
  const registered = object({ a: object({ b: { type: 'number' } }), d: TEXT, e: TEXT })
  expect(compareKindSchemas(here, registered)).toEqual([
    'a.b  string here, number registered',
    'c  only in this schema',
    'd  required here, optional registered',
    'e  missing here',
  ])
  expect(compareKindSchemas(here, here)).toEqual([])
})

test('each mistake is listed once, and counted', () => {
  // One sentence holds three mistakes, two of them alike, behind a prefix that must not show up in
  // the lines.
  const error = 'sample failed schema: /a must be string; /b must be number; /a must be string'
  expect(mismatchesOf([error])).toEqual({ count: 3, lines: ['/a must be string (×2)', '/b must be number'] })
})

test('the catalogue joins what the page and the tables know of a kind', () => {
  const stored: KindEntry = {
    id: 'row-1',
    label: 'Recipe',
    slug: 'recipe',
    fields: { steps: { type: 'array', itemKinds: ['step'] } },
    isActive: true,
    family: 'data',
    loadingComponent: null,
    emittedJsonSchema: object({}),
    isContractArtifact: false,
  }
  // Given out of order to show the sorting. Recipe is compiled and has a row, step is compiled
  // without one, and step_note is neither.
  const definitions = [{ kind: 'step_note' }, { kind: 'step' }, { kind: 'recipe', tier: 'hot' }]
  const entries = buildKindCatalog(definitions, [stored], new Set(['recipe', 'step']))
  expect(
    entries.map(({ kind, label, source, tier, referencedBy }) => [kind, label, source, tier, referencedBy]),
  ).toEqual([
    ['recipe', 'Recipe', 'both', 'hot', []],
    ['step', 'Step', 'system', null, ['recipe']],
    ['step_note', 'Step Note', 'content_ir', null, []],
  ])
})
