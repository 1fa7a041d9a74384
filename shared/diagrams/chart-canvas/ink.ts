/** The colours of all that is no data. */
export interface ChartInk {
  readonly text: string
  readonly line: string
  readonly cursor: string
}

export const SCREEN_INK: ChartInk = {
  text: 'hsl(var(--muted-foreground))',
  line: 'hsl(var(--border))',
  cursor: 'hsl(var(--muted) / 0.6)',
}

/** A picture is read without our page, and mostly on white paper. */
export const PAPER_INK: ChartInk = { text: '#4b5563', line: '#d1d5db', cursor: 'none' }
