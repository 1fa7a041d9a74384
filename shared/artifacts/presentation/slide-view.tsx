import { cn } from '@quendal/design-system/cn'
import { type ComponentType, useMemo } from 'react'
import { columnsOf, extraOf, figuresOf, type Slide, slideText } from './deck-data'
import type { DeckTheme } from './deck-theme'
import { type SlideDrawing, slideDrawingOf, slideLayoutOf } from './slide-layout'
import { gradient, SlideLookProvider, slideLook, useSlideLook } from './slide-look'
import { Others } from './slide-others'
import {
  Bullets,
  Columns,
  Eyebrow,
  Figures,
  HeadingBlock,
  ON_GROUND,
  SlideFrame,
  SlideHeading,
  SlideLine,
} from './slide-parts'
import { ChartOrPicture, SlidePicture } from './slide-picture'

interface DrawnSlide {
  slide: Slide
}

function TitleSlide({ slide }: DrawnSlide) {
  const { primary, accent, isFancy } = useSlideLook()
  return (
    <SlideFrame isCentred>
      <Eyebrow slide={slide} />
      <SlideHeading text={slideText(slide, 'title')} size="titleHeading" />
      <SlideLine text={slideText(slide, 'subtitle')} size="titleSubtitle" className="text-muted-foreground" />
      {isFancy && (
        <span
          aria-hidden
          className="h-1 w-24 shrink-0 rounded-full"
          style={{ backgroundImage: gradient(90, primary, accent) }}
        />
      )}
      <Others slide={slide} drawn={['subtitle']} />
    </SlideFrame>
  )
}

function SectionSlide({ slide }: DrawnSlide) {
  return (
    <SlideFrame hasGround className="my-auto grow-0">
      <Eyebrow slide={slide} onGround />
      <SlideHeading text={slideText(slide, 'title')} size="sectionHeading" onGround />
      <SlideLine text={slideText(slide, 'description')} size="groundLine" className="text-white/80" />
      <Others slide={slide} drawn={['description']} />
    </SlideFrame>
  )
}

function QuoteSlide({ slide }: DrawnSlide) {
  const { accent, size } = useSlideLook()
  const attribution = slideText(slide, 'author', 'attribution')
  return (
    <SlideFrame isCentred>
      <span aria-hidden className="h-[0.6em] font-serif leading-none" style={{ ...size('quoteMark'), color: accent }}>
        “
      </span>
      <blockquote className="contents">
        <SlideLine text={slideText(slide, 'quote', 'content', 'title')} size="quotation" className="font-medium" />
      </blockquote>
      {attribution && <SlideLine text={`— ${attribution}`} size="quoteCaption" className="text-muted-foreground" />}
      <Others slide={slide} drawn={['quote', 'author']} />
    </SlideFrame>
  )
}

function StatsSlide({ slide }: DrawnSlide) {
  return (
    <SlideFrame>
      <HeadingBlock slide={slide} />
      <Figures figures={figuresOf(slide)} />
      <Others slide={slide} drawn={['description', 'stats']} />
    </SlideFrame>
  )
}

function ColumnsSlide({ slide }: DrawnSlide) {
  // Without columns, the bullets stand in two.
  const hasColumns = Array.isArray(extraOf(slide, 'columns'))
  return (
    <SlideFrame>
      <HeadingBlock slide={slide} />
      <Columns columns={columnsOf(slide)} />
      <Others slide={slide} drawn={['description', 'columns', ...(hasColumns ? [] : (['bullets'] as const))]} />
    </SlideFrame>
  )
}

function ImageBesideSlide({ slide }: DrawnSlide) {
  const isImageLast = slideLayoutOf(slide) === 'image-right'
  return (
    <SlideFrame className="grid gap-6 @md:grid-cols-2">
      <div className="flex min-w-0 flex-col justify-center gap-4">
        <HeadingBlock slide={slide} />
        <Bullets bullets={slide.bullets} />
        <Others slide={slide} drawn={['description', 'bullets']} />
      </div>
      <div className={cn('relative min-h-60 overflow-hidden rounded-lg', !isImageLast && '@md:order-first')}>
        <div className="absolute inset-0">
          <ChartOrPicture slide={slide} />
        </div>
      </div>
    </SlideFrame>
  )
}

function ImageFullSlide({ slide }: DrawnSlide) {
  return (
    <div className="relative size-full overflow-hidden rounded-xl">
      <SlidePicture slide={slide} />
      <div className="pointer-events-none absolute inset-0 bg-linear-to-t from-black/80 via-black/30 to-transparent" />
      <div className="absolute inset-x-0 bottom-0 flex flex-col gap-2 p-8" style={ON_GROUND}>
        <Eyebrow slide={slide} onGround />
        <SlideHeading text={slideText(slide, 'title')} size="groundHeading" onGround />
        <SlideLine text={slideText(slide, 'description')} size="groundLine" className="text-white/85" />
        <Others slide={slide} drawn={['description']} />
      </div>
    </div>
  )
}

function ClosingSlide({ slide }: DrawnSlide) {
  return (
    <SlideFrame hasGround isCentred>
      <SlideHeading text={slideText(slide, 'title') || 'Thank you'} size="groundHeading" onGround />
      <SlideLine text={slideText(slide, 'subtitle')} size="groundLine" className="text-white/80" />
      <Others slide={slide} drawn={['subtitle']} />
    </SlideFrame>
  )
}

function BulletsSlide({ slide }: DrawnSlide) {
  return (
    <SlideFrame>
      <HeadingBlock slide={slide} />
      <Bullets bullets={slide.bullets} />
      <Others slide={slide} drawn={['description', 'bullets']} />
    </SlideFrame>
  )
}

const DRAWINGS: Readonly<Record<SlideDrawing, ComponentType<DrawnSlide>>> = {
  title: TitleSlide,
  section: SectionSlide,
  quote: QuoteSlide,
  stats: StatsSlide,
  columns: ColumnsSlide,
  'image-beside': ImageBesideSlide,
  'image-full': ImageFullSlide,
  closing: ClosingSlide,
  bullets: BulletsSlide,
}

interface SlideViewProps extends DrawnSlide {
  /** The deck's theme, with the fields that it lacks taken from its template. */
  theme: DeckTheme
  variant: unknown
  fullScreen?: boolean
}

/** One slide, which fills its box. */
export function SlideView({ slide, theme, variant, fullScreen = false }: SlideViewProps) {
  const look = useMemo(() => slideLook(theme, variant, fullScreen), [theme, variant, fullScreen])
  const drawing = slideDrawingOf(slide)
  const Drawing = DRAWINGS[drawing]
  return (
    <div
      data-slide-drawing={drawing}
      className="size-full whitespace-normal text-start font-normal text-foreground"
      style={look.measures}
    >
      <SlideLookProvider value={look}>
        <Drawing slide={slide} />
      </SlideLookProvider>
    </div>
  )
}
