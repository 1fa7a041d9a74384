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
    /** "short" for a text of one line. */
    readonly variant?: string
    readonly required?: boolean
  }[]
  /** The script in `answers/` that plays it. Without one, it answers with what it was given. */
  readonly answer?: string
  /**
   * A text for the answer, in which names in braces are replaced by the inputs. Where a script asks for something, it is
   * said once that was answered.
   */
  readonly says?: string
  /** The messages that it has answers to, each with the name of its script. */
  readonly knows?: Readonly<Record<string, string>>
  /** The answer to every other message, in which `{message}` stands for it. */
  readonly replies?: string
}

const HANDBOOK_ANSWERS = {
  'Quiz me on olive oil': 'quiz',
  'Slides on the tides at our quay': 'lesson',
  'Table of what left the warehouse': 'table',
  'Chart of the bottles sold': 'chart',
  'Map of our makers': 'map',
  'Guide for a late delivery': 'guide',
  'Packing list for the fair': 'packing',
  'Diagram of an order’s way': 'diagram',
  'How a parcel finds its way': 'mermaid',
  'Our year at the harbour': 'document',
  'Report on the autumn fair': 'report',
  'When do we deliver to a city?': 'question',
}

const SORTED_EXPENSES = { 'Lunch with a client, 42 euros': 'lunch', 'Train to Lyon, 128 euros': 'train' }

export const HANDBOOK_QUESTIONS = Object.keys(HANDBOOK_ANSWERS)
export const EXPENSES = Object.keys(SORTED_EXPENSES)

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
    says: 'We deliver to {city} on Tuesdays and Fridays, before noon.',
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
    knows: HANDBOOK_ANSWERS,
  },
  'stock.count': {
    label: 'Stock check',
    goal: 'Says what to order for a shelf.',
    inputs: [
      { name: 'shelf', label: 'Shelf', type: 'text', variant: 'short', required: true },
      { name: 'boxes', label: 'Boxes left', type: 'number', required: true },
    ],
    says: 'Shelf **{shelf}** has {boxes} boxes left. A full shelf holds 24, so order the rest by Thursday.',
  },
  'shifts.plan': {
    label: 'Shift plan',
    goal: 'Plans the shifts of a week.',
    inputs: [
      { name: 'week', label: 'First day of the week', type: 'date', variant: 'short', required: true },
      { name: 'people', label: 'Who is there', type: 'text', variant: 'short', required: true },
    ],
    says: 'The week from {week}, with {people}:\n\n- **Mornings:** whoever has the key\n- **Afternoons:** all others\n- **Saturday:** by turns',
    replies:
      'The plan, changed:\n\n- **New:** {message}\n- **Mornings:** whoever has the key\n- **Afternoons:** all others\n- **Saturday:** by turns',
  },
  'expenses.sort': {
    label: 'Expenses',
    goal: 'Puts expenses in their places.',
    inputs: [],
    knows: SORTED_EXPENSES,
    replies: '**Other costs:** {message}. Keep the receipt.',
  },
}
