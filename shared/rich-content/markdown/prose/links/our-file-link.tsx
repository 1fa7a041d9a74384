import { cn } from '@quendal/design-system/cn'
import { ErrorActions } from '@quendal/design-system/errors'
import { OutboundLink } from '@quendal/design-system/links/outbound-link'
import { downloadFile } from '@quendal/kit/download'
import type { MediaClient, MediaRef } from '@quendal/rich-content/media/media-client'
import { type MouseEvent, type ReactNode, useState } from 'react'
import { fileNameInAddress } from './file-name-in-address'

const FAILED = 'Download failed'

interface OurFileLinkProps {
  href: string
  mediaRef: MediaRef
  client: MediaClient
  children?: ReactNode
}

async function nameOf({ href, mediaRef, client }: OurFileLinkProps, type: string): Promise<string> {
  // Any name will do for a file whose own can't be had.
  const stored = await client.fileNameOf?.(mediaRef).catch(() => null)
  const subtype = /^[^/]*\/([^+;]+)/.exec(type)?.[1]
  return stored || fileNameInAddress(href) || (subtype ? `file.${subtype}` : 'file')
}

/** A link to one of the platform's files. Its server wants to know who asks, so it is not followed but downloaded. */
export function OurFileLink(props: OurFileLinkProps) {
  const { href, mediaRef, client, children } = props
  const [state, setState] = useState<'idle' | 'busy' | 'failed'>('idle')
  const isBusy = state === 'busy'

  async function download() {
    setState('busy')
    try {
      const { blob, release } = await client.getBlob(mediaRef)
      try {
        downloadFile(await nameOf(props, blob.type), blob, blob.type)
      } finally {
        release()
      }
      setState('idle')
    } catch (error) {
      console.error('[rich-content] downloading our file through the signed-in lane failed', error)
      setState('failed')
    }
  }

  function press(event: MouseEvent) {
    if (event.button !== 0 || event.metaKey || event.ctrlKey || event.shiftKey || event.altKey) return
    event.preventDefault()
    if (!isBusy) void download()
  }

  return (
    <>
      <OutboundLink
        href={href}
        data-rc-our-file-link=""
        aria-busy={isBusy}
        className={cn('font-medium text-primary-ink underline', isBusy && 'cursor-progress opacity-60')}
        onClick={press}
      >
        {children}
      </OutboundLink>
      {state === 'failed' && (
        <span role="alert" className="ms-1 text-destructive-ink text-xs">
          {FAILED} <ErrorActions message={FAILED} />
        </span>
      )}
    </>
  )
}
