/*
 * Checks which double-brace tags count as variables, in text order: comments, partials, empty
 * names and unclosed tags give none.
 */
import { expect, test } from 'vitest'
import { findTemplateVariables } from './template-variables'

// A third opening brace joins the name, as in `{a`, while a lone closing brace inside rules out
// `{{b}c}}`.
test.for<[string, [string, string, string?][]]>([
  [
    '{{#items}}{{ name }}{{/items}}{{^items}}',
    [
      ['{{#items}}', 'items', 'open'],
      ['{{ name }}', 'name'],
      ['{{/items}}', 'items', 'close'],
      ['{{^items}}', 'items', 'inverse'],
    ],
  ],
  ['{{! a }}{{<b}}{{ }}{{}}{{# c}}{{/}}', []],
  [
    '{{{a}} {{b}c}} {{d\n}}',
    [
      ['{{{a}}', '{a'],
      ['{{d\n}}', 'd'],
    ],
  ],
  ['{{a', []],
])('the variables of %j', ([text, variables]) => {
  const found = findTemplateVariables(text)
  expect(found.map(({ raw, name, section }) => [raw, name, ...(section ? [section] : [])])).toEqual(variables)
  expect(found.map(({ start, end }) => text.slice(start, end))).toEqual(found.map(({ raw }) => raw))
})
