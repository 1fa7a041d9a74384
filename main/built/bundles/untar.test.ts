import { join } from 'node:path'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, test } from 'vitest'
import { contentOf } from '../testing/folder-content'
import { untar } from './untar'

function entry(name: string, data = '', { type = '0', prefix = '', size = data.length.toString(8) } = {}): Buffer {
  const block = Buffer.alloc(512 + Math.ceil(data.length / 512) * 512)
  for (const [text, offset] of [
    [name, 0],
    [size, 124],
    [type, 156],
    [prefix, 345],
    [data, 512],
  ] as const) {
    block.write(text, offset)
  }
  return block
}

const LONG = 'x'.repeat(513)

test.for([
  [
    'a prefix, dots and a leading slash',
    [entry('b', '1', { prefix: 'a' }), entry('./c/../d', '2'), entry('/e/f', '3')],
    { 'a/b': '1', d: '2', 'e/f': '3' },
  ],
  [
    'folders, links and extended headers',
    [
      entry('a/', '', { type: '5' }),
      entry('b', '', { type: '2' }),
      entry('c', LONG, { type: 'x' }),
      entry('d', LONG, { type: '\0' }),
    ],
    { d: LONG },
  ],
  [
    'sizes with blanks, or none',
    [entry('a', '12345678', { size: ' 010 ' }), entry('b', '', { size: '' })],
    { a: '12345678', b: '' },
  ],
  ['what follows the end', [entry('a', '1'), Buffer.alloc(512), entry('../b', '2')], { a: '1' }],
  ['an archive cut short', [entry('a', '1'), entry('b', LONG).subarray(0, 515)], { a: '1', b: 'xxx' }],
] as const)('unpacks %s', ([, entries, files]) => {
  const folder = temporaryFolder()
  untar(Buffer.concat(entries), folder)
  expect(contentOf(folder)).toEqual(files)
})

test.for([
  [entry('a/../../b', '1'), 'the bundle names a path outside its folder: a/../../b'],
  [entry('b', '', { prefix: '..', type: '5' }), 'the bundle names a path outside its folder: ../b'],
  ...['-1000', '12x', '9', '1 1'].map(
    (size) => [entry('b', '', { size }), 'the bundle gives a size that is no octal number: b'] as const,
  ),
] as const)('a bad entry ends the unpacking (%#)', ([bad, message]) => {
  const around = temporaryFolder()
  expect(() => untar(Buffer.concat([bad, entry('later', '1')]), join(around, 'pages'))).toThrow(new Error(message))
  expect(contentOf(around)).toEqual({})
})
