import { escapeHtml } from '@quendal/kit/escape-html'
import type { DocumentSettings } from '../settings/document-settings'
import type { DocumentSection, DocumentTree } from '../tree/document-tree'
import { filledSections } from '../tree/parts'
import { renderBlocksHtml } from './blocks-html'
import { documentCss } from './document-css'
import { attributes, emptyElement, imageSource, type RenderContext } from './render-context'

interface DocumentHtmlOptions extends Pick<RenderContext, 'images' | 'srcFor'> {
  /** Changes the text's HTML before it is placed in the page. */
  readonly transformBody?: (html: string) => string
}

export function coverHtml(settings: DocumentSettings, context: RenderContext): string {
  const src = settings.logo && imageSource(settings.logo, context)
  const lines = (['subtitle', 'author', 'date'] as const).map((name) => {
    const text = settings[name]
    return text ? `<p class="doc-cover-${name}">${escapeHtml(text)}</p>` : ''
  })
  return [
    '<section class="doc-cover">',
    src ? emptyElement(context, 'img', { class: 'doc-cover-logo', src, alt: '' }) : '',
    `<h1 class="doc-cover-title">${escapeHtml(settings.title ?? '')}</h1>`,
    ...lines,
    '</section>',
  ].join('')
}

function sectionHtml({ orientation, columns, blocks }: DocumentSection, context: RenderContext): string {
  const classes = [
    'doc-section',
    ...(orientation === context.tree.settings.page.orientation ? [] : [`doc-${orientation}`]),
    ...(columns > 1 ? [`doc-cols-${columns}`] : []),
  ]
  return `<section${attributes({ class: classes.join(' ') })}>${renderBlocksHtml(blocks, context)}</section>`
}

/** The document as one page that needs no other file, and that a browser prints sheet by sheet. */
export function documentToHtml(
  tree: DocumentTree,
  { images, srcFor, transformBody = (html) => html }: DocumentHtmlOptions = {},
): string {
  const { settings } = tree
  const { page, title = 'Document', author, lang } = settings
  const context: RenderContext = { tree, ...(images && { images }), ...(srcFor && { srcFor }) }
  const body = [
    ...(settings.cover ? [coverHtml(settings, context)] : []),
    // One without blocks would print as an empty page.
    ...filledSections(tree).map((section) => sectionHtml(section, context)),
  ].join('\n')
  const meta = (name: string, content: string) => `<meta${attributes({ name, content })}>`
  return [
    '<!DOCTYPE html>',
    `<html${attributes({ lang })}>`,
    '<head>',
    '<meta charset="utf-8">',
    meta('viewport', 'width=device-width, initial-scale=1'),
    meta('color-scheme', 'light'),
    meta('generator', `@quendal/print/document (${page.label}, ${page.orientation})`),
    `<title>${escapeHtml(title)}</title>`,
    ...(author ? [meta('author', author)] : []),
    `<style>${documentCss(settings)}</style>`,
    '</head>',
    '<body>',
    `<main class="doc">${transformBody(body)}</main>`,
    '</body>',
    '</html>',
  ].join('\n')
}
