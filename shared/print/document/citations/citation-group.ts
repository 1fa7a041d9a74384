// How a text cites. The citation engine is loaded only where these find something.

export interface CiteItem {
  /** The id of the cited reference. */
  readonly key: string
  /** What stands behind the key, such as "p. 33". */
  readonly locator?: string
  readonly suppressAuthor: boolean
}

const WORD = String.raw`[\p{L}\p{M}\p{N}_]`
const KEY_SIGN = String.raw`[\p{L}\p{M}\p{N}_:.#$%&+?<>~/-]`

/** A key among words, which ends before the sentence's own signs. */
export const MENTIONED_KEY = `${WORD}(?:${KEY_SIGN}*${WORD})?`

/** What isn't part of a mail address, or escaped, may stand before an `@`. */
export const MENTION_START = String.raw`(?<![\p{L}\p{M}\p{N}_@.\\\ue014])@`

const ITEM = new RegExp(`^(-?)@(${WORD}${KEY_SIGN}*)\\s*(?:,\\s*(\\S[\\s\\S]*))?$`, 'u')
const OTHER_REFERENCE = /^(?:fig|tbl|sec|eq|lst):/i

/** What a pair of brackets cites; nothing when it holds something else. */
export function parseCitationGroup(text: string): CiteItem[] | undefined {
  const items: CiteItem[] = []
  for (const part of text.split(';')) {
    const [, minus, key, locator] = ITEM.exec(part.trim()) ?? []
    if (key === undefined || OTHER_REFERENCE.test(key)) return undefined
    items.push({ key, ...(locator && { locator: locator.trim() }), suppressAuthor: minus === '-' })
  }
  return items
}

/** A pair of brackets that may cite. */
export const CITATION_GROUP = /(?<!\ue014)\[(-?@[^[\]]*)\]/g

const PREFIXED_MENTION = new RegExp(
  String.raw`${MENTION_START}([a-z][\p{L}\p{M}\p{N}_-]*:(?:[\p{L}\p{M}\p{N}_.-]*${WORD}))`,
  'gu',
)

/** The keys that a text cites, each once: those in brackets first. */
export function scanCitationKeys(text: string): string[] {
  const grouped = [...text.matchAll(CITATION_GROUP)].flatMap(([, group = '']) => parseCitationGroup(group) ?? [])
  const mentioned = [...text.matchAll(PREFIXED_MENTION)].map(([, key = '']) => key)
  return [...new Set([...grouped.map(({ key }) => key), ...mentioned.filter((key) => !OTHER_REFERENCE.test(key))])]
}

const MENTION = new RegExp(`${MENTION_START}(${MENTIONED_KEY})`, 'gu')

/** Which of these references the text names without brackets. */
export function mentionedKeys(text: string, isReference: (key: string) => boolean): string[] {
  const keys = [...text.matchAll(MENTION)].map(([, key = '']) => key)
  return [...new Set(keys)].filter(isReference)
}
