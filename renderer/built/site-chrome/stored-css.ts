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
  const file = `[${STORED_CSS_ATTRIBUTE}=${scope}]`
  for (const rule of open) confine(rule, names, file)
  const textOf = (isWanted: (rule: CSSRule) => boolean) =>
    open
      .filter(isWanted)
      .map(({ cssText }) => cssText)
      .join('\n')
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

/** What an element holds, and the name of the page, which is its heading. */
const TELLS_OF_OTHERS = /(?=:has\(|\[(?:[^\]\s]*\|)?aria-label)/gi

/** By the elements between which a scope within the file begins and ends. */
const asksAround = ({ start, end }: CSSRule & { start?: string | null; end?: string | null }) =>
  `${start} ${end}`.search(TELLS_OF_OTHERS) !== -1

const isScopable = (rule: CSSRule) =>
  rule instanceof CSSStyleRule || (rule instanceof CSSGroupingRule && !asksAround(rule))

const isNamed = (rule: CSSRule) => rule instanceof CSSKeyframesRule || rule instanceof CSSFontFaceRule

/** The page itself is out of reach. What a style sheet says of it is meant for the file, as are its variables. */
const PAGE_ITSELF = /(^|,)\s*(?::root|:host|html|body)\s*(?=,|$)/g

/** Where an attribute may be asked for, and what decides whether it is: names and quotes can hold the same bracket. */
const BRACKETS = /\\.|["[]/gs

/** A whole quote in one match would be more than a regular expression can take, which then silently finds no more. */
function guardAttributes(selector: string): string {
  let isQuoted = false
  return selector.replace(BRACKETS, (found) => {
    if (found === '"') isQuoted = !isQuoted
    return found === '[' && !isQuoted ? STORED_CSS_ISLAND_GUARD + found : found
  })
}

/**
 * A scope binds only what is styled. The rest of a selector may ask for anything on the page, as for what another file
 * shows of the person, and the style may then load from an address that tells it. The site's own parts in the file have
 * attributes that tell as much, such as the name of the organization in which the person works.
 */
const withinFile = (selector: string, file: string): string =>
  guardAttributes(selector).replace(TELLS_OF_OTHERS, `:where(${file} *)`)

function confine(rule: CSSRule, names: OwnNames, file: string): void {
  names.replaceIn(rule)
  if (rule instanceof CSSStyleRule) {
    const confined = withinFile(rule.selectorText.replace(PAGE_ITSELF, '$1:scope'), file)
    // The engine takes no selector of more than 8192 parts, and would silently keep the one that was written.
    rule.selectorText = ':not(*)'
    rule.selectorText = confined
  }
  if (!(rule instanceof CSSStyleRule || rule instanceof CSSGroupingRule)) return
  for (const [index, inner] of [...rule.cssRules].entries().toArray().reverse()) {
    if (isScopable(inner) || isNamed(inner)) confine(inner, names, file)
    // The rest, such as the registration of a property, would hold for the whole page.
    else if (!(inner instanceof CSSNestedDeclarations)) rule.deleteRule(index)
  }
}
