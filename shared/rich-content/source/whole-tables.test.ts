import { expect, test } from 'vitest'
import { withWholeTables } from './whole-tables'

const BROKEN = '| A | B | C |\n|---|---|\n| 1 | 2 | 3 |'

test.for([
  ['too few delimiters', BROKEN, '| A | B | C |\n|---|---| --- |\n| 1 | 2 | 3 |'],
  ['too many', '| A | B |\n|:--|--:|---|\n| 1 | 2 |', '| A | B |\n| :-- | --: |\n| 1 | 2 |'],
  ['a cell without a head', '| A |\n|---|\n| 1 | 2 |\n| 3 |', '| A |   |\n|---| --- |\n| 1 | 2 |\n| 3 |'],
  ['a pipe in code', '| A | B |\n|---|---|\n| 1 | `x | y` |', '| A | B |\n|---|---|\n| 1 | `x \\| y` |'],
  ['one behind another', `${BROKEN}\n\n${BROKEN}`, expect.stringMatching(/(?:--- \|\n[\s\S]*){2}/)],
  ['a table in code', `\`\`\`\n${BROKEN}\n\`\`\``, `\`\`\`\n${BROKEN}\n\`\`\``],
  ['a whole one', '| A | B |\n|---|---|\n| 1 |', '| A | B |\n|---|---|\n| 1 |'],
  ['a choice of words', 'a | b\n--- | --- | ---', 'a | b\n--- | --- | ---'],
] as const)('%s', ([, text, whole]) => {
  expect(withWholeTables(text)).toEqual(whole)
  const once = withWholeTables(text)
  expect(withWholeTables(once)).toBe(once)
})
