import { parseJson } from '@quendal/kit/parse-json'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { endOfString } from '../json-text/quoted-parts'
import { scanJsonValue } from '../json-text/reader/json-values'
import { hasKindKey, isAtKeyOfJson5, isBehindOpener, type KeyForms, PLAIN_KEY, withoutInvisible } from './key-forms'
import { isKindValueText, stripLeadingComments } from './kind-signals'
import { normalizeKindJsonText } from './kind-spans'
import { isKnownAbsentKind } from './known-kinds'

const PLAIN_NAMING = new RegExp(String.raw`${PLAIN_KEY}\s*:\s*(?=")`, 'g')
const LITERAL_NAMING = /(?:(['"])__kind\1|__kind)\s*:\s*(?=['"])/g
const ESCAPED_NAMING = /\\"__kind\\+"\s*:\s*\\+"([\w.:-]+)\\+"/
const PYTHON_NAMING = /'__kind'\s*:\s*(['"])([\w.:-]+)\1/g

/** The first kind that the text names, in JSON or in one of the forms; nothing when that can be no kind's name. */
export function readKindFromText(text: string, forms: KeyForms = {}): string | null {
  const visible = withoutInvisible(text)
  const quoted =
    stringBehind(visible, PLAIN_NAMING) ??
    (forms.json5 || forms.js ? stringBehind(visible, LITERAL_NAMING, isAtKeyOfJson5) : undefined)
  if (quoted !== undefined) {
    const kind = parseJson(quoted)
    return isKindValueText(kind) ? kind : null
  }
  const escaped = forms.escaped ? ESCAPED_NAMING.exec(visible)?.[1] : undefined
  if (escaped !== undefined) return escaped
  if (forms.python) {
    for (const { index, 2: kind } of visible.matchAll(PYTHON_NAMING)) {
      if (kind !== undefined && isBehindOpener(visible, index)) return kind
    }
  }
  if (!forms.smart && !forms.entity && !forms.markdown) return null
  const normalized = normalizeKindJsonText(visible)
  if (normalized === visible) return null
  return readKindFromText(normalized, { ...forms, smart: false, entity: false, markdown: false })
}

/** The string behind the first such key, in double quotes; nothing when it isn't closed yet. */
function stringBehind(
  text: string,
  naming: RegExp,
  position?: (text: string, at: number) => boolean,
): string | undefined {
  for (const { index, 0: key } of text.matchAll(naming)) {
    if (position && !position(text, index)) continue
    const start = index + key.length
    const end = endOfString(text, start)
    return end === -1 ? undefined : `"${text.slice(start + 1, end - 1)}"`
  }
  return undefined
}

/** What a text that may still be arriving is going to be. */
type KindJsonStart = 'kind' | 'not_kind' | 'undecided'

/** The first key decides soon, or never. */
const LONGEST_START = 2000

/** Whether the text is the JSON of a kind, as far as its beginning tells. */
export function classifyKindJsonStart(text: string, forms: KeyForms = {}): KindJsonStart {
  const body = stripLeadingComments(text)
  if (hasKindKey(body, forms)) {
    const kind = readKindFromText(body, forms)
    return kind !== null && isKnownAbsentKind(kind) ? 'not_kind' : 'kind'
  }
  if (!body.trim()) return 'undecided'
  const byEnd = () => (endsInKindKey(body) ? 'undecided' : 'not_kind')
  const byLength = () => (text.length > LONGEST_START ? 'not_kind' : 'undecided')
  const start = /^(?:\[\s*)?(?:(?:\{\s*)?$|\{\s*")/.exec(body)?.[0]
  if (start === undefined) return byEnd()
  const keyEnd = start.endsWith('"') ? endOfString(body, start.length - 1) : -1
  if (keyEnd === -1) return byLength()

  const written = body.slice(start.length - 1, keyEnd)
  const key = withoutInvisible(String(parseJson(written) ?? written.slice(1, -1)))
  const isOtherValue = /^\s*:\s*[{[\d\-tf]/.test(body.slice(keyEnd))
  return key === KIND_KEY && !isOtherValue ? 'kind' : byEnd()
}

/** Whether the text ends in a key that is or may become `__kind`, where an object expects one. */
function endsInKindKey(text: string): boolean {
  const trimmed = text.trimEnd()
  const [ending = ''] = /"__k(?:i(?:n(?:d"?)?)?)?$/.exec(trimmed) ?? []
  if (!ending || (trimmed.length < text.length && !ending.endsWith('d"'))) return false
  const at = trimmed.length - ending.length
  const open: string[] = []
  for (let place = 0; place < at; place++) {
    const char = trimmed.charAt(place)
    if (char === '{' || char === '[') open.push(char)
    else if (char === '}' || char === ']') open.pop()
    else if (char === '"') {
      const end = endOfString(trimmed, place)
      if (end === -1 || end > at) return false
      place = end - 1
    }
  }
  return open.at(-1) === '{' && isBehindOpener(trimmed, at)
}

const UNESCAPED_KEY = /"(?<!\\")__kind"\s*:/

/** Where ordinary text begins in the middle of a kind's JSON that the text starts with; nothing when none does. */
export function kindJsonProseCut(text: string): number | null {
  const key = UNESCAPED_KEY.exec(text)
  if (!key) return null
  const scan = scanJsonValue(text)
  return scan.status === 'broken' && scan.prose && scan.cut > key.index ? scan.cut : null
}
