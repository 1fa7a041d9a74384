import { textOf } from '@quendal/design-system/children'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'

interface DrawnLink {
  readonly href: string
  readonly text: string
}

/** Draws what an embedding adds after a link. */
type LinkRenderer = (link: DrawnLink) => ReactNode

const LinkRendererContext = sharedContext<LinkRenderer | null>('@quendal/rich-content/link-renderer', null)

export function LinkRendererProvider({ draw, children }: { draw: LinkRenderer | null; children?: ReactNode }) {
  return <LinkRendererContext value={draw}>{children}</LinkRendererContext>
}

export function LinkRenderSlot({ href, children }: { href?: string; children?: ReactNode }) {
  const draw = use(LinkRendererContext)
  return draw && href ? draw({ href, text: textOf(children) }) : null
}
