import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { parseSoleFence } from '@quendal/rich-content/fenced-texts'

/** Two texts to compare, as an answer writes them. */
export interface DiffSpec {
  title?: string
  old: string
  new: string
  /** Side by side, not in one list. */
  split: boolean
  /** Whether the answer has decided that. */
  isSplitGiven: boolean
}

const OLD_NAMES = ['old', 'before', 'original', 'left']
const NEW_NAMES = ['new', 'after', 'updated', 'modified', 'right']

const HUNK = /^@@ .* @@/m
const FILE_NAME = /^(?:\+{3}|-{3}) /m
const CHANGED_LINE = /^(?:\+(?!\+\+)|-(?!--))/m

/** Whether the text is a patch, or anything else that holds no two texts: it is then shown as code. */
export function isPatch(text: string): boolean {
  const start = text.trimStart()
  if (start === '') return false
  const looksLikePatch = !/^[{[]/.test(start) && [HUNK, FILE_NAME, CHANGED_LINE].some((pattern) => pattern.test(start))
  return looksLikePatch || !withoutFence(text).startsWith('{')
}

/** The two texts, or a sentence that says what is missing. */
export function parseDiffSpec(text: string): DiffSpec | { error: string } {
  const json = withoutFence(text)
  const value = parseJson(json) ?? parseJson(json.replace(/,(?=\s*[}\]])/g, ''))
  if (value === undefined) return { error: 'Diff needs a JSON object with `old` and `new` strings.' }
  if (!isRecord(value)) return { error: 'Diff needs a JSON object with `old` and `new`.' }
  const [old, now] = [textOf(value, OLD_NAMES), textOf(value, NEW_NAMES)]
  if (old === '' && now === '') return { error: 'Diff needs at least one of `old` / `new`.' }
  const { title, split } = value
  return {
    ...(typeof title === 'string' && { title }),
    old,
    new: now,
    split: split !== false,
    isSplitGiven: typeof split === 'boolean',
  }
}

function withoutFence(text: string): string {
  const fence = parseSoleFence(text)
  return (fence && /^(?:json|diff)?$/i.test(fence.lang) ? fence.body : text).trim()
}

function textOf(value: Readonly<Record<string, unknown>>, names: readonly string[]): string {
  const given = names.map((name) => value[name]).find((text) => text !== undefined && text !== null)
  if (given === undefined) return ''
  return typeof given === 'object' ? JSON.stringify(given, null, 2) : String(given)
}
