/*
 * Checks two helpers of the block frame without rendering anything: contextAttributes, which
 * describes a block in data attributes, and readFailedSource, which finds out what the text of a
 * failed block still offers. The first table is compared in whole, so an attribute too many fails
 * as well. The second names only the fields that matter in each row.
 */
import { expect, test } from 'vitest'
import type { Block } from '../../host/block'
import { contextAttributes } from './context-attributes'
import { readFailedSource } from './failed-source'

/** As they are written into the page. */
const writtenFor = (block: Block) =>
  Object.fromEntries(
    Object.entries(contextAttributes({ block, index: 4 })).flatMap(([name, value]) =>
      value === undefined ? [] : [[name.replace('data-', ''), value]],
    ),
  )

// Index 4 turns into the id '4' where no other id is found. In the second row the server's empty
// id falls through to 'm', while its 'read' wins over 'search' from the metadata.
test.for<[string, Block, object]>([
  ['its place, without an id', { type: 'table', content: 'a | b' }, { 'block-type': 'table', 'block-id': '4' }],
  [
    'what the agent service says before what others found out',
    {
      type: 'code',
      language: 'ts',
      metadata: { blockId: 'm', toolName: 'search', artifactType: 'note', artifactId: 7 },
      serverData: { id: '', tool_name: 'read', artifact_id: 'a1' },
    },
    {
      'block-type': 'code',
      'block-id': 'm',
      'tool-name': 'read',
      language: 'ts',
      'artifact-type': 'note',
      'artifact-id': 'a1',
    },
  ],
  [
    'the source of a diagram alone',
    { type: 'artifact', content: 'graph TD', serverData: { artifact_type: 'mermaid' } },
    { 'block-type': 'artifact', 'block-id': '4', 'artifact-type': 'mermaid', 'block-source': 'graph TD' },
  ],
])('a block carries %s', ([, block, attributes]) => {
  expect(writtenFor(block)).toEqual({ 'ovk-ctx': 'block', ...attributes })
})

/**
 * The id has more digits than a JavaScript number can hold, so JSON.parse rounds it. Expected live
 * values are parsed in the same way for that reason.
 */
const QUIZ = '{"__kind":"quiz_set","id":12345678901234567890}'

test.for<[string, Partial<Block>, boolean, object]>([
  ['nothing', {}, false, { code: '', language: undefined }],
  ['text in its language', { content: 'a: 1\n', language: 'yaml' }, false, { code: 'a: 1\n', language: 'yaml' }],
  ['JSON, with all its digits', { content: ' [12345678901234567890]' }, false, { language: 'json' }],
  ['a value', { content: QUIZ }, true, { live: { value: JSON.parse(QUIZ), kind: 'quiz_set' } }],
  ['values', { content: `[${QUIZ}]` }, false, { live: { value: [JSON.parse(QUIZ)], kind: null } }],
  ['a value that arrives', { content: '// so\n[{ "__kind": "quiz_set", "ti' }, true, { arrivingKind: 'quiz_set' }],
  ['one whose kind can’t be read yet', { content: '{“__kind”: “qu' }, true, { arrivingKind: '' }],
  ['a value that was cut off', { content: '{"__kind":"quiz_set","ti' }, false, { language: undefined }],
])('of a failed block there is left: %s', ([, block, isStreamActive, left]) => {
  const source = readFailedSource({ type: 'json', ...block }, isStreamActive)
  expect(source).toMatchObject(left)
  // toMatchObject passes over fields that it isn't told of, so the presence of these two is
  // compared by itself.
  expect([source.live !== undefined, source.arrivingKind !== undefined]).toEqual([
    'live' in left,
    'arrivingKind' in left,
  ])
  // Only the bare array ends like this; its number has to come through the formatting digit by
  // digit.
  if (block.content?.includes('5678901234567890]')) expect(source.code).toBe('[\n  12345678901234567890\n]')
})
