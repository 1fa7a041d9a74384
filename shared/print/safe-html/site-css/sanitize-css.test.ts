/*
 * Checks which style text comes out of `sanitizeCss` when it is confined to a small scope. One
 * table lists rules that stay and how they are rewritten, the other lists texts of which nothing
 * may stay. Two more tests cover the limits: how deep groups may nest, which scopes are refused,
 * and what happens to a text that is too long.
 */
import { expect, test, vi } from 'vitest'
import { sanitizeCss } from './sanitize-css'

/**
 * Every kept rule ends with a line break, so runs of white space become one space and the expected
 * texts fit on a line.
 */
const confined = (css: string) => sanitizeCss(css, '[s]').replaceAll(/\s+/g, ' ').trim()

test.for([
  ['p { color: red }', '[s] p { color:red; }'],
  ['p, .a > b { COLOR: Red; }', '[s] p, [s] .a > b { color:Red; }'],
  ['body { margin: 0 }', '[s] { margin:0; }'],
  ['html body.dark p { margin: 0 }', '[s].dark p { margin:0; }'],
  ['body-nav { margin: 0 }', '[s] body-nav { margin:0; }'],
  ['* { margin: 0 }', '[s], [s] * { margin:0; }'],
  ['[s] #a { margin: 0 }', '[s] #a { margin:0; }'],
  ['#a .w\\:\\#b { margin: 0 }', '[s] #site-a .w\\:\\#b { margin:0; }'],
  ['a[title="#x, y"] { margin: 0 }', '[s] a[title="#x, y"] { margin:0; }'],
  ['p { /* a } */ color: red } /* open', '[s] p { color:red; }'],
  ['p { content: "/* no comment */" }', '[s] p { content:"/* no comment */"; }'],
  ['p { --Ink: Red; color: var(--Ink) !important }', '[s] p { --Ink:Red; color:var(--Ink) !important; }'],
  ['@media (width > 9px) { p { color: red } }', '@media (width > 9px) { [s] p { color:red; } }'],
  ['@keyframes in { from { top: 0 } }', '@keyframes site-in { from { top:0; } }'],
  ['p { animation: in 1s steps(4, end ) both }', '[s] p { animation:site-in 1s steps(4, end ) both; }'],
  [
    'p { font-family: Own, serif } @font-face { font-family: "Own"; src: url(https://a.test/o.woff2) }',
    "[s] p { font-family:'site-Own', serif; } @font-face { font-family:'site-Own'; src:url(https://a.test/o.woff2); }",
  ],
  [
    '@font-face { font-family: Own Ink } p { font: bold 700 1em / 1.5 "Own Ink", serif } b { font: 9px own ink } i { font: menu }',
    `@font-face { font-family:'site-Own Ink'; } [s] p { font:bold 700 1em / 1.5 'site-Own Ink', serif; } [s] b { font:9px 'site-own ink'; } [s] i { font:menu; }`,
  ],
  [
    'p { background: url("https://a.test/x;y.png"); mask: url(#m) }',
    '[s] p { background:url("https://a.test/x;y.png"); mask:url(#site-m); }',
  ],
  ['@media (//**/* x) { p { top: 0 } }', '@media (/ * x) { [s] p { top:0; } }'],
  // Two quoted texts, of which the second holds the colon.
  [`p { a: 'url("https://a'b")'; c: "; position: fixed; d: " }`, `[s] p { a:'url("https://a'b")'; c: "; }`],
  ['p { z-index: -10 } b { z-index: 11 }', '[s] p { z-index:-10; }'],
] as const)('%j becomes %j', ([css, safe]) => expect(confined(css)).toBe(safe))

// An empty result means that the whole rule is gone, not only its bad part: a rule without a kept
// selector or declaration isn't written, and neither is a group without rules. In the row with
// `"\n`, the line break ends the quoted text early, so `position: fixed` is read as a declaration
// of its own and refused as such.
test.for([
  // Beside the scope's element.
  '+ nav { top: 0 }',
  'body ~ nav { top: 0 }',
  'body:not(x) ~ nav { top: 0 }',
  '[s]:not(x) + nav { top: 0 }',
  'html.a\\+b ~ nav { top: 0 }',
  // What swallows the next rule.
  'p:not(a { top: 0 }',
  'a[title="x] { top: 0 }',
  'p) { top: 0 }',
  '@media (width > 9px { p { top: 0 } }',
  "@supports (a: url(x'y)) { p { top: 0 } }",
  'p { content: "\n; position: fixed; x: " }',
  'p { content: "\f" }',
  'p { a: calc(1px }',
  "p { background: url(https://a.test/x'y) }",
  // What runs, loads or covers.
  'p { position: fixed } b { position: var(--p) } i { position: sticky !important }',
  'p { background: url(javascript:x) } b { background: url(data:text/html,x) } i { background: URL( /a.png ) }',
  'p { width: expression(x) } b { behavior: url(#a) } i { background: image-set("a.png" 1x) }',
  'p { background: \\75rl(x) }',
  '@import "a.css"; @page { margin: 0 } p { b { top: 0 } } @scope (p) { b { top: 0 } }',
  'p { content: "</style><img src=x onerror=alert(1)>" }',
  'p { top: 0',
])('nothing stays of %j', (css) => expect(confined(css)).toBe(''))

test('only three groups of rules stand inside each other', () => {
  const nested = (depth: number) => `${'@media all { '.repeat(depth)}p { top: 0 }${' }'.repeat(depth)}`
  expect([confined(nested(3)), confined(nested(4))]).toEqual([expect.stringContaining('[s] p'), ''])
})

// The padded text is one sign longer than the limit of 262,144. The notice comes once although the
// default for the fonts reads the same text, because that reading skips long texts silently.
test('a scope that could end its selector is refused, and a text without end is told', () => {
  expect(() => sanitizeCss('', 'a, b')).toThrow('sanitizeCss: invalid scope "a, b"')
  const notice = vi.fn()
  expect(sanitizeCss('p { top: 0 }'.padEnd(262_145), undefined, undefined, notice)).toBe('')
  expect(notice.mock.calls).toEqual([['css-too-large']])
})
