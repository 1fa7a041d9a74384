type StyleProperties = Pick<CSSStyleDeclaration, 'getPropertyValue' | 'getPropertyPriority' | 'setProperty'>

/** Animations and fonts have one name in the whole page. Each file gets its own, so that it changes no other. */
export class OwnNames {
  readonly #animations = new Set<string>()
  readonly #fonts = new Set<string>()

  constructor(
    rules: Iterable<CSSRule>,
    private readonly scope: string,
  ) {
    this.#collect(rules)
  }

  #collect(rules: Iterable<CSSRule>): void {
    for (const rule of rules) {
      if (rule instanceof CSSKeyframesRule) this.#animations.add(rule.name)
      if (rule instanceof CSSFontFaceRule) this.#fonts.add(unquoted(rule.style.getPropertyValue('font-family')))
      if (rule instanceof CSSGroupingRule) this.#collect(rule.cssRules)
    }
  }

  replaceIn(rule: CSSRule): void {
    if (rule instanceof CSSKeyframesRule) rule.name = this.#own(rule.name)
    if (rule instanceof CSSFontFaceRule) {
      const name = rule.style.getPropertyValue('font-family')
      if (name) rule.style.setProperty('font-family', JSON.stringify(this.#own(unquoted(name))))
    }
    if (rule instanceof CSSStyleRule) {
      this.#replaceProperty(rule.style, 'animation-name', this.#animations)
      this.#replaceProperty(rule.style, 'font-family', this.#fonts)
    }
  }

  #own(name: string): string {
    return `${this.scope}-${name}`
  }

  #replaceProperty(style: StyleProperties, property: string, names: ReadonlySet<string>): void {
    const value = style.getPropertyValue(property)
    if (names.size === 0 || !value) return
    const replaced = value.replace(/"(?:[^"\\]|\\.)*"|[^\s,"][^,"]*/g, (each) => {
      const name = unquoted(each.trim())
      return names.has(name) ? JSON.stringify(this.#own(name)) : each
    })
    if (replaced !== value) style.setProperty(property, replaced, style.getPropertyPriority(property))
  }
}

const unquoted = (name: string) => name.replace(/^(["'])(.*)\1$/, '$2')
