/*
 * Checks that an edit made through a block's fields changes the text where it should and nowhere
 * else. An editor parses a text into a model, describes the model's fields, and serializes a
 * changed model against the text it was parsed from. The first table runs fixed steps in that
 * loop, and the tests after it repeat the promise over disguised samples, random scraps and random
 * list edits. The remaining tests pin the refusals, the field labels and the helpers for delimited
 * texts and moved rows.
 */
import * as fc from 'fast-check'
import { expect, test } from 'vitest'
import {
  type ControlField,
  type ControlModel,
  type ControlRowsField,
  isRefusal,
  moveRowToList,
  parseDelimitedGrid,
  setDelimitedCell,
} from './'
import { rowsAt } from './definition'
import { moveRowToParent } from './row-moves'
import { EDITORS } from './testing/all-editors'
import { BLOCK_SAMPLES } from './testing/samples'

/** What a person does in the panel. Each step is written before the next one begins. */
type Step = (model: ControlModel, fields: readonly ControlField[]) => ControlModel

/**
 * Replaces one value at the top of the model, whether or not the key was there before.
 */
const set =
  (key: string, value: unknown): Step =>
  (model) => ({ ...model, [key]: value })

/**
 * Hands the current rows to the callback and puts its result back under the same key. The model is
 * copied, so the parsed one stays as it was.
 */
const change = (key: string, next: (rows: ReturnType<typeof rowsAt>, model: ControlModel) => unknown): Step => {
  return (model) => ({ ...model, [key]: next(rowsAt(model, key), model) })
}

/**
 * An index past the end matches no row and changes nothing; the random list test counts on that.
 */
const cell = (key: string, index: number, column: string, value: unknown): Step =>
  change(key, (rows) => rows.map((row, at) => (at === index ? { ...row, [column]: value } : row)))

const remove = (key: string, index: number): Step => change(key, (rows) => rows.toSpliced(index, 1))

/**
 * Swaps a row with the one after it. For rows a, b, c and index 1, the slice b, c is reversed and
 * put back, which gives a, c, b. On the last row it does nothing.
 */
const swap = (key: string, index: number): Step =>
  change(key, (rows) => rows.toSpliced(index, 2, ...rows.slice(index, index + 2).reverse()))

const rowsField = (fields: readonly ControlField[], key: string) =>
  fields.find((field): field is ControlRowsField => field.kind === 'rows' && field.key === key)

const add =
  (key: string): Step =>
  (model, fields) => {
    // The new row is made from the rows already there, which lets it carry a number such as 'Item
    // 3'. Without a matching field or a newRow, an empty record is added.
    const rows = rowsAt(model, key)
    return { ...model, [key]: [...rows, rowsField(fields, key)?.newRow?.(rows) ?? {}] }
  }

/** Changes the list inside a row. */
const inside =
  (key: string, index: number, step: (children: string) => Step): Step =>
  (model, fields) => {
    // The definition of the inner list hangs on the outer rows field, so it has to be looked up in
    // the fields that belong to this model.
    const children = rowsField(fields, key)?.children
    return change(key, (rows) =>
      rows.map((row, at) => {
        // Other rows stay as they are, and so does the chosen one if its list has no inner list.
        if (at !== index || !children) return row
        // Dresses the inner list as a rows field of its own, so that steps such as add find it by
        // kind and key. Its newRow also needs the outer row, which is bound here because a step
        // passes only the list.
        const asField: ControlRowsField = { ...children, kind: 'rows', newRow: (list) => children.newRow(list, row) }
        // The outer row plays the part of the model, and the inner list is one of its keys. The
        // step returns a changed copy of that row.
        return step(children.key)(row, [asField])
      }),
    )(model, fields)
  }

function edited(type: string, text: string, steps: readonly Step[]): string {
  const editor = EDITORS.get(type)
  // Each step gets a model parsed from the text that the step before it wrote, so indices count in
  // that newer text. Removing row 1 twice from a list of three leaves row 0.
  return steps.reduce((source, step) => {
    const model = editor?.parse(source)
    // Without this, a refused text would go through unchanged, and a case that expects no change
    // would pass for the wrong reason.
    if (!editor || !model || isRefusal(model)) throw new Error(`There is nothing to edit in ${source}`)
    return editor.serialize(step(model, editor.fields(model)), source)
  }, text)
}

const lines = (...texts: string[]) => texts.join('\n')

/**
 * Mixes quoted and bare numbers with uneven spacing, and the second row lacks a value. Setting
 * sales to 7 must give "7" with its quotes, while setting costs to 5 must leave 5.0 alone because
 * the value is the same.
 */
const CHART = lines(
  '{',
  '  "type" : "bar", "x": "year",',
  '  "data": [',
  '    {"year": 2020, "sales": "5", "costs": 5.0, "note": "a"},',
  '    {"year": 2021, "sales": "6"}',
  '  ]',
  '}',
)
/**
 * Two solutions with steps allow a step to move from one parent to the other. The uneven gaps and
 * the extra key 'tip' have to come through such a move.
 */
const SOLUTIONS = lines(
  '{"math_problem": {"title": "T", "solutions": [',
  '  {"task": "One", "steps": [{"title":"a"},  {"title":"b"}]},',
  '  {"task": "Two", "transitionText": "so", "steps": [{"title": "c", "tip": 1}]}',
  ']}}',
)
/**
 * The nodes are listed from the root down: 0 is the question, 1 is A and 2 is B. Giving the first
 * branch the side 'no' while both sides are taken swaps them; once the 'no' branch has been
 * removed, the same step just moves A over.
 */
const TREE = '{"root": {"question":"Q", "yes":{"action":"A","priority":"low"}, "no":{"action":"B"}}}'
/**
 * The item before the first phase does not count as a step, so step 0 is 'Write tests' and step 2
 * is 'Ship'. Marks such as {high} and the times stand outside a step's text and must survive when
 * the text is changed.
 */
const TRACKER = lines(
  '### Plan',
  'All of it.',
  '- [ ] Not yet',
  '**One**',
  '- [x] Write tests {high} (2h)',
  '  - [ ] Read [optional] them (5 min)',
  '**Two**',
  '- [ ] Ship',
)
/**
 * Holds two questions in different heading styles, and the space after 'Radio' goes when that type
 * is replaced.
 */
const QUESTIONS = lines('# Q1: Name?', 'Type: Input', '- Type: none', '', '---', '**Question: Old**', 'Type:  Radio ')

// Each row gives the block type, the text, the steps and the whole text expected at the end.
// Quotes, spacing, line ends and a byte-order mark are therefore checked too: new headers turn 'a,
// b ,"c"' into 'a, x ,"y"'. Where the expected text equals the given one, the edit must be dropped
// or already hold, as with a blank header or the direction TD for 'graph TB'. Several rows look at
// what happens to text between list entries, such as the 'Part two' section, when its neighbours
// are swapped or removed.
test.for<[string, string, Step[], string]>([
  ['svg', '<svg/>', [set('source', '<svg></svg>')], '<svg></svg>'],
  ['mermaid', 'flowchart LR\nA-->B', [set('direction', 'TD')], 'flowchart TD\nA-->B'],
  ['mermaid', '---\nt: 1\n---\n%% x\ngraph;\r\nA', [set('direction', 'LR')], '---\nt: 1\n---\n%% x\ngraph LR;\r\nA'],
  ['mermaid', 'graph TB', [set('direction', 'TD')], 'graph TB'],

  ['csv', 'a, b ,"c"', [cell('columns', 1, 'header', 'x'), cell('columns', 2, 'header', 'y')], 'a, x ,"y"'],
  ['csv', 'a,b\r\n1,2', [cell('rows', 0, 'c0', 'say "x,y"')], 'a,b\r\n"say ""x,y""",2'],
  ['csv', 'a,b\n1,2', [cell('rows', 0, 'c1', "'=1+1")], "a,b\n1,''=1+1"],
  ['csv', 'a,b\n1,2', [add('columns')], 'a,b,Column 3\n1,2,'],
  ['csv', 'a,b\n1\n1,2,3\n', [cell('rows', 0, 'c1', 'x'), remove('columns', 0)], 'b\nx\n2,3\n'],
  ['csv', 'a,b\n1,2\n\n3,4\n5,6\n', [swap('rows', 1)], 'a,b\n1,2\n\n5,6\n3,4\n'],
  ['csv', 'a,b\n1,2\n', [remove('rows', 0)], 'a,b\n'],
  ['csv', 'a,b', [add('rows'), add('rows')], 'a,b\nRow 1,\nRow 2,'],
  ['csv', ',b\n1,2', [cell('columns', 1, 'header', ' ')], ',b\n1,2'],
  ['tsv', '\uFEFF"a"\tb', [cell('columns', 0, 'header', 'x')], '\uFEFF"x"\tb'],

  ['table', '|a|b|\n|---| ---- |\n', [set('align:0', 'center'), set('align:1', 'center')], '|a|b|\n|:-:| :--: |\n'],
  ['table', '|a|b|\n|:--:|---:|', [set('align:0', 'left'), set('align:1', 'left')], '|a|b|\n|:---|----|'],
  [
    'table',
    '|a|b|\n|-|-|\n|  b |c|',
    [cell('rows', 0, 'c0', 'x|y\nz'), cell('rows', 0, 'c1', '\\')],
    '|a|b|\n|-|-|\n|  x\\|y<br>z |\\ |',
  ],
  ['table', 'a | b\n--|--\nc | d', [cell('rows', 0, 'c0', 'x'), add('rows')], 'a | b\n--|--\n| x | d\n|  |  |'],
  ['table', '| a |\r\n|---|\r\n| b |', [add('columns')], '| a | Column 2 |\r\n|---| --- |\r\n| b | |'],
  ['table', '| a |\r\n|---|\r\n| b |', [add('rows')], '| a |\r\n|---|\r\n| b |\r\n|  |'],
  ['table', '|a|b|\n|-|-|\n|1|2|3|\n|4|', [swap('rows', 0), swap('columns', 0)], '|b|a|\n|-|-|\n||4|\n|2|1|3|'],
  ['table', 'a|b\n-|-\n1|2', [cell('rows', 0, 'c0', '- x')], 'a|b\n-|-\n| - x|2'],

  ['chart', CHART, [set('type', 'line')], CHART.replace('"bar"', '"line"')],
  ['chart', CHART, [set('title', 'T'), set('title', ' ')], CHART],
  ['chart', CHART, [cell('rows', 1, 'year', '2022')], CHART.replace('2021', '2022')],
  ['chart', CHART, [cell('rows', 0, 'sales', 7), cell('rows', 0, 'costs', 5)], CHART.replace('"5"', '"7"')],
  [
    'chart',
    '{"data":[{"x":"a","y":1,"note":"n"}],}',
    [add('rows'), set('color:y', '#112233')],
    '{"data":[{"x":"a","y":1,"note":"n"}, {"x":"Item 2","y":0,"note":"n"}], "series":[{"key":"y","color":"#112233"}],}',
  ],
  [
    'chart',
    '{"data":[{"x":"a","y":1,"z":2}],"series":[]}',
    [set('color:z', '#112233')],
    '{"data":[{"x":"a","y":1,"z":2}],"series":[{"key":"y"}, {"key":"z","color":"#112233"}]}',
  ],
  [
    'chart',
    '{"data":[{"source":"Web","__proto__":1}],"x":"source"}',
    [cell('rows', 0, 'data:source', 'Post'), cell('rows', 0, '__proto__', 2)],
    '{"data":[{"source":"Post","__proto__":2}],"x":"source"}',
  ],
  [
    'chart',
    '{"title":"a","title":"b","data":[{"x":"a","y":1}]}',
    [set('title', 'c')],
    '{"title":"a","title":"c","data":[{"x":"a","y":1}]}',
  ],
  ['chart', '{"title":"a","title":"b","data":[{"x":"a","y":1}]}', [set('title', '')], '{"data":[{"x":"a","y":1}]}'],
  [
    'chart',
    '{"data":[{"x":"m","a":1,"A":2},{"x":"n","A":3}]}',
    [cell('rows', 1, 'a', 9), add('rows')],
    '{"data":[{"x":"m","a":1,"A":2},{"x":"n","A":3,"a":9},{"x":"Item 3","A":0,"a":0}]}',
  ],
  [
    'chart',
    '{"Title":"a","Type":"pie","data":[{"x":"a","y":1}]}',
    [set('title', 'b'), set('type', 'line')],
    '{"Title":"a","Type":"pie","data":[{"x":"a","y":1}],"title":"b","type":"line"}',
  ],

  [
    'stats',
    '[{"name":"a","value":12}]',
    [cell('rows', 0, 'value', '12.5'), add('rows')],
    '[{"name":"a","value":12.5}, {"name":"Metric 2","value":0}]',
  ],
  [
    'stats',
    '[{"name":"a","value":12}]',
    [cell('rows', 0, 'value', '12%'), cell('rows', 0, 'change', '+1')],
    '[{"name":"a","value":"12%","change":"+1"}]',
  ],
  [
    'stats',
    '{"stats":[{}]}',
    [set('title', 'T'), cell('rows', 0, 'label', 'L')],
    '{"stats":[{"label": "L"}], "title":"T"}',
  ],
  [
    'stats',
    '{"Title":"a","Title":"b","stats":[{"name":"a","value":1}]}',
    [set('title', 'c')],
    '{"Title":"a","Title":"c","stats":[{"name":"a","value":1}]}',
  ],

  [
    'comparison_table',
    '{"items":["a","b","c"],"criteria":[{"name":"n","values":[4, 5, 6]},{"name":"m","type":"text","values":["x","y","z"]}]}',
    [remove('items', 1), add('items'), cell('rows', 0, 'v0', '7'), cell('rows', 0, 'v1', 'n/a'), set('title', ' ')],
    '{"items":["a","c","Item 3"],"criteria":[{"name":"n","values":[7, "n/a", ""]},{"name":"m","type":"text","values":["x","z",""]}]}',
  ],
  [
    'comparison_table',
    '{"items":["a","b"],"criteria":[{"name":"n","type":"cost","values":[4,true]}]}',
    [swap('items', 0), cell('rows', 0, 'type', ''), cell('rows', 0, 'v0', 'False'), add('rows')],
    '{"items":["b","a"],"criteria":[{"name":"n","values":[false,4]}, {"name": "Criterion 2", "values": ["", ""], "type": "text"}]}',
  ],
  [
    'comparison_table',
    '{"items":["a"],"criteria":[{"name":"n","values":[4],"weight":"7"},{"name":"m","values":[true]}]}',
    [add('items'), cell('rows', 0, 'v1', '3'), cell('rows', 1, 'v1', 'false'), cell('rows', 0, 'weight', 5)],
    '{"items":["a", "Item 2"],"criteria":[{"name":"n","values":[4, 3],"weight":5},{"name":"m","values":[true, false]}]}',
  ],

  [
    'map',
    '[{"name":"a","latitude":1,"lon":2,"description":"d","icon":"i"}]',
    [add('rows'), cell('rows', 0, 'lat', 3), cell('rows', 1, 'description', 'e')],
    '[{"name":"a","latitude":3,"lon":2,"description":"d","icon":"i"}, {"name":"Place 2","latitude":0,"lon":0,"icon":"i","description":"e"}]',
  ],
  ['map', '{"places":[{"label":"a"}]}', [set('title', 'T')], '{"places":[{"label":"a"}], "title":"T"}'],

  ['math_problem', SOLUTIONS, [cell('solutions', 1, 'transition', '')], SOLUTIONS.replace('"so"', 'null')],
  [
    'math_problem',
    SOLUTIONS,
    [
      change('solutions', (rows) => moveRowToParent(rows, 'steps', 0, 0, 1)),
      inside('solutions', 0, (steps) => add(steps)),
    ],
    SOLUTIONS.replace(
      '{"title":"a"},  {"title":"b"}',
      '{"title":"b"}, {"title":"Step 2", "equation":"", "explanation":""}',
    ).replace('"tip": 1}', '"tip": 1},  {"title":"a"}'),
  ],
  [
    'math_problem',
    '{"math_problem":{"solutions":[{"task":"a","steps":[{}]}]}}',
    [set('title', 'T'), add('solutions')],
    '{"math_problem":{"solutions":[{"task":"a","steps":[{}]}, {"task":"Solution 2","steps":[{"title":"Step 1","equation":"","explanation":""}],"solutionAnswer":"","transitionText":null}], "title":"T"}}',
  ],

  [
    'decision_tree',
    TREE,
    [inside('nodes', 0, (branches) => cell(branches, 0, 'side', 'no'))],
    '{"root": {"question":"Q", "yes":{"action":"B"}, "no":{"action":"A","priority":"low"}}}',
  ],
  [
    'decision_tree',
    TREE,
    [inside('nodes', 0, (branches) => swap(branches, 0))],
    '{"root": {"question":"Q", "yes":{"action":"B"}, "no":{"action":"A","priority":"low"}}}',
  ],
  [
    'decision_tree',
    TREE,
    [
      inside('nodes', 0, (branches) => remove(branches, 1)),
      inside('nodes', 0, (branches) => cell(branches, 0, 'side', 'no')),
    ],
    '{"root": {"question":"Q", "no":{"action":"A","priority":"low"}}}',
  ],
  [
    'decision_tree',
    TREE,
    [
      cell('nodes', 1, 'priority', 'none'),
      cell('nodes', 2, 'text', 'C'),
      inside('nodes', 1, (branches) => add(branches)),
    ],
    '{"root": {"question":"Q", "yes":{"action":"A", "yes":{"action":"New step"}}, "no":{"action":"C"}}}',
  ],

  [
    'progress_tracker',
    TRACKER,
    [cell('steps', 0, 'text', 'Run\nthem'), cell('steps', 0, 'done', false)],
    TRACKER.replace('[x] Write tests', '[ ] Run them'),
  ],
  [
    'progress_tracker',
    TRACKER,
    [cell('steps', 1, 'text', 'Skip')],
    TRACKER.replace('Read [optional] them (5 min)', 'Skip [optional] (5 min)'),
  ],
  [
    'progress_tracker',
    TRACKER,
    [set('title', 'New'), set('description', ''), set('phase1', '2*'), set('phase0', '1')],
    TRACKER.replace('Plan', 'New').replace('One', '1'),
  ],
  ['progress_tracker', TRACKER, [remove('steps', 2)], TRACKER.replace('\n- [ ] Ship', '')],
  ['progress_tracker', '- [ ] a\r\n  - [x] b', [add('steps'), remove('steps', 0)], '  - [x] b\r\n  - [ ] Step 3'],

  [
    'tasks',
    '## Do\n* [ ] a\n  - [x] **b**\n',
    [set('title', 'Done'), cell('rows', 1, 'text', 'c'), add('rows')],
    '## Done\n* [ ] a\n  - [x] **c**\n- [ ] New task\n',
  ],
  ['tasks', '- [ ] a\n  * [x] b\n\n- [ ] c', [swap('rows', 0)], '- [x] b\n- [ ] a\n\n- [ ] c'],
  ['tasks', '- [ ] a\n  - [x] b\n    - [ ] c', [remove('rows', 0)], '- [x] b\n    - [ ] c'],
  ['tasks', '- [ ] a\nnote\n- [ ] b\n- [ ] c', [remove('rows', 1), remove('rows', 1)], '- [ ] a\nnote'],
  ['tasks', '\uFEFF- [ ] **a** and **b**\n- [ ] c', [swap('rows', 0)], '\uFEFF- [ ] c\n- [ ] **a** and **b**'],
  ['tasks', '- [ ] **a**', [cell('rows', 0, 'text', 'b*')], '- [ ] b*'],
  ['tasks', '- [ ] **a** and **b**', [cell('rows', 0, 'text', 'c')], '- [ ] c'],

  [
    'questionnaire',
    QUESTIONS,
    [cell('rows', 0, 'question', 'Who?'), cell('rows', 1, 'type', 'Text')],
    QUESTIONS.replace('Name?', 'Who?').replace('Radio ', 'Text'),
  ],
  ['questionnaire', QUESTIONS, [cell('rows', 1, 'question', 'Options:')], QUESTIONS],
  ['questionnaire', QUESTIONS, [cell('rows', 1, 'question', 'a*b'), cell('rows', 0, 'question', ' ')], QUESTIONS],
  [
    'questionnaire',
    '## Q1: a\nType: b\n\n\n## q2: c\nType: d\n',
    [swap('rows', 0), add('rows')],
    '## Q1: c\nType: d\n\n\n## Q2: a\nType: b\n\n\n## Q3: Question 3\nType: Input\n',
  ],
  [
    'questionnaire',
    '\uFEFF# a\n**Type:** Radio\n# b\n**Type**: Radio',
    [cell('rows', 0, 'type', 'Text'), cell('rows', 1, 'type', 'Input')],
    '\uFEFF# a\n**Type:** Text\n# b\n**Type**: Input',
  ],
  [
    'questionnaire',
    '# a\nType: Dropdown\n\n## Options:\n- c\n\n# b\nType: Input',
    [swap('rows', 0), add('rows'), remove('rows', 0)],
    '# a\nType: Dropdown\n\n## Options:\n- c\n\n## Question 3\nType: Input',
  ],
  ...(
    [
      [swap('rows', 0), '# b\nType: d\n\n# Part two\nMore.\n\n# a\nType: c\n'],
      [remove('rows', 0), '# Part two\nMore.\n\n# b\nType: d\n'],
      [remove('rows', 1), '# a\nType: c\n\n# Part two\nMore.\n'],
      [add('rows'), '# a\nType: c\n\n# Part two\nMore.\n\n# b\nType: d\n\n## Question 3\nType: Input\n'],
    ] as const
  ).map(([step, expected]): [string, string, Step[], string] => [
    'questionnaire',
    '# a\nType: c\n\n# Part two\nMore.\n\n# b\nType: d\n',
    [step],
    expected,
  ]),
])('%s: %j', ([type, text, steps, expected]) => {
  expect(edited(type, text, steps)).toBe(expected)
})

/**
 * Each one rewrites a sample so that positions in it shift while its structure should stay
 * readable. The picture takes two UTF-16 units, so an offset counted in whole characters would
 * land in the wrong place. The last one repeats a word 2,500 times, which makes 10,000 letters out
 * of one with four.
 */
const DISGUISES: Record<string, (text: string) => string> = {
  'as it is': (text) => text,
  'with other line ends': (text) => text.replaceAll('\n', '\r\n'),
  'after a byte-order mark': (text) => `\uFEFF${text}`,
  'with pictures and words from right to left': (text) => text.replaceAll(/[aeo](?=[a-z]{2} )/g, '😀שלום'),
  'with long words': (text) => text.replaceAll(/(?<= )[a-z]{4,}(?= )/g, (word) => word.repeat(2_500)),
}

/**
 * Pairs each sample with each disguise. The middle part of the tuple serves only the test's title.
 */
const samples = Object.entries(BLOCK_SAMPLES).flatMap(([type, text]) =>
  Object.entries(DISGUISES).map(([how, disguise]) => [type, how, disguise(text)] as const),
)

/** What differs between two texts, without the quotes that a number loses or gets. */
function difference(before: string, after: string): { removed: string; added: string } {
  // Skips what the two texts share at the start. For 'a 5 b' and 'a 7 b' it stops at 2, and the
  // shared end then leaves '5' removed and '7' added.
  let start = 0
  while (start < before.length && before[start] === after[start]) start++
  let end = 0
  // Keeps the shared end from running into the shared start. From 'aa' to 'aaa' the start already
  // covers both letters, so nothing may be counted from the end; otherwise the added 'a' would be
  // lost.
  const most = Math.min(before.length, after.length) - start
  while (end < most && before.at(-1 - end) === after.at(-1 - end)) end++
  const between = (text: string) => text.slice(start, text.length - end).replaceAll('"', '')
  return { removed: between(before), added: between(after) }
}

test.for(samples)('%s, %s: only a changed value changes', ([type, , text]) => {
  const editor = EDITORS.get(type)
  const model = editor?.parse(text)
  if (!editor || !model || isRefusal(model)) throw new Error('The sample has no fields.')
  // Must hold before any edit is tried, since the checks below blame each difference on the edit.
  expect(editor.serialize(model, text)).toBe(text)

  // Collects each value that can be typed over: its old content and a function that builds a model
  // with that one value replaced. Switches, choices and other kinds are left out.
  const values = editor.fields(model).flatMap((field) => {
    if (field.kind === 'text')
      return [{ old: model[field.key], next: (value: unknown) => ({ ...model, [field.key]: value }) }]
    if (field.kind !== 'rows') return []
    return rowsAt(model, field.key).flatMap((row, index) =>
      field.columns
        .filter(({ kind }) => kind === 'text' || kind === 'number')
        .map(({ key, kind }) => ({
          old: row[key],
          // A number column gets 7 whatever is passed in. The step can be called with an empty
          // list of fields because it never reads them.
          next: (value: unknown) => cell(field.key, index, key, kind === 'number' ? 7 : value)(model, []),
        })),
    )
  })
  // An empty value is skipped, since filling it in can write more than the value itself, such as a
  // new key.
  for (const { old, next } of values.filter((value) => value.old !== '')) {
    const written = editor.serialize(next('Neues Wort'), text)
    // The difference drops letters that the old and new values share at their ends: from 'Start'
    // to 'Neues Wort' only 'Sta' counts as removed. That is why a text is checked with toContain.
    // A bare number in a sample should not begin or end with 7, because 17 would shrink to 1 and
    // fail the comparison.
    const { removed, added } = difference(text, written)
    // A number column that already holds 7 would fail here, as nothing would change.
    expect(written).not.toBe(text)
    // A number may be written in more ways than one.
    if (typeof old === 'number') expect(Number(removed)).toBe(old)
    else expect(String(old)).toContain(removed)
    // What was added must lie within one of the two new values, so anything written beside the
    // value fails.
    expect(['Neues Wort', '7']).toContainEqual(expect.stringContaining(added))
  }
})

test('whatever stands in a block, its fields change nothing by themselves', async () => {
  // Cuts the samples into words and single other characters, so that the random texts are built
  // from pieces of real block syntax. The extra entries add characters and a key name that are
  // easy to mishandle.
  const scraps = [
    ...Object.values(BLOCK_SAMPLES).flatMap((text) => text.match(/\w+|\W/g) ?? []),
    '\r',
    '\\',
    '```',
    '__proto__',
  ]
  // Joins up to 30 scraps, and none at all gives an empty text, which each editor has to cope with
  // as well.
  const text = fc.array(fc.constantFrom(...scraps), { maxLength: 30 }).map((parts) => parts.join(''))
  // A sample with a stretch of it replaced mostly still has fields.
  const damaged = fc
    .tuple(fc.constantFrom(...Object.values(BLOCK_SAMPLES)), fc.nat(400), fc.nat(5), text)
    .map(([sample, start, length, scrap]) => sample.slice(0, start) + scrap.slice(0, 6) + sample.slice(start + length))
  // Each source meets a randomly drawn editor and not just the one for its type, so most editors
  // see texts of a foreign format.
  await fc.assert(
    fc.property(fc.oneof(text, damaged), fc.constantFrom(...EDITORS.values()), (source, editor) => {
      const model = editor.parse(source)
      // The result is dropped on purpose: building the fields must neither throw nor alter the
      // model that is serialized next.
      if (!isRefusal(model)) editor.fields(model)
      // A refused text is serialized with an empty model and must come back unchanged too.
      expect(editor.serialize(isRefusal(model) ? {} : model, source)).toBe(source)
    }),
    { numRuns: 2_000 },
  )
})

/** What a list's fields show. Choices are left out: an answer that is left open may be written as one. */
const shownRows = ({ key, columns }: ControlRowsField, model: ControlModel) =>
  rowsAt(model, key).map((row) =>
    columns.flatMap((column) => (column.kind === 'choice' ? [] : String(row[column.key] ?? ''))),
  )

test('whatever is done to a list, the new text says so', async () => {
  // The numbers are drawn before the block is known, so they are fitted to the real lists, rows
  // and columns further down.
  const acts = fc.array(
    fc.record({
      act: fc.constantFrom('add', 'remove', 'swap', 'change'),
      list: fc.nat(1),
      index: fc.nat(3),
      column: fc.nat(3),
    }),
    { maxLength: 5 },
  )
  const lineEnds = fc.constantFrom('\n', '\r\n')
  await fc.assert(
    fc.property(fc.constantFrom(...Object.entries(BLOCK_SAMPLES)), lineEnds, acts, ([type, sample], lineEnd, done) => {
      const editor = EDITORS.get(type)
      // With the end trimmed, the last row has no line end after it, and an added row has to bring
      // its own.
      let text = sample.trimEnd().replaceAll('\n', lineEnd)
      for (const { act, list, index, column } of done) {
        // The cast relies on the sample, and each text written from it, still having fields. A
        // refusal here would be taken for a model.
        const model = editor?.parse(text) as ControlModel
        const fields = editor?.fields(model) ?? []
        const lists = fields.filter((field): field is ControlRowsField => field.kind === 'rows' && !field.fixed)
        // With two lists a drawn 1 means the second, and with one list it wraps to the first. With
        // none the remainder is NaN, nothing is found, and the run ends below.
        const field = lists[list % lists.length]
        const cells = field?.columns.filter(({ kind }) => kind === 'text' || kind === 'number') ?? []
        const changed = cells[column % cells.length]
        // Ends the whole run as passed, since a block without a list or a typed column has nothing
        // to try.
        if (!editor || !field || !changed) return
        const { length } = rowsAt(model, field.key)
        // An act that does not fit is false and leaves the model alone. With three rows, a drawn
        // index of 3 removes row 0, a swap at index 2 is skipped for want of a next row, and a
        // change at 3 matches no row. The last row of a list is never removed.
        const steps: Record<typeof act, Step | false> = {
          add: add(field.key),
          remove: length > 1 && remove(field.key, index % length),
          swap: index + 1 < length && swap(field.key, index),
          change: cell(field.key, index, changed.key, changed.kind === 'number' ? 7 : 'new'),
        }
        // Even a skipped act is written and compared, so an unchanged model is tested between
        // edits as well.
        const next = steps[act] ? steps[act](model, fields) : model
        // The new text is the start of the next act, so errors that need several edits in a row
        // can show up.
        text = editor.serialize(next, text)
        // Reads the new text again and compares what a person would see with the model that was
        // written. The values are compared as strings, so 7 and "7" count as equal.
        expect(shownRows(field, editor.parse(text) as ControlModel)).toEqual(shownRows(field, next))
      }
    }),
    { numRuns: 1_000 },
  )
})

/**
 * Nesting this deep can exhaust the stack of a reader that calls itself for each level. It must
 * end in an ordinary refusal, whether the brackets are closed or not.
 */
const DEEP = '['.repeat(100_000)

// Each text fails a condition of its editor, and the message is part of the contract. Stats rows
// may call their label 'label' or 'name', but one block with both is refused. The delimited text
// 'a,"b' never closes its quote. A step ahead of the first phase does not count, so that tracker
// has none.
test.for<[string, string, string]>([
  ['chart', '{"type":"bar"}', 'Chart `data` must be a non-empty array of objects.'],
  ['chart', '```json\n{"data":[{"a":"b","c":1}]}\n```', 'Only a plain JSON chart can be edited with controls.'],
  ['stats', `{"stats":${DEEP}`, 'Only a plain JSON stats block can be edited with controls.'],
  ['stats', `${DEEP}${']'.repeat(100_000)}`, 'Only a plain JSON stats block can be edited with controls.'],
  ['stats', '[{"a":1}] // x', 'Only a plain JSON stats block can be edited with controls.'],
  ['stats', '[{"label":"a"},{"name":"b"}]', 'This stats block mixes field names and cannot be edited with controls.'],
  ['map', '{"places":[]}', 'Only a plain JSON map with a list of places can be edited with controls.'],
  [
    'comparison_table',
    '{"items":["a"],"criteria":[{"name":"n","values":[]}]}',
    'Only a plain JSON comparison with matching items and values can be edited with controls.',
  ],
  [
    'math_problem',
    '{"math_problem":{"solutions":[{}]}}',
    'Only a plain JSON math problem can be edited with controls.',
  ],
  ['decision_tree', '{"root":1}', 'Only a plain JSON decision tree can be edited with controls.'],
  ['table', '| a |\n| b |', 'Only a plain markdown table can be edited with controls.'],
  ['csv', 'a,"b', 'Only plain delimited rows can be edited with controls.'],
  ['tsv', '', 'Only plain delimited rows can be edited with controls.'],
  ['questionnaire', '# Q\nType: Input\n```\n```', 'A question with a code block cannot be edited with controls.'],
  ['questionnaire', '```\n# Q\nType: Input\n```', 'No questions (a heading with a Type: line) to edit with controls.'],
  ['progress_tracker', '- [ ] early\n**One**', 'This progress tracker has no steps to edit with controls.'],
  ['tasks', '  - [ ] alone', 'This checklist has no items to edit with controls.'],
  ['mermaid', ' \n', 'An empty diagram has nothing to edit.'],
  ['svg', '', 'An empty illustration has nothing to edit.'],
])('%s without fields: %.40s', ([type, text, error]) => {
  // Compares the whole result, so a refusal may carry nothing besides its message.
  expect(EDITORS.get(type)?.parse(text)).toEqual({ error })
})

/**
 * Flattens the fields into short strings: a list becomes its label, a colon and its column labels,
 * and other fields give their label alone.
 */
const labelsOf = (fields: readonly ControlField[]): string[] =>
  fields.flatMap((field) => {
    if (field.kind !== 'rows') return field.label
    return `${field.label}: ${field.columns.map(({ label }) => label).join(', ')}`
  })

// The fields depend on what the text holds. In the first chart 'year' appears as Label, and 'note'
// gets no field because it is not a number. The donut has neither Stacked nor an entry for its
// series. A checklist with two headings offers no title, and a blank table header is shown by its
// position, as Column 1.
test.for<[string, string, string[]]>([
  ['chart', CHART, ['Type', 'Title', 'Stacked', 'Sales', 'Costs', 'Data: Label, Sales, Costs']],
  ['chart', '{"type":"donut","data":[{"name":"a","count":1}]}', ['Type', 'Title', 'Data: Label, Value']],
  ['stats', '[{"amount":1}]', ['Stats: Label, Value, Change']],
  ['map', '[{"lat":1,"lng":2},{"lat":1}]', ['Places: Label, Note']],
  [
    'math_problem',
    SOLUTIONS.replace('"title"', '"final_statement"'),
    ['Title', 'Closing', 'Solutions: Approach, Answer, Before next'],
  ],
  ['progress_tracker', '**One**\n- [ ] a', ['Phase', 'Steps: Step, Done']],
  ['tasks', '# a\n# b\n- [ ] c', ['Tasks: Task, Done']],
  ['mermaid', 'flowchart LR A-->B', ['Diagram']],
  ['table', '||b|\n|-|-|', ['Column 1', 'b', 'Columns: Header', 'Rows: Column 1, b']],
])('the fields of %s: %j', ([type, text, labels]) => {
  const editor = EDITORS.get(type)
  expect(labelsOf(editor?.fields(editor.parse(text) as ControlModel) ?? [])).toEqual(labels)
})

test('a cell of a delimited text is written by itself', () => {
  // Row 0 is the first one below the header, so this replaces the 2. The new value holds the
  // delimiter and is therefore quoted.
  expect(setDelimitedCell('a;b\tc\n1\t2', '\t', 0, 1, 'x\ty')).toBe('a;b\tc\n1\t"x\ty"')
  // An unclosed quote leaves the cells uncertain, so the text comes back untouched.
  expect(setDelimitedCell('a,"b', ',', 0, 0, 'x')).toBe('a,"b')
  // Reading trims the cells, drops the row that has only empty ones, and takes off the quote mark
  // that stands before '=1'.
  expect(parseDelimitedGrid('a, b\n,\n"c",\'=1', ',')).toEqual([
    ['a', 'b'],
    ['c', '=1'],
  ])
})

test('a moved row remembers where its text lies', () => {
  // Here source is the row's index in the text. The third row has no steps at all, which tests a
  // move into a list that does not exist yet.
  const rows = [{ source: 0, steps: [{ source: 0 }, { source: 1 }] }, { source: 1, steps: [] }, { source: 2 }]
  // The inner call moves step 1 of parent 0 to parent 1, and the outer one moves it on from there
  // to parent 2. The mark must still name parent 0, where its text lies, and not the stop in
  // between.
  const moved = moveRowToParent(moveRowToParent(rows, 'steps', 0, 1, 1), 'steps', 1, 0, 2)
  expect(moved).toEqual([
    { source: 0, steps: [{ source: 0 }] },
    { source: 1, steps: [] },
    { source: 2, steps: [{ source: 1, from: { parent: 0 } }] },
  ])
  // A row that was never in the text has no source, so it moves without a mark of where it came
  // from.
  expect(moveRowToList({ a: [{ text: 'new' }, { source: 0 }] }, 'a', 0, 'b')).toEqual({
    a: [{ source: 0 }],
    b: [{ text: 'new' }],
  })
  // A row with a source gets the name of its old list, because its index means nothing without
  // that list.
  expect(moveRowToList({ a: [{ source: 4 }] }, 'a', 0, 'b')).toEqual({ a: [], b: [{ source: 4, from: { list: 'a' } }] })
})
