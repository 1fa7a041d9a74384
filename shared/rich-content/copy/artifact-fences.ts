import { parseJson } from '@quendal/kit/parse-json'
import { isRecord } from '@quendal/kit/unknown-value'
import { ARTIFACT_TYPE_DEFS } from '@quendal/rich-content/artifacts/types/list'
import { isBlankKind, kindShapeFingerprint } from '@quendal/rich-content/blank-kind'
import { beginsFence, splitFencedCode } from '@quendal/rich-content/code-ranges'
import { scanContentSource } from '@quendal/rich-content/scanner'
import { SPECIAL_FENCES } from '@quendal/rich-content/special-fences'
import { isIslandTag, REASONING_TAGS } from '@quendal/rich-content/tag-names'
import { parseXmlTag } from '@quendal/rich-content/xml-tag'

/** What a fence is called whose artifact goes by another name. */
const FENCES = new Map([
  ['mmd', 'mermaid'],
  ...ARTIFACT_TYPE_DEFS.flatMap(({ aliases, standaloneAliases: [name] }) =>
    name === undefined ? [] : aliases.map((alias) => [alias, name] as const),
  ),
])

/** Artifacts of these types hold prose or a plain listing, which is copied without a fence. */
const TEXT_TYPES = new Set([
  'text',
  'document',
  ...ARTIFACT_TYPE_DEFS.flatMap(({ canvasType, isPlainText }) => (isPlainText ? [canvasType] : [])),
])

const OPENER = '<artifact'
const CLOSER = '</artifact>'
const TYPE = /\stype\s*=\s*(?:"([^"]*)"|'([^']*)')/

/** The text with its artifact elements written as the fences or tags that the renderers know. */
export function artifactTagsToFences(text: string): string {
  if (!text.includes(OPENER)) return text
  let written = ''
  let needsLine = false
  for (const { islandType, raw } of scanContentSource(text)) {
    const element = raw.trim()
    const mayBeOne = islandType === 'xml_attr' || islandType === 'xml_container'
    const isArtifact = mayBeOne && element.startsWith(OPENER) && element.endsWith(CLOSER)
    const piece = isArtifact ? withoutElement(element) : raw
    // A fence that shares a line with other words is none.
    const isFence = isArtifact && (piece.startsWith('<') || beginsFence(piece.split('\n', 1)[0] ?? ''))
    const isOnLine = written === '' || written.endsWith('\n') || piece.startsWith('\n') || piece.startsWith('\r')
    written += (needsLine || isFence) && !isOnLine ? `\n${piece}` : piece
    needsLine = isFence
  }
  return written
}

function withoutElement(element: string): string {
  // A value without quotes makes a tag unreadable, but not its type.
  const tag = parseXmlTag(element, 0)
  const opener = tag?.raw ?? element.slice(0, element.indexOf('>') + 1)
  const [, quoted, other = ''] = TYPE.exec(opener) ?? []
  const type = tag ? tag.attributes.find(({ name }) => name === 'type')?.value : (quoted ?? other)
  return rewritten(type ?? '', element.slice(opener.length, -CLOSER.length).replace(/^\n/, '').replace(/\n$/, ''))
}

function rewritten(written: string, body: string): string {
  const text = body.trim()
  const leadingTag = /^<([A-Za-z_]+)/.exec(text)?.[1]?.toLowerCase() ?? ''
  if (text === '' || isIslandTag(leadingTag) || splitFencedCode(text)) return body
  const name = written.trim().toLowerCase()
  const type = FENCES.get(name) ?? name
  if (TEXT_TYPES.has(type)) return body

  const json = /^[[{]/.test(text) ? parseJson(text) : undefined
  if (isRecord(json) && Object.hasOwn(json, '__kind')) {
    isBlankKind('shape', json.__kind, () => kindShapeFingerprint(json))
    return fenced('json', body)
  }
  if (SPECIAL_FENCES.has(type)) return fenced(type, body)
  if (REASONING_TAGS.has(type)) return `<${type}>\n${body}\n</${type}>`
  if (json !== undefined) return fenced('json', body)
  return type === 'code' ? fenced('', body) : body
}

/** The text in a fence that is longer than any run of backticks inside. */
function fenced(language: string, body: string): string {
  const longest = (body.match(/`+/g) ?? []).reduce((length, run) => Math.max(length, run.length), 2)
  const fence = '`'.repeat(longest + 1)
  return `${fence}${language}\n${body}\n${fence}`
}
