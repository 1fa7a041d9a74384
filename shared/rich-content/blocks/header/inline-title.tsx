import { clientLazy } from '@quendal/kit/lazy'
import { loadRichContentInline } from '@quendal/rich-content/late-parts'
import type { ReactNode } from 'react'
import { isPlainTitle } from './plain-title'

const LateTitle = clientLazy(loadRichContentInline, {
  placeholder: ({ source }) => (
    <span data-rich-content-host-loading="" className="whitespace-pre-wrap">
      {source}
    </span>
  ),
})

interface InlineTitleProps {
  text: ReactNode
  /** "text" draws links as their words, for a place that is itself a link or a button. */
  links?: 'link' | 'text'
}

/** A title that may hold markdown. What is no text is drawn unchanged. */
export function InlineTitle({ text, links }: InlineTitleProps) {
  if (typeof text !== 'string' || isPlainTitle(text.trim())) return text
  return <LateTitle source={text} links={links} streaming={false} />
}
