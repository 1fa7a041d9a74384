/*
 * Holds markdownFromOptions to pairs of input and exact markdown, covering options, other tags,
 * text cut off within a tag, and code that must stay as it is. A second test feeds it long runs of
 * unfinished markup.
 */
import { expect, test } from 'vitest'
import { markdownFromOptions } from './options-markup'

// Vitest's test.for hands over each pair as one argument, which is why the callback takes it apart
// itself.
test.for([
  ['<option label="Early">Before noon</option>\n\n<option label="Late"/>', '- **Early** Before noon\n- Late'],
  ['<option label="Early">Early</option>', '- Early'],
  ['<option>Before noon</option><option label="x">', '- Before noon\n- x'],
  ['Choose:\n\n<option label="Early">Before no', 'Choose:\n- **Early** Before no'],
  ['<decision><question>When?</question>\n\n\n\nNow</decision>', 'When?\n\nNow'],
  ['When? <opti', 'When?'],
  ['When? <option label="Ea', 'When?'],
  ['3 < 4 and <b>bold</b>', '3 < 4 and bold'],
  [
    'See <https://ardmore.example/tides> or <harbour@ardmore.example>',
    'See <https://ardmore.example/tides> or <harbour@ardmore.example>',
  ],
  ['A `List<String>` and\n```\n<b>kept</b>\n```\n<i>gone</i>', 'A `List<String>` and\n```\n<b>kept</b>\n```\ngone'],
  ['```\na\n\n\n- b\n```\n\n\n\nEnd', '```\na\n\n\n- b\n```\n\nEnd'],
  ['Run `sort <in.txt`', 'Run `sort <in.txt`'],
  ['`<option label="Early"/>` adds <option>a `<b>` berth</option>', '`<option label="Early"/>` adds \n- a `<b>` berth'],
  // What is code is the same here as where the answer is drawn.
  ['````md\n```\n<b>kept</b>\n```\n````', '````md\n```\n<b>kept</b>\n```\n````'],
  ['It costs ~~~5 <b>now</b>', 'It costs ~~~5 now'],
] as const)('%s', ([text, markdown]) => {
  expect(markdownFromOptions(text)).toBe(markdown)
})

// No time is measured here: a pattern that backtracks too much shows up by running into Vitest's
// timeout. The longest input, '<option label="' 20,000 times, has 300,000 characters.
test('a long text of opened tags takes time in proportion to its length', () => {
  for (const part of ['<option ', '<a ', '<', '`', '<option label="', '\n', ' \n']) {
    expect(typeof markdownFromOptions(part.repeat(20_000))).toBe('string')
  }
})
