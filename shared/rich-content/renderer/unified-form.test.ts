/*
 * Checks that blocks are turned into plain markdown or code, and that doing so twice changes
 * nothing more.
 */
import { expect, test } from 'vitest'
import type { Block } from '../host/block'
import { toUnifiedForm } from './unified-form'

test.for<[string, Block, Partial<Block>]>([
  ['a receipt stays', { type: 'directive_receipt', serverData: { a: 1 } }, { type: 'directive_receipt' }],
  [
    'an image becomes markdown',
    { type: 'image', src: '/tide.png', alt: 'Tide' },
    { type: 'text', content: '![Tide](/tide.png)' },
  ],
  [
    'a value becomes code',
    { type: 'quiz', content: '{}', serverData: {} },
    { type: 'code', content: '{}', language: 'quiz' },
  ],
  [
    'XML goes before the content',
    { type: 'decision', content: 'a', metadata: { rawXml: '<a/>' } },
    { content: '<a/>' },
  ],
  ['code keeps its language', { type: 'code', content: 'a', language: 'js' }, { type: 'code', language: 'js' }],
])('%s', ([, block, form]) => {
  const unified = toUnifiedForm(block)
  expect(unified).toMatchObject(form)
  // `toBe` asks for the same object, not an equal one: a code form is known by its marker, a text
  // form by having neither server data nor an envelope.
  expect(toUnifiedForm(unified)).toBe(unified)
})
