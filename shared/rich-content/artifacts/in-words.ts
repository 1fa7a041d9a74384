// A letter, a document and paper draw no artifacts. There they stand in words.
import { replaceWithBlocks } from '@quendal/content-ir/kind-text/block-text'
import { kindTextMarkdown } from '@quendal/content-ir/kind-text/kind-text-markdown'
import { nullIfThrown } from '@quendal/kit/null-if-thrown'
import { ownValue } from '@quendal/kit/own-key'
import { isRecord } from '@quendal/kit/unknown-value'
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

/** One that stands deeper belongs to a list, and stays in it. */
const PLAIN_FENCE = /^ {0,3}[`~]/

/** The text with the artifacts and values in it as markdown that people can read. Code stays code. */
export function artifactsInWords(text: string): string {
  const blocks = scanCodeFences(text).flatMap(({ language, content, fenceStart: start, fenceEnd: end }) => {
    const markdown = PLAIN_FENCE.test(text.slice(start, end)) ? artifactInWords(language, content) : undefined
    return markdown === undefined ? [] : [{ start, end, markdown: markdown.trim() }]
  })
  const written = blocks.length > 0 ? replaceWithBlocks(text, blocks) : text
  return mentionsKind(written) ? kindTextMarkdown(written) : written
}
