/*
 * Pins down the directive grammar, the decoding of current and retired shells, the titles and
 * facts of items, and the normalizing of variable definitions. Most cases stand in tables, where a
 * row holds the input and what must come out. The count of retired shells is shared by the whole
 * run, so its test compares against a value read beforehand.
 */
import { expect, test } from 'vitest'
import {
  type DirectiveClass,
  decodeDirective,
  directiveHeading,
  directiveKind,
  isDirectiveKindJson,
  itemFacts,
  itemTitle,
  normalizeVariableDefinition,
  parseDirectiveKind,
  withKind,
} from './'
import { legacyShellUses } from './decode'

test('the slug of a directive says what it does to what', () => {
  expect(directiveKind('create', 'task')).toBe('directive_v1_create_task')
  // The class ends at the first underscore after it, so "project_task" stays whole as the noun.
  expect(parseDirectiveKind('directive_v12_update_project_task')).toEqual({
    slug: 'directive_v12_update_project_task',
    version: 12,
    directiveClass: 'update',
    noun: 'project_task',
    capability: 'side_effect',
    executes: true,
    inContent: false,
  })
  // In turn: an empty class, a version that is no number, an unknown class, an empty noun, and no
  // prefix at all.
  const malformed = [
    'directive_v1__task',
    'directive_vx_create_task',
    'directive_v1_publish_task',
    'directive_v1_create_',
    'task',
  ]
  expect(malformed.map(parseDirectiveKind)).toEqual(malformed.map(() => null))
  // "constructor" is a name that plain objects inherit, so this case fails if the class lookup
  // stops asking for own members.
  expect(() => directiveKind('constructor' as DirectiveClass, 'task')).toThrow(
    'unknown directive class "constructor"; the vocabulary is CLOSED: reference, view, create, update, delete, action, validation, secret.',
  )
  expect(() => directiveKind('view', 'Task')).toThrow('invalid directive noun "Task" for class "view"')
})

// The first text breaks off inside the slug and still counts, the second stops before the "v", and
// the third has the kind as its second member.
test.for([
  [' {\n"__kind" : "directive_v', true],
  ['{"__kind":"directive_', false],
  ['{"a":1,"__kind":"directive_v1_view_a"}', false],
] as const)('%j begins a directive: %s', ([text, begins]) => {
  expect(isDirectiveKindJson(text)).toBe(begins)
})

const MALFORMED = 'malformed directive slug "directive_v1_x"'
// Each row gives the source, the members the result must have (null for no directive) and a part
// of the expected report (null for silence).
test.for<[unknown, object | null, string | null]>([
  [
    '{"__kind":"directive_v1_view_task","items":[{"a":1},"b",null]}',
    { slug: 'directive_v1_view_task', items: [{ a: 1 }], legacyShell: false },
    null,
  ],
  [
    { orvek_version: 1, kind: 'function', type: 'update:ticket' },
    { slug: 'directive_v1_update_ticket', items: [], legacyShell: true },
    null,
  ],
  [{ orvek_version: 1, kind: 'function', type: 'send_mail' }, { slug: 'directive_v1_action_send_mail' }, null],
  [{ orvek_version: 1, kind: 'secret', type: 'token' }, { slug: 'directive_v1_secret_token' }, null],
  [
    { orvek_version: 1, kind: 'function', type: 'Send mail' },
    null,
    'a retired 4-key shell with kind="function" type="Send mail"',
  ],
  [{ __kind: 'directive_v1_x', items: [] }, null, MALFORMED],
  [{ __kind: 'task' }, null, null],
  ['{', null, null],
  [[], null, null],
])('%j is the directive %j', ([source, decoded, reported]) => {
  const reports: string[] = []
  const directive = decodeDirective(source, (message) => reports.push(message))
  if (decoded) expect(directive).toMatchObject(decoded)
  else expect(directive).toBeNull()
  // Comparing the whole list also proves that a good directive reports nothing and a bad one
  // reports once.
  expect(reports).toEqual(reported ? [expect.stringContaining(reported)] : [])
})

test('directives in the retired form are counted', () => {
  const before = legacyShellUses().count
  decodeDirective({ orvek_version: 1, kind: 'secret', type: 'token' })
  // The space makes "To ken" an invalid noun, so of the two calls only the first is counted.
  decodeDirective({ orvek_version: 1, kind: 'secret', type: 'To ken' })
  expect(legacyShellUses().count).toBe(before + 1)
})

test('an item is told by its title and a few short facts', () => {
  // The blank name is passed over although it is the chosen title key, and the heading comes out
  // trimmed.
  expect(itemTitle({ name: ' ', heading: ' A ' }, 'name', 0, 1)).toBe('A')
  expect([itemTitle({ name: ' ' }, null, 2, 5), itemTitle({}, null, 0, 1)]).toEqual(['Item 3 of 5', 'Item'])
  // The title is no fact, 41 characters are one too many, and an id is left out. Three definitions
  // show as their number, false and 0 are kept, and "fifth" falls to the limit of four.
  const item = {
    title: 'not again',
    long: 'x'.repeat(41),
    owner: '00000000-0000-4000-8000-000000000000',
    variable_definitions: [1, 2, 3],
    due_date: ' today ',
    done: false,
    count: 0,
    fifth: 'x',
  }
  expect(itemFacts(item).map(({ label, value }) => `${label}: ${value}`)).toEqual([
    'variables: 3',
    'due date: today',
    'done: false',
    'count: 0',
  ])
  // With a lookup that knows nothing, the noun is made from the slug and the family is empty.
  expect(directiveHeading('action', 'study_plan', () => null)).toEqual({
    noun: 'Study Plan',
    family: '',
    action: 'Run',
    title: 'Run Study Plan',
  })
  // An empty own kind gives way to the fallback, and with neither the result is null.
  expect(JSON.stringify([withKind({ a: 1, __kind: '' }, 'b'), withKind({ a: 1 })])).toBe('[{"__kind":"b","a":1},null]')
})

test.for<[object, object]>([
  [
    { title: 'T', label: '', description: 'D', helpText: 'D', default_value: 1, defaultValue: null },
    { __kind: 'variable_definition', label: 'T', helpText: 'D', defaultValue: 1 },
  ],
  [
    { description: 'D', helpText: 'H' },
    { __kind: 'variable_definition', helpText: 'H', purpose: 'D' },
  ],
  [
    { componentType: 'slider', customComponent: { __kind: 'x', min: 1, type: '' } },
    { __kind: 'variable_definition', customComponent: { __kind: 'variable_component', min: 1, type: 'slider' } },
  ],
  [
    {
      customComponent: {
        type: 'text',
        options: ['a'],
        min: '',
        assignment: [],
        imageRole: 'logo',
        stash: { __kind: 'x', a: 1 },
      },
    },
    {
      __kind: 'variable_definition',
      customComponent: {
        __kind: 'variable_component',
        type: 'text',
        stash: { a: 1, options: ['a'] },
        imageRole: 'logo',
      },
    },
  ],
  [
    { customComponent: { type: 'pick_list', picklist: { id: 1 }, structured_list: 'x' }, binding: { kind: 'action' } },
    {
      __kind: 'variable_definition',
      customComponent: { __kind: 'variable_component', type: 'select', pick_list: { id: 1 } },
      binding: { __kind: 'variable_action_binding', kind: 'action' },
    },
  ],
])('the declaration %j becomes %j', ([declaration, definition]) => {
  const before = structuredClone(declaration)
  const normalized = normalizeVariableDefinition({ ...declaration })
  // Comparing the JSON texts makes the order of members count, which toEqual would overlook.
  expect(JSON.stringify(normalized)).toBe(JSON.stringify(definition))
  // The call got a shallow copy that shares its nested objects with the declaration, so this
  // catches a write into those.
  expect(declaration).toEqual(before)
})
