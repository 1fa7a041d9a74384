/** An AI job that applets can run by its key. */
export interface DemoJob {
  readonly label: string
  readonly goal: string
  /** The kind of its typed answer. */
  readonly outputKind?: string
  readonly inputs: readonly {
    readonly name: string
    readonly label: string
    readonly type: string
    readonly required?: boolean
  }[]
  /** The script in `answers/` that plays it. Without one, it answers with what it was given. */
  readonly answer?: string
  /** A text for the answer, in which names in braces are replaced by the inputs. */
  readonly says?: string
  /** The messages that it has answers to. The first word of each names the script. */
  readonly knows?: readonly string[]
}

export const HANDBOOK_QUESTIONS = [
  'Quiz me on olive oil',
  'Lesson on the tides',
  'Table of what left the warehouse',
  'Chart of the bottles sold',
  'Map of our makers',
  'Guide for a late delivery',
  'Packing list for the fair',
  'Diagram of an order’s way',
  'Mermaid drawing of a return',
  'Document about the tides',
  'Report on the autumn fair',
  'Question me first',
]

export const EXPENSES = ['Lunch with a client, 42 euros', 'Train to Lyon, 128 euros']

export const DEMO_JOBS: Readonly<Record<string, DemoJob>> = {
  'orders.note': {
    label: 'Write a note',
    goal: 'Writes a short note about an order.',
    inputs: [{ name: 'order', label: 'Order', type: 'text', required: true }],
    says: '{order}: glass at the bottom, bread on top. Ring before you deliver; the bell at the back door is broken.',
  },
  'orders.figures': {
    label: 'Draw the figures',
    goal: 'Draws a chart of the orders of a year.',
    outputKind: 'chart',
    inputs: [{ name: 'year', label: 'Year', type: 'number' }],
    answer: 'figures',
  },
  'demo.question': {
    label: 'Ask first',
    goal: 'Asks for a city before it begins.',
    inputs: [],
    answer: 'question',
  },
  'demo.vast': {
    label: 'Draw too much',
    goal: 'Answers with a chart of more values than anybody can read.',
    inputs: [],
    answer: 'vast',
  },
  'notes.summary': {
    label: 'Sum up my notes',
    goal: 'Sums up what was noted on the way.',
    inputs: [{ name: 'notes', label: 'Notes', type: 'text', required: true }],
    says: 'In short, place by place:\n\n{notes}\n\nCall on those first where nothing was sold.',
  },
  'handbook.ask': {
    label: 'Handbook',
    goal: 'Answers questions about how Northwind works.',
    inputs: [],
    knows: HANDBOOK_QUESTIONS,
  },
  'stock.count': {
    label: 'Stock check',
    goal: 'Says what to order for a shelf.',
    inputs: [
      { name: 'shelf', label: 'Shelf', type: 'text', required: true },
      { name: 'boxes', label: 'Boxes left', type: 'number', required: true },
    ],
    says: 'Shelf **{shelf}** has {boxes} boxes left. A full shelf holds 24, so order the rest by Thursday.',
  },
  'shifts.plan': {
    label: 'Shift plan',
    goal: 'Plans the shifts of a week.',
    inputs: [
      { name: 'week', label: 'First day of the week', type: 'date', required: true },
      { name: 'people', label: 'Who is there', type: 'text', required: true },
    ],
    says: 'The week from {week}, with {people}:\n\n- **Mornings:** whoever has the key\n- **Afternoons:** all others\n- **Saturday:** by turns',
    knows: [],
  },
  'expenses.sort': {
    label: 'Expenses',
    goal: 'Puts expenses in their places.',
    inputs: [],
    knows: EXPENSES,
  },
}
