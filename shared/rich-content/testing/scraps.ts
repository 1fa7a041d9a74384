import * as fc from 'fast-check'

/**
 * Pieces of everything that means something in a source text. Texts made of them meet the rules at their edges, as
 * random letters never would.
 */
// biome-ignore format: a list of scraps reads better in rows
export const SCRAPS = [
  '\n', '\n', '\n\n', ' ', '    ', '\r\n', '\r', 'a', 'word', '\\', '"', "'", '=', '<', '>', '|',
  '```', '```js\n', '```json\n', '```md\n', '~~~\n', '`', '``',
  '$', '$$', '$$\n', 'x^2', '\\(', '\\)', '\\[', '\\]',
  '{{', '}}', '{', '}', '{"__kind":"a"}', '{"a":1}', '[[', ']]', '![[', '[Image URL:', ']',
  '<!--', '-->', '<!--@a:b-->', '<![CDATA[', ']]>', '<orvekcite n="1"/>',
  '<thinking>', '</thinking>', '<artifact type="a">', '</artifact>', '<artifact ',
  '<div>', '</div>', '<div class="a">', '<div class=a>', '<b>', '</b>', '<p>\n', '<x>', '</x>', '<x/>', '<svg>',
  '</svg>', '<!doctype html>', '<html>', '</html>', '<pre>', '</pre>',
  '---\n', '+++\n', 'a: b\n', '# ', '> ', '> [!note] ', '- ', '1. ', '::a', ':::a\n', ':::\n', '!!! a\n', '[^a]: ',
  '├ a\n', '└ b\n', '\ud83d', '\ude00', '😀', '\u00a0', '\u2028',
]

export const textsOf = (scraps: readonly string[], maxLength = 20): fc.Arbitrary<string> =>
  fc.array(fc.constantFrom(...scraps), { maxLength }).map((pieces) => pieces.join(''))

/** A fixed seed, so that a run that found nothing finds nothing again. Hunt with others by hand. */
export const HUNT = { seed: 24, numRuns: 1500 }
