/*
 * Checks the incremental extractor against `extractJsonBlocks`, which reads the whole text anew.
 * Two tests build random texts, feed them in pieces and compare the results at each piece. The
 * other two follow fixed examples: how the revision moves when the text is replaced, and what a
 * follower of a live run is told.
 */
import { extractJsonBlocks } from '@quendal/rich-content/json-text/extract'
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import type { RunPhase } from '../../run/state'
import { followLiveResult, IncrementalJsonExtractor } from '.'

/**
 * Many of these are halves of something, such as a cut escape, a cut word or a lone backtick, so
 * that joining them makes and breaks tokens across pieces.
 */
const SCRAPS = [
  ...['{', '}', '[', ']', ',', ':', '"', '\\', ' ', '\n', '\r\n', '\u00a0', '`', '```', '~~~', '> ', '- ', '1. '],
  ...['```json\n', '```\n', '\n```\n', '```markdown\n', '```js\n', '}```\n', '"a": ', '"a":1,', '"b":"x y"', '"c'],
  ...['\\u00e4', '\\u12', '\\n', 'true', 'None', 'tru', 'null', '-', '0', '12', '1.', '2.5e3', 'e', "'", '//', 'word '],
  ...[
    '{"a":1}',
    '[1, 2',
    '{"a":{"b":[',
    '"__proto__":',
    '{"k":"```js"}',
    ', }',
    ',]',
    'True',
    'Non',
    ' False,',
    'He said "hi" ',
  ],
]

/** Reads the text piece by piece. What was found at each point is looked at in the end, when it may have changed. */
function readAlong(pieces: readonly string[], options: { repairEnabled: boolean; maxResults?: number }) {
  const extractor = new IncrementalJsonExtractor(options)
  const found = pieces.map((piece) => extractor.append(piece).results)
  for (const [at, results] of found.entries()) {
    const text = pieces.slice(0, at + 1).join('')
    // Comparing reads the lazy values, here for the first time. The text is the message, so a
    // failure shows its input.
    expect(results, JSON.stringify(text)).toEqual(extractJsonBlocks(text, { isStreaming: true, ...options }))
  }
}

/**
 * The fixed seed gives the same cases in each run.
 */
const runs = { seed: 4711, numRuns: 300 }
/**
 * The small limits make the early stops in the extractor matter.
 */
const anyOptions = fc.record({ repairEnabled: fc.boolean(), maxResults: fc.constantFrom(1, 2, 100) })

test('a growing text of scraps gives at every point what reading it anew gives', () => {
  const pieces = fc.array(fc.constantFrom(...SCRAPS), { maxLength: 25 })
  return fc.assert(fc.property(pieces, anyOptions, readAlong), runs)
})

test('so do JSON, fences and prose that are cut anywhere', () => {
  const json = fc.tuple(fc.jsonValue({ maxDepth: 3 }), fc.constantFrom(0, 2)).map(([value, indent]) => {
    // Some have the mistakes that models make.
    const text = JSON.stringify(value, null, indent)
    // An indented `[1]` gets a comma behind its last member, before the line with the bracket.
    // Compact texts stay valid JSON.
    return indent === 0 ? text : text.replaceAll(/(?<=[\w"])\n(?= *[\]}])/g, ',\n').replaceAll(/: true/g, ': True')
  })
  const scrap = fc.constantFrom(...SCRAPS)
  // With an empty end the closing backticks stand right behind the JSON, on the same line.
  const fenced = fc.tuple(fc.constantFrom('json', '', 'js', 'markdown'), json, fc.constantFrom('\n', ''))
  const part = fc.oneof(
    scrap,
    json,
    fenced.map(([lang, text, end]) => `\`\`\`${lang}\n${text}${end}\`\`\`\n`),
  )
  const text = fc.array(part, { maxLength: 5 }).map((parts) => parts.join(''))
  const cut = fc.tuple(text, fc.array(fc.integer({ min: 1, max: 12 }), { minLength: 1 })).map(([whole, lengths]) => {
    const pieces: string[] = []
    for (let at = 0; at < whole.length; ) {
      // The lengths are used in turn: 3 and 5 cut ten characters into pieces of 3, 5 and 2. None
      // may be 0, or the loop wouldn't move on.
      const length = lengths[pieces.length % lengths.length] ?? 1
      pieces.push(whole.slice(at, at + length))
      at += length
    }
    return pieces
  })
  return fc.assert(fc.property(cut, anyOptions, readAlong), runs)
})

test('a whole text may replace the one before, and the results only change when they do', () => {
  const extractor = new IncrementalJsonExtractor()
  // The first commit counts as a change even with nothing found.
  expect(extractor.append('')).toMatchObject({ results: [], revision: 1 })
  extractor.setFullText('So [1]')
  const { results, revision } = extractor.setFullText('So [1] and more')
  expect([results[0]?.value, revision]).toEqual([[1], 2])
  // Doesn't begin with the text before, so all is read anew, which makes revision 3.
  expect(extractor.setFullText('So {"a": 1').results[0]?.value).toEqual({ a: 1 })
  // The object never closed, so the final reading drops it.
  expect(extractor.finalize()).toMatchObject({ results: [], revision: 4 })
})

test('a run that writes data tells of it until it has ended', () => {
  const listeners = new Set<() => void>()
  let state: { phase: RunPhase; text: string } = { phase: 'running', text: '' }
  const run = {
    getState: () => state,
    subscribe: (listener: () => void) => {
      listeners.add(listener)
      return () => void listeners.delete(listener)
    },
  }
  const live = followLiveResult(run)
  const told: unknown[] = []
  live.subscribe(() => told.push([live.getState().value, live.getState().complete, live.getState().settled]))
  const say = (phase: RunPhase, text: string) => {
    state = { phase, text }
    for (const listener of listeners) listener()
  }
  say('running', 'So [1, 2')
  say('running', 'So [1, 2')
  say('running', 'So [1, 2] and {"a": "b')
  say('stopped', 'So [1, 2] and {"a": "b')
  say('stopped', 'Nothing')
  // The 2 is left out at first, since more digits may follow. The repeated text tells nothing.
  // Once the run has stopped, the unclosed object gives way to the finished list, and later text
  // is ignored.
  expect(told).toEqual([
    [[1], false, false],
    [{ a: 'b' }, false, false],
    [[1, 2], true, true],
  ])
})
