/*
 * Pins the order in which an artifact's sources are tried, for its value and for its text. It also
 * covers when a streamed text may be parsed and which ids are accepted. Each table row holds the
 * arguments and the expected result.
 */
import { expect, test } from 'vitest'
import {
  artifactIdOf,
  artifactSourceText,
  artifactStateKey,
  resolveArtifactData,
  resolveStreamingArtifactData,
} from './data'

const ID = '5f0c5a52-7d1b-4c1e-9d54-0d6a3c1f2b11'

// Only null and undefined count as not given, so a server value of 0 wins. An empty data text
// still hides raw and gives undefined. The parser in the last row counts characters, and the text
// has 4.
test.for<[Parameters<typeof resolveArtifactData>, unknown]>([
  [[{ serverData: 0, data: { a: 1 }, raw: '{}' }], 0],
  [[{ data: [1], raw: '{}' }], [1]],
  [[{ data: '', raw: '{"a": 1}' }], undefined],
  [[{ data: ' \n', raw: '{"a": 1}' }], undefined],
  [[{ serverData: null, data: null, raw: ' [1] ' }], [1]],
  [[{ raw: '"a"' }], undefined],
  [[{ raw: '{"a"' }], undefined],
  [[{ raw: '{"a"' }, (text) => text.length], 4],
])('%j gives %j', ([given, value]) => {
  expect(resolveArtifactData(...given)).toEqual(value)
})

// An active stream or a missing parser leaves a text unread, while an object is passed on even
// during the stream.
test('a text is read once all of it has arrived, and a value at once', () => {
  const isStreamActive = true
  expect([
    resolveStreamingArtifactData({ raw: '[1]', isStreamActive }, JSON.parse),
    resolveStreamingArtifactData({ raw: '[1]' }, JSON.parse),
    resolveStreamingArtifactData({ raw: '[1]' }),
    resolveStreamingArtifactData({ data: { a: 1 }, isStreamActive }, JSON.parse),
  ]).toEqual([undefined, [1], undefined, { a: 1 }])
})

// A blank text gives way to the next source. In the record, text is tried before body but is
// blank, so 'c' is found.
test.for<[Parameters<typeof artifactSourceText>[0], string | undefined]>([
  [{ data: ' a ', raw: 'b', form: 'text' }, ' a '],
  [{ data: ' ', raw: 'b', form: 'text' }, 'b'],
  [{ data: { body: 'c', text: ' ' }, raw: 'b', form: 'text' }, 'c'],
  [{ data: { title: 'c' }, raw: ' ', form: 'text' }, undefined],
  [{ data: ['c'], raw: 'b', form: 'text' }, 'b'],
  [{ data: { title: 'c' }, form: 'json' }, '{\n  "title": "c"\n}'],
  [{ data: { title: 'c' }, form: 'json', fromObject: ({ title }) => `# ${title}` }, '# c'],
  [{ raw: 'b', form: 'json' }, 'b'],
])('the source of %j is %j', ([given, text]) => {
  expect(artifactSourceText(given)).toBe(text)
})

// An empty task counts as none. An id with a space before it is accepted and comes back untrimmed.
test('an artifact is named by its task, else by the saved one, whose id is a UUID', () => {
  expect([artifactStateKey('task', ID), artifactStateKey('', ID), artifactStateKey()]).toEqual([
    'task',
    `artifact:${ID}`,
    undefined,
  ])
  expect([artifactIdOf({ artifactId: ` ${ID}` }), artifactIdOf({ artifactId: 'a' }), artifactIdOf(null)]).toEqual([
    ` ${ID}`,
    undefined,
    undefined,
  ])
})
