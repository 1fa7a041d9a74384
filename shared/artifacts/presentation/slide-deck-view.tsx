/*
 * Shows one slide of a deck at a time, with a header row, two buttons to page and, where the
 * canvas has a place for it, a strip of thumbnails. The slide index belongs to the parent:
 * buttons, keys, strip and header actions ask for another through onCurrentSlide, and the slide
 * changes once a new currentSlide comes in. The chosen template is state of this view, and the
 * theme made from it goes to the large slide and the thumbnails alike. Full screen leaves out the
 * strip, the speaker notes and the text about the deck.
 */
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { ChevronLeftGlyph, ChevronRightGlyph } from '@quendal/icons/glyphs'
import { stringOrEmpty } from '@quendal/kit/unknown-value'
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { useBlockActions } from '@quendal/rich-content/blocks/claims/block-actions'
import { KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen/full-screen-button'
import { useKindFullScreen } from '@quendal/rich-content/blocks/full-screen/state'
import { BlockHeaderRow } from '@quendal/rich-content/blocks/header/block-header-row'
import { stripPlacement, useCanvasPresentation } from '@quendal/rich-content/canvas'
import { useUnifiedBlocks } from '@quendal/rich-content/contexts/unified-blocks'
import { type ReactNode, useMemo, useRef, useState } from 'react'
import { DeckActions } from './deck-actions'
import { type Deck, notesOf } from './deck-data'
import { useDeckKeys } from './deck-keys'
import { deckPalette, mergeDeckTheme, slideFontFamily, slideSurfaceStyle, templateTheme } from './deck-theme'
import { SlideFilmstrip } from './slide-filmstrip'
import { createPhotoFinder, PhotoFinderContext } from './slide-photos'
import { LEAST_SLIDE_HEIGHT, slideAspectRatio, slideStageSize } from './slide-size'
import { SlideStage } from './slide-stage'
import { SlideView } from './slide-view'

/**
 * The picked ids say where the deck stands. The view doesn't read them, but hands them on to
 * DeckActions as they are.
 */
interface SlideDeckViewProps
  extends Pick<ArtifactProps, 'taskId' | 'artifactId' | 'conversationId' | 'messageId' | 'blockIndex'> {
  deck: Deck
  /** From 0. A deck that has shrunk since shows its last slide. */
  currentSlide: number
  /**
   * Gets an index from 0. The parent has to pass it back as currentSlide, or the view stays where
   * it is.
   */
  onCurrentSlide(index: number): void
}

/** The looks that the person has chosen, else those of the deck. */
function useDeckLooks({ theme: own }: Deck) {
  // Undefined until a template is chosen, and only then does the deck's own preset count as the
  // selected one. The preset is put in lower case, and an empty one gives undefined, so that
  // nothing is marked.
  const [chosen, choose] = useState<string>()
  // A chosen template takes the place of the deck's own theme and isn't merged with it. The memo
  // keeps one theme object between renders, on which the memo of the surface below depends.
  const theme = useMemo(() => (chosen === undefined ? mergeDeckTheme(own) : templateTheme(chosen)), [own, chosen])
  return {
    chosen,
    choose,
    selected: chosen ?? (stringOrEmpty(own.preset).toLowerCase() || undefined),
    theme,
    variant: theme.variant || 'fancy',
    surface: useMemo(() => ({ ...slideSurfaceStyle(theme), fontFamily: slideFontFamily(theme.font) }), [theme]),
  }
}

export function SlideDeckView({ deck, currentSlide, onCurrentSlide, ...place }: SlideDeckViewProps) {
  const { slides, slideSize, about } = deck
  const looks = useDeckLooks(deck)
  const { theme, variant, surface } = looks
  // React calls the function for the first render and keeps its result, so the large slide and the
  // thumbnails share one finder for as long as the view is mounted.
  const [findPhoto] = useState(createPhotoFinder)
  const { actions: hostActions, selected } = useBlockActions()
  const { active: isFullScreen } = useKindFullScreen()
  const isUnified = useUnifiedBlocks()
  // Null also decides two things in the header: only then is the full screen button offered, and
  // only then can the actions count as in place.
  const canvas = useCanvasPresentation()
  // Full screen has no strip, even if the canvas has a place for one. Null here also switches the
  // layout below from filling the height to keeping the slide's ratio.
  const strip = isFullScreen ? null : stripPlacement(canvas)
  const root = useRef<HTMLDivElement>(null)
  // Points to the box of the slide now shown. The box is made anew for each slide, so read the ref
  // when it is needed and don't keep its element.
  const drawn = useRef<HTMLDivElement>(null)

  const last = slides.length - 1
  // With 5 slides and a currentSlide of 7, last is 4 and so is current. With no slides, last is -1
  // and current is 0, which makes isFirst and isLast both true, so that neither direction turns.
  const current = Math.max(0, Math.min(currentSlide, last))
  const isFirst = current === 0
  const isLast = current >= last
  // The check is needed here because aria-disabled leaves the buttons clickable, and the keys use
  // this function too. It counts from the clamped index: with 5 slides and a currentSlide of 7,
  // going back asks for 3, not 6.
  const turn = (by: 1 | -1) => {
    if (by === 1 ? !isLast : !isFirst) onCurrentSlide(current + by)
  }
  useDeckKeys(root, isFullScreen, turn)

  // An empty deck has no slide at 0, so an empty object stands in for it here and below.
  const notes = notesOf(slides[current] ?? {})
  const slide = <SlideView slide={slides[current] ?? {}} {...{ theme, variant }} fullScreen={isFullScreen} />
  // A slide goes on a stage of fixed size beside or above a strip, and among unified blocks
  // outside full screen. Otherwise it is laid out directly in its box.
  const isOnStage = strip !== null || (isUnified && !isFullScreen)
  const slideBox = (
    // biome-ignore lint/a11y/useSemanticElements: a slide is no set of fields.
    <div
      // A new key makes a new box, so that each slide comes in with the animation.
      key={current}
      ref={drawn}
      role="group"
      aria-roledescription="slide"
      aria-label={`Slide ${current + 1} of ${slides.length}`}
      data-slide-aspect={strip ? undefined : slideAspectRatio(slideSize)}
      className={cn(
        'transition duration-500 ease-out motion-reduce:transition-none starting:translate-y-5 starting:opacity-0',
        // In a grid the slide is as high as the box, also where that is higher than its ratio.
        strip ? 'min-h-0 min-w-0 flex-1' : 'mx-auto grid w-full grid-cols-1',
        !strip && (isFullScreen ? 'max-w-[1152px]' : 'max-w-[896px]'),
      )}
      style={{ ...surface, ...(!strip && { aspectRatio: slideAspectRatio(slideSize), minHeight: LEAST_SLIDE_HEIGHT }) }}
    >
      {isOnStage ? <SlideStage stage={slideStageSize(slideSize)}>{slide}</SlideStage> : slide}
    </div>
  )
  const filmstrip = strip && (
    <SlideFilmstrip
      {...{ slides, current, theme, variant, slideSize, surface }}
      onPick={onCurrentSlide}
      placement={strip}
    />
  )
  return (
    <PhotoFinderContext value={findPhoto}>
      <div
        ref={root}
        data-selected={selected ? '' : undefined}
        className={cn('flex w-full flex-col gap-3', strip && 'h-full min-h-0')}
      >
        <BlockHeaderRow
          title={deck.title ?? ''}
          hostActions={hostActions}
          fullScreen={canvas === null && <KindFullScreenButton />}
          actions={
            <DeckActions
              {...place}
              {...{ deck, current, looks, drawn }}
              onPick={onCurrentSlide}
              primary={deckPalette(theme).primary}
              isInPlace={canvas === null && !isFullScreen}
            />
          }
        />
        {strip ? (
          <div
            data-slide-thumbnails={strip}
            className={cn('flex min-h-0 flex-1 gap-3', strip === 'below' && 'flex-col')}
          >
            {strip === 'side' && filmstrip}
            {slideBox}
            {strip === 'below' && filmstrip}
          </div>
        ) : (
          <SlideArea isFullScreen={isFullScreen} isOnStage={isOnStage}>
            {slideBox}
          </SlideArea>
        )}
        <div className="flex items-center justify-between gap-2">
          {/* Switched off entirely, they would lose the keyboard at the first slide and at the last. */}
          <Button variant="quiet" icon={<ChevronLeftGlyph />} aria-disabled={isFirst} onClick={() => turn(-1)}>
            Previous
          </Button>
          <Button
            variant="primary"
            iconEnd={<ChevronRightGlyph />}
            aria-disabled={isLast}
            onClick={() => turn(1)}
            // Whoever presents goes on by the space bar, which would leave full screen on the button that closes it.
            data-full-screen-start=""
          >
            Next
          </Button>
        </div>
        {!isFullScreen && notes && <SmallPrint label="Speaker notes" text={notes} />}
        {!isFullScreen && about && <SmallPrint label="About this presentation" text={about} />}
      </div>
    </PhotoFinderContext>
  )
}

/** What no slide shows. An audience doesn't see it, either. */
const SmallPrint = ({ label, text }: { label: string; text: string }) => (
  <p className="wrap-anywhere whitespace-pre-wrap text-callout text-muted-foreground">
    <span className="font-semibold">{label}: </span>
    <span dir="auto">{text}</span>
  </p>
)

interface SlideAreaProps {
  isFullScreen: boolean
  isOnStage: boolean
  children: ReactNode
}

/**
 * Holds the slide where there is no strip. Full screen takes the free height, with at least 600px;
 * in place the minimum is 350px, but a slide on a stage sets the height by itself.
 */
const SlideArea = ({ isFullScreen, isOnStage, children }: SlideAreaProps) => (
  <div
    data-slide-stage={isOnStage ? undefined : ''}
    className={cn(
      'flex w-full flex-col justify-center',
      isFullScreen ? 'min-h-[600px] grow' : !isOnStage && 'min-h-[350px]',
    )}
  >
    {children}
  </div>
)
