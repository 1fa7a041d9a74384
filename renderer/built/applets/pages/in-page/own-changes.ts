type Values = Readonly<Record<string, unknown>>
type Row = Values & { readonly _id: string; readonly _version: number }

interface Known {
  /** The page's own, from which it works out what it saves next. */
  row: Row
  stored: Values
  /** Those that are still on their way. */
  readonly patches: Set<Values>
  /** The fields in which the page has saved numbers. */
  readonly numbers: Set<string>
  latest?: Promise<unknown>
}

/**
 * On a slow network, people press "+" again, or fill the next field of a row, before the page has read that row anew. The page would
 * count from the number before, and be refused as if somebody else had changed the row. So the changes of a row wait for each other,
 * and the page finds in it the numbers that it has just saved.
 */
export function ownChanges() {
  const rows = new Map<string, Known>()
  /** Those that the page has as they were before its latest changes. */
  const undrawn = new Set<Known>()
  /** What stands in them, unless the page has counted on there itself. */
  const drawn = new WeakMap<Row, Record<string, unknown>>()

  function knownAs(row: Row): Known {
    const known = rows.get(row._id) ?? { row, stored: { ...row }, patches: new Set(), numbers: new Set() }
    rows.set(row._id, known)
    known.row = row
    if (!drawn.has(row)) drawn.set(row, { ...row })
    return known
  }
  function drawNumber(row: Row, key: string, value: unknown): void {
    const last = drawn.get(row)
    if (!last || last[key] !== row[key]) return
    last[key] = value
    Reflect.set(row, key, value)
  }
  function draw({ row, stored, patches, numbers }: Known): void {
    const values: Values = Object.assign({}, stored, ...patches)
    for (const key of numbers) drawNumber(row, key, values[key])
  }

  const wordsIn = (text: string) => ` ${text.replaceAll(/[^\p{L}\p{N}]+/gu, ' ').trim()} `

  return {
    isRow: (id: string) => rows.has(id),
    /** Whether the text holds what only one of the rows says, such as its name. */
    namesRow(text: string): boolean {
      const words = wordsIn(text)
      const named = [...rows.values()].flatMap(({ stored: { _id, _organization_id, ...values } }) => [
        ...new Set(
          Object.values(values).filter((value) => typeof value === 'string' && words.includes(wordsIn(value))),
        ),
      ])
      return named.some((value, at) => named.indexOf(value) === at && named.lastIndexOf(value) === at)
    },
    /** Whether rows are told apart by such a number, as orders are. */
    isRowNumber(word: string): boolean {
      const all = Array.from(rows.values(), ({ stored: { _id, _version, ...values } }) => values)
      const isIt = (value: unknown) => /^(string|number)$/.test(typeof value) && wordsIn(`${value}`) === wordsIn(word)
      const keys = new Set(all.flatMap((row) => Object.keys(row).filter((key) => isIt(row[key]))))
      return [...keys].some((key) => {
        const values = all.flatMap((row) => row[key] ?? [])
        return new Set(values).size === values.length
      })
    },
    /** Before the page hears of a press, at which it may count on. */
    drawNumbers(): void {
      for (const known of undrawn) draw(known)
      undrawn.clear()
    },
    /** Before the page gets it. */
    noteRow(row: Row): void {
      const known = knownAs(row)
      // It may have been read before the latest change.
      if (!(Number(known.stored._version) > row._version)) known.stored = { ...row }
      draw(known)
    },
    async save(given: string | Row, patch: Values, send: () => Promise<unknown>) {
      const id = typeof given === 'string' ? given : given._id
      const known = typeof given === 'string' ? rows.get(id) : knownAs(given)
      if (!known) return send()
      const { row, patches, numbers, latest } = known
      const counted = Object.keys(patch ?? {}).filter((key) => typeof patch[key] === 'number')
      const before = counted.map((key) => [key, row[key]] as const)
      for (const key of counted) numbers.add(key)
      Object.assign(drawn.get(row) ?? {}, Object.fromEntries(before))
      patches.add(patch)
      undrawn.add(known)

      const sendInTurn = async () => {
        if (latest) await latest.catch(() => {})
        const saved = await send()
        const stored = { ...(saved as Row | null) }
        if (stored._id === id && Number(stored._version) > Number(known.stored._version)) known.stored = stored
        return saved
      }
      known.latest = sendInTurn()
      try {
        return await known.latest
      } finally {
        patches.delete(patch)
        undrawn.add(known)
        // The page may go on to count in its row itself, or write down what was taken from it.
        for (const [key, value] of before) drawNumber(row, key, value)
      }
    },
  }
}
