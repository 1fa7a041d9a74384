// A value names its kind under `__kind`. Models write that key in many ways: escaped into a string, with typographic
// quotes, as a Python dictionary, with entities, with characters inside that nobody sees. All of them are known here.

/** Each allows one more way of writing the key than plain JSON. Only `true` counts. */
export interface KeyForms {
  /** Bare or in single quotes. */
  readonly json5?: boolean | undefined
  /** With backslashes before its underscores. */
  readonly markdown?: boolean | undefined
  /** In a text that holds JSON as a string. */
  readonly escaped?: boolean | undefined
  readonly python?: boolean | undefined
  /** In typographic quotes. */
  readonly smart?: boolean | undefined
  readonly entity?: boolean | undefined
  /** Bare, as in an object literal. */
  readonly js?: boolean | undefined
}

export const INVISIBLE = String.raw`[\u200B-\u200D\u2060\uFEFF\u00AD]`
export const TYPOGRAPHIC_DOUBLE = '“”„‟″'
export const TYPOGRAPHIC_SINGLE = '‘’‚‛′'
const TYPOGRAPHIC = `[${TYPOGRAPHIC_DOUBLE}${TYPOGRAPHIC_SINGLE}]`
const QUOTE_ENTITY = '&(?:[qQ][uU][oO][tT]|[aA][pP][oO][sS]|#0*3[49]|#[xX]0*2[27]);'

/** An object, a list, a number or a boolean names no kind. The blanks stay in the look-ahead, or one would be given back. */
const NAMES_NO_OTHER = String.raw`\s*:(?!\s*[{[\d\-tf])`
const NAMES_A_TEXT = String.raw`\s*:\s*['"]`

/** The key in JSON, where each character may be an escape. The look-behind stands after the quote, since it is slow. */
export const PLAIN_KEY = String.raw`"(?<!\\")(?:_|\\u005[fF]){2}(?:k|\\u006[bB])(?:i|\\u0069)(?:n|\\u006[eE])(?:d|\\u0064)"`

interface WrittenForm {
  readonly key: RegExp
  /** What has to stand before the key. Checked by hand, since no pattern reads backwards in good time. */
  readonly position?: (text: string, at: number) => boolean
}

const FORMS: readonly (readonly [keyof KeyForms | 'plain', WrittenForm])[] = [
  ['plain', { key: new RegExp(PLAIN_KEY + NAMES_NO_OTHER, 'g') }],
  ['json5', { key: new RegExp(`(?:'__kind'|__kind)${NAMES_NO_OTHER}`, 'g'), position: isAtKeyOfJson5 }],
  ['markdown', { key: new RegExp(String.raw`"(?<!\\")(?:\\_\\?_|_\\_)kind"${NAMES_NO_OTHER}`, 'g') }],
  ['escaped', { key: new RegExp(String.raw`\\"__kind\\+"${NAMES_NO_OTHER}`, 'g') }],
  ['python', { key: new RegExp(`'__kind'${NAMES_A_TEXT}`, 'g'), position: isBehindOpener }],
  ['smart', { key: new RegExp(`${TYPOGRAPHIC}__kind(?:${TYPOGRAPHIC}|["'])${NAMES_NO_OTHER}`, 'g') }],
  ['entity', { key: new RegExp(`${QUOTE_ENTITY}__kind${QUOTE_ENTITY}${NAMES_NO_OTHER}`, 'g') }],
  ['js', { key: new RegExp(`__kind${NAMES_A_TEXT}`, 'g'), position: isBehindOpener }],
]

const ALL_INVISIBLE = new RegExp(INVISIBLE, 'g')
const ANY_INVISIBLE = new RegExp(INVISIBLE)

export const withoutInvisible = (text: string): string =>
  ANY_INVISIBLE.test(text) ? text.replace(ALL_INVISIBLE, '') : text

/** The cheapest test: without it, a text names no kind in any form but that of JSON escapes. */
export const mentionsKind = (text: string): boolean =>
  text.includes('kind') || (text.includes('_') && ANY_INVISIBLE.test(text))

/** Whether the text has a key that names a kind, in JSON or in one of the forms. */
export function hasKindKey(text: string, forms: KeyForms = {}): boolean {
  if (!mentionsKind(text) && !text.includes(String.raw`\u00`)) return false
  const visible = withoutInvisible(text)
  const isThere = FORMS.some(([name, form]) => (name === 'plain' || forms[name] === true) && holds(visible, form))
  const takesAny = forms.escaped === true && forms.python === true && forms.smart === true && forms.markdown === true
  return isThere || (takesAny && mentionsKind(text) && findAnyFormKey(text, 0) !== undefined)
}

function holds(text: string, { key, position }: WrittenForm): boolean {
  key.lastIndex = 0
  for (let found = key.exec(text); found; found = key.exec(text)) {
    if (!position || position(text, found.index)) {
      key.lastIndex = 0
      return true
    }
  }
  return false
}

export const mentionsKindKey = (text: string): boolean => hasKindKey(text, { markdown: true })

const ANY_FORM: KeyForms = { markdown: true, escaped: true, python: true, smart: true, entity: true, js: true }

export const mentionsKindKeyInAnyForm = (text: string): boolean => hasKindKey(text, ANY_FORM)

/** Whether an object or its last member begins right before the offset. */
export function isBehindOpener(text: string, at: number): boolean {
  const before = text[solidBefore(text, at)]
  return before === '{' || before === ','
}

/** As above, or the key begins the text or a line. */
export function isAtKeyOfJson5(text: string, at: number): boolean {
  const solid = solidBefore(text, at)
  return solid === -1 || isBehindOpener(text, at) || text.slice(solid + 1, at).includes('\n')
}

/** The last place before the offset that is no white space; -1 when there is none. */
function solidBefore(text: string, at: number): number {
  let solid = at - 1
  while (solid >= 0 && /\s/.test(text.charAt(solid))) solid--
  return solid
}

export interface AnyFormKey {
  readonly start: number
  /** Right behind its closing quote. */
  readonly end: number
  readonly quotes: 'double' | 'single' | 'typographic' | 'entity' | 'none'
  /** How many backslashes stand before its opening quote. */
  readonly backslashes: number
  /** What stands between the quotes. */
  readonly core: string
}

const UNDERSCORE = String.raw`(?:\\*_|\\u005[fF]|&#0*95;|&#[xX]0*5[fF];|&lowbar;|&UnderBar;)`
const BEFORE_KIND = `${INVISIBLE}*${UNDERSCORE}${INVISIBLE}*${UNDERSCORE}${INVISIBLE}*`
const KIND = [...'kind'].join(`${INVISIBLE}*`)

/** Read from the word "kind" on, backwards and forwards, so no stretch is read for two of them. */
const anyForm = (opening: string, closing: string, value: string) =>
  new RegExp(`(?<=(${opening})(${BEFORE_KIND}))${KIND}${INVISIBLE}*(${closing})(?=${value})`, 'y')

const ANY_FORMS: readonly (readonly [AnyFormKey['quotes'], RegExp])[] = [
  ['double', anyForm(String.raw`\\*"`, String.raw`\\*"`, NAMES_NO_OTHER)],
  ['single', anyForm("'", "'", NAMES_A_TEXT)],
  ['typographic', anyForm(TYPOGRAPHIC, `${TYPOGRAPHIC}|["']`, NAMES_NO_OTHER)],
  ['entity', anyForm(QUOTE_ENTITY, QUOTE_ENTITY, NAMES_NO_OTHER)],
  ['none', anyForm(String.raw`(?<!${INVISIBLE}|\\)`, '', NAMES_A_TEXT)],
]

const KIND_WORD = new RegExp(KIND, 'g')

/** The first key in whatever form, for which the word "kind" stands at or after the offset. */
export function findAnyFormKey(text: string, from: number): AnyFormKey | undefined {
  KIND_WORD.lastIndex = from
  for (let hit = KIND_WORD.exec(text); hit; hit = KIND_WORD.exec(text)) {
    const key = keyAround(text, hit.index)
    if (key) return key
  }
  return undefined
}

function keyAround(text: string, hit: number): AnyFormKey | undefined {
  for (const [quotes, form] of ANY_FORMS) {
    form.lastIndex = hit
    const found = form.exec(text)
    if (!found) continue
    const [, opening = '', before = ''] = found
    const start = hit - before.length - opening.length
    if ((quotes === 'single' || quotes === 'none') && !isBehindOpener(text, start)) continue
    const core = text.slice(hit - before.length, form.lastIndex - (found[3] ?? '').length)
    return { start, end: form.lastIndex, quotes, backslashes: opening.length - 1, core }
  }
  return undefined
}
