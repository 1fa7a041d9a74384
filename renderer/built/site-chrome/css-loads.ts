/**
 * A comment, a text in quotes, or an address that is plain to read. Between two texts that each hold a part of one, all that
 * is written would be taken for an address.
 */
const PARTS =
  /\/\*.*?\*\/|"(?:[^"\\]|\\.)*"|'(?:[^'\\]|\\.)*'|\burl\((?:"((?:[^"\\]|\\[^\da-f\f])*)"|((?:[^"'(\\)\s]|\\[^\da-f\f])*))\)/gis
/** An address in another form, or a name that is spelled in one. */
const HIDDEN_ADDRESS = /\\|\b(?:url|src)\(|\b(?:image|image-set|cross-fade)\(.*(?:["']|\b(?:var|attr)\()/is

export type Lets = (address: string) => boolean

/** Whether the style loads from such an address. */
export function isHeldBack(text: string, lets: Lets): boolean {
  const others = text.replace(PARTS, (part: string, quoted?: string, bare?: string) => {
    const address = quoted ?? bare
    if (address === undefined) return '""'
    return lets(address.replace(/\\(.)/gs, '$1')) ? '' : part
  })
  return HIDDEN_ADDRESS.test(others)
}

export function holdBack(style: CSSStyleDeclaration, lets: Lets): void {
  if (!isHeldBack(style.cssText, lets)) return
  for (const name of [...style]) {
    const value = style.getPropertyValue(name)
    // Where a variable stands for many properties at once, none of them has a value of its own.
    if (value === '' || isHeldBack(value, lets)) style.removeProperty(name)
  }
  if (isHeldBack(style.cssText, lets)) style.cssText = ''
}

/** Takes out of the rules what loads from an address that isn't let, or from one that can't be read. */
export function holdBackLoads(rules: Iterable<CSSRule>, lets: Lets): void {
  for (const rule of rules) {
    const { style, cssRules } = rule as Partial<CSSStyleRule>
    if (style) holdBack(style, lets)
    if (cssRules) holdBackLoads(cssRules, lets)
  }
}
