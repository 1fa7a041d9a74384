import { isOutboundUrl } from '@quendal/kit/outbound'
import type { ComponentProps } from 'react'
import { OutboundLink } from './outbound-link'
import { safeHref } from './safe-href'

/** The link of rendered content. The renderer also hands it the syntax tree's `node`, which is no attribute. */
export function MarkdownLink({ node: _, ...props }: ComponentProps<'a'> & { node?: unknown }) {
  if (!props.href || isOutboundUrl(props.href)) return <OutboundLink {...props} />
  return <a {...props} href={safeHref(props.href)} />
}
