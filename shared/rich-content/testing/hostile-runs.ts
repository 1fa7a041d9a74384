/** Each begins something that a reader looks for, and never ends it, or not where it should. */
// biome-ignore format: a list of runs reads better in rows
export const HOSTILE_RUNS = [
  '\\', '[', '**a ', '`', '$$', '{"a":', '<a b="', '\n', 'a', '  ', '😀',
  '<div>\n', '<div class=x>\n', '<div>`\n', '<x>\n\n', '<b>\n', '<!--\n| a |\n', '<!-- a -->', '<artifact ', '<thinking>',
  'a</think>', '<think', 'a `b` <think>c</think>\n\n', '`a</think>', '{"__kind"</think>', ' > a\n', '- a\n', '> ```json\n', '> ```json\n> ```\n',
  '```md\n```js\na\n', '> ```md\n> ```js\n> ```\n', '```\n', '~~~\n', '`a\n\n', '`` ` ',
  '{\n', '{"a":\n', '{"a":[{"__kind":"","b":\n', '{"__kind":"a"', '{"__kind": "a"} ',
  '$a ', '$a$ ', '$$a\n\n', '\\[ a ', '\\( a ', '{{a ', '[[a ', '[a](', '├ a\n\n', 'x\n├ a\n', '[^a]: b\n', '::: a\n',
  '!!! a\n\n', '| a |\n', '  |a|b|\n  |-|-|\n',
]
