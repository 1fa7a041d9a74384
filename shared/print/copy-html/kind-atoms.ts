// Values that a text holds as JSON or in tags of their own are no markdown. They are cut out before it is read, and put back
// into what is made of it.
import { escapeHtml } from '@quendal/kit/escape-html'
import { parseJson } from '@quendal/kit/parse-json'
import { type SourceIsland, scanContentSource, sourceIslands } from '@quendal/rich-content/scanner'

/** How values of one kind look in a copy. */
export interface HtmlProjector {
  readonly kindKey: string
  toHtml(value: unknown, escapeText: typeof escapeHtml): string
  toPlainText(value: unknown): string
}

export interface KindAtom {
  readonly kindKey: string
  /** As it is written in the text. */
  readonly raw: string
  /** Among words. */
  readonly inline: boolean
  readonly value: unknown
  readonly projector?: HtmlProjector
}

type Projectors = ReadonlyMap<string, HtmlProjector>

const TAGGED = ['xml_region', 'xml_attr', 'xml_container']
const PLACEHOLDER = /\ue102(\d+)\ue103/g

function kindOf({ islandType, complete, meta, inline }: SourceIsland, projectors: Projectors): string | undefined {
  const { kind, tag } = meta as { kind?: unknown; tag?: unknown }
  if (!complete) return undefined
  const isValue = islandType === (inline ? 'kind_json' : 'json') && typeof kind === 'string'
  const isTagged = !inline && TAGGED.includes(islandType) && typeof tag === 'string' && projectors.has(tag)
  const key = isValue ? kind : isTagged ? tag : undefined
  return key?.startsWith('directive_v') ? undefined : key
}

export function extractKindAtoms(written: string, projectors: Projectors): { text: string; atoms: KindAtom[] } {
  const text = written.replaceAll(/[\ue102\ue103]/g, '')
  const atoms: KindAtom[] = []
  const parts: string[] = []
  let copied = 0
  const islands = sourceIslands(scanContentSource(text)).sort((one, other) => one.start - other.start)
  for (const island of islands) {
    const kindKey = kindOf(island, projectors)
    if (kindKey === undefined || island.start < copied) continue
    const raw = text.slice(island.start, island.end).trimEnd()
    const projector = projectors.get(kindKey)
    const value = raw.trimStart().startsWith('{') ? parseJson(raw) : raw
    const index = atoms.push({ kindKey, raw, inline: island.inline, value, ...(projector && { projector }) }) - 1
    parts.push(text.slice(copied, island.start), `\ue102${index}\ue103`)
    copied = island.start + raw.length
  }
  return { text: parts.join('') + text.slice(copied), atoms }
}

function atomHtml({ kindKey, raw, inline, value, projector }: KindAtom): string {
  if (projector) return projector.toHtml(value, escapeHtml)
  const label = `data-label="${escapeHtml(kindKey)}"`
  if (inline) return `<code class="doc-kind-source" ${label}>${escapeHtml(raw)}</code>`
  return `<pre class="doc-code doc-kind-source" ${label}><code>${escapeHtml(raw)}</code></pre>`
}

const PARAGRAPH = /<p dir="auto">\s*(\ue102\d+\ue103)\s*<\/p>/g
const TAG_OR_PLACEHOLDER = /<[^<>]*>|\ue102\d+\ue103/g

/** The HTML with the values in their places. In an attribute, such as a picture's description, stands their source. */
export function substituteAtoms(html: string, atoms: readonly KindAtom[]): string {
  const put = (text: string, write: (atom: KindAtom) => string) =>
    text.replace(PLACEHOLDER, (_, index: string) => {
      const atom = atoms[Number(index)]
      return atom ? write(atom) : ''
    })
  return html
    .replace(PARAGRAPH, '$1')
    .replace(TAG_OR_PLACEHOLDER, (part) =>
      part.startsWith('<') ? put(part, ({ raw }) => escapeHtml(raw)) : put(part, atomHtml),
    )
}

export const substituteAtomTexts = (text: string, atoms: readonly KindAtom[]): string =>
  text.replace(PLACEHOLDER, (_, index: string) => {
    const atom = atoms[Number(index)]
    return atom?.projector?.toPlainText(atom.value) ?? atom?.raw ?? ''
  })
