/*
 * Checks how the text of an answer is made ready for printing: artifact elements become plain
 * markdown, type names become labels, and thinking is found or removed. Each case compares whole
 * strings, so blank lines around an artifact count too.
 */
import { expect, test } from 'vitest'
import { artifactTypeLabel, unwrapArtifactsToMarkdown } from './artifact-text'
import { hasThinkingContent, removeThinkingContent } from './thinking'

const FENCE = '```'

// A fence has at least four backticks and outgrows any run inside, so five in the text need six.
// The long id must keep its digits, which a JavaScript number would round. Artifacts inside code
// stay as written.
test.for<[string, string]>([
  ['No artifact  \n', 'No artifact  \n'],
  ['a <artifact type="html">\n<b>x</b>\n</artifact> b', `a \n\n${FENCE}\`html\n<b>x</b>\n${FENCE}\`\n\n b`],
  ['<artifact type="Code" lang="c">x</artifact>', `\n\n${FENCE}\`c\nx\n${FENCE}\`\n\n`],
  ['<artifact type="code">\na `````\n</artifact>', '\n\n``````\na `````\n``````\n\n'],
  [
    '<artifact>{"id":12345678901234567890}</artifact>',
    `\n\n${FENCE}\`json\n{\n  "id": 12345678901234567890\n}\n${FENCE}\`\n\n`,
  ],
  ['<artifact type="note" title="a > b">\n\n*a*\n</artifact>', '\n\n*a*\n\n'],
  [`<artifact type="code">\n${FENCE}\n</artifact>\n${FENCE}\n</artifact>`, `\n\n${FENCE}\n</artifact>\n${FENCE}\n\n`],
  ['<artifact type="note"> </artifact>', ''],
  [
    `${FENCE}\n<artifact>a</artifact>\n${FENCE} \`<artifact>\``,
    `${FENCE}\n<artifact>a</artifact>\n${FENCE} \`<artifact>\``,
  ],
  ['<artifact id="a"/> and on', '<artifact id="a"/> and on'],
])('the artifacts of %j as markdown', ([text, markdown]) => {
  expect(unwrapArtifactsToMarkdown(text)).toBe(markdown)
})

test('the names of types, and thinking', () => {
  // Every plain object inherits a constructor property, so this name shows that the label comes
  // from the word itself.
  expect(['', 'iframe', 'decision_tree', 'constructor'].map(artifactTypeLabel)).toEqual([
    'Artifact',
    'Embed',
    'Decision Tree',
    'Constructor',
  ])
  const text = '<thinking depth="2">a</thinking>b'
  expect([hasThinkingContent(text), hasThinkingContent('<Think>'), removeThinkingContent(text)]).toEqual([
    false,
    true,
    'b',
  ])
})
