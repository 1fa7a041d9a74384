// A letter, a document and paper draw no artifacts. There they stand in words.
import { replaceWithBlocks } from '@quendal/content-ir/kind-text/block-text'
import { kindTextMarkdown } from '@quendal/content-ir/kind-text/kind-text-markdown'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { isRecord } from '@quendal/kit/unknown-value'
import { fenceLineRoles } from '@quendal/rich-content/code-ranges'
import { scanCodeFences } from '@quendal/rich-content/json-text/extract/fences'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'
import { mentionsKind } from '@quendal/rich-content/kind-json/key-forms'
import { kindOfValue } from '@quendal/rich-content/kind-key'
import { writtenDrawings } from '@quendal/rich-content/written-drawings'
import type { Fields } from '@quendal/rich-content/written-fields'
import { loadWriters } from './loaders'
import { type ArtifactType, artifactDefForKind, resolveArtifactDef } from './types'

type Write<Written> = (written: Written) => string | undefined

/** By the types of artifacts. Each answers nothing for what it can't read. */
export interface ArtifactWriters {
  readonly ofValues: Readonly<Partial<Record<ArtifactType, Write<Fields>>>>
  /** Of artifacts that are no values. */
  readonly ofTexts: Readonly<Partial<Record<ArtifactType, Write<string>>>>
}

function artifactInWords(language: string, body: string, { ofValues, ofTexts }: ArtifactWriters): string | undefined {
  const named = resolveArtifactDef(language)
  if (!/^\s*\{/.test(body)) return nullIfThrown(() => named && ofTexts[named.canvasType]?.(body)) ?? undefined
  const value = parseWrittenJson(body)
  const kind = kindOfValue(value) ?? named?.kinds?.[0]
  if (!isRecord(value)) return undefined
  const type = kind === undefined ? named : artifactDefForKind(kind)
  const written = nullIfThrown(() => type && ofValues[type.canvasType]?.(value))
  return written ?? (kind === undefined ? undefined : kindTextMarkdown(JSON.stringify({ __kind: kind, ...value })))
}

const HEADING = /^ {0,3}(#{1,6})(?=[ \t])/
const LOWEST_HEADING = 6

/** The level of each line that is a heading. Lines of code may begin with the same sign. */
function headingLevels(lines: readonly string[]): readonly (number | undefined)[] {
  const roles = fenceLineRoles(lines.join('\n'))
  return lines.map((line, index) => (roles[index] === 'prose' ? HEADING.exec(line)?.[1]?.length : undefined))
}

/** The text with its highest heading right below one of that level. Without one, it stays as it is. */
export function withHeadingsBelow(markdown: string, level: number): string {
  const lines = markdown.split('\n')
  const levels = headingLevels(lines)
  const highest = Math.min(...levels.filter((one) => one !== undefined))
  const lower = level + 1 - highest
  if (level === 0 || lower <= 0) return markdown
  const written = lines.map((line, index) => {
    const own = levels[index]
    return own === undefined ? line : line.replace(HEADING, '#'.repeat(Math.min(LOWEST_HEADING, own + lower)))
  })
  return written.join('\n')
}

/** Answers the level of the heading that a place of the text stands under; 0 above the first one. Ask in order. */
function headingsAbove(text: string): (place: number) => number {
  const lines = text.split('\n')
  const levels = headingLevels(lines)
  let [line, start, level] = [0, 0, 0]
  return (place) => {
    for (; line < lines.length && start < place; line++) {
      level = levels[line] ?? level
      start += (lines[line]?.length ?? 0) + 1
    }
    return level
  }
}

/** Drawings may stand in a line or a cell, where their words take their place. */
function withDrawingsInWords(text: string, write: Write<string> | undefined): string {
  let written = ''
  let done = 0
  for (const { content, fenceStart, fenceEnd } of writtenDrawings(text)) {
    written += text.slice(done, fenceStart) + (write?.(content) ?? content)
    done = fenceEnd
  }
  return written + text.slice(done)
}

/** One that stands deeper belongs to a list, and stays in it. */
const PLAIN_FENCE = /^ {0,3}[`~]/

/** Writes a text with the artifacts and values in it as markdown that people can read. Code stays code. */
export type ArtifactsInWords = (text: string) => string

/** What copies, saves or prints artifacts needs. */
export async function loadArtifactsInWords(): Promise<ArtifactsInWords> {
  const { ARTIFACT_WRITERS } = await loadWriters()
  return (source) => {
    const text = withDrawingsInWords(source, ARTIFACT_WRITERS.ofTexts.svg)
    const levelAt = headingsAbove(text)
    const blocks = scanCodeFences(text).flatMap(({ language, content, fenceStart: start, fenceEnd: end }) => {
      const isPlain = PLAIN_FENCE.test(text.slice(start, end))
      const markdown = isPlain ? artifactInWords(language, content, ARTIFACT_WRITERS) : undefined
      return markdown === undefined
        ? []
        : [{ start, end, markdown: withHeadingsBelow(markdown.trim(), levelAt(start)) }]
    })
    const written = blocks.length > 0 ? replaceWithBlocks(text, blocks) : text
    return mentionsKind(written) ? kindTextMarkdown(written) : written
  }
}
