/** In the order in which they are tried. */
const TREE_CONNECTORS = ['├──', '└──', '├─ ', '└─ ', '+--', '|--', '+- ', '|- ', '`--', '`- ', '├─', '└─']

/** How wide a blank there is, or a vertical line that goes past this line to one further down; 0 for anything else. */
function railWidth(text: string, column: number): number {
  const character = text[column]
  if (character === ' ' || character === '│') return 1
  return character === '|' && text.startsWith('|  ', column) ? 3 : 0
}

const RAIL_GLYPHS = new Set('│├└┃┣┗║╠╚╟|+`')

export const isRailGlyph = (character: string | undefined): boolean =>
  character !== undefined && RAIL_GLYPHS.has(character)

const TAB = 4

export interface TreeLine {
  /** With blanks in place of tabs. */
  readonly text: string
  /** What stands right before the label, if anything does. */
  readonly connector: string
  readonly label: string
  /** The column of the label; the line's end when there is none. */
  readonly start: number
  readonly isBlank: boolean
  /**
   * The column that says which line this one hangs below; -1 for a root. Nothing for a line that only goes on with the
   * text above it.
   */
  readonly anchor: number | undefined
}

function withoutTabs(line: string): string {
  if (!line.includes('\t')) return line
  const [first = '', ...rest] = line.split('\t')
  return rest.reduce((text, part) => text + ' '.repeat(TAB - (text.length % TAB)) + part, first)
}

function analysedLine(source: string): TreeLine {
  const text = withoutTabs(source)
  if (text.trim() === '') return { text, connector: '', label: text, start: 0, isBlank: true, anchor: undefined }
  let column = 0
  for (let width = railWidth(text, 0); width > 0; width = railWidth(text, column)) column += width
  const connector = TREE_CONNECTORS.find((each) => text.startsWith(each, column)) ?? ''
  column += connector.length
  const label = text.slice(column).trim()
  const start = text.length - text.slice(column).trimStart().length
  const anchor = connector ? column - connector.length : start === 0 ? -1 : undefined
  return { text, connector, label, start, isBlank: false, anchor }
}

export interface Fold {
  /** The hidden lines begin with `from` and end before `to`. */
  readonly from: number
  readonly to: number
  readonly itemCount: number
}

/**
 * The lines that disappear when this one is folded: all that hang below it. Text that directly continues its own label
 * stays.
 */
function foldOf(lines: readonly TreeLine[], index: number): Fold | undefined {
  const own = lines[index]?.anchor
  if (own === undefined) return undefined
  let from = index + 1
  while (from < lines.length && !lines[from]?.isBlank && lines[from]?.anchor === undefined) from++
  let to = from
  let itemCount = 0
  for (; to < lines.length; to++) {
    const anchor = lines[to]?.anchor
    if (anchor === undefined) continue
    if (anchor <= own) break
    itemCount++
  }
  while (to > from && lines[to - 1]?.isBlank) to--
  return itemCount > 0 ? { from, to, itemCount } : undefined
}

/** Numbers the columns that hold rails, from the left. */
function railRanks(lines: readonly TreeLine[]): (column: number) => number {
  const columns = new Set<number>()
  let width = 0
  for (const { text, start } of lines) {
    for (let column = 0; column < start; column++) {
      if (text[column] !== ' ' && !columns.has(column) && isRailGlyph(text[column])) columns.add(column)
    }
    width = Math.max(width, start)
  }
  let rank = -1
  const ranks = Array.from({ length: width }, (_, column) => Math.max(0, columns.has(column) ? ++rank : rank))
  return (column) => ranks[column] ?? Math.max(0, rank)
}

export interface Tree {
  readonly lines: readonly TreeLine[]
  /** For each line what it hides when it is folded; nothing for lines that can't be folded. */
  readonly folds: readonly (Fold | undefined)[]
  /** The rail that the column belongs to, counted from the left. */
  rankOf(column: number): number
}

export function readTree(source: string): Tree {
  const lines = source.split(/\r?\n/).map(analysedLine)
  return { lines, folds: lines.map((_, index) => foldOf(lines, index)), rankOf: railRanks(lines) }
}

/** The lines that show while some are folded, by their place in the text. */
export function visibleLines({ lines, folds }: Tree, folded: ReadonlySet<number>): number[] {
  const hidden = new Map<number, number>()
  const visible: number[] = []
  for (let index = 0; index < lines.length; index++) {
    const end = hidden.get(index)
    if (end !== undefined) {
      index = end - 1
      continue
    }
    visible.push(index)
    const fold = folded.has(index) ? folds[index] : undefined
    if (fold) hidden.set(fold.from, fold.to)
  }
  return visible
}
