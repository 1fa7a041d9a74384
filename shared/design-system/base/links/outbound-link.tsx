import { honestWords } from '@quendal/kit/outbound/honest-words'
import type { ComponentProps } from 'react'
import { textOf } from '../children'
import { safeHref } from './safe-href'

/** The other site may see where the visit came from, but never reach back into this page. */
function outboundRel(rel: string | undefined, target: string): string | undefined {
  const tokens = (rel ?? '').split(/\s+/).filter((token) => token && token.toLowerCase() !== 'noreferrer')
  if (target === '_blank' && !tokens.some((token) => token.toLowerCase() === 'noopener')) tokens.push('noopener')
  return tokens.join(' ') || undefined
}

/** A link to another site, in a new tab. Where its words name yet another one, it says where it leads. */
export function OutboundLink({ href, target = '_blank', rel, children, ...props }: ComponentProps<'a'>) {
  return (
    <a {...props} href={safeHref(href)} target={target} rel={outboundRel(rel, target)}>
      {honestWords(textOf(children), href) ?? children}
    </a>
  )
}
