/*
 * Runs formulas through both typesetters, the one for the screen and the one for documents, and
 * through the texts and labels that contain them. The batch tests look at keys, errors and sizes,
 * and read the MathML back with the parser to compare plain characters instead of markup. Other
 * tests hold both typesetters to the same commands, and to refusing the same ones. The last tests
 * cover words mixed with formulas, as HTML and as SVG.
 */
import { expect, test } from 'vitest'
import { mathTextSvg } from './label-svg'
import { mathTextHtml, typesetTex } from './math-text'
import { mathNodeText, parseMathML } from './mathml-tree'
import { mathToSvg, typesetMathBatch } from './typeset-batch'

const display = (tex: string) => ({ tex, display: true })

test('each formula is typeset once for its mode, and a faulty one keeps its reason', async () => {
  // Five spans give four entries: the second display x^2 shares its key with the first, while the
  // inline one has a key of its own.
  const spans = [display('x^2'), { tex: 'x^2', display: false }, display('x^2'), display('\\frac{1'), display('y')]
  const entries = await typesetMathBatch(spans)
  // Only two entries have a drawing. Inline x^2 can be written with letters in a line, and the
  // faulty formula returns before anything is drawn.
  expect([...entries].map(([key, { error, svg }]) => [key, error, svg !== undefined])).toEqual([
    ['D:x^2', undefined, true],
    ['I:x^2', undefined, false],
    ['D:\\frac{1', 'Missing close brace', false],
    ['D:y', undefined, true],
  ])
  const { mathml = '', widthEx = 0, heightEx = 0 } = entries.get('D:x^2') ?? {}
  expect([mathNodeText(parseMathML(mathml)), widthEx > heightEx, heightEx > 1]).toEqual(['x2', true, true])
})

test('a macro or a label of one formula means nothing to the next', async () => {
  // The first formula redefines \\frac to give "no" and takes the label a. Were either kept, the
  // second would read "no" or fail for a label used twice, instead of giving 1 over 2, read as
  // "12".
  const spans = ['\\def\\frac#1#2{no}\\label{a} 1', '\\frac12 \\label{a}'].map(display)
  const entries = [...(await typesetMathBatch(spans)).values()]
  expect(entries.map(({ mathml, error }) => error ?? mathNodeText(parseMathML(mathml)))).toEqual(['1', '12'])
})

test.for([
  ['25% + 3', '25%+3'],
  ['(a + b)% = 25 % \\cdot x', '(a+b)%=25%⋅x'],
  ['x\\% % a comment', 'x%'],
  ['x = 2 % the first root', 'x=2'],
])('a percent sign in %j is no comment, unless words follow it', async ([tex = '', text]) => {
  const [entry] = (await typesetMathBatch([display(tex)])).values()
  expect(mathNodeText(parseMathML(entry?.mathml ?? ''))).toBe(text)
  // The screen's markup holds the formula as MathML and, in the annotation, as TeX. Only the part
  // before the annotation is compared, since the TeX would add its own characters.
  const mathml = /<semantics>(.*?)<annotation/.exec(typesetTex(tex, true))?.[1] ?? ''
  expect(mathml.replaceAll(/<[^>]+>/g, '')).toBe(text)
})

test('drawings need no fonts, styles or page', async () => {
  // The dashed column line, the rule and a character outside the usual math letters lead to line
  // and text elements, not only paths.
  const array = await mathToSvg('\\begin{array}{c:c}\\hline a&\\text{漢}\\end{array}', true)
  const drawn = array + (await mathToSvg('\\begin{align}x&=\\mathbb R\\tag{7}\\end{align}', true))
  // Only these elements may occur, and no style, class or id, as nothing outside the drawing could
  // give them a meaning. Percent signs are refused too, so lengths can't depend on a surrounding
  // page.
  expect(drawn).not.toMatch(/<(?!\/?(?:svg|g|path|rect|line|text)[\s>])|\s(?:style|class|id)=|%|\bundefined\b/)
  expect(drawn).toMatch(/<line [^>]*stroke-width="70" stroke-dasharray="140"/)
  expect(drawn).toMatch(/<text [^>]*font-size=/)
})

test.for([
  '\\ce{2H2 + O2 ->[\\Delta] 2H2O}',
  '\\bm{x} \\in \\R, \\argmin_x \\Alpha \\coloneqq \\bra{x}\\dag \\llbracket y \\rrbracket',
  '\\cancel{x} \\boxed{y} \\color{red}{z} \\textcolor{blue}{w} \\underbrace{a}_{b} \\xrightarrow[a]{b}',
  '\\begin{CD} A @>>> B \\end{CD} \\begin{dcases} 1 & x \\end{dcases} \\operatorname*{lim sup}',
])('what the screen can typeset, documents can: %s', async (tex) => {
  // The screen's typesetter marks a failure with this class in its markup, whereas the batch
  // reports it in a field.
  expect(typesetTex(tex, true)).not.toContain('katex-error')
  const [entry] = (await typesetMathBatch([display(tex)])).values()
  expect(entry?.error).toBeUndefined()
})

test.for(['\\href{javascript:alert(1)}{x}', '\\htmlStyle{color:red}{x}', '\\require{html}\\style{color:red}{x}'])(
  'a formula can neither link nor style: %s',
  async (tex) => {
    const [entry] = (await typesetMathBatch([display(tex)])).values()
    // The screen is tried both ways, with the formula alone and with it inside a text.
    const drawn = typesetTex(tex, false) + mathTextHtml(`$${tex}$`)
    expect(entry?.error).toContain('Undefined control sequence')
    expect(drawn).not.toMatch(/<a\b|href=|style="color:red/)
  },
)

test('a text becomes HTML with its formulas typeset, whatever else it holds', () => {
  // An escape takes four hex digits, so this ends in U+E100, the digit 0 and U+E101. The two
  // private characters must vanish and leave the 0.
  const html = mathTextHtml('a < b & $x^2$, \uE1000\uE101')
  expect(html).toMatch(/^a &lt; b &amp; <span class="katex">.*<\/span>, 0$/)
  expect(html).toBe(mathTextHtml('a < b & $x^2$, 0'))
  expect([mathTextHtml(null), mathTextHtml('"$5"')]).toEqual(['', '&quot;$5&quot;'])
  // Fifty thousand open braces must end in an error that shows the source escaped, not in an
  // exception.
  expect(typesetTex(`${'{'.repeat(50_000)}<b>`, true)).toMatch(/^<span class="katex-error".*&lt;b&gt;/)
})

const LABEL = { x: 100, y: 20, fontSize: 10, fill: '"red"' }

test('a label is one line of words and formulas', async () => {
  expect(await mathTextSvg('a < b', { ...LABEL, opacity: 0.5 })).toBe(
    '<text x="100" y="20" text-anchor="middle" font-size="10" font-family="sans-serif" fill="&quot;red&quot;" opacity="0.5">a &lt; b</text>',
  )
  // The second formula lacks a brace, so its TeX is shown as words. That makes four parts: text,
  // drawing, text, text.
  const label = await mathTextSvg('Area $\\pi r^2$ and $\\frac{a$', LABEL)
  const places = Array.from(label.matchAll(/<(text|svg) x="([\d.]+)"/g), ([, tag, x]) => [tag, Number(x)])
  expect(places.map(([tag]) => tag)).toEqual(['text', 'svg', 'text', 'text'])
  // The parts must run from left to right. The sort works on a second list, so it can't reorder
  // the one it is compared with.
  expect(places.map(([, x]) => Number(x))).toEqual(places.map(([, x]) => Number(x)).sort((one, other) => one - other))
  expect(label).toContain('>\\frac{a</text>')
  expect(label.match(/<svg [^>]*>/)?.[0].match(/ (?:width|height|viewBox)=/g)).toHaveLength(3)
})
