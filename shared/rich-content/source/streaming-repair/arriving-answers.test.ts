/*
 * Checks that what is drawn of a markdown text keeps its kind and its place while the text is
 * still arriving. Written samples cover constructs whose meaning can turn with later characters,
 * such as tables, lists, marks and HTML, and the READMEs of some installed packages add long real
 * texts. Both tests load the raw HTML engine first, then expect changesWhileArriving to return an
 * empty list.
 */
import { readFileSync } from 'node:fs'
import { rawHtmlEngine } from '@quendal/rich-content/late-engines/raw-html/raw-html-engine'
import { changesWhileArriving } from '@quendal/rich-content/testing/arriving'
import { expect, test } from 'vitest'

/**
 * Lets the template literals below hold fences without escaping each backtick. Spaces or a `>` in
 * front of it put the code into a list or a quote.
 */
const FENCE = '```'

// The first entry serves just the test's title; the second is the text that arrives. Several
// samples put a sign beside its double meaning, as with the formula `$E = mc^2$` and the price
// `$5` in one line.
test.for([
  ['a table', 'Words\n\n| a | b | c |\n|---|---|---|\n| 1 | 2 | 3 |\n| `x|y` | **5** | 6 |\n\nEnd'],
  [
    'a table in a list and in a quote',
    '- item\n\n  | a | b |\n  |---|---|\n  | 3 | 4 |\n\n> | a | b |\n> |---|---|\n> | 1 | 2 |',
  ],
  ['formulas', 'So $E = mc^2$. And $a_1 + b$, with $(a+b)$, $|x|$ and $-3x$, costs $5 and $(6).\n\n$x^{2}$ is it.'],
  ['a formula below a price', 'It costs $5.\n\n$$\nE = mc^2\n$$\n\nand \\[x = 1\\]\n\n- So:\n  $$x^2$$\n- b'],
  [
    'nested lists',
    '1. **Install**\n   - one\n   - two\n2. Next\n\n- a\n  - b\n    - [x] c\n  - d\n- e\n\n10. f\n11. g',
  ],
  ['quotes and callouts', '> quote\n> - a\n> - b\n\n> [!NOTE]\n> text **is\n> bold**\n>\n> - one\n\nEnd'],
  [
    'code',
    `Words\n\n${FENCE}ts\nconst a = \`x\`\n${FENCE}\n\n- a\n\n  ~~~\n  a ~ b\n  ~~~\n\n1. ${FENCE}sh\n   ls\n   ${FENCE}`,
  ],
  ['sources', 'See [docs][1], [a][] and [^n].\n\n[1]: https://a.example\n[a]: <https://b.example> "T"\n\n[^n]: A note'],
  ['badges', '[![badge](x.svg)](y) [![b][c]][d] ![e][c]\n\n# Title\n\n[c]: x.svg\n[d]: https://d.example\n'],
  ['lines right below words', 'The points:\n- First\n- Second\n\nDo:\n1. a\n\n***\n\n* * *\n## Next\nwords\n***\nmore'],
  [
    'marks among marks',
    '**Note *this* too** and *foo **bar** baz* and **`code` in bold**, (`a`/`b`), 这是**重要**的, `a *b* c`',
  ],
  ['marks over lines', '__Type:__ *a long\nemphasis that* wraps<br />\n__Default:__ and **is\nbold** too\\\nend'],
  ['signs and comments', 'a <!-- b --> c &amp; d &copy; :smile: H~2~O x^2^ ==new== <your-key> {{name}}'],
  [
    'HTML around markdown',
    '<div align="center">\n  <b>Words `a`</b>\n</div>\n\n<details>\n<summary>More</summary>\n\n- one **two**\n\n</details>\n\nEnd',
  ],
  [
    'HTML in code above',
    `Do:\n${FENCE}html\n<div class="a">\n${FENCE}\nThen **call \`a\`** or [b](https://a.example).`,
  ],
  [
    'code within an element',
    `<details>\n<summary>More</summary>\n\n- a\n\n  ${FENCE}sh\n  b\n  ${FENCE}\n\n> a\n> ${FENCE}sh\n> b\n> ${FENCE}\n\n</details>`,
  ],
  ['signs in code', 'The `$$` and `\\(`, `` ` `` and `` ``` ``, **`**`** or *`_`* are `<b>` signs, *a `*` b*.'],
  ['marks over three lines', '**Note that a\nlong sentence\nwraps.** And *one\ntwo three\nfour* five\n'],
  [
    'links whose words hold breaks or brackets',
    'A [long\nname][1] of [`u(a[, b][, c])`](#u)\n\n[1]:\n  https://a.example\n',
  ],
  ['indented text above a list', 'Run:\n\n    npm install\n\nThen:\n\n - one\n\n * **b** c\n * `new `**`d`**'],
  ['a comment that holds marks', 'a\n\n<!-- b*c `d -->\n\n- e'],
  ['a thought', '<think>\nShould I?\n\n- one\n\n</think>\nThe answer is 42.'],
])('nothing of %s that is drawn changes its kind or goes away', async ([, text = '']) => {
  await rawHtmlEngine.load()
  // Each sample runs twice, with and without asProse, and both lists are compared at once, so a
  // failure shows which of the two runs had changes.
  expect([changesWhileArriving(text), changesWhileArriving(text, { asProse: true })]).toEqual([[], []])
})

// The limit is five minutes for each README, as these texts are far longer than the samples above.
test.for(['leaflet', 'typescript', 'webdriverio', 'mdast-util-definition-list'])(
  'nor does anything of the text that comes with %s',
  { timeout: 300_000 },
  async (library) => {
    await rawHtmlEngine.load()
    // The path is relative to the working directory, so the test has to run where node_modules
    // holds these four packages.
    const text = readFileSync(`node_modules/${library}/README.md`, 'utf8')
    // Unlike the samples, the READMEs are checked as prose only.
    expect(changesWhileArriving(text, { asProse: true })).toEqual([])
  },
)
