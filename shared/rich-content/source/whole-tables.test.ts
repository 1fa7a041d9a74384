/*
 * Checks that tables with miscounted cells come out even and that bars inside code and formulas
 * get escaped, while code blocks and tables without outer pipes stay as they are. Each mended text
 * is also passed through again and must not change.
 */
import { expect, test } from 'vitest'
import { withWholeTables } from './whole-tables'

const BROKEN = '| A | B | C |\n|---|---|\n| 1 | 2 | 3 |'

test.for([
  ['too few delimiters', BROKEN, '| A | B | C |\n|---|---| --- |\n| 1 | 2 | 3 |'],
  ['too many', '| A | B |\n|:--|--:|---|\n| 1 | 2 |', '| A | B |\n| :-- | --: |\n| 1 | 2 |'],
  ['a cell without a head', '| A |\n|---|\n| 1 | 2 |\n| 3 |', '| A |   |\n|---| --- |\n| 1 | 2 |\n| 3 |'],
  ['a pipe in code', '| A | B |\n|---|---|\n| 1 | `x | y` |', '| A | B |\n|---|---|\n| 1 | `x \\| y` |'],
  [
    'bars in formulas',
    '| A | $|x|$ |\n|---|---|\n| $|-2| = 2$ | \\(|a|\\) |\n| $5 | $6 |\n| $P(A|B)$ | $7 |',
    '| A | $\\|x\\|$ |\n|---|---|\n| $\\|-2\\| = 2$ | \\(\\|a\\|\\) |\n| $5 | $6 |\n| $P(A\\|B)$ | $7 |',
  ],
  [
    'prices with a cell too many',
    '| A | B |\n|---|---|\n| $5 | $6 | $7 |',
    '| A | B |   |\n|---|---| --- |\n| $5 | $6 | $7 |',
  ],
  ['one behind another', `${BROKEN}\n\n${BROKEN}`, expect.stringMatching(/(?:--- \|\n[\s\S]*){2}/)],
  ['a table in code', `\`\`\`\n${BROKEN}\n\`\`\``, `\`\`\`\n${BROKEN}\n\`\`\``],
  ['a whole one', '| A | B |\n|---|---|\n| 1 |', '| A | B |\n|---|---|\n| 1 |'],
  ['a choice of words', 'a | b\n--- | --- | ---', 'a | b\n--- | --- | ---'],
] as const)('%s', ([, text, whole]) => {
  expect(withWholeTables(text)).toEqual(whole)
  const once = withWholeTables(text)
  expect(withWholeTables(once)).toBe(once)
})

test.for([
  ['| $|y|', '| '],
  ['| `y|z` | 2', '| `y'],
  ['| `y` | `2`', '| `y` | `2`'],
])('while a table arrives, formulas and code of its rows stay in their cells: %s', ([last = '', shown = '']) => {
  // Two columns are fixed here, so the unescaped bars of the formula would give the row too many
  // cells.
  const head = '| A | B |\n|---|---|'
  const [written, mended] = ['| $|x|$ | 1 |', '| $\\|x\\|$ | 1 |']
  // The last line is cut at the first bar that may belong to code or a formula: "| `y|z` | 2"
  // shows only "| `y", but a bar between two closed code spans cuts nothing.
  expect(withWholeTables(`${head}\n${written}\n${last}`, 'arriving')).toBe(`${head}\n${mended}\n${shown}`)
  expect(withWholeTables(`${head}\n${written}`, 'drawn')).toBe(`${head}\n${mended}`)
})
