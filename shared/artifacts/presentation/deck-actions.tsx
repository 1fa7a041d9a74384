/*
 * Draws the row of controls that goes with a slide deck: the dots, the counter, the template menu,
 * and the ways to save, export or open it elsewhere. `DeckActions` keeps no state. The slide index
 * and the template come in as props, and every change goes back out through `onPick` and
 * `looks.choose`. Saving, exporting and the canvas show only where the application around has
 * bound them. A template that the person chose goes into the saved deck, while export and canvas
 * are given the theme as the deck has it.
 */
import { Button } from '@quendal/design-system/control-button'
import { IconButton } from '@quendal/design-system/icon-button'
import { ExternalLinkGlyph } from '@quendal/icons/glyphs'
import type { ArtifactProps } from '@quendal/rich-content/artifacts/data'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import {
  HostedPresentationExportMenu,
  HostedSaveToPresentationsButton,
} from '@quendal/rich-content/blocks/app-bindings/learning'
import { openInCanvasInertProps, useOpenInCanvas } from '@quendal/rich-content/canvas'
import { KIND_KEY } from '@quendal/rich-content/kind-key'
import { type RefObject, Suspense } from 'react'
import { type Deck, slideText } from './deck-data'
import { TemplateMenu } from './template-menu'
import { useKeptInStrip } from './use-kept-in-strip'

type Place = Pick<ArtifactProps, 'taskId' | 'artifactId' | 'conversationId' | 'messageId' | 'blockIndex'>

interface DeckActionsProps extends Place {
  deck: Deck
  /**
   * Counts from 0. The counter and the labels of the dots add 1.
   */
  current: number
  onPick(index: number): void
  /** `chosen` is the template that the person has chosen, `selected` the one that the deck is drawn in. */
  looks: { readonly chosen?: string; readonly selected?: string; choose(key: string | undefined): void }
  /**
   * Has to be `#` and six hex digits, because `SlideDot` appends two more for transparency.
   */
  primary: string
  /** Holds the slide as it is drawn. */
  drawn: RefObject<HTMLElement | null>
  /** In the flow of the page: neither in a canvas nor full screen. */
  isInPlace: boolean
}

export function DeckActions(props: DeckActionsProps) {
  // `place` collects whatever is not taken out by name. A new prop has to be named here, or it
  // ends up in the export data and in the canvas call.
  const { deck, current, onPick, looks, primary, drawn, isInPlace, ...place } = props
  const { slides, theme, slideSize, title: deckTitle } = deck
  const { chosen, selected, choose } = looks
  const canSave = useHasAppBinding('SaveToPresentationsButton')
  const canExport = useHasAppBinding('PresentationExportMenu')
  const hasCanvas = useHasAppBinding('useCanvas')
  // A deck may hold no slides. The empty record then makes this an empty text instead of a
  // failure.
  const firstTitle = slideText(slides[0] ?? {}, 'title')
  // `||` rather than `??`, so that an empty title gives way to the first slide's as well.
  const title = deckTitle || firstTitle
  // A chosen template replaces `preset` alone in the saved theme, and colours that the deck set
  // itself stay. With `midnight` chosen, `{ preset: 'classic', accentColor: '#FF0000' }` is saved
  // as `{ preset: 'midnight', accentColor: '#FF0000' }`. The fallback of `Suspense` keeps a square
  // of room in the row until the export menu has loaded.
  return (
    <>
      <SlideDots count={slides.length} current={current} color={primary} onPick={onPick} />
      <span aria-live="polite" className="px-1 text-footnote text-muted-foreground tabular-nums">
        {current + 1} / {slides.length}
        {/* Readers say it with the number. Everybody else sees it on the slide. */}
        <span role="img" aria-label={slideText(slides[current] ?? {}, 'title') || 'No title'} />
      </span>
      <TemplateMenu selected={selected} isChosen={chosen !== undefined} onChoose={choose} primary={primary} />
      {canSave && (
        <HostedSaveToPresentationsButton
          deck={{
            [KIND_KEY]: 'presentation_deck',
            title,
            slides,
            theme: chosen === undefined ? theme : { ...theme, preset: chosen },
          }}
          title={title}
        />
      )}
      {canExport && (
        <Suspense fallback={<span className="size-11 sm:size-7" />}>
          <HostedPresentationExportMenu
            presentationData={{ slides, theme, slideSize, deckTitle, ...place }}
            presentationTitle={firstTitle || 'presentation'}
            slideContainerRef={drawn}
            slides={slides}
          />
        </Suspense>
      )}
      {isInPlace && hasCanvas && <OpenDeckInCanvas {...place} deck={deck} title={firstTitle || 'Presentation'} />}
    </>
  )
}

/**
 * A component of its own, so that `useOpenInCanvas` runs only for a deck in the flow of the page
 * whose application has a canvas. The hook comes before the early return, which keeps the order of
 * hooks the same on each render.
 */
function OpenDeckInCanvas({ deck, title, blockIndex, ...place }: Place & { deck: Deck; title: string }) {
  const canvas = useOpenInCanvas()
  if (!canvas.available) return null
  // `null` instead of `undefined`, because `JSON.stringify` leaves out keys that are undefined,
  // and `content` would then say less than `data`.
  const { slides, theme, slideSize = null, title: deckTitle } = deck
  const data = { title: deckTitle || title, slides, theme, slideSize }
  // The inert props are spread last, so what they hold wins over the icon, the tooltip and the
  // click handler above them.
  return (
    <IconButton
      icon={ExternalLinkGlyph}
      tooltip={canvas.disabledReason ?? 'Open Canvas'}
      onClick={() =>
        canvas.openInCanvas({
          ...place,
          blockType: 'presentation',
          title,
          data,
          // A saved deck is read from this text, so it holds all of it.
          content: JSON.stringify(data),
          artifactIndex: blockIndex,
        })
      }
      {...openInCanvasInertProps(canvas)}
    />
  )
}

interface SlideDotsProps {
  count: number
  current: number
  color: string
  onPick(index: number): void
}

/**
 * On narrow screens the strip is hidden. Elsewhere it scrolls sideways within its greatest width,
 * without a scrollbar, so a long deck doesn't push the other controls away.
 */
const SlideDots = ({ count, current, color, onPick }: SlideDotsProps) => (
  <span className="hidden max-w-48 items-center overflow-x-auto [scrollbar-width:none] sm:flex">
    {Array.from({ length: count }, (_, index) => (
      <SlideDot
        // biome-ignore lint/suspicious/noArrayIndexKey: a slide is known by its place alone.
        key={index}
        number={index + 1}
        isCurrent={index === current}
        color={color}
        onPick={() => onPick(index)}
      />
    ))}
  </span>
)

interface SlideDotProps {
  /**
   * Counts from 1, as it is only read out in the label.
   */
  number: number
  isCurrent: boolean
  color: string
  onPick(): void
}

/**
 * The current dot is wider as well as stronger in colour, so it doesn't stand out by colour alone.
 * The others take the same colour with `30` appended: `#4F46E5` becomes `#4F46E530`, about 19 %
 * opaque. `aria-current` is left off the other dots rather than set to false.
 */
function SlideDot({ number, isCurrent, color, onPick }: SlideDotProps) {
  const button = useKeptInStrip<HTMLButtonElement>(isCurrent)
  return (
    <Button
      ref={button}
      variant="quiet"
      placement="media"
      mediaFill="none"
      aria-label={`Go to slide ${number}`}
      aria-current={isCurrent || undefined}
      className="shrink-0 px-1 py-2"
      onClick={onPick}
    >
      <span
        className="block h-1.5 rounded-full border-foreground transition-[width] contrast-more:border duration-180 motion-reduce:transition-none"
        style={{ width: isCurrent ? 24 : 6, backgroundColor: isCurrent ? color : `${color}30` }}
      />
    </Button>
  )
}
