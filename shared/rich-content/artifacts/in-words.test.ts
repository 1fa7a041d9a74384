/*
 * Checks that fenced artifacts in a Markdown text turn into readable Markdown while the text
 * around them stays. The first table compares whole results by kind, the second feeds the same
 * kinds of value under other property names and looks for fragments, and the third holds texts
 * that must come back unchanged. The last test tries the shifting of headings on a very long text.
 * The converter is loaded once and shared, and the cases are plain data built before that.
 */
import { heardConsole } from '@quendal/kit/testing/console'
import { beforeAll, expect, test } from 'vitest'
import { type ArtifactsInWords, loadArtifactsInWords, withHeadingsBelow } from './in-words'

/**
 * Loading is asynchronous but converting isn't, so the function is fetched once before the tests.
 * It may only be called inside a test body: the tables are built while the module is read, when
 * this is still undefined.
 */
let artifactsInWords: ArtifactsInWords
beforeAll(async () => {
  artifactsInWords = await loadArtifactsInWords()
})

/**
 * Puts the block between two plain sentences, so that a pattern that runs from 'Look:' to 'And so
 * on.' also shows that the surroundings survive. A string goes in as it is, which allows broken
 * JSON and other languages; anything else is written as JSON.
 */
const fence = (language: string, body: unknown) =>
  `Look:\n\n\`\`\`${language}\n${typeof body === 'string' ? body : JSON.stringify(body)}\n\`\`\`\n\nAnd so on.`

/**
 * The hidden text carries 4200, the number that these cases use for what a reader is never shown.
 * Only the title may come out, in a fence as well as in a table cell.
 */
const DRAWING = '<svg viewBox="0 0 9 9"><title>The old harbour</title><text opacity="0">4200</text></svg>'

// Most patterns are anchored at both ends, so a stray word such as a note with 4200 makes them
// fail, while \n+ leaves the number of blank lines open. In the first case the answer 'B' points
// to the second option and ends up under Answers as '1. B – It is warm.' In the one below a
// heading, the quiz follows a heading of level 2, so its title moves from # to ### and Answers
// from ## to ####; the # line inside the sh block must not count as a heading. The comparison
// without rows only has to get through.
test.for([
  [
    'a quiz, with its answers at the end,',
    fence('json', {
      __kind: 'quiz_set',
      title: 'Oil',
      questions: [{ question: 'Why?', options: ['Rain', 'Sun'], correct_answer: 'B', explanation: 'It is warm.' }],
    }),
    /^Look:\n+# Oil\n+1\. Why\? {2}\n {3}A\. Rain {2}\n {3}B\. Sun {2}\n+## Answers\n+1\. B – It is warm\.\n+And so on\.$/,
  ],
  [
    'key figures, without what nobody is shown of them,',
    fence('stats', { title: 'May', note: 'Ada earns 4200', stats: [{ label: 'Sold', value: 7, id: 'x4200' }] }),
    /^Look:\n+# May\n+- \*\*Sold:\*\* 7\n+And so on\.$/,
  ],
  [
    'a transcript, likewise,',
    fence('transcript', {
      title: 'Call',
      summary: 'Ada earns 4200',
      segments: [{ seconds: 5, speaker: 'Ann', text: 'Hello', note: '4200' }],
    }),
    /^Look:\n+# Call\n+- \*\*\[0:05\] Ann:\*\* Hello\n+And so on\.$/,
  ],
  [
    'a quiz below a heading',
    `# Part\n\n## Chapter\n\n\`\`\`sh\n# no heading\n\`\`\`\n\n${fence('json', { __kind: 'quiz_set', title: 'Oil', questions: [{ question: 'Why?', options: ['Rain'], correct_answer: 'A' }] })}`,
    /## Chapter[\s\S]*\n### Oil\n[\s\S]*\n#### Answers\n/,
  ],
  [
    'a deck',
    fence('json', {
      __kind: 'presentation_deck',
      slides: [{ title: 'Tides', bullets: ['The moon'], extra: { stats: [{ value: 3, label: 'metres' }] } }],
    }),
    /^Look:\n+## Tides\n+- The moon\n+- \*\*3\*\* metres\n+And so on\.$/,
  ],
  [
    'a math problem',
    fence('json', {
      __kind: 'math_problem',
      problem_statement: 'Add.',
      solutions: [{ steps: [{ equation: '1 + 1 = 2' }], solutionAnswer: '$2$' }],
    }),
    /^Look:\n+Add\.\n+\$\$\n1 \+ 1 = 2\n\$\$\n+\*\*Answer:\*\* \$2\$\n+And so on\.$/,
  ],
  [
    'a timeline, known by its language,',
    fence('timeline', { title: 'Spring', events: [{ title: 'Load', date: 'May', status: 'completed' }] }),
    /^Look:\n+# Spring\n+- \[x\] \*\*Load\*\* \(May\)\n+And so on\.$/,
  ],
  [
    'a value of another kind',
    fence('json', { __kind: 'resource_collection', categories: [{ name: 'Boats', resources: [{ title: 'Bow' }] }] }),
    /^Look:\n+# Resource Collection\n[\s\S]*Boats[\s\S]*Bow[\s\S]*\n+And so on\.$/,
  ],
  [
    'a set of flashcards',
    fence('flashcards', { title: 'Ships', cards: [{ term: 'Bow', definition: 'The front', tags: ['hull'] }] }),
    /^Look:\n+# Ships\n+\*\*Bow\*\* {2}\nThe front\n+\*Tags: hull\*\n+And so on\.$/,
  ],
  [
    'a recipe',
    fence('cooking_recipe', {
      title: 'Soup',
      serves: 2,
      ingredients: ['1 leek'],
      steps: ['Boil'],
      tip: 'Salt',
      level: 1,
    }),
    /^Look:\n+# Soup\n+Serves 2\n+## Ingredients\n+- 1 leek\n+## Instructions\n+1\. Boil\n+## Tips\n+- Salt\n+Level 1\n+And so on\.$/,
  ],
  [
    'a comparison',
    fence('comparison_table', { title: 'Vans', items: ['Ours'], criteria: [{ name: 'Price', values: ['$12'] }] }),
    /^Look:\n+# Vans\n+\| Item \| Price \|\n\| --- \| --- \|\n\| Ours \| \$12 \|\n+And so on\.$/,
  ],
  ['a comparison without its rows', fence('comparison_table', { title: 'Vans' }), /Look:/],
  [
    'a chart',
    fence('chart', {
      type: 'pie',
      title: 'Bottles sold',
      data: [{ label: 'Oil', value: 40.5 }],
      source: 'Till',
    }),
    /^Look:\n+\*\*Bottles sold\*\*\n+\| Label \| Value \|\n\| --- \| --- \|\n\| Oil \| 40\.5 \|\n+Source: Till\n+And so on\.$/,
  ],
  [
    'a map',
    fence('map', { title: 'Ports', places: [{ name: 'Kiel', lat: 54.3, lng: 10.1, note: 'From noon' }, 'Bremen'] }),
    /^Look:\n+\*\*Ports\*\*\n+- Kiel \(54\.3, 10\.1\): From noon\n- Bremen\n+And so on\.$/,
  ],
  [
    'a table in JSON',
    fence('json', { __kind: 'table', title: 'Stock', columns: ['Item'], rows: [['Lamp']] }),
    /^Look:\n+\*\*Stock\*\*\n+\| Item \|\n\| --- \|\n\| Lamp \|\n+And so on\.$/,
  ],
  [
    'a questionnaire',
    fence('json', {
      __kind: 'questionnaire',
      title: 'Your week',
      submitLabel: 'Send',
      questions: [
        { id: 'q1', type: 'single_choice', label: 'Where?', options: ['Home', 'Office'] },
        { id: 'q2', type: 'scale', label: 'How well?', min: 1, max: 5, maxLabel: 'Very' },
      ],
    }),
    /^Look:\n+# Your week\n+\*\*Q1: Where\?\*\*\n+- \[ \] Home\n- \[ \] Office\n+\*\*Q2: How well\?\*\*\n+1 – 5 · 5: Very\n+And so on\.$/,
  ],
  [
    'a progress tracker',
    fence('json', {
      __kind: 'progress_tracker',
      title: 'July',
      categories: [{ name: 'Shop', items: [{ text: 'Paint', completed: true, estimated_hours: 3 }, 'Open'] }],
    }),
    /^Look:\n+# July\n+## Shop\n+- \[x\] Paint \(3 h\)\n- \[ \] Open\n+And so on\.$/,
  ],
  [
    'a diagram',
    fence('diagram', {
      title: 'Orders',
      nodes: [
        { id: 'a', label: 'Order', description: 'By phone' },
        { id: 'b', label: 'Packed' },
      ],
      edges: [{ source: 'a', target: 'b', label: 'by noon' }],
    }),
    /^Look:\n+\*\*Orders\*\*\n+- \*\*Order\*\*: By phone\n- Order → Packed: by noon\n+And so on\.$/,
  ],
  [
    'a diagram in its own language',
    fence('mermaid', 'graph LR\n  A[Order] --> B[Packed]'),
    /^Look:\n+- Order → Packed\n+And so on\.$/,
  ],
  ['a drawing, by its title,', fence('svg', DRAWING), /^Look:\n+The old harbour\n+And so on\.$/],
  ['a drawing without one', fence('svg', '<svg>\n<text>4200</text>\n</svg>'), /^Look:\n+And so on\.$/],
  ['a drawing in a cell', `| \`<svg>\` | ${DRAWING} |\n|---|---|`, /^\| `<svg>` \| The old harbour \|\n\|---\|---\|$/],
  [
    'a checklist that is a value',
    fence('json', { __kind: 'task_list', title: 'Calls', items: [{ title: 'Ada' }, { title: 'Ben', checked: true }] }),
    /^Look:\n+# Calls\n+- \[ \] Ada\n- \[x\] Ben\n+And so on\.$/,
  ],
  ['a checklist', fence('tasks', '- [ ] Call\n- [x] Ask'), /^Look:\n+- \[ \] Call {2}\n- \[x\] Ask\n+And so on\.$/],
] as const)('%s reads as words', ([, text, words]) => {
  heardConsole()
  expect(artifactsInWords(text)).toMatch(words)
})

test.for([
  [
    'a quiz',
    {
      __kind: 'quiz_set',
      questions: [
        { question: 'Which gas?', options: { A: 'Oxygen', B: 'Nitrogen' }, answer: 'B', hint: 'Most of the air' },
        { prompt: 'Name a metal.', solution: 'Iron' },
      ],
    },
    ['A. Oxygen', 'B. Nitrogen', '1. B – Hint: Most of the air', 'Name a metal.', '2. Iron'],
  ],
  [
    'a deck',
    {
      __kind: 'presentation_deck',
      slides: [
        { title: 'Sales', content: ['Up by a tenth'], speaker_notes: 'Thank the team.' },
        { heading: 'By month', chart: { type: 'bar', labels: ['July'], values: [1.5] } },
        { type: 'two_column', left_title: 'For', left_content: ['Fast'], right_title: 'Against', right: 'Dear' },
      ],
    },
    ['- Up by a tenth', 'Notes: Thank the team.', '| July | 1.5 |', '### For\n\n- Fast', '### Against\n\n- Dear'],
  ],
  [
    'a timeline',
    {
      __kind: 'timeline',
      phases: [{ name: 'Spring', summary: 'Three weeks', milestones: [{ event: 'Sow', year: 2025, owner: 'Ann' }] }],
      notes: 'All dates may move.',
    },
    ['## Spring', 'Three weeks', '**Sow** (2025) – Owner: Ann', 'All dates may move.'],
  ],
  [
    'a decision tree',
    { __kind: 'decision_tree', root: { question: 'Rain?', yes: { result: 'Museum', reason: 'It is dry.' } } },
    ['Rain?', 'Museum', 'It is dry.'],
  ],
  [
    'a math problem',
    { __kind: 'math_problem', title: 'Sum', question: 'Add.', steps: [{ formula: '1 + 1', text: 'Count' }], answer: 2 },
    ['Add.', '1 + 1', 'Count', '**Answer:** 2'],
  ],
] as const)('%s by other names loses no word', ([, value, words]) => {
  const text = artifactsInWords(fence('json', value))
  // Collects the fragments that are missing, so a failure lists the lost words instead of just
  // saying false.
  expect(words.filter((part) => !text.includes(part))).toEqual([])
})

// A json fence counts as an artifact by its __kind, so a title alone isn't enough, whereas the
// language timeline is enough without one. The quoted timeline stands inside a fence of four
// backticks, which makes it part of an example. The one that breaks off can't be parsed and has to
// stay readable as it was written.
test.for([
  ['code', fence('ts', 'const tide = { high: 4.1 }')],
  ['other JSON', fence('json', { title: 'Spring' })],
  ['a text in which an artifact is quoted', `\`\`\`\`md\n${fence('timeline', { title: 'A' })}\n\`\`\`\``],
  ['a value that breaks off', fence('timeline', '{"title": "Spr')],
])('%s stays as it is', ([, text = '']) => {
  // Compared exactly, so even a changed blank line would fail.
  expect(artifactsInWords(text)).toBe(text)
})

test('headings come below another also in a text of very many lines', () => {
  // Comes to two million characters, 10 for each line. Code that handed every line over as an
  // argument of one call, or went one call deeper for each, could run out of stack here.
  const lines = 'High tide\n'.repeat(200_000)
  // The heading goes from level 1 to 3, as 2 is added, and the other lines stay. The strings are
  // compared before expect sees them, so that a failure doesn't try to print and compare two texts
  // of this size.
  expect(withHeadingsBelow(`# Tides\n${lines}`, 2) === `### Tides\n${lines}`).toBe(true)
})
