/*
 * Runs rows of markdown through the delimiter guard, the TeX wrapper and the plain-text
 * conversion, and compares what comes out exactly. The violations that the guard finds also go to
 * the reporter, whose console output and capture callback are mocks here.
 */
import { expect, test, vi } from 'vitest'
import { wrapBareTex } from './bare-tex'
import { guardMarkdownDelimiters, reportMarkdownDelimiterViolations } from './delimiter-guard'
import { markdownToPlainText, type PlainTextOptions } from './plain-text'

/**
 * With its spaces 27 characters long, the span length that the second row below expects.
 */
const SENTENCE = 'one two three four five six'
const Z = '\u200b'

// Each violation is given as its reason and span length. After the sentence only the first $$ is
// escaped, so that the second can still open $$x$$; around the dots both are. A label of 200
// characters passes, one of 201 doesn't.
test.for<[string, string, [string, number][]]>([
  ['$$x$$ `$$` a', '$$x$$ `$$` a', []],
  [`$$${SENTENCE}$$x$$`, `${Z}$${Z}$${SENTENCE}$$x$$`, [['prose-span', 27]]],
  ['$$ … $$', `${Z}$${Z}$ … ${Z}$${Z}$`, [['prose-span', 3]]],
  ['a $$ b', 'a $$ b', [['unpaired', 0]]],
  ['[a\n\nb](c) `[a\n` [d](e)', `${Z}&#91;a\n\nb](c) \`[a\n\` [d](e)`, [['runaway-link', 4]]],
  [
    '[- a](c) [a ## b](c)',
    `${Z}&#91;- a](c) ${Z}&#91;a ## b](c)`,
    [
      ['runaway-link', 3],
      ['runaway-link', 6],
    ],
  ],
  [`[${'a'.repeat(200)}](b)`, `[${'a'.repeat(200)}](b)`, []],
  [`[${'a'.repeat(201)}](b)`, `${Z}&#91;${'a'.repeat(201)}](b)`, [['runaway-link', 201]]],
])('runaway signs in %j', ([text, guarded, violations]) => {
  const result = guardMarkdownDelimiters(text)
  expect([result.text, result.violations.map(({ reason, spanLength }) => [reason, spanLength])]).toEqual([
    guarded,
    violations,
  ])
})

// The emoji takes two code units. In the first row they stand at 159 and 160, so a cut at 160
// would split them and 159 units remain before the ellipsis. In the second the limit is 120, and
// 119 remain.
test.for([
  [`[${'a '.repeat(79)}a😀${'b'.repeat(50)}](c)`, `${'a '.repeat(79)}a…`],
  [`$$${'a'.repeat(117)}😀`, `$$${'a'.repeat(117)}`],
])('a preview ends before a character, not inside', ([text = '', preview]) => {
  expect(guardMarkdownDelimiters(text).violations[0]?.preview).toBe(preview)
})

test('one violation is told, one that was mended if possible, and a broken listener harms nobody', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The lone $$ comes first in the list but was left unescaped, so the report has to pass over it
  // and tell of the link.
  const { violations } = guardMarkdownDelimiters('$$ [a\n\nb](c)')
  const capture = vi.fn(() => {
    throw new Error('full')
  })
  reportMarkdownDelimiterViolations(violations, { renderPath: 'Inline', capture, messageId: 'm' })
  // An empty list returns before the warning, so each mock still has a single call below.
  reportMarkdownDelimiterViolations([], { renderPath: 'Inline', capture })
  // The 4 counts both line breaks of the label, which the preview in details folds into one space.
  const message = 'Runaway markdown link: an unclosed "[" would have turned 4 chars into one link label. Escaped it.'
  expect(warn.mock.calls).toEqual([[`[markdown-delimiter-guard] ${message}`, { renderPath: 'Inline', violations }]])
  expect(capture.mock.calls).toEqual([
    [
      {
        source: 'markdown-delimiters',
        message,
        relation: 'markdown:Inline',
        details: 'a b',
        callSite: 'guardMarkdownDelimiters',
        raw: { messageId: 'm', violations },
      },
    ],
  ])
  warn.mockRestore()
})

// Unknown commands and a \left without its \right stay bare, and so does TeX that already stands
// in code or math. A \( that is never closed protects nothing behind it.
test.for([
  ['so \\frac{1}{2}+3 = then', 'so \\(\\frac{1}{2}+3\\) = then'],
  ['\\alpha x \\alpha^{2}y, \\nope', '\\(\\alpha\\) x \\(\\alpha^{2}y\\), \\nope'],
  ['\\sqrt[3]{x} * b c \\frac{1', '\\(\\sqrt[3]{x} * b\\) c \\(\\frac\\){1'],
  [
    'at \\left(2, \\frac{1}{2}\\right]^{2}, \\left( x or \\pi \\right)',
    'at \\(\\left(2, \\frac{1}{2}\\right]^{2}\\), \\(\\left( x or \\pi \\right)\\)',
  ],
  ['\\pi\\right) \\left( a \\leftarrow', '\\(\\pi\\)\\right) \\left( a \\(\\leftarrow\\)'],
  ['`\\pi` ``\\pi`` $\\pi$ \\(\\pi\\) \\[\\pi\\] $$\\pi$$', '`\\pi` ``\\pi`` $\\pi$ \\(\\pi\\) \\[\\pi\\] $$\\pi$$'],
  ['\\( \\pi $ \\pi\n$', '\\( \\(\\pi\\) $ \\(\\pi\\)\n$'],
])('TeX without signs in %j', ([text = '', wrapped]) => {
  expect(wrapBareTex(text)).toBe(wrapped)
})

// Rows without options or with empty ones lose their list marks; with document set, bullets and
// numbers stay. A whole number before a numeric fraction is set apart, 2 1/2, but letters get
// brackets, 2(a/b).
test.for<[string, string, PlainTextOptions?]>([
  ['# **a** __b__ ~~c~~ ***d*** *e* _f_', 'a b c d e f'],
  ['`**kwargs` costs `$a`, `b  c` d  e', '**kwargs costs $a, b  c d e'],
  ['2 * 3 * 4, f(*a, *b), a_b_c, (_d_e f_).', '2 * 3 * 4, f(*a, *b), a_b_c, (d_e f).'],
  ['$\\frac{4 \\pm 8}{4}$, $2\\frac{1}{2}$, $2\\frac{a}{b}c$ and $x^{n+1}$', '(4 ± 8)/4, 2 1/2, 2(a/b)c and x^(n+1)'],
  ['$$\\begin{pmatrix} 1 & 2 \\\\ 3 & -4 \\end{pmatrix}$$', '(1, 2; 3, -4)'],
  ['above\n\n***\n\nbelow\n* * *', 'above\n\n---\n\nbelow\n---'],
  ['$\\frac{1}{2}$ \\[\\sqrt{\\frac{a}{b}}\\] $$x_{1} \\leq \\pi\\toy$$', '1/2 √(a/b) x_1 ≤ πtoy'],
  ['![a](b) [c](d(e) "f") [g]( [h]', 'a c [g]( [h]'],
  ['> - [x] a\n> 1. b', 'a\nb'],
  ['{"__kind": {"__kind": 1}} a__b__c ____', '{"__kind": {"__kind": 1}} a__b__c ____'],
  ['a\n```js\n*b*\n  c\n\n```\n d', 'a\n*b*\n  c\n d'],
  ['\ue0000\ue000 \ue0021\ue002 `a` $b$', '\ue0000\ue000 \ue0021\ue002 a b'],
  ['- a\n  * b  c\n\n\n\n1. d', '• a\n  • b c\n\n1. d', { document: true }],
  ['[a  b](u) [u](u) ![](v) [c](d "e")', 'a b (u) u v c', { document: true }],
  ['견적__초안__최종.pdf', '견적__초안__최종.pdf', {}],
  ['2027. 1. 4. a\n1. b', '2027. 1. 4. a\nb', {}],
  ['[$1*](u_*a*_b)', '$1* (u_*a*_b)', { document: true }],
])('%j as plain text', ([text, plain, options]) => {
  expect(markdownToPlainText(text, options)).toBe(plain)
})
