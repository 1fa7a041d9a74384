import { parseJson } from '@quendal/kit/parse-json'
import { isPlainRecord } from '@quendal/kit/unknown-value'
import type { Flattening, ResultOptions } from './run-outcome'

/** Jobs with these output kinds answer in words. */
export const PROSE_OUTPUT_KINDS: ReadonlySet<string> = new Set(['text', 'markdown'])

/** With so many characters of prose around the data, it was right to ask for text. */
const ENOUGH_PROSE = 40

export const FLATTENING_REMEDY =
  'Remedy: do NOT run a shaped job headless-for-text. Give the run a requestId and let the ONE pipeline render it — ' +
  'open the conversation in the agent run window (`useOpenAgentRunWindow` with `mandateKey`, so the person can keep ' +
  'talking) or float it with `useOpenLiveRunWindow`; read the fields you need from the extracted object ' +
  '(`expect: "json"` / `selectFirstExtractedObject`), never from the answer string; and if the page must receive one ' +
  'field, declare a surface write target and let the kind component apply it. See features/content-ir/FEATURE.md § No ' +
  'bespoke stream renderers.'

export const isStructuredOutputKind = (kind: unknown): kind is string =>
  typeof kind === 'string' && kind.trim() !== '' && !PROSE_OUTPUT_KINDS.has(kind.trim())

export function harvestedKindOf(value: unknown): string | null {
  const kind = isPlainRecord(value) ? value.__kind : null
  return typeof kind === 'string' && kind.trim() !== '' ? kind : null
}

const OPENING = /<([a-z][\w-]*)/gi
const CLOSING = /<\/([a-z][\w-]*)\s*>/gi

/** Puts a space in place of each element. The places of all closing tags are looked up once. */
function withoutElements(text: string): string {
  const closings = new Map<string, { readonly start: number; readonly end: number }[]>()
  for (const closing of text.matchAll(CLOSING)) {
    const [tag, name = ''] = closing
    const known = closings.get(name) ?? []
    closings.set(name, known)
    known.push({ start: closing.index, end: closing.index + tag.length })
  }
  // The next one is taken from the end.
  for (const known of closings.values()) known.reverse()

  const kept: string[] = []
  let copied = 0
  let tagEnd = -1
  for (const opening of text.matchAll(OPENING)) {
    const { index } = opening
    if (index < copied) continue
    if (tagEnd < index) tagEnd = text.indexOf('>', index)
    if (tagEnd === -1) break
    const ahead = closings.get(opening[1] ?? '') ?? []
    while ((ahead.at(-1)?.start ?? tagEnd) < tagEnd) ahead.pop()
    const closing = ahead.at(-1)
    if (!closing) continue
    kept.push(text.slice(copied, index))
    copied = closing.end
  }
  return [...kept, text.slice(copied)].join(' ')
}

/** What an answer says beside its JSON, its code and its elements. */
export function proseOutsideEmbeddedShapes(text: string): string {
  if (/^\s*[{[]/.test(text) && parseJson(text) !== undefined) return ''
  return withoutElements(text.replace(/```.*?(?:```|$)/gs, ' '))
    .replace(/\s{2,}|[^\S ]/g, ' ')
    .trim()
}

interface DeclaredShape {
  readonly expect: ResultOptions['format']
  readonly mandateKey: string | null
  readonly outputKind: unknown
  readonly surfaceKey: string
}

/** Warns when text was asked of a job that declares a structured answer. */
export function judgeDeclaredFlattening(job: DeclaredShape): Flattening | null {
  const { expect, mandateKey, outputKind: kind, surfaceKey } = job
  if (expect !== 'text' || !mandateKey || !isStructuredOutputKind(kind)) return null
  const message =
    `[flattening] "${surfaceKey}" ran mandate "${mandateKey}" with expect:"text", but that job declares output_kind ` +
    `"${kind}" — a registered shape with its own component. The structured answer is being flattened into a string ` +
    `and rendered by hand. ${FLATTENING_REMEDY}`
  return { signal: 'declared', kind, message }
}

interface HarvestedShape {
  readonly expect: ResultOptions['format']
  readonly harvested: unknown
  readonly agentRef: string
  readonly surfaceKey: string
  readonly answerText: unknown
}

/** Warns when the answer turned out to be structured data, with hardly a word around it. */
export function judgeHarvestedFlattening(answer: HarvestedShape): Flattening | null {
  const { expect, harvested, agentRef, surfaceKey, answerText } = answer
  const kind = harvestedKindOf(harvested)
  if (expect !== 'text' || kind === null) return null
  if (typeof answerText === 'string' && proseOutsideEmbeddedShapes(answerText).length >= ENOUGH_PROSE) return null
  const message =
    `[flattening] "${surfaceKey}" asked ${agentRef} for text, and the answer is a "${kind}" shape. Resolving it as a ` +
    `string discards the kind component, its parts and its actions. ${FLATTENING_REMEDY}`
  return { signal: 'harvested', kind, message }
}
