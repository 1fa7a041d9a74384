/*
 * Holds the sanitizers to exact results: what they leave of HTML for print, of formulas and their
 * drawings, and of a site's HTML. The tables pair an input with the text that must come out,
 * compared as a whole string, so an attribute too many fails as surely as one too few. The
 * expected texts are in the writer's form, with quoted attributes and end tags that the input may
 * leave out. The last test takes the way out for text that is too deep to be read as a tree.
 */
import { expect, test } from 'vitest'
import { SITE_SCHEMA, sanitizeHtml, sanitizeMathML, sanitizeMathSvg, sanitizePrintHtml } from '.'

/**
 * The `tbody` is written out because an HTML parser adds it anyway, so one helper gives both the
 * input and the expected output. `CELL('')` with the empty attribute cut out stands for a cell
 * that lost its style.
 */
const CELL = (style: string) => `<table><tbody><tr><td style="${style}">1</td></tr></tbody></table>`

test.for([
  ['', ''],
  ['<p>a<script>b</script><style>c</style></p><form>d <button>e</button></form>', '<p>a</p>d e'],
  ['<title>a</title><iframe src=x>b</iframe><textarea>c</textarea>d', 'd'],
  ['<p class="orvek-a flex language-b">', '<p class="orvek-a language-b"></p>'],
  ['<code class="language-js hljs">x</code>', '<code class="language-js">x</code>'],
  ['<input type=text disabled>', '<input type="checkbox">'],
  [
    '<a href="tel:1">a</a><a href="javascript:b">b</a><a href=" java\tscript:c">c</a>',
    '<a href="tel:1">a</a><a>b</a><a>c</a>',
  ],
  ['<img src="data:image/png;base64,AA" onerror=alert(1) id=close>', '<img src="data:image/png;base64,AA" id="close">'],
  [CELL('text-align: center;'), CELL('text-align: center;')],
  [CELL('color: red'), CELL('').replace(' style=""', '')],
  ['<svg><g><path d="M0 0"/></g><text>a</text></svg>', 'a'],
  ['<math><mi onclick=x>x</mi></math>', '<math><mi>x</mi></math>'],
  ['<p title="<img src=x onerror=alert(1)>&quot;">a', '<p title="&lt;img src=x onerror=alert(1)>&quot;">a</p>'],
  [
    '<math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=1 onerror=alert(1)&gt;">',
    '<math><mtext><mglyph><img title="-->&lt;img src=1 onerror=alert(1)>"></mglyph><table></table></mtext></math>',
  ],
] as const)('for print %j is %j', ([html, safe]) => expect(sanitizePrintHtml(html)).toBe(safe))

// The listed style is compared with the whole attribute: `color: red; top: 0` holds the allowed
// words and still goes. The cell loses an alignment that the default print schema would keep.
test('exact styles take the place of all other rules for styles', () => {
  const html = `<p style="color: red">a</p><p style="color: red; top: 0">b</p>${CELL('text-align: left')}`
  expect(sanitizePrintHtml(html, ['color: red'])).toBe(
    `<p style="color: red">a</p><p>b</p>${CELL('').replace(' style=""', '')}`,
  )
})

test('formulas keep their drawing and nothing else', () => {
  const svg = '<svg viewBox="0 0 1 1"><g stroke-width="1" onload="x"><path d="M0 0"></path></g>'
  expect(sanitizeMathSvg(`${svg}<use href="#a"/><foreignObject><p>a</p></foreignObject></svg>`)).toBe(
    `${svg.replace(' onload="x"', '')}</svg>`,
  )
  // The `>` right behind `rowspan="2"` shows that `href` is gone; the rest of the output is left
  // open here.
  expect(sanitizeMathML('<math><mtd rowspan="2" href="x"><p>a</p></mtd></math>')).toContain('<mtd rowspan="2">')
})

// A lone `#` keeps its address, as there is no id behind it to prefix. In the last row `style`
// stands in `math`, where its content is read as elements: the `a` with the long title is a child
// element and not text, so the style text is empty.
test.for([
  [
    '<a href="#a" target=x>a</a><a href="#" target=_blank>b</a>',
    '<a href="#site-a">a</a><a href="#" target="_blank" rel="noopener noreferrer">b</a>',
  ],
  [
    '<label for=a>a</label><b id=a aria-labelledby="a b"></b>',
    '<label for="site-a">a</label><b id="site-a" aria-labelledby="site-a site-b"></b>',
  ],
  [
    '<button type=submit>a</button><button>b</button><input type=PASSWORD>',
    '<button type="button">a</button><button type="button">b</button><input type="text">',
  ],
  ['<p style="position:fixed; top: 0">a</p><p style="position:fixed">b</p>', '<p style="top:0">a</p><p>b</p>'],
  [
    '<svg><style>p{top:0}</style><path fill="url(#a)" mask="url(https://a.test/#b)" stroke="red"/></svg>',
    '<svg><path fill="url(#site-a)" stroke="red"></path></svg>',
  ],
  ['<video src="data:video/mp4,x"></video><img srcset="data:text/html,x 1x">', '<video></video><img>'],
  [
    '<style>#a{top:0}</style><style>p{top:0}<i></style>',
    '<style>[data-orvek-site-html] #site-a { top:0; }\n</style><style>[data-orvek-site-html] p { top:0; }\n</style>',
  ],
  ['<math><style><a title="</style><img src=x onerror=alert(1)>">', '<style></style>'],
] as const)('of a site %j is %j', ([html, safe]) => expect(sanitizeHtml(html, SITE_SCHEMA)).toBe(safe))

// So many open elements overflow the stack, and the tags are cut from the text instead. The `<`
// before `b` stays, since no `>` comes before the next `<`, and is escaped; the `img` is a whole
// tag and goes.
test('of a text too deep to be read, the words stay', () => {
  expect(sanitizePrintHtml(`${'<div>'.repeat(50_000)}a < b <img src=x onerror=alert(1)>`)).toBe('a &lt; b ')
})
