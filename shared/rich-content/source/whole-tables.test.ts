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

test('while a table arrives, formulas of its whole rows stay in their cells', () => {
  const head = '| A | B |\n|---|---|'
  expect(withWholeTables(`${head}\n| $|x|$ | 1 |\n| $|y|`, true)).toBe(`${head}\n| $\\|x\\|$ | 1 |\n| $|y|`)
})
