/*
 * Draws a whole set in a frame with a row of tools, or hands it to the application's swipe view
 * instead. `flashcardsModel` turns the text and the set into the cards, title and payload that the
 * tools share. Tools that rest on the application, such as swiping, saving a deck or the canvas,
 * appear only where it offers them. The block's own state is just the layout and whether the swipe
 * view is open. Its hooks all run before the early return for that view, and have to stay there.
 */
import { Button } from '@quendal/design-system/control-button'
import { HostLink } from '@quendal/design-system/links'
import {
  ExternalLinkGlyph,
  LayoutGridGlyph,
  ListGlyph,
  PanelRightOpenGlyph,
  PrinterGlyph,
  SaveGlyph,
  SmartphoneGlyph,
} from '@quendal/icons/glyphs'
import { countedNoun } from '@quendal/kit/format'
import { PrintOptionsDialog, usePrintTrigger } from '@quendal/print/options'
import { isArtifactUuid } from '@quendal/rich-content/artifacts/data'
import { BlockControlsSlot } from '@quendal/rich-content/artifacts/fields/controls-slot'
import { ArtifactDebugStrip } from '@quendal/rich-content/blocks/app-bindings/artifacts'
import { useHasAppBinding } from '@quendal/rich-content/blocks/app-bindings/bind'
import {
  FlashcardFlashView,
  useFlashcardDeckLink,
  useFlashcardWindows,
} from '@quendal/rich-content/blocks/app-bindings/learning'
import { KindFullScreenButton } from '@quendal/rich-content/blocks/full-screen/full-screen-button'
import { InlineTitle } from '@quendal/rich-content/blocks/header/inline-title'
import { type CanvasOpener, openInCanvasInertProps, useOpenInCanvas } from '@quendal/rich-content/canvas'
import { BareBodyFrame } from '@quendal/rich-content/renderer/views/bare-body-frame'
import { TapTargetToolButton } from '@quendal/tap-target'
import { type ComponentProps, type ReactNode, useMemo, useState } from 'react'
import { CountedTitle } from '../counted-title'
import { CardList } from './card-list'
import type { Layout } from './flashcard-card'
import type { FlashcardSetData } from './flashcard-set'
import { flashcardsModel } from './flashcards-model'
import { FLASHCARDS_PRINTER } from './flashcards-printer'
import { useFlashMode } from './use-flash-mode'

interface FlashcardsBlockProps {
  /** The text that the set was written as. */
  content: string
  /**
   * Without a set no cards are read and the block says that none are available yet, even if
   * `content` has text.
   */
  set: FlashcardSetData | undefined
  /**
   * While this is true, cards may lack a back. Once it is false, the model fills the gap with
   * other words of the card or a note. A set can declare itself complete before that.
   */
  isArriving: boolean
  /**
   * Used here for nothing but the `taskId` of the developers' window.
   */
  stateKey: string | undefined
  artifactId: string | undefined
  messageId: string | undefined
  conversationId: string | undefined
  /**
   * Counts from zero.
   */
  blockIndex: number | undefined
}

export function FlashcardsBlock(props: FlashcardsBlockProps) {
  const { content, set, isArriving, artifactId, messageId, conversationId, blockIndex } = props
  // Reading goes through all the cards, so it is repeated only when one of the three inputs
  // changes. A `set` built anew on each render would defeat this.
  const model = useMemo(() => flashcardsModel(content, set, isArriving), [content, set, isArriving])
  const { cards, answered, isComplete, title, isNamed, description, payload } = model
  const [layout, setLayout] = useState<Layout>('grid')
  const [isSwiping, setSwiping] = useState(false)
  const canvas = useOpenInCanvas()
  // The printer gets the set as written, not the model's cards, so the note for a missing answer
  // isn't put in here. The trigger and the dialog below must be given the same value.
  const printed = set ?? { cards }
  const print = usePrintTrigger(FLASHCARDS_PRINTER, printed)

  // An id of another form is left out of the request entirely; the message, conversation and block
  // index still go along.
  const hasArtifactId = isArtifactUuid(artifactId)
  // Used twice: to find or save the deck, and as the source of the swipe view.
  const request = {
    content: payload,
    title,
    ...(hasArtifactId && { artifactId }),
    messageId,
    conversationId,
    blockIndex,
    canvasResult: canvas.lastResult,
    // Only cards with a back: a deck is learned by heart, and the words for a missing answer aren't worth learning.
    cards: answered,
  }
  // May be nothing, and then neither deck button is drawn. Otherwise the save button shows until
  // there is a `deckHref`, and the link takes its place.
  const deck = useFlashcardDeckLink(request)
  const hasSwipeDeck = useHasAppBinding('FlashcardFlashView')
  const openSwipeDeck = () => setSwiping(true)
  // The hook must run on every render, so its condition is passed in and not put around the call.
  // It is off when the view is already open, when there are no cards, or when the application has
  // no such view.
  useFlashMode(hasSwipeDeck && cards.length > 0 && !isSwiping, hasArtifactId, openSwipeDeck)

  // The block itself stays mounted, so the chosen layout is still there when the view closes. If
  // the cards vanish meanwhile, the normal frame with its empty message is drawn instead.
  if (hasSwipeDeck && isSwiping && cards.length > 0) {
    return <FlashcardFlashView cards={cards} initialIndex={0} onClose={() => setSwiping(false)} source={request} />
  }
  const count = countedNoun(cards.length, 'flashcard')
  // While a set arrives, a card without a back is the one still being written. Only when all have
  // one is the next card awaited: three cards with two backs give false, three with three give
  // true. An empty set gives false, since the message stands there.
  const awaitsNext = !isComplete && cards.length > 0 && answered.length === cards.length
  return (
    <>
      <DebugStrip {...props} canvas={canvas} />
      <BareBodyFrame
        title={isNamed ? <CountedTitle title={title} count={count} /> : count}
        controls={
          <>
            <BlockControlsSlot controls={null} title="Flashcard controls" />
            <ToolButton
              label="Grid view (2 columns)"
              icon={<LayoutGridGlyph />}
              pressed={layout === 'grid'}
              onClick={() => setLayout('grid')}
            />
            <ToolButton
              label="List view (1 per row)"
              icon={<ListGlyph />}
              pressed={layout === 'list'}
              onClick={() => setLayout('list')}
            />
            {hasSwipeDeck && (
              <ToolButton label="Mobile swipe mode" icon={<SmartphoneGlyph />} onClick={openSwipeDeck} />
            )}
            <ToolButton label="Print flashcards" icon={<PrinterGlyph />} onClick={print.triggerPrint} />
            {deck && !deck.deckHref && (
              <ToolButton
                label="Save deck"
                title="Save as a flashcard deck"
                icon={<SaveGlyph />}
                disabled={deck.savingDeck}
                onClick={() => deck.saveDeck()}
              />
            )}
            {deck?.deckHref && (
              <Button asChild variant="quiet" icon={<ExternalLinkGlyph />} title="Open in Flashcards">
                <HostLink href={deck.deckHref} aria-label="Open in Flashcards" />
              </Button>
            )}
            <BlockWindowButton {...props} payload={payload} cards={cards} isComplete={isComplete} />
            {canvas.available && (
              <ToolButton
                label="Open in canvas"
                icon={<PanelRightOpenGlyph />}
                disabled={canvas.busy}
                onClick={() => {
                  // Empty when the content is blank and no cards could be read. There is nothing
                  // to open then.
                  if (!payload) return undefined
                  // The same payload goes in as data and as content. The canvas counts blocks from
                  // one, so a block index of 0 becomes 1, and so does a missing one.
                  return canvas.openInCanvas({
                    blockType: 'flashcards',
                    title,
                    data: payload,
                    content: payload,
                    messageId,
                    conversationId,
                    artifactId,
                    artifactIndex: (blockIndex ?? 0) + 1,
                    save: true,
                  })
                }}
                {...openInCanvasInertProps(canvas)}
              />
            )}
          </>
        }
        fullScreen={<KindFullScreenButton />}
      >
        {description && (
          <div className="mb-3 text-callout text-label-secondary">
            <InlineTitle text={description} />
          </div>
        )}
        {cards.length > 0 ? (
          <CardList cards={cards} layout={layout} awaitsNext={awaitsNext} />
        ) : (
          <p className="text-label-secondary">No flashcards available yet...</p>
        )}
      </BareBodyFrame>
      <PrintOptionsDialog printer={FLASHCARDS_PRINTER} data={printed} open={print.open} onOpenChange={print.setOpen} />
    </>
  )
}

interface ToolButtonProps extends Omit<ComponentProps<typeof Button>, 'onClick'> {
  /**
   * Read out by screen readers and shown as the tooltip. A `title` among the other props replaces
   * the tooltip, because those are spread last; the save button relies on that.
   */
  label: string
  icon: ReactNode
  /**
   * Gets no event, since the button has already dealt with it. Whatever it returns is handed on to
   * `Button`.
   */
  onClick(): unknown
}

/** Its press isn't heard by the elements around it. */
const ToolButton = ({ label, onClick, ...props }: ToolButtonProps) => (
  <Button
    variant="quiet"
    aria-label={label}
    title={label}
    onClick={(event) => {
      event.stopPropagation()
      return onClick()
    }}
    {...props}
  />
)

function DebugStrip({
  artifactId,
  messageId,
  conversationId,
  canvas,
}: FlashcardsBlockProps & { canvas: CanvasOpener }) {
  const isThere = useHasAppBinding('ArtifactDebugStrip')
  if (!isThere) return null
  // The last result has no fixed shape, so its fields are read by name. Before anything was
  // opened, the empty record makes them all undefined.
  const result = (canvas.lastResult ?? {}) as Readonly<Record<string, unknown>>
  return (
    <ArtifactDebugStrip
      label="flashcards block"
      artifactId={artifactId ?? result.artifactId}
      messageId={messageId}
      conversationId={conversationId}
      lastSteps={result.steps}
      lastErrors={result.errors}
      busy={canvas.busy}
    />
  )
}

interface BlockWindowButtonProps extends FlashcardsBlockProps {
  payload: string
  /**
   * Taken from the function's return type, because the model's interface isn't exported.
   */
  cards: ReturnType<typeof flashcardsModel>['cards']
  isComplete: boolean
}

/** Shown only to developers of the application around. */
function BlockWindowButton(props: BlockWindowButtonProps) {
  const { content, payload, cards, isComplete, set, stateKey, artifactId, messageId, conversationId, blockIndex } =
    props
  const windows = useFlashcardWindows()
  if (windows?.devWindows !== true) return null
  // Just the two sides go out, without details or deeper cards. A back that hasn't arrived becomes
  // null, so that the field is still there.
  const written = { cards: cards.map(({ front, back = null }) => ({ front, back })), isComplete }
  const label = '[DEV] Open flashcards block in window panel'
  return (
    <TapTargetToolButton
      variant="solid"
      ariaLabel={label}
      tooltip={label}
      onClick={() =>
        windows.open({
          window: 'block',
          options: {
            content: content || payload || null,
            serverData: set ?? (cards.length > 0 ? written : null),
            additionalDetails: null,
            taskId: stateKey,
            artifactId,
            messageId,
            conversationId,
            blockIndex: blockIndex ?? null,
            title: `Flashcards (${cards.length})`,
          },
        })
      }
    />
  )
}
