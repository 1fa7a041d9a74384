/** What stands behind a fence's language, as in `js {1,3-5} title="app.js" showLineNumbers`. */
export interface FenceMeta {
  /** From the lowest, each once. */
  readonly highlightLines: readonly number[]
  readonly title?: string
  readonly showLineNumbers?: true
  readonly startLine?: number
}

/** The member that carries it along with a block. */
export const FENCE_META_KEY = 'fenceMeta'

const TITLE = /(?:^|\s)(?:title|filename|file)=(?:"([^"]*)"|'([^']*)'|(\S*))/i
const LINES = /(?:^|\s)\{([\d\s,-]*)\}/
const LINE_NUMBERS = /(?:^|\s)showLineNumbers(?:\{(\d+)\})?(?=\s|$)/
const RANGE = /^(\d+)\s*-\s*(\d+)$/
const MOST_LINES_BY_RANGES = 10_000

export function parseFenceMeta(info: string): FenceMeta {
  const title = TITLE.exec(info)
    ?.slice(1)
    .find((words) => words !== undefined)
    ?.trim()
  const numbers = LINE_NUMBERS.exec(info)
  const startLine = lineNumber(numbers?.[1])
  return {
    highlightLines: linesIn(LINES.exec(info)?.[1] ?? ''),
    ...(title && { title }),
    ...(numbers && { showLineNumbers: true }),
    ...(startLine !== undefined && { startLine }),
  }
}

/** Beyond the safe integers, the number after the next may be the same one. No line has such a number. */
function lineNumber(digits = ''): number | undefined {
  const number = Number(digits)
  return number > 0 && Number.isSafeInteger(number) ? number : undefined
}

function linesIn(list: string): number[] {
  const lines = new Set<number>()
  for (const item of list.split(',').map((text) => text.trim())) {
    const [, first, last] = RANGE.exec(item) ?? []
    const start = lineNumber(first ?? item)
    const end = first === undefined ? start : lineNumber(last)
    if (start === undefined || end === undefined) continue
    if (first === undefined) lines.add(start)
    else for (let line = start; line <= end && lines.size < MOST_LINES_BY_RANGES; line++) lines.add(line)
  }
  return [...lines].sort((one, other) => one - other)
}
