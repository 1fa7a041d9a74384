import { STORED_CSS_ATTRIBUTE, STORED_CSS_ISLAND_GUARD } from '@quendal/code-runtime/stored-css'
import type { FileRole } from './draw-context'
import { OwnNames } from './own-css-names'

/** The name by which a file's style sheet finds the file. */
const scopeOf = (role: FileRole, stamp: string): string => `${role}-${stamp.replace(/[^\w-]/g, '_')}`

/**
 * The style sheet of a stored file, for that file alone, and not for the site's own parts in it. The engine parses it
 * first: in the text as it was written, one brace too many would end the scope, and the rest would style the whole page.
 */
export function scopedStoredCss(role: FileRole, stamp: string, css: string): { scope: string; css: string } {
  const scope = scopeOf(role, stamp)
  const rules = [...parse(css).cssRules]
  // It may have ended with the text, in the middle of a bracket or a quote. What follows would belong to it.
  const last = rules.at(-1)
  if (last && parse(`${last.cssText}\na {}`).cssRules.length !== 2) rules.pop()

  const open = rules.flatMap(withoutLayers)
  const names = new OwnNames(open, scope)
  for (const rule of open) confine(rule, names)
  const textOf = (isWanted: (rule: CSSRule) => boolean) =>
    open
      .filter(isWanted)
      .map(({ cssText }) => cssText)
      .join('\n')
  const file = `[${STORED_CSS_ATTRIBUTE}=${scope}]`
  return {
    scope,
    css: `${textOf(isNamed)}\n@scope (${file}) to (:not(${STORED_CSS_ISLAND_GUARD})) {\n${textOf(isScopable)}\n}`,
  }
}

let parsed = 0

/** The engine hands out the same keyframes for the same text, with all that was changed in them. So no text comes twice. */
function parse(css: string): CSSStyleSheet {
  const sheet = new CSSStyleSheet()
  sheet.replaceSync(`/*${parsed++}*/${css}`)
  return sheet
}

/** The page's own layers have an order of their own, in which these would have no place. */
const withoutLayers = (rule: CSSRule): CSSRule[] =>
  rule instanceof CSSLayerBlockRule ? [...rule.cssRules].flatMap(withoutLayers) : [rule]

const isScopable = (rule: CSSRule) => rule instanceof CSSStyleRule || rule instanceof CSSGroupingRule

const isNamed = (rule: CSSRule) => rule instanceof CSSKeyframesRule || rule instanceof CSSFontFaceRule

/** The page itself is out of reach. What a style sheet says of it is meant for the file, as are its variables. */
const PAGE_ITSELF = /(^|,)\s*(?::root|:host|html|body)\s*(?=,|$)/g

function confine(rule: CSSRule, names: OwnNames): void {
  names.replaceIn(rule)
  if (rule instanceof CSSStyleRule) rule.selectorText = rule.selectorText.replace(PAGE_ITSELF, '$1:scope')
  if (!(rule instanceof CSSStyleRule || rule instanceof CSSGroupingRule)) return
  for (const [index, inner] of [...rule.cssRules].entries().toArray().reverse()) {
    if (isScopable(inner) || isNamed(inner)) confine(inner, names)
    // The rest, such as the registration of a property, would hold for the whole page.
    else if (!(inner instanceof CSSNestedDeclarations)) rule.deleteRule(index)
  }
}
