/*
 * Rewrites a text in stages, each working on the string that the last one returned: front matter,
 * unreadable kinds, a text that is one value, JSON fences, values in prose, comments, and an
 * unfinished end. `spliceKinds` does the shared work of finding whole and broken kinds and putting
 * blocks in their place, and its `mapGap` decides what becomes of the text between them. Its
 * `undefined` means that nothing was found, which lets callers leave their part untouched. The
 * order matters, because the search in prose passes over code and comments, which have stages of
 * their own.
 */
import { parseJson } from '@quendal/kit/parse-json'
import { findCodeRanges, splitFencedCode } from '@quendal/rich-content/code-ranges'
import { quoteMarkersOf } from '@quendal/rich-content/code-ranges/containers'
import { hasKindKey } from '@quendal/rich-content/kind-json/key-forms'
import {
  frontMatterEnd,
  isJsonFence,
  kindCodeRanges,
  startsJson,
  valueHasLiveKind,
} from '@quendal/rich-content/kind-json/kind-signals'
import { normalizeKindJsonText } from '@quendal/rich-content/kind-json/kind-spans'
import { objectLiteralToJson } from '@quendal/rich-content/kind-json/object-texts'
import { readKindFromText } from '@quendal/rich-content/kind-json/read-kind'
import { Brackets } from '@quendal/rich-content/scanner/brackets'
import { valueMarkdown } from '../readable/kind-value-markdown'
import { kindLabel } from '../readable/titles'
import { type BlockReplacement, replaceWithBlocks } from './block-text'
import { findBrokenKindJson, findKindJsonValues } from './find-kinds'
import { rangeFinder } from './ranges'
import { markUnreadableKinds } from './unreadable-kinds'

/**
 * A kind of `checklist_item` gives "Checklist Item did not finish"; without a readable kind the
 * note says "Result".
 */
const unfinishedNote = (kind: string | null): string => `${kind ? kindLabel(kind) : 'Result'} did not finish`

/** The text with all values of kinds in it as readable markdown, whole, broken and unfinished ones. */
export function kindTextMarkdown(text: string): string {
  const normalized = normalizeKindJsonText(text)
  if (!hasKindKey(normalized)) return normalized
  const marked = markUnreadableKinds(convertFrontMatter(normalized))
  const value = startsJson(marked) ? parseJson(marked.trim()) : undefined
  if (valueHasLiveKind(value)) return valueMarkdown(value)

  // Fences come before prose, where the search would skip them as literal contexts.
  const withoutFences = /[`~]/.test(marked) ? convertFences(marked) : marked
  if (!hasKindKey(withoutFences)) return withoutFences
  const withoutValues = spliceKinds(withoutFences, { excludeLiteralContexts: true }) ?? withoutFences
  return convertUnfinished(withoutValues.includes('<!--') ? convertComments(withoutValues) : withoutValues)
}

/** The text with its kinds as blocks; nothing when it has none. */
function spliceKinds(
  text: string,
  {
    excludeLiteralContexts = false,
    mapGap,
  }: { readonly excludeLiteralContexts?: boolean; readonly mapGap?: (gap: string) => string },
): string | undefined {
  // Without a closing bracket no value can be whole, so only the search for broken ones runs.
  const values = /[}\]]/.test(text) ? findKindJsonValues(text, { excludeLiteralContexts }) : []
  const blocks: BlockReplacement[] = [
    ...values.map(({ start, end, value }) => ({ start, end, markdown: valueMarkdown(value) })),
    ...findBrokenKindJson(text, { excludeLiteralContexts }).map(({ start, end, content }) => ({
      start,
      end,
      markdown: brokenMarkdown(content),
    })),
  ]
  return blocks.length > 0 ? replaceWithBlocks(text, blocks, mapGap) : undefined
}

/** Values that are whole but for a comma too many are shown, since nothing of them is missing. */
function brokenMarkdown(content: string): string {
  const value = parseJson(objectLiteralToJson(content) ?? '')
  // A value that lacks more than a repair can mend shows only the note, with the kind read from
  // its raw text.
  return valueHasLiveKind(value) ? valueMarkdown(value) : unfinishedNote(readKindFromText(content))
}

/** Whether the text between two values holds nothing but commas, brackets and white space. */
const isOnlyJoint = (gap: string) => !/[^\s,[\]{}]/.test(gap)

function convertFrontMatter(text: string): string {
  const end = frontMatterEnd(text)
  if (end === 0) return text
  // The inner text lies between the first line break and the last one before the end. `Math.max`
  // matters when there is none, since `slice` would count -1 from the back. The carriage return of
  // a CRLF line is cut off as well.
  const inner = text.slice(text.indexOf('\n') + 1, Math.max(text.lastIndexOf('\n', end - 1), 0)).replace(/\r$/, '')
  if (!hasKindKey(inner)) return text
  const markdown = spliceKinds(inner, { mapGap: (gap) => (isOnlyJoint(gap) ? '' : gap.trim()) })
  // The whole front matter is replaced, its marker lines included, so no empty frame stays behind.
  return markdown === undefined ? text : replaceWithBlocks(text, [{ start: 0, end, markdown }])
}

function convertFences(text: string): string {
  const blocks = findCodeRanges(text).flatMap(({ kind, start, end }): BlockReplacement[] => {
    const raw = text.slice(start, end)
    // Only fences that count as JSON are converted; a kind in a `js` fence stays as code.
    const isToConvert = kind === 'fence' && hasKindKey(raw) && isJsonFence(text, start, end)
    const markdown = isToConvert ? fenceMarkdown(raw) : undefined
    return markdown === undefined ? [] : [{ start, end, markdown }]
  })
  return replaceWithBlocks(text, blocks)
}

/** The kinds of a JSON fence as blocks, and what else it holds in fences like it. */
function fenceMarkdown(raw: string): string | undefined {
  const code = splitFencedCode(raw)
  if (!code) return undefined
  const [firstLine = ''] = raw.split('\n', 1)
  // A fence in a block quote has its markers on each line. They are taken from the first line here
  // and put back at the end.
  const quotes = firstLine.slice(0, quoteMarkersOf(firstLine).length)
  const opener = firstLine.slice(quotes.length).trim()
  const closer = code.opener.char.repeat(code.opener.ticks)
  const value = parseJson(code.body)
  const markdown = valueHasLiveKind(value)
    ? valueMarkdown(value)
    : spliceKinds(code.body, {
        // Other content keeps a fence of its own: `more` behind a kind returns between the same
        // opener and a rebuilt closer, while a lone comma vanishes.
        mapGap: (gap) => (isOnlyJoint(gap) ? '' : `${opener}\n${gap.trim()}\n${closer}`),
      })
  return quotes && markdown !== undefined
    ? markdown
        .split('\n')
        .map((line) => (line ? quotes + line : quotes.trimEnd()))
        .join('\n')
    : markdown
}

function convertComments(text: string): string {
  const codeEnd = rangeFinder(kindCodeRanges(text))
  const blocks: BlockReplacement[] = []
  for (let start = text.indexOf('<!--'); start !== -1; ) {
    const closer = text.indexOf('-->', start + 4)
    // A comment that is not closed reaches to the text's end, and the `Math.min` below keeps its
    // end from passing it.
    const innerEnd = closer === -1 ? text.length : closer
    const inner = text.slice(start + 4, innerEnd)
    const end = Math.min(innerEnd + 3, text.length)
    const isShown = codeEnd(start) !== -1
    const markdown =
      !isShown && hasKindKey(inner)
        ? spliceKinds(inner, { mapGap: (gap) => (gap.trim() ? `<!-- ${gap.trim()} -->` : '') })
        : undefined
    if (markdown !== undefined) blocks.push({ start, end, markdown })
    // A comment sign in code opens no comment, so the search goes on right behind it and not
    // behind a closer that may lie outside the code.
    start = text.indexOf('<!--', isShown ? start + 4 : end)
  }
  return replaceWithBlocks(text, blocks)
}

/** A text may end inside a kind whose key no finder knows, since it is written with escapes. */
function convertUnfinished(text: string): string {
  // Plain keys were handled by the earlier stages; what is left to find here is a key written with
  // escapes.
  if (!hasKindKey(text) || /"(?<!\\")__kind"\s*:/.test(text)) return text
  const codeEnd = rangeFinder(kindCodeRanges(text))
  const brackets = new Brackets(text, [0])
  const openers = /[{[]/g
  for (let opener = openers.exec(text); opener; opener = openers.exec(text)) {
    const start = opener.index
    // Each lookup gives -1 when it finds nothing, so the larger one is the end of the code or of
    // the closed group, and both are jumped.
    const end = Math.max(codeEnd(start), brackets.endOf(start))
    if (end !== -1) {
      openers.lastIndex = end
      continue
    }
    const rest = text.slice(start)
    // An open bracket in prose, as in `[see`, does not look like JSON and is passed over.
    if (!/^[{[]\s*["{[]/.test(rest) || !hasKindKey(rest)) continue
    const before = text.slice(0, start).trimEnd()
    // Everything from the opener on gives way to the note. The blank line is added only if text
    // stands before it.
    return `${before}${before && '\n\n'}${unfinishedNote(readKindFromText(rest))}`
  }
  return text
}
