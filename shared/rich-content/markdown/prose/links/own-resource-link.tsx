import { loadChunk } from '@quendal/kit/chunk-loading'
import { clientLazy } from '@quendal/kit/lazy'
import { type EntityRef, plainLinkText } from '@quendal/records/entity-refs'
import { WebPageLink } from '@quendal/records/entity-refs/web-page-link'
import type { ReactNode } from 'react'

interface OwnResourceLinkProps {
  hit: EntityRef
  children?: ReactNode
}

const PlainLink = ({ hit: { token, href, label }, children }: OwnResourceLinkProps) => (
  <span data-own-resource={token} data-rich-content-host-loading="">
    <WebPageLink href={href} className="text-primary-ink underline">
      {plainLinkText(children) ?? label ?? 'Record'}
    </WebPageLink>
  </span>
)

/** A link to one of the platform's records, as the record's chip. */
export const OwnResourceLink = clientLazy<OwnResourceLinkProps>(
  async () => (await loadChunk(() => import('../../own-resource-chip'))).OwnResourceChip,
  { placeholder: PlainLink },
)
