import { element } from './elements'
import type { SkinClasses } from './skins'
import { TAG } from './tags'

/** Signs around a text. Whether they open or close depends only on what stands next to them. */
interface Marker {
  readonly signs: string
  readonly opens: RegExp
  readonly closes: RegExp
  write(content: string, skin: SkinClasses): string
}

const strong = (content: string, skin: SkinClasses) => element('strong', skin.strong, content)
const emphasised = (content: string, skin: SkinClasses) => element('em', skin.em, content)
const both = (content: string, skin: SkinClasses) => strong(emphasised(content, skin), skin)
const deleted = (content: string, skin: SkinClasses) => element('del', skin.del, content)
const marked = (content: string) => element('span', 'orvek-mark', content)

/**
 * In this order, so that three signs are read before two, and two before one. Underscores are letters of names in every script,
 * as in "견적서_2027_최종.pdf".
 */
const MARKERS: readonly Marker[] = [
  { signs: '***', opens: /\*\*\*(?!\s)/g, closes: /(?<!\s)\*\*\*/g, write: both },
  { signs: '**', opens: /\*\*(?!\s)/g, closes: /(?<!\s)\*\*/g, write: strong },
  { signs: '*', opens: /(?<![\w*])\*(?![\s*])/g, closes: /(?<![\s*])\*(?![\w*])/g, write: emphasised },
  { signs: '___', opens: /(?<![\p{L}\p{N}_])___(?![\s_])/gu, closes: /(?<![\s_])___(?![\p{L}\p{N}_])/gu, write: both },
  { signs: '__', opens: /(?<![\p{L}\p{N}_])__(?![\s_])/gu, closes: /(?<![\s_])__(?![\p{L}\p{N}_])/gu, write: strong },
  { signs: '_', opens: /(?<![\p{L}\p{N}_])_(?![\s_])/gu, closes: /(?<![\s_])_(?![\p{L}\p{N}_])/gu, write: emphasised },
  { signs: '~~', opens: /~~(?!\s)/g, closes: /(?<!\s)~~/g, write: deleted },
  { signs: '==', opens: /(?<![\w=])==(?![\s=])/g, closes: /(?<![\s=])==(?![\w=])/g, write: marked },
]

/** Signs inside tags belong to addresses and names. */
const withoutTags = (line: string) =>
  line.includes('<') ? line.replaceAll(TAG, (tag) => '>'.repeat(tag.length)) : line

function applyMarker(line: string, { signs, opens, closes, write }: Marker, skin: SkinClasses): string {
  if (!line.includes(signs)) return line
  const bare = withoutTags(line)
  const parts: string[] = []
  let copied = 0
  let closer = -1
  opens.lastIndex = 0
  for (let opener = opens.exec(bare); opener; opener = opens.exec(bare)) {
    const start = opener.index + signs.length
    if (closer <= start) {
      closes.lastIndex = start + 1
      closer = closes.exec(bare)?.index ?? Number.POSITIVE_INFINITY
    }
    if (closer === Number.POSITIVE_INFINITY) break
    parts.push(line.slice(copied, opener.index), write(line.slice(start, closer), skin))
    copied = closer + signs.length
    opens.lastIndex = copied
  }
  return parts.join('') + line.slice(copied)
}

/** The text with its strong, emphasised, deleted and marked words as HTML. None reaches over the end of a line. */
export const applyEmphasis = (text: string, skin: SkinClasses): string =>
  /[*_~]|==/.test(text)
    ? text
        .split('\n')
        .map((line) => MARKERS.reduce((rest, marker) => applyMarker(rest, marker, skin), line))
        .join('\n')
    : text
