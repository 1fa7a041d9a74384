export interface SheetRows {
  /** In column order, blank ones included. */
  readonly headers: readonly string[]
  /** By header. */
  readonly rows: readonly Readonly<Record<string, string>>[]
}

const textOfCell = (cell: unknown) => String(cell ?? '')
const isBlank = (text: string) => text.trim() === ''

/** A repeated header gets the next number that gives a text no other header has, so that no column is lost. */
function distinctHeaders(texts: readonly string[]): string[] {
  const taken = new Set(texts)
  const lastNumbers = new Map<string, number>()
  return texts.map((text) => {
    if (isBlank(text)) return text
    let number = (lastNumbers.get(text) ?? 0) + 1
    while (number > 1 && taken.has(`${text} (${number})`)) number += 1
    lastNumbers.set(text, number)
    return number === 1 ? text : `${text} (${number})`
  })
}

/** A grid whose first row holds the headers, as records of texts. Blank rows and unheaded columns are left out. */
export function rowsFromGrid(grid: readonly (readonly unknown[])[]): SheetRows {
  const [first = [], ...rest] = grid
  // A reader of sheets leaves holes for empty cells, which `map` would skip.
  const headers = distinctHeaders(Array.from(first, (cell) => textOfCell(cell).replace(/^\uFEFF/, '')))
  const columns = [...headers.entries()].filter(([, header]) => !isBlank(header))
  const rows = rest
    .filter((cells) => cells?.some((cell) => !isBlank(textOfCell(cell))))
    .map((cells) => Object.fromEntries(columns.map(([index, header]) => [header, textOfCell(cells[index])])))
  return { headers, rows }
}
