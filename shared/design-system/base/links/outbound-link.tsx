import type { ComponentProps } from 'react'
import { safeHref } from './safe-href'

/** The other site may see where the visit came from, but never reach back into this page. */
function outboundRel(rel: string | undefined, target: string): string | undefined {
  const tokens = (rel ?? '').split(/\s+/).filter((token) => token && token.toLowerCase() !== 'noreferrer')
  if (target === '_blank' && !tokens.some((token) => token.toLowerCase() === 'noopener')) tokens.push('noopener')
  return tokens.join(' ') || undefined
}

/** A link to another site, in a new tab. */
export function OutboundLink({ href, target = '_blank', rel, ...props }: ComponentProps<'a'>) {
  return <a {...props} href={safeHref(href)} target={target} rel={outboundRel(rel, target)} />
}
