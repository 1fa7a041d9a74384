import { ContentImage } from '@quendal/rich-content/media/content-image'
import { useState } from 'react'
import { UnlessStopped } from '../../../blocks/failures/unless-stopped'
import { PlainCode } from '../../../blocks/plain-faces/plain-code'
import type { BlockViewProps } from '../../view-props'

export const ImageBlock = ({ src, alt = '' }: BlockViewProps['ImageBlock']) => (
  <ContentImage block src={src} alt={alt} />
)

/**
 * As a picture, whose scripts and links do nothing: it never becomes a part of the page. One that still arrives, or can't
 * be drawn, is seen as its source.
 */
export function SvgBlock({ content, alt = 'Picture' }: { content: string; alt?: string }) {
  const [broken, setBroken] = useState<string>()
  if (broken === content || !content.includes('</svg>')) return <PlainCode code={content} className="my-3" />
  return (
    <UnlessStopped source={content} what="picture">
      {/* biome-ignore lint/plugin: The text is the picture, and within such a one nothing is loaded. */}
      <img
        src={`data:image/svg+xml,${encodeURIComponent(content)}`}
        alt={alt}
        onError={() => setBroken(content)}
        className="my-3 max-h-96 max-w-full"
      />
    </UnlessStopped>
  )
}
