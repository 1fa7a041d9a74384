import { sharedContext } from '@quendal/kit/shared-context'
import { InLinkContext } from '@quendal/rich-content/media/in-link'
import { useOptionalMediaClient } from '@quendal/rich-content/media/media-client'
import { useMediaRefFromUrl } from '@quendal/rich-content/media/use-media-ref'
import { type ReactNode, use } from 'react'
import type { ElementNodeProps } from '../../element-components'
import { isFragmentHref } from '../anchor-targets'
import { MarkdownAnchor, type MarkdownAnchorProps } from '../markdown-anchor'
import { LinkRenderSlot } from './link-renderer'
import { OurFileLink } from './our-file-link'
import { ProseLink } from './prose-link'

const HeadingAnchorsContext = sharedContext('@quendal/rich-content/heading-anchors', true)

/** Says whether headings have a link to themselves. */
export function HeadingAnchorsProvider({ value, children }: { value: boolean; children?: ReactNode }) {
  return <HeadingAnchorsContext value={value}>{children}</HeadingAnchorsContext>
}

export const isHeadingAnchor = (props: MarkdownAnchorProps): boolean => props['data-heading-anchor'] !== undefined

function PageLink({ href, children }: { href: string; children?: ReactNode }) {
  const client = useOptionalMediaClient()
  const mediaRef = useMediaRefFromUrl(href)
  return (
    <>
      <InLinkContext value>
        {client && mediaRef ? (
          <OurFileLink href={href} mediaRef={mediaRef} client={client}>
            {children}
          </OurFileLink>
        ) : (
          <ProseLink href={href}>{children}</ProseLink>
        )}
      </InLinkContext>
      <LinkRenderSlot href={href}>{children}</LinkRenderSlot>
    </>
  )
}

export function ProseAnchor({ node: _, ...props }: MarkdownAnchorProps & ElementNodeProps) {
  const { href, children } = props
  const hasHeadingAnchors = use(HeadingAnchorsContext)
  if (!hasHeadingAnchors && isHeadingAnchor(props)) return null
  if (!href) return children
  if (!isFragmentHref(href)) return <PageLink href={href}>{children}</PageLink>
  return (
    <InLinkContext value>
      <MarkdownAnchor {...props} />
    </InLinkContext>
  )
}
