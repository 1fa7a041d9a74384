const CLASS = /\.((?:[\w-]|[^\0-\x7f]|\\[\da-f]{1,6}\s?|\\[^\da-f\n])+)/gi

const unescaped = (name: string) =>
  name.replace(/\\(?:([\da-f]{1,6})\s?|(.))/gi, (_, code: string | undefined, character: string) =>
    code ? String.fromCodePoint(Number.parseInt(code, 16)) : character,
  )

/** The classes that a selector or a whole sheet names. */
export const classesIn = (css: string): string[] => Array.from(css.matchAll(CLASS), ([, name = '']) => unescaped(name))

function* selectorsOf(rules: CSSRuleList): Generator<string> {
  for (const rule of rules) {
    if (rule instanceof CSSStyleRule) yield rule.selectorText
    if ('cssRules' in rule) yield* selectorsOf(rule.cssRules as CSSRuleList)
  }
}

const known = new WeakMap<CSSStyleSheet, ReadonlySet<string>>()

function classesOfSheet(sheet: CSSStyleSheet): ReadonlySet<string> {
  const classes = known.get(sheet) ?? new Set([...selectorsOf(sheet.cssRules)].flatMap(classesIn))
  known.set(sheet, classes)
  return classes
}

/** The classes for which the page has rules itself. */
export function pageClasses(page: Document): Set<string> {
  const classes = new Set<string>()
  for (const sheet of page.styleSheets) {
    const owner = sheet.ownerNode
    // A sheet that was made for one applet may go away with it.
    if (owner instanceof Element && [...owner.attributes].some(({ name }) => name.startsWith('data-orvek-stored-css')))
      continue
    for (const name of classesOfSheet(sheet)) classes.add(name)
  }
  return classes
}
