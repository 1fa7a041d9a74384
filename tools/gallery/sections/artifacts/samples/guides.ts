/*
 * Guides, plans and reports about a harbour, as samples for the canvases that draw them. The
 * objects become JSON through `json`, while two lists are written directly as Markdown. Values
 * with a `__kind` go out as `code` blocks in JSON, and the others are told apart by the type of
 * their block. Optional fields are left out here and there on purpose of variety, so one sample
 * covers both the full and the sparse case.
 */
import type { ArtifactSample } from '../sample'

/**
 * Indents by two spaces, so that a text cut off halfway, as `blockOf` can be given, still breaks
 * into short lines.
 */
const json = (value: unknown) => JSON.stringify(value, null, 2)

/**
 * The amounts differ in form: a mixed number, a count with a size in brackets, a bare fraction, a
 * decimal comma, and none at all for salt. The times do too, as `cookTime` is a bare number and
 * the other two are text. They agree with each other, 15 + 30 = 45 minutes, so a change to one
 * needs a change to the total.
 */
const SOUP = {
  __kind: 'cooking_recipe',
  title: 'Caldo verde for the crew',
  yields: 'Four bowls, or two after a long watch',
  totalTime: '45 min in total',
  prepTime: 'Prep time: 15 min',
  cookTime: 30,
  ingredients: [
    { amount: '1 1/2 l', item: 'water' },
    { amount: '500 g', item: 'floury potatoes' },
    { amount: '1 (400 g) can', item: 'white beans' },
    { amount: '1/2', item: 'chouriço' },
    { amount: '1,5 dl', item: 'olive oil' },
    { item: 'salt' },
  ],
  instructions: [
    { action: 'Boil', description: 'Boil the potatoes with the *garlic* until they fall apart.', time: '20 min' },
    { action: 'Cut the kale', description: 'As thin as grass.' },
    { action: 'Stir', description: 'The kale goes in for the last minutes only.', time: '3 min' },
  ],
  notes: 'Without chouriço it is a soup for everybody.',
}

/**
 * Only `knots` has `completed`; the other steps leave it out instead of setting it to false. Hours
 * are given for two of the five steps, 3 + 1.5 = 4.5 in the first phase and none in the second.
 * The first phase has a description and no colour, the second a colour and no description.
 */
const COURSE = {
  __kind: 'progress_tracker',
  title: 'From the quay to the open sea',
  description: 'What a new skipper learns in the first summer.',
  phases: [
    {
      id: 'category-1',
      name: 'Learn on shore',
      description: 'In any weather',
      steps: [
        {
          id: 'knots',
          text: 'Eight **knots** with closed eyes',
          completed: true,
          priority: 'high',
          estimated_hours: 3,
        },
        {
          id: 'tides',
          text: 'Read the [tide tables](https://tides.example)',
          priority: 'medium',
          estimated_hours: 1.5,
        },
        { id: 'radio', text: 'The radio exam', optional: true },
      ],
    },
    {
      id: 'crew',
      name: 'Sail with a team',
      color: 'from-teal-500 to-teal-600',
      steps: [
        { id: 'moor', text: 'Moor without a word', priority: 'high' },
        { id: 'reef', text: 'Reef in under two minutes', priority: 'low' },
      ],
    },
  ],
}

/**
 * Each list in `values` follows the order of `items`: the third price, `€900`, belongs to the
 * river yard. A new harbour therefore needs a new value at the same position in all five criteria.
 * The values mix text, numbers and booleans, and only `Shelter` has a `weight`.
 */
const BERTHS = {
  title: 'Where to spend the winter',
  description: 'Three harbours within a day of sailing.',
  items: ['Northwind Harbour', 'Old Mole', 'The river yard behind the second bridge'],
  criteria: [
    { name: 'Price a month', values: ['$1,200', '$840', '€900'] },
    { name: 'Shelter', values: [5, 2, 3.5], weight: 2 },
    { name: 'Power', values: [true, false, true] },
    { name: 'Restaurants', values: ['$$$', '$', '$$'] },
    { name: 'Way into town', values: ['easy, by tram', 'on foot', 'difficult after dark'] },
  ],
}

/**
 * A node with a `question` branches into `yes` and `no`, and a node with an `action` ends the
 * path. A gale warning that isn't over by noon goes `yes`, then `no`, and ends at `Stay in, and
 * check the lines`. Each path asks two questions, which gives four actions.
 */
const SAIL_TODAY = {
  title: 'Sail today?',
  description: 'For whoever stands on the quay at seven.',
  root: {
    question: 'Is there a **gale warning**?',
    description: 'Look at the mast of the harbour office.',
    yes: {
      question: 'Is it over by noon?',
      yes: { action: 'Have breakfast, and ask again at noon', estimatedTime: '5 h', category: 'Waiting' },
      no: { action: 'Stay in, and check the lines', priority: 'high' },
    },
    no: {
      question: 'Are all of the crew awake?',
      yes: { action: 'Sail', description: 'With the first of the ebb.', priority: 'low', estimatedTime: '10 min' },
      no: { action: 'Make coffee', category: 'Crew' },
    },
  },
}

/**
 * The three entries carry less and less: `knots` has all the fields, `almanac` lacks the duration,
 * rating and tags, and `stars` has no `url` either, so there is nothing to link its title to.
 */
const READING = {
  __kind: 'resource_collection',
  title: 'To read before the exam',
  description: 'Nobody has to read all of it.',
  categories: [
    {
      id: 'begin',
      name: 'To begin with',
      description: 'An evening each',
      resources: [
        {
          id: 'knots',
          title: 'Knots that hold',
          description: 'Eight of them, filmed from where your own hands are.',
          url: 'https://knots.example',
          type: 'video',
          difficulty: 'beginner',
          duration: '40 min',
          rating: 4.5,
          tags: ['rope'],
        },
        {
          id: 'almanac',
          title: 'The almanac',
          description: 'Tides, lights and the telephone numbers of every lock.',
          url: 'https://almanac.example',
          type: 'documentation',
          difficulty: 'intermediate',
        },
      ],
    },
    {
      id: 'more',
      name: 'For the winter',
      resources: [
        { id: 'stars', title: 'By the stars alone', description: 'A book.', type: 'book', difficulty: 'advanced' },
      ],
    },
  ],
}

/**
 * `relatedIssues` names another issue by its `symptom` and not by its `id`: `It smokes` is the
 * text of the issue `smoke`, so the two have to change together. That second issue has an empty
 * list of causes and a solution without steps, the empty cases beside the full ones of the first.
 */
const ENGINE = {
  __kind: 'troubleshooting_guide',
  title: 'When the engine will not',
  description: 'Begin at the top. Most often it is the valve.',
  issues: [
    {
      id: 'start',
      symptom: 'It turns over, and does not start',
      severity: 'high',
      causes: ['The fuel valve is closed', 'There is air in the line'],
      solutions: [
        {
          id: 'bleed',
          title: 'Bleed the fuel line',
          description: 'With a cloth under it',
          priority: 'high',
          steps: [
            {
              id: 'open',
              title: 'Open the **valve**',
              description: 'Its handle then points along the pipe.',
              difficulty: 'easy',
              estimatedTime: '1 min',
            },
            {
              id: 'ask',
              title: 'Ask the engine what it thinks',
              difficulty: 'hard',
              commands: ['engine --status --verbose', 'engine --log | tail -n 20'],
              links: [{ url: 'https://engines.example/codes', title: 'What the codes mean' }],
            },
          ],
        },
      ],
      relatedIssues: ['It smokes'],
    },
    {
      id: 'smoke',
      symptom: 'It smokes',
      severity: 'medium',
      causes: [],
      solutions: [{ id: 'wait', title: 'Wait', steps: [] }],
    },
  ],
}

/**
 * A finding is either plain text or an object with a title and a description, and the second
 * source has no `url`. The `content` of a section is Markdown inside a string, where the blank
 * line from `\n\n` separates the paragraph from the table after it.
 */
const TIDES = {
  __kind: 'research_report',
  title: 'Why the harbour silts up',
  summary: 'The new mole **slows the ebb**, and what the river brings stays.',
  findings: ['Since 2019 the bar has grown by 40 cm', { title: 'In winter', description: 'it grows twice as fast' }],
  sections: [
    {
      title: 'What was measured',
      content:
        'Soundings from 14 places, each month:\n\n| Year | Depth |\n| --- | ---: |\n| 2019 | 3.1 m |\n| 2024 | 2.7 m |',
    },
    { title: 'What may help', content: '1. Dredge before the autumn\n2. Open the old sluice' },
  ],
  sources: [
    { title: 'Soundings of the harbour office', url: 'https://soundings.example' },
    { title: 'The lock keeper' },
  ],
  confidence: 0.8,
}

/**
 * The two spaces before `Two pairs` and `A hat` make them children of `Pack`. One child is ticked
 * and the parent isn't, so the state of a parent can't be read from a single child.
 */
const PACKING = `## Before we cast off

- [ ] **Pack** warm clothes
  - [ ] Two pairs of *dry* socks
  - [x] A hat
- [x] Fill the water tank
- [ ] Tell the harbour office
- [ ] أحضر الخريطة`

/**
 * Progress as Markdown instead of JSON. What `COURSE` keeps in the fields `priority`, `optional`
 * and `estimated_hours` stands here in the line itself, as `{high}`, `[optional]` and `(2h)`, and
 * the bold lines take the place of the phases' names.
 */
const MOVING = `### A new boathouse
What is left before the first frost.

**Before**
- [x] Empty the old one {high} (2h)
- [ ] Ask for a crane [optional] (15 min)

**After**
- [ ] Hang up the oars {low}`

/**
 * Items nest through `children`, once under an ordinary item and once under one marked as a
 * `section`. Only `Potatoes` has `checked`; the others leave it out.
 */
const SHOPPING = {
  __kind: 'task_list',
  items: [
    { title: 'Lamp oil', children: [{ title: 'A wick, too' }] },
    {
      title: 'For the soup',
      item_type: 'section',
      children: [{ title: 'Kale' }, { title: 'Potatoes', checked: true }],
    },
  ],
}

/**
 * The six `code` entries share one block type, so `canvasType` has to say what draws each of them.
 * They are also the ones for which `blockOf` adds a partial value while the text arrives, because
 * it asks for `code` together with `json`. The other four name their canvas through `type` and
 * arrive as text alone.
 */
const samples: readonly ArtifactSample[] = [
  { title: 'Checklist', type: 'tasks', content: PACKING },
  { title: 'Recipe', type: 'code', language: 'json', content: json(SOUP), canvasType: 'recipe' },
  { title: 'Progress', type: 'code', language: 'json', content: json(COURSE), canvasType: 'progress' },
  { title: 'Progress, written as a list', type: 'progress_tracker', content: MOVING },
  { title: 'Checklist as a value', type: 'code', language: 'json', content: json(SHOPPING), canvasType: 'tasks' },
  { title: 'Decision tree', type: 'decision_tree', content: json(SAIL_TODAY) },
  { title: 'Resources', type: 'code', language: 'json', content: json(READING), canvasType: 'resources' },
  { title: 'Troubleshooting', type: 'code', language: 'json', content: json(ENGINE), canvasType: 'troubleshooting' },
  { title: 'Research', type: 'code', language: 'json', content: json(TIDES), canvasType: 'research' },
  // Its title is a heading of the first level, after which the page has none of its own.
  { title: 'Comparison', type: 'comparison_table', content: json(BERTHS) },
]

export default samples
