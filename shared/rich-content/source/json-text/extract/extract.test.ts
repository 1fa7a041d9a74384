/*
 * Runs extraction on fenced, bare, broken and unfinished JSON, and compares value, source,
 * position and the start of the warning. Besides the results it guards the cost: one parse for a
 * valid document, and long or hostile inputs that must still come to an end.
 */
import * as fc from 'fast-check'
import { expect, test, vi } from 'vitest'
import { type ExtractOptions, extractFirstJson, extractFirstJsonObject, extractJsonBlocks, parseStreamingJson } from '.'

const fence = (content: string, language = 'json') => `\`\`\`${language}\n${content}\n\`\`\``

/** What each extraction holds, and the first words of its warning. */
const found = (text: unknown, options?: ExtractOptions) =>
  extractJsonBlocks(text, options).map(({ value, source, warnings }) => [
    source,
    value,
    warnings[0]?.split(' ').slice(0, 2).join(' '),
  ])

// "[1,]" comes out as a bare block since it has neither a colon nor a quote, which a document must
// have. The cut-off "[1, 2" yields only [1] in a stream, because the last number may still grow.
test.for<[string, ExtractOptions | undefined, unknown[]]>([
  [fence('{"a": 1}'), undefined, [['fenced', { a: 1 }, undefined]]],
  [fence('{"a": 1,}', ''), undefined, [['fenced', { a: 1 }, 'Repair applied']]],
  [fence('{"a": 1}', 'python'), undefined, []],
  ['So it is {"a": 1}.', undefined, [['bare-block', { a: 1 }, 'JSON found']]],
  [
    'So "{" is {"a": True, "by": "None, }"}.',
    undefined,
    [['bare-block', { a: true, by: 'None, }' }, 'Repair applied']],
  ],
  [`${fence('[1]')}\nand {"a": 1}`, undefined, [['fenced', [1], undefined]]],
  [
    `${fence('[1]')}\nand {"a": 1}`,
    { allowFuzzy: true },
    [
      ['fenced', [1], undefined],
      ['bare-block', { a: 1 }, 'JSON found'],
    ],
  ],
  [`${fence('[1]')}\nand {"a": 1}`, { allowFuzzy: true, maxResults: 1 }, [['fenced', [1], undefined]]],
  ['42', undefined, []],
  ['42', { allowFuzzy: true }, [['whole-string', 42, 'Entire input']]],
  ['So it is {"a": "b', undefined, []],
  ['So it is {"a": "b', { isStreaming: true }, [['bare-block', { a: 'b' }, 'Incomplete bare']]],
  [fence('{"a": [1, 2').slice(0, -4), { isStreaming: true }, [['fenced', { a: [1] }, 'Incomplete fenced']]],
  ['{"a": "one" "b": "\\alpha"}', undefined, [['whole-string', { a: 'one', b: '\\alpha' }, 'The whole']]],
  [
    String.raw`{"a": "\Rightarrow \Big" 'b': "\alpha"}`,
    undefined,
    [['whole-string', { a: '\\Rightarrow \\Big', b: '\\alpha' }, 'The whole']],
  ],
  [String.raw`So {'a': "\Theta"}`, undefined, [['bare-block', { a: '\\Theta' }, 'Repair applied']]],
  ['[1,]', { repairEnabled: undefined }, [['bare-block', [1], 'Repair applied']]],
  ['[1, 2] said "the man" and "left"', undefined, [['bare-block', [1, 2], 'JSON found']]],
  ['', undefined, []],
])('%j with %j', ([text, options, expected]) => {
  expect(found(text, options)).toEqual(expected)
})

// The trimmed text is parsed as a document first, and the block found in it is that same string,
// so its outcome is used again.
test('a valid document is parsed once', () => {
  const parse = vi.spyOn(JSON, 'parse')
  expect(extractFirstJson(' {"a": [1, {"b": 2}]}\n')?.value).toEqual({ a: [1, { b: 2 }] })
  expect(parse).toHaveBeenCalledTimes(1)
  parse.mockRestore()
})

// This is too long for the whole-document repair, so only the comma before the real bracket goes.
// The ", ]" inside the string must survive.
test('strings of many megabytes are mended around', () => {
  const long = `${'x'.repeat(12_000_000)}, ]`
  expect(extractFirstJson(`["${long}",]`)?.value).toEqual([long])
})

// The opened object is never closed, so the runs strain the repair and the search for blocks
// alike. The main point is that the call returns; at most one result may come of it.
test.for(['["a":', '[a](', '`', "'", '"a" ', '\n``` \n"'])('an endless run of %j freezes nothing', (run) => {
  expect(extractJsonBlocks(`{"a": ${run.repeat(300_000 / run.length)}`).length).toBeLessThan(2)
})

// Only a comma between the last two rows and the final bracket are missing. Two mistakes times
// about 288,000 characters stay far below the limit on copying, so the repair is tried.
test('a long document is repaired when it has few mistakes', () => {
  const row = "{'id': True, 'note': 'a, b: c'}"
  const [found] = extractJsonBlocks(`[${`${row},`.repeat(9000)} ${row} ${row}`)
  expect(found).toMatchObject({ source: 'whole-string', value: { length: 9002 } })
})

test('an extraction says where it stands', () => {
  const text = `First\n${fence('{"a": 1}')}`
  expect(extractFirstJson(text)).toMatchObject({
    startIndex: 6,
    endIndex: text.length,
    isComplete: true,
    type: 'object',
  })
  const { startIndex, endIndex } = extractFirstJson('So [1] {"a": 1}') ?? {}
  expect([startIndex, endIndex]).toEqual([3, 6])
  expect(extractFirstJsonObject('So [1] {"a": 1}')?.value).toEqual({ a: 1 })
  expect([extractFirstJson(5), extractFirstJsonObject('[1]')]).toEqual([null, null])
})

// With repair, "[1, 2, 3" is first cut to "[1, 2,]" and gives [1, 2]. Without it that form fails
// on its comma, and the next one, "[1, 2, 3]", is read.
test.for([
  ['{"a": 1, "b', true, { a: 1, b: null }],
  ['{"a":', true, { a: '' }],
  ['{"a": 1,', true, { a: 1 }],
  ['[1, 2, 3', true, [1, 2]],
  ['[1, 2, 3', false, [1, 2, 3]],
  ['{"a": tr', true, undefined],
  ['', true, undefined],
] as const)('the unfinished %j (mended: %s) is %j', ([text, repair, value]) => {
  expect(parseStreamingJson(text, repair)?.value).toEqual(value)
})

test('a value that arrives piece by piece is read at every point, and whole at its end', async () => {
  await fc.assert(
    fc.property(fc.dictionary(fc.string(), fc.jsonValue({ maxDepth: 3 }), { minKeys: 1 }), (value) => {
      const text = JSON.stringify(value)
      // Nothing is compared here: no prefix may make the reader throw.
      for (let end = 1; end < text.length; end++) extractJsonBlocks(text.slice(0, end), { isStreaming: true })
      // The comparison is with the reparsed text, since writing JSON can lose differences such as
      // that between -0 and 0.
      expect(extractFirstJson(`So: ${text}`)?.value).toEqual(JSON.parse(text))
    }),
    { seed: 4711, numRuns: 30 },
  )
})
