import { capitalize } from '../../texts/capitalize'

export interface FieldLabelOptions {
  /** Drops a last word that only names the unit: "created_at" reads "Created". */
  readonly dropUnit?: boolean
  /** Lower-case words; a first word among them is dropped. */
  readonly drop?: ReadonlySet<string>
}

// biome-ignore format: a list of words reads better in rows
const ACRONYMS = new Set([
  'ID', 'URL', 'PDF', 'HTML', 'JSON', 'API', 'AI', 'UI', 'CSV', 'SMS', 'SEO', 'LLM', 'MCP', 'UUID', 'ISO', 'SQL', 'EIN',
  'CRM', 'FAQ', 'KPI', 'USP', 'CTA', 'CMS', 'GSC', 'GA4', 'HR', 'CTR', 'CPC', 'RPC', 'TTS', 'XML', 'OCR', 'HIPAA', 'DM',
])

const UNIT_WORDS = new Set(['at', 'bytes', 'seconds', 'secs', 'ms', 'minutes', 'mins'])

/** A separator, the hump in "userId", or the one in "HTMLParser"; "URLs" has none. */
const WORD_BREAK = /[\s_.-]+|(?<=[a-z\d])(?=[A-Z])|(?<=[A-Z])(?=[A-Z][a-z])(?![A-Z]s(?![a-z]))/

/** A key as a label in title case: "userId" reads "User ID". */
export function humanizeLabel(key: string | null | undefined): string {
  const text = (key ?? '').trim()
  return isWrittenForPeople(text) ? capitalize(text) : labelWords(text).join(' ')
}

/** A key as a label in sentence case: "api_keys_count" reads "API keys count". */
export function fieldLabel(key: string | null | undefined, { dropUnit, drop }: FieldLabelOptions = {}): string {
  const text = (key ?? '').trim()
  if (isWrittenForPeople(text)) return capitalize(text)
  const words = labelWords(text)
  const isAmong = (list: ReadonlySet<string>, word = '') => words.length > 1 && list.has(word.toLowerCase())
  if (dropUnit && isAmong(UNIT_WORDS, words.at(-1))) words.pop()
  if (drop && isAmong(drop, words[0])) words.shift()
  return words.map((word, index) => (index === 0 || isAcronymLike(word) ? word : word.toLowerCase())).join(' ')
}

/** The label that somebody wrote; one made from the key when there is none, or it only repeats the key. */
export function labelOr(label: string | null | undefined, key: string): string {
  const written = label?.trim()
  return written && written !== key.trim() ? written : humanizeLabel(key) || key
}

function isWrittenForPeople(text: string): boolean {
  return !text.includes('_') && /\s/.test(text)
}

function labelWords(key: string): string[] {
  return key.split(WORD_BREAK).filter(Boolean).map(labelWord)
}

function labelWord(word: string): string {
  const capitals = word.toUpperCase()
  if (ACRONYMS.has(capitals)) return capitals
  const stem = capitals.slice(0, -1)
  return capitals.endsWith('S') && ACRONYMS.has(stem) ? `${stem}s` : capitalize(word.toLowerCase())
}

function isAcronymLike(word: string): boolean {
  // Two letters before the "s", or "Is" and "As" would pass for plurals of acronyms.
  return word === word.toUpperCase() || /^[A-Z\d]{2,}s$/.test(word)
}
