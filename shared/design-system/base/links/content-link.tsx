import { honestWords } from '@quendal/kit/outbound/honest-words'
import type { ComponentProps } from 'react'
import { textOf } from '../children'
import { cn } from '../cn'
import { OutboundLink } from './outbound-link'

interface ContentLinkProps extends ComponentProps<'a'> {
  href: string
  /** What it says, or what stands beside it, where its children don't hold that as plain words. */
  words?: string
}

/**
 * A link whose words and address a text or value brings: whoever wrote them may mean harm. Where its words name another site
 * or receiver, it says where it leads instead.
 */
export function ContentLink({ words, className, children, ...props }: ContentLinkProps) {
  const instead = honestWords(words ?? textOf(children), props.href)
  return (
    <OutboundLink
      {...props}
      {...(instead !== undefined && { 'aria-label': undefined })}
      // Else a sign before it could have its letters read from the other side.
      className={cn('[unicode-bidi:isolate]', className)}
    >
      {instead ?? children}
    </OutboundLink>
  )
}
