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
}

export const DEMO_JOBS: Readonly<Record<string, DemoJob>> = {
  'orders.note': {
    label: 'Write a note',
    goal: 'Writes a short note about an order.',
    inputs: [{ name: 'order', label: 'Order', type: 'text', required: true }],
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
}
