import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { MOTION_PULSE } from '@quendal/design-system/layers/motion'
import { SKELETON_FILL } from '@quendal/design-system/loaders/skeleton-tone'
import { ImageOffGlyph } from '@quendal/icons/glyphs'
import { useKeepFromLink } from './in-link'

interface ImageBoxProps {
  alt?: string
  /** On lines of its own. */
  block?: boolean
}

// Pictures stand in paragraphs, and so do these: they are made of spans.
const boxClass = (block: boolean | undefined, look: string) =>
  cn(
    'max-w-full items-center gap-2 rounded-md border border-border align-top text-muted-foreground text-xs',
    block ? 'my-2 flex w-full max-w-120' : 'me-2 mb-2 inline-flex',
    look,
  )

/** Keeps the place of a picture that is on its way. */
export const ImageLoading = ({ alt, block }: ImageBoxProps) => (
  <span
    data-rc-image-loading=""
    role="img"
    aria-busy="true"
    aria-label={alt || 'Image'}
    className={boxClass(block, `h-32 w-48 ${SKELETON_FILL} ${MOTION_PULSE}`)}
  />
)

function Retry({ onRetry }: { onRetry(): void }) {
  const keepFromLink = useKeepFromLink()
  return (
    <Button
      size="chip"
      onClick={(event) => {
        keepFromLink(event)
        onRetry()
      }}
    >
      Retry
    </Button>
  )
}

export const ImageFailed = ({ alt, block, onRetry }: ImageBoxProps & { onRetry?(): void }) => (
  // biome-ignore lint/a11y/useSemanticElements: a fieldset can't stand in a paragraph.
  <span
    data-content-chrome=""
    data-rc-image-failed=""
    role="group"
    aria-label={alt ? `Image “${alt}” could not load` : 'Image could not load'}
    title={alt}
    className={boxClass(block, 'px-3 py-2')}
  >
    <ImageOffGlyph aria-hidden className="size-4 shrink-0" />
    Image could not load
    {onRetry && <Retry onRetry={onRetry} />}
  </span>
)
