interface DiagramFrontMatter {
  readonly title: string | null
  /** The line at which the diagram itself begins. */
  readonly bodyStartIndex: number
  readonly lines: readonly string[]
}

/** A closing mark further down closes nothing. */
const MOST_LINES = 30

const titleIn = (line: string): string | undefined => /^title:\s*(\S.*)$/.exec(line.trim())?.[1]

const unquoted = (title: string): string => title.replace(/^["']/, '').replace(/["']$/, '')

/** What stands between two lines of `---` above a diagram. */
export function readFrontMatter(source: string): DiagramFrontMatter {
  const lines = source.split('\n')
  if (lines[0]?.trim() !== '---') return { title: null, bodyStartIndex: 0, lines }
  const close = lines.findIndex((line, index) => index > 0 && index < MOST_LINES && line.trim() === '---')
  if (close === -1) return { title: null, bodyStartIndex: lines.length, lines }
  const title = lines.slice(1, close).findLast((line) => titleIn(line) !== undefined)
  return { title: title === undefined ? null : unquoted(titleIn(title) ?? ''), bodyStartIndex: close + 1, lines }
}

/** The title that the source gives itself, or null. */
export const extractDiagramTitle = (source: string): string | null => readFrontMatter(source).title || null

/** The source with every line of the diagram itself rewritten. Comments stay as they are. */
export function mapBodyLines(source: string, rewrite: (line: string) => string): string {
  const { bodyStartIndex, lines } = readFrontMatter(source)
  return lines.map((line, index) => (index < bodyStartIndex || /^\s*%%/.test(line) ? line : rewrite(line))).join('\n')
}
