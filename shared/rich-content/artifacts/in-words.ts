// A letter, a document and paper draw no artifacts. There they stand in words.
import { replaceWithBlocks } from '@quendal/content-ir/kind-text/block-text'
import { kindTextMarkdown } from '@quendal/content-ir/kind-text/kind-text-markdown'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { ownValue } from '@quendal/kit/own-key'
import { isRecord } from '@quendal/kit/unknown-value'
import { fenceLineRoles } from '@quendal/rich-content/code-ranges'
import { scanCodeFences } from '@quendal/rich-content/json-text/extract/fences'
import { parseWrittenJson } from '@quendal/rich-content/json-text/written-json'
import { mentionsKind } from '@quendal/rich-content/kind-json/key-forms'
import { kindOfValue } from '@quendal/rich-content/kind-key'
import { loadWriters } from './loaders'
import { artifactDefForKind, resolveArtifactDef } from './types'

/** Their texts are markdown, in which each line stands for itself. */
const WRITTEN_AS_MARKDOWN = ['tasks', 'questionnaire', 'transcript']
const withLineBreaks = (text: string) => text.replaceAll(/(?<=\S)\n(?=\S)/g, '  \n')

/** By the type of the artifact. Each answers nothing for a value that it can't read. */
export type ArtifactWriters = Readonly<Record<string, (value: Readonly<Record<string, unknown>>) => string | undefined>>

let writers: ArtifactWriters = {}

/**
 * Whatever copies, saves or prints artifacts waits for this once. Those that have no writer of their own have the form that
 * values of any kind have.
 */
export async function loadArtifactWriters(): Promise<void> {
  writers = (await loadWriters()).ARTIFACT_WRITERS
}

function artifactInWords(language: string, body: string): string | undefined {
  const named = resolveArtifactDef(language)
  if (!/^\s*\{/.test(body)) {
    return WRITTEN_AS_MARKDOWN.includes(named?.canvasType ?? '') ? withLineBreaks(body) : undefined
  }
  const value = parseWrittenJson(body)
  const kind = kindOfValue(value) ?? named?.kinds?.[0]
  if (!isRecord(value) || kind === undefined) return undefined
  const write = ownValue(writers, artifactDefForKind(kind)?.canvasType ?? '')
  return nullIfThrown(() => write?.(value)) ?? kindTextMarkdown(JSON.stringify({ __kind: kind, ...value }))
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

/** One that stands deeper belongs to a list, and stays in it. */
const PLAIN_FENCE = /^ {0,3}[`~]/

/** The text with the artifacts and values in it as markdown that people can read. Code stays code. */
export function artifactsInWords(text: string): string {
  const levelAt = headingsAbove(text)
  const blocks = scanCodeFences(text).flatMap(({ language, content, fenceStart: start, fenceEnd: end }) => {
    const markdown = PLAIN_FENCE.test(text.slice(start, end)) ? artifactInWords(language, content) : undefined
    return markdown === undefined ? [] : [{ start, end, markdown: withHeadingsBelow(markdown.trim(), levelAt(start)) }]
  })
  const written = blocks.length > 0 ? replaceWithBlocks(text, blocks) : text
  return mentionsKind(written) ? kindTextMarkdown(written) : written
}
