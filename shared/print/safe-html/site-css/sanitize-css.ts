import { SITE_PREFIX } from '../site-schema'
import { outerText, type Rule, rulesOf, withoutComments } from './css-text'
import { type FontContext, LONGEST_STYLE, sanitizeDeclarations, sanitizeFontFace } from './declarations'
import { confineSelectors, LONGEST_PRELUDE } from './selectors'

/** The element that holds a site's HTML. */
export const SITE_SCOPE = '[data-orvek-site-html]'

export type CssNotice = (code: 'css-too-large') => void

/**
 * The scope is written in front of selectors as it is. With a comma in it, `a, b` before `p` would
 * give `a, b p`, which reaches every `a` of the page.
 */
const SCOPE = /^[\w[\]="\-.#:]+$/
const MOST_GROUPS = 3
const GROUP = /^@(?:media|supports|container|layer)(?![\w-])[\w\s\-:().,/%=>*+"']*$/i
const KEYFRAMES = /^@(-webkit-)?keyframes\s+([\w-]+)$/i
const FRAME = /^\s*(?:from|to|\d*\.?\d+%)(?:\s*,\s*(?:from|to|\d*\.?\d+%))*\s*$/i

interface Confining {
  readonly scope: string
  readonly fonts: FontContext
}

/**
 * The name gets the same prefix that the `animation` properties get, so `in` is still found as
 * `site-in`. Frames with other selectors, inner rules or no kept declaration are left out, but the
 * block itself is written even when it is empty.
 */
function keyframes([, vendor = '', name]: readonly string[], body: string, { fonts }: Confining): string {
  const frames = rulesOf(body).map((frame) => {
    const declarations = FRAME.test(frame.prelude) && !holdsRules(frame) && sanitizeDeclarations(frame.body, fonts)
    return declarations ? `${frame.prelude} { ${declarations}; }\n` : ''
  })
  return `@${vendor.toLowerCase()}keyframes ${SITE_PREFIX}${name} {\n${frames.join('')}}\n`
}

/**
 * `rulesOf` leaves inner rules in the body as text, so a brace there is the sign of them. A brace
 * in a quoted text counts too.
 */
const holdsRules = ({ body }: Rule) => /[{}]/.test(body)

function confineRule(rule: Rule, groups: number, confining: Confining): string {
  const { prelude, body } = rule
  const { scope, fonts } = confining
  if (!prelude.startsWith('@')) {
    if (holdsRules(rule)) return ''
    const selectors = confineSelectors(prelude, scope)
    const declarations = selectors && sanitizeDeclarations(body, fonts)
    return declarations ? `${selectors} { ${declarations}; }\n` : ''
  }
  if (prelude.length > LONGEST_PRELUDE) return ''
  if (GROUP.test(prelude) && outerText(prelude) !== undefined) {
    // `false` beyond the deepest level and an empty text both drop the group.
    const inner = groups < MOST_GROUPS && confineRules(body, groups + 1, confining)
    return inner ? `${prelude.replaceAll(/\s+/g, ' ')} {\n${inner}}\n` : ''
  }
  const animation = KEYFRAMES.exec(prelude)
  if (animation) return keyframes(animation, body, confining)
  const font = /^@font-face$/i.test(prelude) && !holdsRules(rule) && sanitizeFontFace(body, fonts)
  return font ? `@font-face { ${font}; }\n` : ''
}

const confineRules = (text: string, groups: number, confining: Confining): string =>
  rulesOf(text)
    .map((rule) => confineRule(rule, groups, confining))
    .join('')

/** The fonts that a style text brings along, in lower case. */
export function fontFamiliesOf(text: string): Set<string> {
  const families = new Set<string>()
  if (text.length <= LONGEST_STYLE) {
    confineRules(withoutComments(text), 0, { scope: SITE_SCOPE, fonts: { families, renaming: false } })
  }
  return families
}

/** The style text, so that it reaches only the scope's element and what it holds, and can neither run nor cover anything. */
export function sanitizeCss(
  text: string,
  scope: string = SITE_SCOPE,
  families: ReadonlySet<string> = fontFamiliesOf(text),
  onNotice?: CssNotice,
): string {
  if (!SCOPE.test(scope)) throw new Error(`sanitizeCss: invalid scope ${JSON.stringify(scope)}`)
  if (text.length > LONGEST_STYLE) {
    onNotice?.('css-too-large')
    return ''
  }
  const fonts = { families: new Set(families), renaming: true }
  const confined = confineRules(withoutComments(text), 0, { scope, fonts })
  // In a `style` element it could end the element.
  return confined.includes('<') ? '' : confined
}
