// Artifacts stand in answers as elements around their source.

import { ownValue } from '@quendal/kit/own-value'
import { findCodeRanges } from '@quendal/rich-content/code-ranges'
import { fencedBlock } from '@quendal/rich-content/copy/ai-envelope'
import { readJsonText, writeJsonForm } from '@quendal/rich-content/json-text/format'
import { REST_OF_TAG } from '../converter/tags'

/** The types whose source is shown as code, with its language. For `code` the tag names that. */
const ARTIFACT_FENCE_LANGUAGES: Readonly<Record<string, string>> = {
  html: 'html',
  react: 'tsx',
  svg: 'svg',
  mermaid: 'mermaid',
  diff: 'diff',
  iframe: 'html',
  code: '',
}

const TYPE_LABELS: Readonly<Record<string, string>> = { html: 'HTML', svg: 'SVG', react: 'React', iframe: 'Embed' }

export const artifactTypeLabel = (type: string | null | undefined): string =>
  type
    ? (ownValue(TYPE_LABELS, type) ??
      type.replaceAll(/[-_]+/g, ' ').replaceAll(/\b\w/g, (letter) => letter.toUpperCase()))
    : 'Artifact'

const ATTRIBUTE = /(?<![\w-])([A-Za-z_][\w-]*)\s*=\s*(?:"([^"]*)"|'([^']*)')/g

/** The attributes of a tag that have quoted values, with their names in lower case. */
export const parseTagAttributes = (text: string): Record<string, string> =>
  Object.fromEntries(
    Array.from(text.matchAll(ATTRIBUTE), ([, name = '', double, single]) => [
      name.toLowerCase(),
      double ?? single ?? '',
    ]),
  )

/** The language of an artifact's code; nothing when its type isn't shown as code. */
export function artifactLanguage(attributes: Readonly<Record<string, string>>): string | undefined {
  const language = ownValue(ARTIFACT_FENCE_LANGUAGES, attributes.type?.toLowerCase())
  return language === '' ? attributes.language || attributes.lang || '' : language
}

const jsonOf = (text: string) => {
  const json = /^\s*[[{]/.test(text) ? readJsonText(text) : undefined
  return json?.fault ? undefined : json
}

export const isJsonText = (text: string): boolean => jsonOf(text) !== undefined

/** The JSON text on as many lines as it has members, digit for digit; nothing when it is none. */
export function expandedJson(text: string): string | undefined {
  const json = jsonOf(text)
  return json && writeJsonForm(json, 'expanded')
}

const isLineFeed = (sign: string | undefined) => sign === '\n' || sign === '\r'

export function withoutOuterLineFeeds(text: string): string {
  let start = 0
  let end = text.length
  while (isLineFeed(text[start])) start++
  while (end > start && isLineFeed(text[end - 1])) end--
  return text.slice(start, end)
}

export const startsWithFence = (text: string): boolean => /^\s*(?:```|~~~)/.test(text)

const ARTIFACT_TAG = new RegExp(String.raw`<artifact${REST_OF_TAG}|</artifact\s*>`, 'gi')
/** So that the fences of most bodies can't end it. */
const SHORTEST_FENCE = 4

/** The artifact's source as markdown. */
function unwrapped(attributes: Readonly<Record<string, string>>, body: string): string {
  if (body.trim() === '') return ''
  const language = startsWithFence(body) ? undefined : artifactLanguage(attributes)
  const json = language === undefined && !startsWithFence(body) ? expandedJson(body) : undefined
  if (json !== undefined) return `\n\n${fencedBlock(json, 'json', SHORTEST_FENCE)}\n\n`
  return `\n\n${language === undefined ? body : fencedBlock(body, language, SHORTEST_FENCE)}\n\n`
}

/** The text with the source of each artifact in its place. Those that stand in code stay as they are. */
export function unwrapArtifactsToMarkdown(text: string): string {
  if (!/<artifact/i.test(text)) return text
  const code = findCodeRanges(text)
  const parts: string[] = []
  let copied = 0
  let opener: { readonly start: number; readonly bodyStart: number; readonly attributes: string } | undefined
  let range = 0
  for (const { index, 0: tag, 1: attributes } of text.matchAll(ARTIFACT_TAG)) {
    while ((code[range]?.end ?? text.length) <= index) range++
    const around = code[range]
    const isInCode = around !== undefined && around.start <= index
    if (attributes !== undefined) {
      if (!opener && !isInCode) opener = { start: index, bodyStart: index + tag.length, attributes }
    } else if (opener && !(isInCode && around.kind === 'fence')) {
      const body = withoutOuterLineFeeds(text.slice(opener.bodyStart, index))
      parts.push(text.slice(copied, opener.start), unwrapped(parseTagAttributes(opener.attributes), body))
      copied = index + tag.length
      opener = undefined
    }
  }
  return parts.join('') + text.slice(copied)
}
