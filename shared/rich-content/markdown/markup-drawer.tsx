import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'

export type MarkupKind = 'svg' | 'html'

/** Draws a whole drawing or page that stands in a text, where it can harm nothing, such as in a frame of its own. */
type MarkupDrawer = (kind: MarkupKind, source: string) => ReactNode

const MarkupDrawerContext = sharedContext<MarkupDrawer | null>('@quendal/rich-content/markup-drawer', null)

/** Without one, such a piece is shown as its source. */
export const useMarkupDrawer = (): MarkupDrawer | null => use(MarkupDrawerContext)

export function MarkupDrawerProvider({ draw, children }: { draw: MarkupDrawer | null; children?: ReactNode }) {
  return <MarkupDrawerContext value={draw}>{children}</MarkupDrawerContext>
}
