/*
 * Puts a note in the place of outermost JSON groups in which some object has a kind that is no
 * valid name. Groups are taken from left to right outside of code ranges, parsed, and searched in
 * depth by `holdsUnreadableKind`. One bad kind is enough to replace the whole group, its readable
 * neighbours included.
 */
import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { findCodeRanges, splitFencedCode } from '@quendal/rich-content/code-ranges'
import { JsonValues } from '@quendal/rich-content/json-text/reader/json-values'
import { isKindValueText, kindCodeRanges } from '@quendal/rich-content/kind-json/kind-signals'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { DEEPEST_LEVEL } from '../readable/readable-markdown'
import { type BlockReplacement, replaceWithBlocks } from './block-text'
import { rangeFinder } from './ranges'

export const UNREADABLE_KIND_NOTE = 'Structured output could not be read'

/** The text with a note in the place of each JSON value whose kind is no name of one. */
export function markUnreadableKinds(text: string): string {
  if (!/"__kind"\s*:/.test(text) || !/[}\]]/.test(text)) return text
  const codeEnd = rangeFinder(kindCodeRanges(text))
  const fences = findCodeRanges(text).filter(({ kind }) => kind === 'fence')
  const json = new JsonValues(text)
  const notes: BlockReplacement[] = []
  const openers = /[{[]/g
  let nextFence = 0
  for (let opener = openers.exec(text); opener; opener = openers.exec(text)) {
    const start = opener.index
    const end = codeEnd(start) === -1 ? json.groupAt(start)?.end : undefined
    if (end === undefined) continue
    // The group is jumped whether or not it gets a note, since the search in depth covers what is
    // nested in it.
    openers.lastIndex = end
    const content = text.slice(start, end)
    if (!content.includes(KIND_KEY) || !holdsUnreadableKind(parseJson(content), 0)) continue

    // Starts only rise, so fences that end before this one are not needed again.
    while ((fences[nextFence]?.end ?? text.length) <= start) nextFence++
    const fence = fences[nextFence]
    const isWholeFence =
      fence !== undefined &&
      fence.start <= start &&
      splitFencedCode(text.slice(fence.start, fence.end))?.body.trim() === content
    // If the value is all that its fence holds, the fence goes too; otherwise the note would be
    // shown as code.
    notes.push({ ...(isWholeFence ? fence : { start, end }), markdown: UNREADABLE_KIND_NOTE })
  }
  return notes.length > 0 ? replaceWithBlocks(text, notes) : text
}

function holdsUnreadableKind(value: unknown, level: number): boolean {
  if (typeof value !== 'object' || value === null || level > DEEPEST_LEVEL) return false
  if (isRecord(value) && Object.hasOwn(value, KIND_KEY)) {
    const kind = value[KIND_KEY]
    // An object under the key is not judged as a name, but the recursion below still looks into
    // it.
    if (!isRecord(kind) && !isKindValueText(kind)) return true
  }
  return Object.values(value).some((member) => holdsUnreadableKind(member, level + 1))
}
