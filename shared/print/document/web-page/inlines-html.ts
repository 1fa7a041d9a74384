import { escapeHtml } from '@quendal/kit/escape-html'
import type { CrossReference, DocumentInline } from '../tree/document-tree'
import { formulaHtml } from './formula-html'
import { attributes, emptyElement, hrefTo, imageSource, type RenderContext } from './render-context'
import { safeUrl } from './safe-url'

const ELEMENTS = { strong: 'strong', emphasis: 'em', delete: 'del' } as const

const referenceHtml = ({ target, label, resolved }: CrossReference, context: RenderContext): string =>
  resolved
    ? `<a${attributes({ class: 'doc-xref', href: hrefTo(target.replace(/^sec:/, ''), context) })}>${escapeHtml(label)}</a>`
    : `<span class="doc-xref-missing">${escapeHtml(label)}</span>`

function inlineHtml(inline: DocumentInline, context: RenderContext): string {
  switch (inline.type) {
    case 'text':
      return escapeHtml(inline.value)
    case 'strong':
    case 'emphasis':
    case 'delete': {
      const element = ELEMENTS[inline.type]
      return `<${element}>${renderInlinesHtml(inline.children, context)}</${element}>`
    }
    case 'code':
      return `<code>${escapeHtml(inline.value)}</code>`
    case 'break':
      return emptyElement(context, 'br')
    case 'link': {
      const href = safeUrl(inline.url)
      const words = renderInlinesHtml(inline.children, context)
      return href === undefined ? words : `<a${attributes({ href })}>${words}</a>`
    }
    case 'image': {
      const src = imageSource(inline.url, context)
      if (src === undefined) return escapeHtml(inline.alt)
      return emptyElement(context, 'img', { class: 'doc-inline-img', src, alt: inline.alt })
    }
    case 'xref':
      return referenceHtml(inline, context)
    case 'cite': {
      const label = escapeHtml(inline.label)
      if (!inline.resolved) return `<span class="doc-cite doc-cite-missing">${label}</span>`
      return `<a${attributes({ class: 'doc-cite', href: hrefTo(`ref-${inline.keys[0]}`, context) })}>${label}</a>`
    }
    case 'math':
      return formulaHtml(inline.tex, { display: inline.display, isInline: true }, context)
    case 'noteRef': {
      const { n, isRepeated } = inline
      const id = isRepeated ? undefined : `noteref-${n}`
      return `<sup class="doc-note-ref"><a${attributes({ id, href: hrefTo(`note-${n}`, context) })}>${n}</a></sup>`
    }
  }
}

export const renderInlinesHtml = (inlines: readonly DocumentInline[], context: RenderContext): string =>
  inlines.map((inline) => inlineHtml(inline, context)).join('')
