import type { BlockViewProps } from '../../block-renderer/view-props'
import { ContentImage } from '../../media/content-image'

export const ImageBlock = ({ src, alt = '' }: BlockViewProps['ImageBlock']) => (
  <ContentImage block src={src} alt={alt} />
)

/** As a picture, whose scripts and links do nothing: it never becomes a part of the page. */
export const SvgBlock = ({ content, alt = 'Picture' }: { content: string; alt?: string }) => (
  <img src={`data:image/svg+xml,${encodeURIComponent(content)}`} alt={alt} className="my-3 max-h-96 max-w-full" />
)
