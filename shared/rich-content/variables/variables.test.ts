import { expect, test } from 'vitest'
import { variableChipLabel, variableTokenState } from './token-state'
import { variablePeekRecord } from './variable-peek'

const literal = (name: string) => `Literal text — "${name}" is not a valid variable name, so it is sent as written`

test.for([
  ['{{first_name}}', 'unbound', 'First Name', 'Variable: first_name'],
  ['{{ user_id }}', 'unbound', 'User ID', 'Variable:  user_id '],
  ['{{First Name}}', 'literal', 'First Name', literal('First Name')],
  ['{{user-id}}', 'literal', 'user-id', literal('user-id')],
  ['{{a__b}}', 'literal', 'a__b', literal('a__b')],
  ['{{_a}}', 'literal', '_a', literal('_a')],
  ['{{! note }}', 'literal', '{{! note }}', literal('{{! note }}')],
  ['{{a}b}}', 'literal', '{{a}b}}', literal('{{a}b}}')],
  ['{{#items}}', 'section', 'If Items not empty', 'Kept only when items is filled'],
  ['{{^items}}', 'section', 'If Items empty', 'Kept only when items is empty'],
  ['{{/items}}', 'section', 'End Items', 'End of the section for items'],
] as const)('%s', ([token, kind, label, title]) => {
  const state = variableTokenState(token)
  expect({ kind: state.state, label: variableChipLabel(state), title: state.title }).toEqual({ kind, label, title })
})

test.for([
  ['{{name}}', 'Variable', undefined, true],
  ['{{a-b}}', 'Sent as written', 'Not a variable name, so the model sees it exactly as written.', false],
  ['{{^items}}', 'Conditional section', 'The text inside is kept only when Items is empty.', true],
  ['{{/items}}', 'Conditional section', 'The text inside is kept only when Items has a value.', true],
] as const)('the card of %s', ([token, subtitle, lead, hasBadge]) => {
  const record = variablePeekRecord(token, variableTokenState(token))
  const [first] = record.body ?? []
  expect({
    subtitle: record.subtitle,
    lead: first && 'fact' in first ? first.fact : undefined,
    hasBadge: 'badge' in record,
  }).toEqual({ subtitle, lead, hasBadge })
})
