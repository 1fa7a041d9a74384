import { escapeHtml } from '@quendal/kit/escape-html'
import { decodeHtmlEntities } from '@quendal/rich-content/html-text/entities'
import {
  artifactLanguage,
  artifactTypeLabel,
  expandedJson,
  startsWithFence,
  withoutOuterLineFeeds,
} from '../answer-text/artifact-text'
import { renderCodeBlock } from './code-block'
import type { ConversionState } from './conversion-state'
import { element } from './elements'
import { printFormHtml } from './form-html'
import type { SkinClasses } from './skins'

/** Turns markdown into HTML, as for the text around the artifact. */
export type ConvertBody = (markdown: string, skin: SkinClasses, state: ConversionState) => string

export interface Artifact {
  readonly attributes: Readonly<Record<string, string>>
  /** Nothing for one whose source is saved elsewhere. */
  readonly body?: string
}

/** The artifact in a frame that says what it is. */
export function renderArtifactPanel(
  skin: SkinClasses,
  artifact: Artifact,
  state: ConversionState,
  convertBody: ConvertBody,
): string {
  const type = artifact.attributes.type?.toLowerCase() ?? ''
  const title = decodeHtmlEntities(artifact.attributes.title ?? '').trim()
  const header =
    element('span', 'orvek-artifact-kind', escapeHtml(artifactTypeLabel(type))) +
    (title && element('span', 'orvek-artifact-title', escapeHtml(title)))
  const content = contentOf(skin, artifact, { type, title }, state, convertBody)
  return element(
    'section',
    'orvek-artifact',
    element('div', 'orvek-artifact-header', header) + element('div', 'orvek-artifact-body', content),
    { 'data-artifact-type': type || 'artifact' },
  )
}

function contentOf(
  skin: SkinClasses,
  artifact: Artifact,
  { type, title }: { readonly type: string; readonly title: string },
  state: ConversionState,
  convertBody: ConvertBody,
): string {
  const { attributes } = artifact
  const body = withoutOuterLineFeeds(artifact.body ?? '')
  if (body.trim() === '') {
    return element('p', 'orvek-artifact-empty', 'Saved artifact — open it in Quendal to view its content.')
  }
  const request = { source: 'artifact', type, body, attributes, ...(title && { title }) } as const
  const form = state.options.renderBlock?.(request)
  if (form) return printFormHtml(form, state.math)

  if (!startsWithFence(body)) {
    const language = artifactLanguage(attributes)
    if (language !== undefined) return renderCodeBlock(skin, body, language)
    const json = expandedJson(body)
    if (json !== undefined) return renderCodeBlock(skin, json, 'json')
  }
  return convertBody(body, skin, state)
}
