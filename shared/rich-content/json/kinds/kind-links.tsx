/*
 * Draws the row of links from a kind to the platform's pages about it, each opening in a new tab.
 * The viewer's host decides which link component is used and whether the person counts as an
 * admin, who gets a second link.
 */
import { ADMIN_DOOR_ATTR } from '@quendal/design-system/admin-door'
import { ArrowUpRightGlyph } from '@quendal/icons/glyphs'
import { useHostHookResult } from '@quendal/kit/host-hook'
import { webAddressOf } from '@quendal/records/entity-refs'
import { withRevisionKey } from '@quendal/rich-content/contexts'
import type { ComponentProps } from 'react'
import { jsonViewerHost, jsonViewerRevision } from '../viewer/host'
import { Fact } from './facts'

const no = () => false

/**
 * The host's own Link gets the props untouched. The plain anchor adds rel for a new tab, so that
 * the opened page gets no handle on this one.
 */
function JsonHostLink(props: ComponentProps<'a'>) {
  const { Link } = jsonViewerHost()
  if (Link) return <Link {...props} />
  return <a {...props} rel={props.target === '_blank' ? 'noopener noreferrer' : undefined} />
}

/** The platform's pages of a kind. */
function KindLinks({ kind }: { kind: string }) {
  const isAdmin = useHostHookResult(() => jsonViewerHost().useIsAdmin ?? no)
  // Keeps the kind a single path segment: "a/b" becomes "a%2Fb".
  const slug = encodeURIComponent(kind)
  const link = (words: string, path: string, attributes?: object) => (
    <JsonHostLink
      href={webAddressOf(path)}
      target="_blank"
      className="inline-flex items-center gap-0.5 text-primary-ink underline-offset-2 hover:underline"
      {...attributes}
    >
      {words}
      <ArrowUpRightGlyph className="size-3" />
    </JsonHostLink>
  )
  return (
    <Fact label="Open">
      {link('Shape page', `/intelligence/shapes/${slug}`)}
      {isAdmin && link('Registry admin', `/admin/architecture/content-ir/kind-registry/${slug}`, ADMIN_DOOR_ATTR)}
    </Fact>
  )
}

/** Mounted afresh when the viewer's host changes, since its hook is chosen once. */
export const KindLinksFact = withRevisionKey(KindLinks, jsonViewerRevision)
