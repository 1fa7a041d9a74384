import { APPLET_ROOT } from './applet-root'

/**
 * The sheet for applets alone. The engine reads it first: in the text as it was written, one brace too many would end the
 * scope, and the rest would style the whole page.
 */
export function scopeCssRules(css: string): string {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(css)
  const rules = [...sheet.cssRules]
  const isScopable = (rule: CSSRule) => rule instanceof CSSStyleRule || rule instanceof CSSGroupingRule
  const textOf = (some: readonly CSSRule[]) => some.map(({ cssText }) => cssText).join('\n')
  // Animations, fonts and registered properties have no place in a scope.
  return `${textOf(rules.filter((rule) => !isScopable(rule)))}\n${APPLET_ROOT} {\n${textOf(rules.filter(isScopable))}\n}`
}
