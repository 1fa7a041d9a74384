/**
 * Classes of rows come to the page under another name, with `joiners`, so that a press on a row's words is for none of its buttons.
 * What its style sheets say about the looks of a class, as of words that somebody has marked, holds for them all the same; where
 * something lies and how much room it takes doesn't. Returns what is to be called before the page is told of rows.
 */
export function keepRowLooks(page: Document, joiners: string): () => void {
  const looks =
    /^(?:background-color|border-\w+-\w+-radius|color|font|letter-spacing|list-style|text|vertical-align|white-space)/
  const name = `class${Array.from(joiners, (sign) => `\\${sign.charCodeAt(0).toString(16)} `).join('')}`
  const own = new CSSStyleSheet()
  let known = 0

  function looksIn({ style, selectorText }: CSSStyleRule): string {
    const kept = Array.from(style).filter((property) => looks.test(property))
    // Of `background: var(--mark)`, the engine doesn't know the colour yet.
    const valueIn = (property: string) =>
      style.getPropertyValue(property) || style.getPropertyValue(property.replace('-color', ''))
    const selector = selectorText.replaceAll(/\.(-?[a-z_][\w-]*)/gi, `:is(.$1, [${name}~="$1"])`)
    return `[${name}]:is(${selector}) { ${kept.map((property) => `${property}: ${valueIn(property)}`).join('; ')} }`
  }
  const rulesFor = (rules: Iterable<CSSRule>): string =>
    Array.from(rules, (rule) => {
      if (rule instanceof CSSMediaRule) return `@media ${rule.conditionText} { ${rulesFor(rule.cssRules)} }`
      return rule instanceof CSSStyleRule && rule.selectorText.includes('.') ? looksIn(rule) : ''
    }).join('\n')
  function rulesOf(sheet: CSSStyleSheet): CSSRuleList | readonly CSSRule[] {
    try {
      return sheet.cssRules
    } catch {
      // It comes from another site, which doesn't let the page read it.
      return []
    }
  }

  page.adoptedStyleSheets.push(own)
  return () => {
    const all = Array.from(page.styleSheets, rulesOf)
    const count = all.reduce((sum, { length }) => sum + length, 0)
    if (count === known) return
    known = count
    own.replaceSync(all.map(rulesFor).join('\n'))
  }
}
