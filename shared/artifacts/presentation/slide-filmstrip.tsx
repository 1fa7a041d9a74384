/*
 * Draws a strip of slide thumbnails, as a column at the side or a row below, and reports the index
 * of the one that is clicked. It keeps no choice of its own: the caller passes the current index,
 * from which each thumbnail gets its ring and its aria-current. The looks pass through unchanged,
 * so that a thumbnail has the same theme and surface as the large slide.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { useInView } from '@quendal/kit/page-hooks'
import type { CSSProperties } from 'react'
import type { Slide } from './deck-data'
import type { DeckTheme } from './deck-theme'
import { slideAspectRatio, slideStageSize } from './slide-size'
import { SlideStage } from './slide-stage'
import { SlideView } from './slide-view'
import { useKeptInStrip } from './use-kept-in-strip'

/**
 * What is the same for all thumbnails of a strip, and is therefore spread onto each of them.
 */
interface Looks {
  theme: DeckTheme
  variant: unknown
  slideSize: unknown
  /** The style of the box that holds a slide. */
  surface: CSSProperties
}

interface SlideFilmstripProps extends Looks {
  slides: readonly Slide[]
  current: number
  /**
   * Gets the index from 0, whereas the number shown on a thumbnail starts from 1: a click on
   * number 3 gives 2.
   */
  onPick(index: number): void
  placement: 'side' | 'below'
}

/** All slides in small. Each is drawn once it comes into view. */
export function SlideFilmstrip({ slides, current, onPick, placement, ...looks }: SlideFilmstripProps) {
  return (
    <nav
      aria-label="Slides"
      className={cn(
        'flex shrink-0 gap-2 p-1',
        placement === 'side' ? 'w-36 flex-col overflow-y-auto' : 'overflow-x-auto',
      )}
    >
      {slides.map((slide, index) => (
        <Thumbnail
          // biome-ignore lint/suspicious/noArrayIndexKey: a slide is known by its place alone.
          key={index}
          {...looks}
          slide={slide}
          number={index + 1}
          isCurrent={index === current}
          isInRow={placement === 'below'}
          onPick={() => onPick(index)}
        />
      ))}
    </nav>
  )
}

interface ThumbnailProps extends Looks {
  slide: Slide
  number: number
  isCurrent: boolean
  isInRow: boolean
  onPick(): void
}

/**
 * The box has its aspect ratio from the start, so it keeps its height while still empty, and the
 * strip doesn't jump when slides are drawn. The drawn slide is inert, which leaves the button on
 * top as the one thing to focus or click.
 */
function Thumbnail(props: ThumbnailProps) {
  const { slide, number, isCurrent, isInRow, onPick, theme, variant, slideSize, surface } = props
  // The margin of 200px counts a thumbnail as in view shortly before it is scrolled to, so that
  // its slide can be there in time.
  const { ref, inView } = useInView({ rootMargin: '200px', observeOnAttach: true })
  const place = useKeptInStrip<HTMLDivElement>(isCurrent)
  return (
    <div ref={place} className={cn('relative shrink-0', isInRow && 'w-28')}>
      <div
        ref={ref}
        inert
        aria-hidden
        data-slide-aspect={slideAspectRatio(slideSize)}
        className="w-full overflow-hidden rounded-md"
        style={{ ...surface, aspectRatio: slideAspectRatio(slideSize) }}
      >
        {inView && (
          <SlideStage stage={slideStageSize(slideSize)}>
            <SlideView {...{ slide, theme, variant }} />
          </SlideStage>
        )}
      </div>
      <span
        aria-hidden
        className="absolute bottom-1 left-1 rounded-sm bg-black/60 px-1 text-caption text-white tabular-nums"
      >
        {number}
      </span>
      {/* Over the slide, and not around it: the button says where it leads, and not all that stands there. */}
      <Button
        variant="quiet"
        placement="media"
        mediaFill="none"
        aria-label={`Go to slide ${number}`}
        aria-current={isCurrent || undefined}
        className={cn(
          'absolute inset-0 size-full rounded-md ring-2',
          isCurrent ? 'ring-primary' : 'ring-transparent hover:ring-border',
        )}
        onClick={onPick}
      />
    </div>
  )
}
