// A series of questions or proposals, in one of ten looks and four places.
import { flag, type Word } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/control-button'
import type { ProposalSource } from '@quendal/design-system/deck-answers/source'
import { type ButtonLabelMode, buttonMode, COMPACT_QUERY } from '@quendal/design-system/deck-card/buttons'
import { type DetailRow, DetailRows, keepDetailRows } from '@quendal/design-system/deck-card/details-panel'
import { ProposalDeckModes } from '@quendal/design-system/deck-many/deck-modes'
import { MANY_MODES, type ManySettings } from '@quendal/design-system/deck-many/settings'
import { type BrowseSettings, type LookWord, lookOf } from '@quendal/design-system/deck-rules/looks'
import type { AnswerDetail, Choice, DeckItem, Degree, Proposal } from '@quendal/design-system/deck-rules/records'
import type { DeckSummary } from '@quendal/design-system/deck-rules/summary'
import { DECK_TEXTS, type DeckLabels } from '@quendal/design-system/deck-rules/texts'
import { ErrorBox } from '@quendal/design-system/errors'
import { FloatingLayer, MODAL_LAYER_Z, PortalContainerProvider, useEscapeLayer } from '@quendal/design-system/layers'
import type { EmptyWords, ReviewSwitch } from '@quendal/design-system/swipe-deck/end-screen'
import type { CardContext, RetakeKind, SwipeDeckProps } from '@quendal/design-system/swipe-deck/props'
import { useMediaQuery } from '@quendal/kit/media-query'
import { isRecord } from '@quendal/kit/unknown-value'
import { type ReactNode, useMemo, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { checkCount, checkEnds, checkScaleRow, checkTally } from './checks'
import { applyLook, shapeDegree, shapeQuiz, shapeStudy } from './shape-source'
import { useScreenPlace } from './use-screen-place'

type PlaceWord = 'screen' | 'page' | 'box' | 'inline'

/**
 * The item is left out of the type because a host's function gets the shaped proposal as its first
 * argument.
 */
type CardActions = Omit<CardContext, 'item'>

/**
 * The label is also the button's React key, so two tools of one deck need different labels. The
 * key is both announced on the button and bound through toolKeys.
 */
interface AnswerDeckTool {
  readonly label: string
  run(proposal: Proposal): void
  readonly icon?: ReactNode
  readonly title?: string
  readonly key?: string
}

/** What is handed to a host's function is the proposal as the look has shaped it. */
export interface AnswerDeckProps
  extends Pick<
    SwipeDeckProps,
    'keyboard' | 'undoKeys' | 'onWordsChange' | 'goTo' | 'timeLimit' | 'speak' | 'menu' | 'browse'
  > {
  look: Word<LookWord>
  source: ProposalSource
  place?: Word<PlaceWord>
  title?: string
  onDone?(): void
  /**
   * A bare function leaves the wording of the exit to the deck, while the object brings its own
   * label, which also replaces the exit text.
   */
  onClose?: (() => void) | { readonly label: string; run(): void }
  empty?: EmptyWords
  /** The grades of the study look ("again-good", "three" or any other word for five), or a scale of one's own. */
  scale?: Word<'again-good' | 'three'> | Degree
  /** Asks, before a study card is turned, how sure the person is. */
  predict?: boolean
  /**
   * In a list of rows this is called with INERT_ACTIONS, so a card drawn there cannot answer
   * through its actions.
   */
  card?(proposal: Proposal, actions: CardActions): ReactNode
  face?(proposal: Proposal, side: 'front' | 'back'): ReactNode
  choice?(proposal: Proposal, answer: Choice): ReactNode
  info?(proposal: Proposal): ReactNode
  details?(proposal: Proposal): readonly DetailRow[] | ReactNode
  actions?(proposal: Proposal, actions: CardActions): ReactNode
  tools?: readonly AnswerDeckTool[]
  /** A text refuses the answer with that sentence. */
  check?(proposal: Proposal, answerId: string, detail: AnswerDetail | null): string | null | undefined
  summary?(result: DeckSummary): ReactNode
  finish?: ReactNode
  doneTitle?: string
  words?: Readonly<Record<string, string>>
  tour?: unknown
  groups?: Readonly<Record<string, string>>
  foot?(item: DeckItem): ReactNode
  switchTo?(proposal: Proposal, answerId: string): ReviewSwitch | null | undefined
  /**
   * Taken only by the confirm and decide looks, and only when neither the look's own settings nor
   * the boxed list comes first in manySettings.
   */
  atOnce?: ManySettings
  batch?: number
  wordsField?: ManySettings['renderWordsField']
  surface?: unknown
  /** Offers the list of all cards; "pinned" keeps it beside the deck. */
  cards?: unknown
  freeBrowse?: boolean
  /** Accepted and ignored: the deck always notes how an answer was given. */
  answerHow?: unknown
  retake?: { onRound(kind: RetakeKind): void }
  tally?: { readonly right: number; readonly partly?: number; readonly wrong: number }
  count?: false | { readonly at: number; readonly of: number }
  scaleRow?: false
  ends?: { readonly low: string; readonly high: string }
  buttons?: Word<ButtonLabelMode>
}

const PLACES: readonly PlaceWord[] = ['screen', 'page', 'box', 'inline']
/**
 * A page and a box share the fill layout. They differ further down, where a box sizes itself and
 * takes its keys by focus.
 */
const LAYOUTS = { screen: 'fullscreen', page: 'fill', box: 'fill', inline: 'inline' } as const

/**
 * Stands in for the card context in a list of rows, where no single card is being answered. A
 * host's card can call these without a check, and nothing happens.
 */
const INERT_ACTIONS: CardActions = {
  detail: null,
  setDetail: () => undefined,
  answer: () => undefined,
  lock: () => undefined,
}

/**
 * A failure travels beside a usable source instead of being thrown, so the hooks in AnswerDeck
 * still run in their usual order and only the drawing changes.
 */
interface Shaped {
  readonly source: ProposalSource
  readonly failure?: unknown
}

/**
 * Applies the look's general settings first, since the study and quiz shapes read the answers that
 * applyLook may have filled in.
 */
function shape(props: AnswerDeckProps, ends: Degree['ends']): Shaped {
  const { look, source, scale, predict = false } = props
  const fitted = applyLook(lookOf(look), source)
  try {
    if (look === 'study') return { source: shapeStudy(fitted, scale, predict) }
    if (look === 'quiz') return { source: shapeQuiz(fitted) }
    // Outside the study look a scale counts only as a record, so the word "three" on a confirm
    // deck gives undefined and shapeDegree returns the source as it is. A rate deck without a
    // record runs from 1 to 5.
    const degree = isRecord(scale) ? (scale as Degree) : look === 'rate' ? { min: 1, max: 5 } : undefined
    return { source: shapeDegree(fitted, degree, ends) }
  } catch (failure) {
    // The study shape throws when it has no grades to build a scale from. The source before that
    // step is kept, and the message is shown in place of the deck.
    return { source: fitted, failure }
  }
}

/**
 * Brings both forms of onClose to one shape. Without onClose the result is undefined, and the deck
 * then gets neither an exit label nor an exit handler.
 */
const exitOf = (onClose: AnswerDeckProps['onClose']) =>
  typeof onClose === 'function' ? { label: undefined, run: onClose } : onClose

export function AnswerDeck(props: AnswerDeckProps) {
  const { look, source, title, tools = [], browse, face } = props
  const root = useRef<HTMLDivElement>(null)
  // The same node is held twice: the ref can be read without a render, while the state causes one
  // once the node exists, so that the portal container and useScreenPlace learn of it.
  const [element, setElement] = useState<HTMLDivElement | null>(null)
  const [isFocused, setFocused] = useState(false)
  const compact = useMediaQuery(COMPACT_QUERY)

  // An absent or unknown word falls back to the whole screen.
  const place = PLACES.find((word) => word === props.place) ?? 'screen'
  const isRateLook = look === 'rate'
  // A host often writes the ends inline, which makes a new object at each render. As text they
  // compare by content, so { low: 'Bad ', high: 'Good' } always gives the same trimmed JSON and
  // the source is not shaped again. Without ends the text itself is undefined.
  const endsText = JSON.stringify(isRateLook ? checkEnds(props.ends) : undefined)
  // biome-ignore lint/correctness/useExhaustiveDependencies: the source is shaped by these alone.
  const shaped = useMemo(
    () => shape(props, endsText === undefined ? undefined : JSON.parse(endsText)),
    [look, source, props.scale, props.predict, endsText],
  )

  // A boxed confirm or decide deck starts as a list of rows. Actions or tools of the host switch
  // that off, and the box then shows its cards directly.
  const hasListForm =
    place === 'box' && (look === 'confirm' || look === 'decide') && !props.actions && tools.length === 0
  // Derived from both values, so that a change of place or look ends the full screen at once, even
  // though the state still says focused.
  const isInFocus = hasListForm && isFocused
  const shownPlace = isInFocus ? 'screen' : place
  const isScreen = shownPlace === 'screen'
  // Follows the place the host asked for, not the one shown. If a box moved into a portal on
  // entering full screen, React would mount the deck anew and lose its state; instead the frame
  // stays put and is only styled as fixed.
  const isPortal = place === 'screen'
  const isCovered = useScreenPlace(isScreen, root, element !== null)
  const leaveFocus = () => setFocused(false)
  // Listens only during the full screen of a boxed list. The default is prevented because this
  // press has been used up by going back to the list.
  useEscapeLayer(isInFocus, (event) => {
    event.preventDefault()
    leaveFocus()
  })

  // Built from the shaped proposals, so host functions see the look's changes. If two proposals
  // share an id, the later one wins.
  const proposals = useMemo(
    () => new Map(shaped.source.proposals.map((proposal) => [proposal.id, proposal])),
    [shaped.source.proposals],
  )
  // Turns a host's function of a proposal into a deck function of an item, looked up by id at the
  // time of the call. An id that has left the source gives undefined, and the host is not called.
  // Optional props are still tested before wrapping, because a wrapper is always a function and
  // would look like a given prop.
  const ofProposal =
    <Given extends unknown[], Result>(draw: ((proposal: Proposal, ...given: Given) => Result) | undefined) =>
    (item: Pick<DeckItem, 'id'>, ...given: Given): Result | undefined => {
      const proposal = proposals.get(item.id)
      return proposal && draw?.(proposal, ...given)
    }

  const row = lookOf(look)
  // In full screen the exit leads back to the list, and the host's onClose is not reachable until
  // the person has returned there.
  const exit = isInFocus ? { label: 'Back to the list', run: leaveFocus } : exitOf(props.onClose)
  const { doneTitle } = props
  // Later spreads win: the deck's texts, then the host's words, then the exit label, then
  // doneTitle. A doneTitle therefore replaces an allDone given in words.
  const labels = {
    ...DECK_TEXTS,
    ...props.words,
    ...(exit?.label && { exit: exit.label }),
    ...(doneTitle && { allDone: doneTitle, doneForNow: doneTitle }),
  } as DeckLabels

  // The function below is hoisted, but the constants it reads are not, so row, compact,
  // hasListForm and isInFocus must stay above this call.
  const many = manySettings()
  function manySettings(): ManySettings | undefined {
    const { card, atOnce } = props
    // The base for both row lists. A buttons word of "auto" becomes "words" here, and other words
    // are resolved by buttonMode with the width of the screen.
    const rows: ManySettings = {
      mode: 'rows',
      modes: ['rows'],
      batchSize: props.batch ?? 10,
      buttons: props.buttons && (props.buttons === 'auto' ? 'words' : buttonMode(props.buttons, compact)),
      ...(props.count === false && { count: false }),
      ...(card && { renderRowDetail: (proposal) => card(proposal, INERT_ACTIONS) }),
      ...(props.wordsField && { renderWordsField: props.wordsField }),
      ...(props.menu !== undefined && { menu: props.menu }),
    }
    // The look's own settings are spread last and override the base, and they also come before the
    // boxed list and atOnce.
    if (row.many) return { ...rows, ...row.many }
    // Pressing the focus button sets isFocused. The next render then skips this line and shows the
    // deck as a screen, with atOnce if the host gave it.
    if (hasListForm && !isInFocus) return { ...rows, focus: { label: 'Full screen', run: () => setFocused(true) } }
    if ((look !== 'confirm' && look !== 'decide') || !atOnce) return undefined
    if (!isInFocus) return atOnce
    // The rows are what the person has just left, so full screen does not offer them. With mode
    // "rows" and modes "rows" and "one_by_one", the deck opens in "one_by_one" and offers that
    // alone.
    const modes = (atOnce.modes ?? MANY_MODES).filter((mode) => mode !== 'rows')
    return { ...atOnce, mode: atOnce.mode === 'rows' ? 'one_by_one' : atOnce.mode, modes }
  }

  const { error, retry, status } = source
  // A failed read with proposals still in hand. applyLook reports such a source as ready so that
  // the cards stay, and the error goes to the deck separately with its retry. While a new read is
  // loading, the notice is gone.
  const isStale = status !== 'loading' && error != null && source.proposals.length > 0
  // Reads the host's unshaped source on purpose, because shapeQuiz removes the back of a card and
  // the explanation would be lost.
  const explanationOf = (item: DeckItem): ReactNode => {
    const own = source.proposals.find(({ id }) => id === item.id)
    return own && (face ? face(own, 'back') : own.back?.text)
  }
  // Browse settings of the host replace those of the look as a whole; the two are not merged.
  const lookBrowse: BrowseSettings | undefined = browse ?? row.deck.browse
  // Values other than undefined and false turn the list on, and the value itself is passed on as
  // jump, which is how "pinned" gets through.
  const offersCards = props.cards !== undefined && props.cards !== false
  const hasFaceAlone = (look === 'quiz' || look === 'answer') && face !== undefined

  // The deck gets the shaped source, while errors and retry come from the host's. Undo keys of the
  // host are added to those of the look. The counter is dropped in full screen with atOnce, even
  // if count was not false.
  const deck = (
    <ProposalDeckModes
      {...row.deck}
      source={shaped.source}
      many={many}
      layout={isInFocus && props.atOnce ? 'fill' : LAYOUTS[shownPlace]}
      sizesItself={shownPlace === 'box'}
      keyScope={shownPlace === 'screen' || shownPlace === 'page' ? 'page' : 'focus'}
      labels={labels}
      exitLabel={exit?.label}
      onExit={exit && (() => exit.run())}
      onComplete={props.onDone}
      empty={props.empty}
      menu={props.menu}
      renderProposalInfo={props.info}
      details={props.details && ((item) => detailsOf(ofProposal(props.details)(item)))}
      renderEndBody={props.summary}
      endActions={props.finish}
      read={isStale ? { status: 'error', error, onRetry: retry, what: title ?? 'this list' } : undefined}
      browse={
        offersCards || props.freeBrowse
          ? { ...lookBrowse, ...(offersCards && { jump: props.cards }), free: props.freeBrowse }
          : lookBrowse
      }
      goTo={props.goTo}
      keyboard={props.keyboard}
      onWordsChange={props.onWordsChange}
      undoKeys={[...(row.deck.undoKeys ?? []), ...(props.undoKeys ?? [])]}
      edgeButtons={props.buttons}
      counter={props.count !== false && !(isInFocus && props.atOnce)}
      countValue={checkCount(props.count)}
      toolsBelow={look === 'quiz' && shownPlace === 'inline'}
      quietScale={checkScaleRow(props.scaleRow, look)}
      scaleEnds={isRateLook}
      tally={checkTally(props.tally)}
      timeLimit={props.timeLimit}
      speak={props.speak}
      retake={props.retake}
      revealAttempt={look === 'quiz' ? { explanation: explanationOf } : undefined}
      faceWithoutBack={hasFaceAlone}
      renderCardBody={
        look !== 'rows' && props.card ? (context) => ofProposal(props.card)(context.item, context) : undefined
      }
      renderCardActions={props.actions && ((context) => ofProposal(props.actions)(context.item, context))}
      renderFace={face && ((item, side) => ofProposal(face)(item, side))}
      renderChoice={
        look === 'quiz' && props.choice
          ? (item, answer) => {
              const proposal = proposals.get(item.id)
              // The host gets the full choice, found again by id. The card's own answers come
              // first, so they win over a shared answer with the same id.
              const choice = [...(proposal?.answers ?? []), ...shaped.source.answers].find(({ id }) => id === answer.id)
              return proposal && choice && props.choice?.(proposal, choice)
            }
          : undefined
      }
      answerNeeds={props.check && ((item, answerId, detail) => ofProposal(props.check)(item, answerId, detail))}
      renderCardTools={
        tools.length > 0
          ? (item) =>
              tools.map((tool) => (
                <Button
                  key={tool.label}
                  size="chip"
                  icon={tool.icon}
                  title={tool.title ?? tool.label}
                  aria-keyshortcuts={tool.key}
                  onClick={() => ofProposal(tool.run)(item)}
                >
                  {tool.label}
                </Button>
              ))
          : undefined
      }
      toolKeys={tools.map(({ key, label, run }) => ({ key, label, run: (item) => ofProposal(run)(item) }))}
      footnote={props.foot}
      tourKey={props.tour}
      groupLabels={props.groups}
      pickGroups={props.groups && Object.keys(props.groups)}
      reviewSwitch={props.switchTo && ((item, answerId) => ofProposal(props.switchTo)(item, answerId))}
    />
  )

  // The frame stays the same element whether it holds the deck or the error. Its role, modality
  // and fixed position all follow isScreen and change together, and a covered deck sits one step
  // below the modal layer.
  const frame = (
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: it is a dialog whenever it is modal.
    <div
      ref={(next) => {
        root.current = next
        setElement(next)
      }}
      className="orvek-sd-answer-deck"
      role={isScreen ? 'dialog' : 'region'}
      aria-modal={isScreen || undefined}
      aria-label={title ?? 'Cards to answer'}
      data-look={look}
      data-place={shownPlace}
      data-many={flag(many)}
      data-list-form={flag(hasListForm && !isInFocus)}
      data-surface={typeof props.surface === 'string' ? props.surface : undefined}
      style={isScreen ? { position: 'fixed', inset: 0, zIndex: MODAL_LAYER_Z - (isCovered ? 1 : 0) } : undefined}
    >
      {shaped.failure ? (
        <div className="orvek-sd-waiting">
          <ErrorBox
            className="orvek-sd-error"
            error={shaped.failure}
            message={String((shaped.failure as Error).message)}
          />
        </div>
      ) : isPortal ? (
        <PortalContainerProvider container={element}>{deck}</PortalContainerProvider>
      ) : (
        deck
      )}
    </div>
  )
  return isPortal ? createPortal(<FloatingLayer>{frame}</FloatingLayer>, document.body) : frame
}

/**
 * An array is taken for detail rows and filtered, so a host that wants to draw several nodes must
 * wrap them in one element.
 */
const detailsOf = (details: unknown): ReactNode =>
  Array.isArray(details) ? <DetailRows rows={keepDetailRows(details)} /> : (details as ReactNode)
