import { expect, test } from 'vitest'
import { toggleTaskInSource } from './toggle-task'

const LIST = `Before
- [ ] Buy **kale**
- [x] Buy kale
\`\`\`md
- [ ] Buy kale
\`\`\`
  3) [X] Read [the recipe](https://recipes.example/1)
* [ ] Ask {{guest_name}}
+ [ ]
- [ ] Buy kale`

/** The text with the box in this line, counted from 0, set to the character. */
function withBox(line: number, box: string): string {
  const lines = LIST.split('\n')
  lines[line] = (lines[line] ?? '').replace(/\[[ xX]\]/, `[${box}]`)
  return lines.join('\n')
}

test.for([
  ['the task at its place', { text: 'Buy kale', index: 1, checked: false }, withBox(2, ' ')],
  ['the last of several alike', { text: 'buy  KALE', index: 5, checked: true }, withBox(9, 'x')],
  [
    'the nearest that says so, when others have come before it',
    { text: 'Buy kale', index: 4, checked: true },
    withBox(9, 'x'),
  ],
  [
    'one found by what its link shows, in small letters',
    { text: 'Read the recipe', index: 2, checked: true },
    withBox(6, 'x'),
  ],
  ['one with a variable', { text: 'Ask {{guest_name}}', index: 0, checked: true }, withBox(7, 'x')],
  ['one without words', { text: '', index: 4, checked: true }, withBox(8, 'x')],
  ['nothing, where the box is as wanted', { text: 'Buy kale', index: 1, checked: true }, LIST],
  ['none, where no task says so', { text: 'Buy leeks', index: 0, checked: true }, null],
] as const)('ticks %s', ([, target, text]) => {
  expect(toggleTaskInSource(LIST, target)).toBe(text)
})

test('a formula is found by other signs than the source has', () => {
  const target = { text: 'Solve $$x^2$$ and $$y$$', index: 0, checked: true }
  expect(toggleTaskInSource('- [ ] Solve \\(x^2\\) and $y$', target)).toBe('- [x] Solve \\(x^2\\) and $y$')
})

test.for(['', 'No task', '```\n- [ ] In code\n```'])('%j holds no task', (text) => {
  expect(toggleTaskInSource(text, { text: '', index: 0, checked: true })).toBeNull()
})
