/** Says which styles of rows only look like something, and which say where it lies: there, it would take the presses of others. */
export function plainStyles(page: Document) {
  const plainLooks =
    /^(?:background|border|caret|color|fill|font|letter-spacing|line-height|list-style|margin|max-width|orphans|padding|stop|stroke|text|vertical-align|white-space|widows|width|word-spacing)/
  /** What is a row's own may have a size as well: `keepWordsInPlace` sees where that lies. */
  const plainInRow =
    /^(?:align|box-s|clear|column|direction|display|flex|float|height|justify|max|min|opacity|outline|overflow|row|table-layout|word)/
  /** They say nothing of any size. */
  const colors =
    /#[\da-f]+|"[^"]*"|(?:color(?:-mix)?|[\w-]+-gradient|hsla?|hwb|(?:ok)?l(?:ab|ch)|rgba?)\((?:[^()]|\([^()]*\))*\)/gi
  const pixels: Readonly<Record<string, number>> = {
    ...{ '': 1, px: 1, pt: 1.4, mm: 4, cm: 38, in: 96, em: 16, rem: 16, '%': 0.16 },
  }
  /** What is larger lies over other rows, or hides them. */
  function mostPixels(property: string, isInRow: boolean): number {
    if (/border-image|outline|shadow/.test(property) || (!isInRow && /^(?:border|padding)/.test(property))) return 20
    return /^(?:font-size|letter|line|word)/.test(property) ? 100 : 1000
  }

  const isPlainLook = (isInRow: boolean) => (written: string, value: string) => {
    const property = written.replace('-webkit-', '')
    const words = (isInRow ? value.replaceAll(/url\("[^"]*"\)/g, '') : value).replaceAll(colors, '')
    const isSmall = ([, size, unit = '']: RegExpExecArray) =>
      Number(size) * (pixels[unit] ?? Infinity) < mostPixels(property, isInRow)
    return (
      (plainLooks.test(property) || (isInRow && plainInRow.test(property))) &&
      !/[(\\]|-[\d.]/.test(words) &&
      [...words.matchAll(/([\d.]+)([a-z%]*)/g)].every(isSmall)
    )
  }
  const { style } = page.createElement('br')
  function plainStyle(isPlain: (property: string, value: string) => boolean) {
    /** A mail has the same ones many times. */
    const known = new Map<string, boolean>()
    return (written: string): boolean => {
      const before = known.get(written)
      if (before !== undefined) return before
      // What comes now is more than any page repeats.
      if (known.size > 10_000) known.clear()
      style.cssText = written
      const answer = Array.from(style).every((property) => isPlain(property, style.getPropertyValue(property)))
      known.set(written, answer)
      return answer
    }
  }
  return {
    isPlainInRow: plainStyle(isPlainLook(true)),
    /** On an element of the page's own, of which a row gives the colour. */
    isPlainOnPage: plainStyle(isPlainLook(false)),
    /** Patterns of the names of what is more than looks. */
    placesIn: (written: string, isPlain: (written: string) => boolean): readonly string[] =>
      Array.from(written.matchAll(/([\w-]+)\s*:\s*([\w.-]*)[^;]*/g)).flatMap(([look, name = '', value = '']) =>
        isPlain(look) ? [] : `(?<![\\w-])${RegExp.escape(name)}(?=\\s*:\\s*${value && RegExp.escape(value)})`,
      ),
  }
}
