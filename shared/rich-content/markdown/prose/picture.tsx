import { ContentImage } from '@quendal/rich-content/media/content-image'
import type { ComponentProps } from 'react'
import type { ElementNodeProps } from '../element-components'

/** A picture of another site waits until the reader wants to see it. */
export function Picture({ node: _, src, alt, title, width, height }: ComponentProps<'img'> & ElementNodeProps) {
  if (typeof src === 'string' && src.trim() !== '') {
    return (
      <ContentImage
        src={src}
        alt={alt}
        title={title}
        width={width}
        height={height}
        className="me-2 mb-2 inline max-h-[700px] max-w-full object-contain align-top"
      />
    )
  }
  return (
    <span
      data-rc-refused-image=""
      className="rounded-sm border border-border border-dashed px-1.5 py-0.5 text-muted-foreground text-xs"
    >
      Image not shown{alt && ` (“${alt}”)`} — its address is not allowed.
    </span>
  )
}
