/*
 * Pins down how values become delimited text and how such text is read back. The tests go from
 * single cells to rows, then to a round trip over generated rows, and on to the parser's options,
 * errors and typing, ending with records. Two rules run through them: a text that a spreadsheet
 * could take for a formula gets an apostrophe in front, and the parser takes that apostrophe off
 * again.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import { delimitedCell, delimitedFromRecords, delimitedText, isGuardedFormula, parseDelimited, unguardFormula } from '.'

// Signed numbers and amounts of money stay bare, while other texts with a formula's start are
// guarded. A value that already looks guarded gets a second apostrophe, `'=1+1` becoming `''=1+1`,
// so that taking off one restores it. Quotes go around the guarded text: `=SUM(1,2)` has a comma
// and ends as `"'=SUM(1,2)"`.
test.for<[string, string]>([
  ['=1+1', "'=1+1"],
  ["'=1+1", "''=1+1"],
  ['=SUM(1,2)', `"'=SUM(1,2)"`],
  ['-5', '-5'],
  ['+3.2e4', '+3.2e4'],
  ['-.5', '-.5'],
  ['-159,90 zł', '"-159,90 zł"'],
  ['-$1,250.50', '"-$1,250.50"'],
  ['-1 000 €', '-1 000 €'],
  ['+5 %', '+5 %'],
  ['-R$ 50', '-R$ 50'],
  ['-R$1.250,50', '"-R$1.250,50"'],
  // A sheet would take these for cells of its columns R and A.
  ['-R$50', "'-R$50"],
  ['-A$5 %', "'-A$5 %"],
  ["'-5 €", "''-5 €"],
  ['-5 €+A1', "'-5 €+A1"],
  ['+48 601 234 567', "'+48 601 234 567"],
  [' -5', "' -5"],
  ['-x', "'-x"],
  ['@here', "'@here"],
  ['\tx', `"'\tx"`],
  ['\0=1+1', "'\0=1+1"],
  ['\ufeff=1+1', "'\ufeff=1+1"],
  ['\u{E0041}=1+1', "'\u{E0041}=1+1"],
  ['net 30; =1+1', '"net 30; =1+1"'],
  ["'tis", "'tis"],
  ['say "hi"', '"say ""hi"""'],
])('%j is written as %j, and read as it was', ([value, text]) => {
  // An apostrophe right before the whole value is the guard, also inside quotes. For `'tis` that
  // would take two, so it counts as not escaped.
  expect(delimitedCell(value)).toEqual({ text, escaped: text.includes(`'${value}`) })
  expect(parseDelimited(text, { delimiter: ',' }).data).toEqual([[value]])
})

test('only texts are guarded, and only for spreadsheets', () => {
  expect(delimitedCell(-5)).toEqual({ text: '-5', escaped: false })
  expect(delimitedCell('=1', { format: 'text' })).toEqual({ text: '=1', escaped: false })
  expect(delimitedCell(null, { forceQuote: true })).toEqual({ text: '""', escaped: false })
  // One apostrophe is taken off at a time, and only before a formula's start: `''+a` gives `'+a`,
  // while `'a` stays.
  expect([isGuardedFormula("''+a"), unguardFormula("''+a"), unguardFormula("'a")]).toEqual([true, "'+a", "'a"])
})

test('rows are written with their endings, and guarded cells are told', () => {
  const escaped: number[][] = []
  // From 1e21 on, JavaScript writes a number with an exponent, hence the `1e+21` below.
  const rows = [
    ['a', '=1'],
    [true, 1e21],
  ]
  const text = delimitedText(rows, {
    format: 'tsv',
    lineEnding: '\r\n',
    trailingNewline: true,
    // Collects whatever arguments come, so the check below also proves that they are just row and
    // column, counted from zero.
    onEscaped: (...at) => escaped.push(at),
  })
  expect(text).toBe("a\t'=1\r\ntrue\t1e+21\r\n")
  expect(escaped).toEqual([[0, 1]])
  // A single empty cell is written as `""` to tell it from no rows at all. Without rows there is
  // no trailing newline either.
  expect([delimitedText([['']]), delimitedText([]), delimitedText([], { trailingNewline: true })]).toEqual([
    '""',
    '',
    '',
  ])
})

test('whatever is written reads back', async () => {
  const cell = fc.string({ unit: fc.constantFrom('a', '"', "'", ',', '\t', '\r', '\n', '=', '-', ' ', '😀') })
  // Rows of two to four cells are mixed, and each has to come back with its own length.
  const rows = fc.array(fc.array(cell, { minLength: 2, maxLength: 4 }), { minLength: 1 })
  await fc.assert(
    fc.property(rows, fc.constantFrom('\n', '\r\n'), (written, lineEnding) => {
      // The parser is told the delimiter but not the line ending, which it has to find although
      // cells may hold `\r` and `\n` themselves.
      const text = delimitedText(written, { lineEnding })
      expect(parseDelimited(text, { delimiter: ',' })).toMatchObject({ data: written, errors: [] })
    }),
  )
})

const stray = { type: 'Quotes', code: 'InvalidQuotes', row: 0 }
const missing = { type: 'Quotes', code: 'MissingQuotes', row: 0 }
const unknownDelimiter = { type: 'Delimiter', code: 'UndetectableDelimiter' }

// Each case holds text, options, rows, errors and delimiter. In `"ab"x,c` the second quote doesn't
// end the cell, so by default the comma is swallowed too; with `literal` the quotes are plain
// characters and two cells result. The error is reported both ways. In `a,b;c` over `d,e;f` comma
// and semicolon fit equally well, and the comma wins. A final line break gives a row with one
// empty cell, which also spoils the guess of the delimiter unless empty lines are skipped.
test.for<[string, Parameters<typeof parseDelimited>[1], unknown[], object[], string]>([
  ['"a""b",c', {}, [['a"b', 'c']], [], ','],
  ['"ab"x,c', { delimiter: ',' }, [['ab"x,c']], [stray], ','],
  ['"ab"x,c', { delimiter: ',', strayQuotes: 'literal' }, [['"ab"x', 'c']], [stray], ','],
  ['"ab,c\nd', { delimiter: ',' }, [['ab,c\nd']], [missing], ','],
  ['"ab,c\nd', { delimiter: ',', strayQuotes: 'literal' }, [['"ab', 'c'], ['d']], [missing], ','],
  [
    'a;b\nc;d',
    {},
    [
      ['a', 'b'],
      ['c', 'd'],
    ],
    [],
    ';',
  ],
  [
    'a,b;c\nd,e;f',
    {},
    [
      ['a', 'b;c'],
      ['d', 'e;f'],
    ],
    [],
    ',',
  ],
  ['a\nb', {}, [['a'], ['b']], [unknownDelimiter], ','],
  ['a,b\nc,d\n', {}, [['a', 'b'], ['c', 'd'], ['']], [unknownDelimiter], ','],
  [
    'a,b\nc,d\n',
    { skipEmptyLines: true },
    [
      ['a', 'b'],
      ['c', 'd'],
    ],
    [],
    ',',
  ],
  [
    'a,b\n , \nc,d',
    { skipEmptyLines: 'greedy' },
    [
      ['a', 'b'],
      ['c', 'd'],
    ],
    [],
    ',',
  ],
  [
    'a,\n,',
    { delimiter: ',' },
    [
      ['a', ''],
      ['', ''],
    ],
    [],
    ',',
  ],
  ['a\nb\r\nc', { delimiter: ',' }, [['a\nb'], ['c']], [], ','],
  ['\uFEFF"a",b', {}, [['a', 'b']], [], ','],
  ['', { delimiter: ',' }, [], [], ','],
])('%j with %j', ([text, options, data, errors, delimiter]) => {
  // The number of errors has to match, but their message texts are left open.
  expect(parseDelimited(text, options)).toMatchObject({
    data,
    errors: errors.map((error) => expect.objectContaining(error)),
    meta: { delimiter },
  })
})

test('the first row names the columns', () => {
  // The second `name` becomes `name_1`, and a cell beyond the three columns goes to
  // `__parsed_extra`. A short row lacks the missing keys. Error rows count from the first row
  // after the header. `Object.fromEntries` is needed for the expected value, because `__proto__`
  // in an object literal would set the prototype and make no key.
  expect(parseDelimited('name,name,__proto__\r\na,b,c,d\r\ne', { header: true })).toEqual({
    data: [
      Object.fromEntries<unknown>([
        ['name', 'a'],
        ['name_1', 'b'],
        ['__proto__', 'c'],
        ['__parsed_extra', ['d']],
      ]),
      { name: 'e' },
    ],
    errors: [
      {
        type: 'FieldMismatch',
        code: 'TooManyFields',
        message: 'Too many fields: expected 3 fields but parsed 4',
        row: 0,
      },
      {
        type: 'FieldMismatch',
        code: 'TooFewFields',
        message: 'Too few fields: expected 3 fields but parsed 1',
        row: 1,
      },
    ],
    meta: { delimiter: ',', linebreak: '\r\n', fields: ['name', 'name_1', '__proto__'] },
  })
})

test('an empty delimiter is none, so the text tells it', () => {
  expect(parseDelimited('a;b\n1;2', { delimiter: '' }).data).toEqual([
    ['a', 'b'],
    ['1', '2'],
  ])
})

test('cells are typed on request', () => {
  // Spaces around a number are ignored, but `1e400` would overflow to Infinity and stays text. So
  // does 9007199254740992, which is 2 to the power of 53 and the first whole number past the safe
  // range. `True` is not taken for a boolean, a day without a time is not taken for a date, and an
  // empty cell becomes null.
  const cells = [' 1.5 ', '1e400', 'TRUE', 'True', '2024-05-06T07:08Z', '2024-05-06', '9007199254740992', '']
  expect(parseDelimited(cells.join(','), { dynamicTyping: true }).data).toEqual([
    [1.5, '1e400', true, 'True', new Date('2024-05-06T07:08Z'), '2024-05-06', '9007199254740992', null],
  ])
})

test('records have a column for each of their keys, or for those that are named', () => {
  // The first record has no `constructor` of its own but inherits one, and its cell has to stay
  // empty. Null and a missing key are written alike.
  const records: Record<string, unknown>[] = [
    { a: 1, b: { c: [2, 3] } },
    { a: null, constructor: '=x' },
  ]
  expect(delimitedFromRecords(records)).toBe(`a,b,constructor\n1,"{""c"":[2,3]}",\n,,'=x`)
  // A bare string serves as key and header at once. No record has the key `none`, yet its column
  // is written, with empty cells.
  const columns = [{ key: 'a', header: 'First' }, 'none']
  expect(delimitedFromRecords(records, columns, { format: 'tsv' })).toBe('First\tnone\n1\t\n\t')
})
