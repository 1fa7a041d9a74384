let units: ReadonlySet<string> | undefined

/** How units and currencies are written in English: "kg", "hours", "kr", "dollars". */
function unitsOf(): ReadonlySet<string> {
  const words = new Set<string>()
  const note = (options: Intl.NumberFormatOptions) => {
    const parts = new Intl.NumberFormat('en', options).formatToParts(2)
    const written = parts.find(({ type }) => type === 'unit' || type === 'currency')?.value
    // Of "US dollars" people write the second word.
    for (const word of written
      ?.toLowerCase()
      .match(/\p{L}+/gu)
      ?.slice(-1) ?? [])
      words.add(word)
  }
  for (const unit of Intl.supportedValuesOf('unit')) {
    for (const unitDisplay of ['narrow', 'short', 'long'] as const) note({ style: 'unit', unit, unitDisplay })
  }
  for (const currency of Intl.supportedValuesOf('currency')) {
    words.add(currency.toLowerCase())
    for (const currencyDisplay of ['narrowSymbol', 'name'] as const)
      note({ style: 'currency', currency, currencyDisplay })
  }
  return words
}

/** Whether a word beside a number says of what it is so many. */
export function isKnownUnit(word: string): boolean {
  units ??= unitsOf()
  return units.has(word.toLowerCase())
}
