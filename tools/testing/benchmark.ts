import { test } from 'vitest'

interface BenchmarkRow {
  readonly what: string
  readonly measured: string
  readonly aim?: string
}

declare module 'vitest' {
  interface TaskMeta {
    rows?: BenchmarkRow[]
  }
}

/** Adds a row to the print-out: what was counted or compared, the figure, and the figure aimed at. */
type Row = (what: string, measured: string | number, aim?: string | number) => void

/**
 * A group of rows of `npm run bench`. It stands beside the code it measures, in a file named `*.bench.ts`
 * (Node) or `*.page.bench.tsx` (in a page). Rows are counts, or ratios of two times taken in the same run.
 */
export function benchmark(title: string, measure: (row: Row) => void | Promise<void>): void {
  test(title, { timeout: 2_400_000 }, async ({ task }) => {
    const rows: BenchmarkRow[] = []
    task.meta.rows = rows
    await measure((what, measured, aim) => {
      rows.push({ what, measured: String(measured), ...(aim !== undefined && { aim: String(aim) }) })
    })
  })
}

export function median(values: readonly number[]): number {
  return values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN
}

/** The middle of several timings of the work, in milliseconds. */
export async function timeOf(work: () => unknown, runs = 5): Promise<number> {
  const times: number[] = []
  while (times.length < runs) {
    const start = performance.now()
    await work()
    times.push(performance.now() - start)
  }
  return median(times)
}

export const ratio = (ours: number, theirs: number) => `${(ours / theirs).toFixed(2)}×`
