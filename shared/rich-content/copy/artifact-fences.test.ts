import { expect, test } from 'vitest'
import { artifactTagsToFences } from './artifact-fences'

const artifact = (type: string, body: string) => `<artifact type="${type}">\n${body}\n</artifact>`

test.for([
  [artifact('mmd', 'a'), '```mermaid\na\n```'],
  [artifact('jsx', 'a'), '```react\na\n```'],
  [artifact('table', '| a |'), '| a |'],
  [artifact('tree', '[1]'), '[1]'],
  [artifact('recipe', '{"__kind": "a"}'), '```json\n{"__kind": "a"}\n```'],
  [artifact('recipe', '[1]'), '```json\n[1]\n```'],
  [artifact('recipe', 'a'), 'a'],
  [artifact('code', 'a\n```\nb'), '````\na\n```\nb\n````'],
  [artifact('code', '~~~js\na\n~~~'), '~~~js\na\n~~~'],
  [artifact('think', 'a'), '<think>\na\n</think>'],
  [artifact('html', '<Decision>a</Decision>'), '<Decision>a</Decision>'],
  [artifact('constructor', 'a'), 'a'],
  ["<artifact type='svg' open>a</artifact>", '```svg\na\n```'],
  [`a ${artifact('code', 'b\n\nc')} d`, 'a \n```\nb\n\nc\n```\n d'],
  ['a <artifact type="code">  ```js\nb\n```</artifact>', 'a \n  ```js\nb\n```'],
  ['`<artifact type="svg">a</artifact>`', '`<artifact type="svg">a</artifact>`'],
  ['<artifact type="svg">a', '<artifact type="svg">a'],
])('the artifact in %j', ([text = '', rewritten]) => {
  expect(artifactTagsToFences(text)).toBe(rewritten)
})
