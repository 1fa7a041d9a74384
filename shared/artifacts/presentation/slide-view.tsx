import { cn } from '@quendal/design-system/cn'
import { type ComponentType, useMemo } from 'react'
import { columnsOf, figuresOf, type Slide, slideText } from './deck-data'
import type { DeckTheme } from './deck-theme'
import { type SlideDrawing, slideDrawingOf, slideLayoutOf } from './slide-layout'
import { gradient, SlideLookProvider, slideLook, useSlideLook } from './slide-look'
import { Bullets, Eyebrow, HeadingBlock, SlideFrame, SlideHeading, SlideLine } from './slide-parts'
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
    </SlideFrame>
  )
}

function SectionSlide({ slide }: DrawnSlide) {
  return (
    <SlideFrame hasGround className="my-auto grow-0">
      <Eyebrow slide={slide} onGround />
      <SlideHeading text={slideText(slide, 'title')} size="sectionHeading" onGround />
      <SlideLine text={slideText(slide, 'description')} size="groundLine" className="text-white/80" />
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
    </SlideFrame>
  )
}

function StatsSlide({ slide }: DrawnSlide) {
  const { primary, accent } = useSlideLook()
  const figures = figuresOf(slide)
  return (
    <SlideFrame>
      <HeadingBlock slide={slide} />
      <div
        className="my-auto grid gap-4"
        style={{ gridTemplateColumns: `repeat(${Math.min(3, Math.max(1, figures.length))}, minmax(0, 1fr))` }}
      >
        {figures.map(({ value, label }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two figures may be the same, and none has a state.
          <div key={index} className="rounded-lg border p-4 text-center">
            <SlideLine
              text={value}
              size="figure"
              className="bg-clip-text font-bold text-transparent tabular-nums"
              style={{ backgroundImage: gradient(120, primary, accent) }}
            />
            <SlideLine text={label} size="figureLabel" className="text-muted-foreground" />
          </div>
        ))}
      </div>
    </SlideFrame>
  )
}

function ColumnsSlide({ slide }: DrawnSlide) {
  const { primary } = useSlideLook()
  return (
    <SlideFrame>
      <HeadingBlock slide={slide} />
      <div className="grid gap-6 @md:grid-cols-2">
        {columnsOf(slide).map(({ title, bullets }, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: two columns may be the same, and none has a state.
          <div key={index} className="flex min-w-0 flex-col gap-2">
            <SlideLine text={title} size="columnHeading" className="font-semibold" style={{ color: primary }} />
            <Bullets bullets={bullets} />
          </div>
        ))}
      </div>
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
      <div className="absolute inset-x-0 bottom-0 flex flex-col gap-2 p-8">
        <Eyebrow slide={slide} onGround />
        <SlideHeading text={slideText(slide, 'title')} size="groundHeading" onGround />
        <SlideLine text={slideText(slide, 'description')} size="groundLine" className="text-white/85" />
      </div>
    </div>
  )
}

function ClosingSlide({ slide }: DrawnSlide) {
  return (
    <SlideFrame hasGround isCentred>
      <SlideHeading text={slideText(slide, 'title') || 'Thank you'} size="groundHeading" onGround />
      <SlideLine text={slideText(slide, 'subtitle')} size="groundLine" className="text-white/80" />
    </SlideFrame>
  )
}

function BulletsSlide({ slide }: DrawnSlide) {
  return (
    <SlideFrame>
      <HeadingBlock slide={slide} />
      <Bullets bullets={slide.bullets} />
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
