const PLAIN_ADDRESS = /\burl\((?:"((?:[^"\\]|\\[^\da-f])*)"|((?:[^"'\\)\s]|\\[^\da-f])*))\)/gi
/** An address in another form, or a name that is spelled in one. */
const HIDDEN_ADDRESS = /\\|\b(?:url|src)\(|\b(?:image|image-set|cross-fade)\(.*(?:["']|\b(?:var|attr)\()/is

type Lets = (address: string) => boolean

function isHeldBack(text: string, lets: Lets): boolean {
  const others = text.replace(PLAIN_ADDRESS, (whole, quoted = '', bare = '') =>
    lets((quoted || bare).replace(/\\(.)/gs, '$1')) ? '' : whole,
  )
  return HIDDEN_ADDRESS.test(others)
}

function holdBack(style: CSSStyleDeclaration, lets: Lets): void {
  if (!isHeldBack(style.cssText, lets)) return
  for (const name of [...style]) {
    const value = style.getPropertyValue(name)
    // Where a variable stands for many properties at once, none of them has a value of its own.
    if (value === '' || isHeldBack(value, lets)) style.removeProperty(name)
  }
  if (isHeldBack(style.cssText, lets)) style.cssText = ''
}

export interface CssLoads {
  /** Everywhere, where that is asked. */
  readonly lets?: Lets
  /**
   * In rules that hold only at some sizes, or while something is in view. Another file of the page can choose its height by
   * who looks, and what these load would tell it.
   */
  readonly letsByPlace: Lets
}

/** Takes out of the rules what loads from an address that isn't let, or from one that can't be read. */
export function holdBackLoads(rules: Iterable<CSSRule>, { lets, letsByPlace }: CssLoads): void {
  for (const rule of rules) {
    const { style, cssRules } = rule as Partial<CSSStyleRule>
    // What is out of view would load nothing until it comes into view.
    style?.removeProperty('content-visibility')
    if (style && lets) holdBack(style, lets)
    const isByPlace = rule instanceof CSSContainerRule || rule instanceof CSSKeyframesRule
    if (cssRules) holdBackLoads(cssRules, { lets: isByPlace ? letsByPlace : lets, letsByPlace })
  }
}
