import { escapeHtml } from '@quendal/kit/escape-html'
import type { CrossReference, DocumentInline } from '../tree/document-tree'
import { formulaHtml } from './formula-html'
import { attributes, emptyElement, hrefTo, imageSource, type RenderContext } from './render-context'
import { safeUrl } from './safe-url'

const ELEMENTS = {
  strong: 'strong',
  emphasis: 'em',
  delete: 'del',
  superscript: 'sup',
  subscript: 'sub',
} as const

/** A link, or its words alone where it would stand in another one. */
const linkHtml = (values: Readonly<Record<string, string | undefined>>, words: string, { isLinked }: RenderContext) =>
  isLinked
    ? `<span${attributes({ ...values, href: undefined })}>${words}</span>`
    : `<a${attributes(values)}>${words}</a>`

const referenceHtml = ({ target, label, resolved }: CrossReference, context: RenderContext): string =>
  resolved
    ? linkHtml({ class: 'doc-xref', href: hrefTo(target.replace(/^sec:/, ''), context) }, escapeHtml(label), context)
    : `<span class="doc-xref-missing">${escapeHtml(label)}</span>`

function inlineHtml(inline: DocumentInline, context: RenderContext): string {
  switch (inline.type) {
    case 'text':
      return escapeHtml(inline.value)
    case 'strong':
    case 'emphasis':
    case 'delete':
    case 'superscript':
    case 'subscript': {
      const element = ELEMENTS[inline.type]
      return `<${element}>${renderInlinesHtml(inline.children, context)}</${element}>`
    }
    case 'highlight':
      return `<span class="doc-highlight">${renderInlinesHtml(inline.children, context)}</span>`
    case 'code':
      return `<code>${escapeHtml(inline.value)}</code>`
    case 'break':
      return emptyElement(context, 'br')
    case 'link': {
      const { linkFor = safeUrl, isLinked } = context
      const href = isLinked ? undefined : linkFor(inline.url)
      if (href === undefined) return renderInlinesHtml(inline.children, context)
      return linkHtml({ href }, renderInlinesHtml(inline.children, { ...context, isLinked: true }), context)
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
      return linkHtml({ class: 'doc-cite', href: hrefTo(`ref-${inline.keys[0]}`, context) }, label, context)
    }
    case 'math':
      return formulaHtml(inline.tex, { display: inline.display, isInline: true }, context)
    case 'noteRef': {
      const { n, isRepeated } = inline
      const id = isRepeated ? undefined : `noteref-${n}`
      const mark = linkHtml({ id, href: hrefTo(`note-${n}`, context) }, String(n), context)
      return `<sup class="doc-note-ref">${mark}</sup>`
    }
  }
}

export const renderInlinesHtml = (inlines: readonly DocumentInline[], context: RenderContext): string =>
  inlines.map((inline) => inlineHtml(inline, context)).join('')
