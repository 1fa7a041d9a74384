// Draws one card. What an answer does is the deck's, reached through the callbacks.
import { flag } from '@quendal/design-system/attributes'
import { degreeAnswer } from '@quendal/design-system/deck-rules/degrees'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import { marksOf } from '@quendal/design-system/deck-rules/marks'
import type {
  AnswerDetail,
  CardChoice,
  DeckItem,
  DeckRules,
  DeckState,
  Degree,
} from '@quendal/design-system/deck-rules/records'
import type { DeckLabels } from '@quendal/design-system/deck-rules/texts'
import { RotateCcwGlyph } from '@quendal/icons/glyphs'
import { type FocusEvent, type ReactNode, type RefObject, useLayoutEffect, useRef } from 'react'
import { AttemptResult, type AttemptReveal } from './attempt-result'
import { CardFields } from './card-fields'
import { CardKicker } from './card-kicker'
import { CardText } from './card-text'
import { ChoicesRow } from './choices-row'
import { DegreeRow } from './degree-row'
import { hasMedia, MediaElement, MemberButton, PhotoGrid } from './media'
import { MoreAnswers } from './more-answers'
import { ToolsRow } from './tools-row'
import { useCardFit } from './use-card-fit'

/**
 * What the person has picked so far comes in through these props and goes out through the
 * callbacks; the face stores none of it.
 */
interface CardFaceProps {
  item: DeckItem
  state: DeckState
  rules: DeckRules
  labels: DeckLabels
  /** Whether buttons tell their keys. */
  keys: boolean
  /**
   * Leaves the suggestion out of the fields below the answers.
   */
  clean?: boolean
  /**
   * Draws the answers as a row of choices on the card. Otherwise MoreAnswers takes that place, and
   * the tools row moves along with it.
   */
  showChoices?: boolean
  choiceIdentity?: boolean
  drawChoice?(answer: CardChoice): ReactNode
  reveal?: AttemptReveal
  onPrevious?(): void
  /**
   * The direction is null for an answer picked from MoreAnswers, where no edge belongs to it.
   */
  onChoose(answer: CardChoice, direction: Direction | null): void
  /**
   * 'page' marks the layer only while no picture takes the stage.
   */
  titleSize?: 'page' | 'fit'
  /**
   * 'stage' takes effect only if the shown side or one of the members has a picture.
   */
  mediaLayout: 'stage' | 'thumb'
  photoYields?: boolean
  detail: AnswerDetail | null
  /**
   * Receives the whole detail with the change worked in, not the change alone.
   */
  onDetail(detail: AnswerDetail): void
  degree?: Degree
  scaleEnds?: boolean
  onDegree(value: number | undefined, band: number | undefined): void
  predict?: Degree
  onPredict(value: number | undefined, band: number | undefined): void
  /**
   * Shows the question above the prediction scale, and has no effect without predict.
   */
  askPredict?: boolean
  /**
   * Shown on the back only, so that it can be compared with what is revealed there.
   */
  predicted?: string
  /** Nothing for a card without sides. */
  side?: 'front' | 'back'
  turnLabel: string
  onTurn(): void
  /** A host's own face, in place of the text. */
  face?: ReactNode
  body?: ReactNode
  /**
   * Called when the keyboard focus leaves the body, not when it moves between controls within it.
   */
  onBodyLeft?(): void
  actions?: ReactNode
  info?: ReactNode
  /** The button that opens the details. */
  details?: ReactNode
  tools?: ReactNode
  notice?: ReactNode
  onClick(target: Element): void
  onDoubleClickWord?(word: number): void
  onOpenPart?(word: number): void
  /** Offers to mark words, and says how else it is done. */
  markHint?: string
  layerRef: RefObject<HTMLDivElement | null>
  /** Once, when the card comes. */
  onMounted(layer: HTMLDivElement): void
}

/** A focused control that sticky rows hide is scrolled into the part of the layer that is left. */
function keepInView({ target, currentTarget }: FocusEvent<HTMLElement>): void {
  const layer = currentTarget.closest<HTMLElement>('.orvek-sd-layer')
  // Measures in the next frame, after the browser's own scrolling for the focus. The control may
  // have been removed by then, hence the isConnected test.
  requestAnimationFrame(() => {
    // A control inside a sticky row cannot be hidden by that row, so nothing is scrolled for it.
    if (!layer || !target.isConnected || target.closest('[data-sd-stick]')) return
    const foot = layer.querySelector('[data-sd-stick="top"]')?.getBoundingClientRect().top
    const box = target.getBoundingClientRect()
    // With the sticky row's top at 500 and the control's bottom at 520, 28 pixels are missing: 20
    // hidden and 8 of air. Without such a row it is 0.
    const hidden = foot ? box.bottom + 8 - foot : 0
    // Never scrolls further than the control's distance from the layer's top, so a tall control
    // keeps its beginning in view: 28 missing but 15 above it scrolls by 15.
    if (hidden > 0) layer.scrollTop += Math.min(hidden, box.top - layer.getBoundingClientRect().top)
  })
}

/**
 * First settles what the shown side has to offer, then whether its pictures take the stage, and
 * most of the layout follows from that. On the stage the pictures go into the grid and the fields
 * are left out, with the reason as a line of its own.
 */
export function CardFace(props: CardFaceProps) {
  const { item, state, rules, labels, keys, clean, side, detail, degree, predict, reveal, titleSize, face, notice } =
    props
  // A ref of its own beside layerRef, because the shared one may come to point at another card's
  // layer.
  const layer = useRef<HTMLDivElement>(null)
  const card = useRef<HTMLDivElement>(null)
  const isBack = side === 'back'
  // A back without media shows none; it does not fall back on the front's picture.
  const shownMedia = isBack ? item.back?.media : item.media
  // Members belong to the front, so the back has none to switch off.
  const members = isBack ? [] : (item.members ?? [])
  const membersHavePictures = members.some(({ media }) => hasMedia(media))
  const isStaged = props.mediaLayout === 'stage' && (hasMedia(shownMedia) || membersHavePictures)
  const text = isBack ? (item.back?.text ?? '') : item.text
  // The ids of the members that the person has switched off; without a detail all are on.
  const off = detail?.off ?? []

  // Keeps the callback of the first render, so that a new function does not run the effect below
  // again.
  const mounted = useRef(props.onMounted)
  const { layerRef } = props
  useLayoutEffect(() => {
    const element = layer.current
    if (!element) return
    // Set before the callback runs, so that the layer can already be found through the shared ref.
    layerRef.current = element
    mounted.current(element)
    return () => {
      // Cleared only while it still points here; another card's layer may have taken the ref in
      // the meantime, and must not be lost.
      if (layerRef.current === element) layerRef.current = null
    }
  }, [layerRef])

  // Notice and reveal go in as booleans, so their coming and going is a change, but a new node for
  // the same notice is not.
  useCardFit(layer, card, {
    item,
    titleSize,
    isStaged,
    hasFace: Boolean(face),
    changes: [text, side, Boolean(notice), Boolean(reveal), state.parts, detail],
  })

  function toggleMember(id: string): void {
    // Filtering shows whether the id was there. With a and b off, toggling a leaves the shorter
    // list b, so a is on again; toggling c shortens nothing, so c is added.
    const others = off.filter((other) => other !== id)
    props.onDetail({ ...detail, off: others.length < off.length ? others : [...off, id] })
  }

  // Built once here because it has two possible places, beside the choices or in MoreAnswers.
  const toolsRow = props.tools && (
    <ToolsRow moreLabel={labels.toolsMore} backLabel={labels.toolsBack}>
      {props.tools}
    </ToolsRow>
  )

  // The layer takes focus from code but not from the Tab key. Members without pictures are listed
  // as buttons below the words, even when the card's own picture is on the stage.
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the deck's keys do the same.
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout.
    <div
      ref={layer}
      className="orvek-sd-layer"
      data-sd-item={item.id}
      data-sd-title={titleSize === 'page' && !isStaged ? 'page' : undefined}
      data-media={isStaged ? 'stage' : undefined}
      data-sd-photo-yields={flag(props.photoYields)}
      data-group={flag(isStaged && membersHavePictures)}
      data-side={side}
      role="group"
      tabIndex={-1}
      aria-label={[item.kicker, text].filter(Boolean).join(': ')}
      onClick={({ target }) => target instanceof Element && props.onClick(target)}
      onDoubleClick={({ target }) => {
        // A double click may land on an element within a word, so the nearest marked ancestor is
        // looked up; its attribute holds the word's number.
        const word = target instanceof Element && target.closest('[data-sd-t]')
        if (word) props.onDoubleClickWord?.(Number(word.getAttribute('data-sd-t')))
      }}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: it only follows the keyboard. */}
      <div ref={card} className="orvek-sd-card" onFocus={keepInView}>
        {isStaged ? (
          <PhotoGrid item={isBack ? { media: shownMedia } : item} off={off} onToggle={toggleMember} />
        ) : (
          hasMedia(shownMedia) && <MediaElement media={shownMedia} />
        )}
        <div className={isStaged ? 'orvek-sd-photo-words' : 'orvek-sd-words'}>
          <CardKicker item={item} info={props.info} actions={props.actions} details={props.details} />
          <CardText
            item={item}
            state={state}
            rules={rules}
            side={side}
            face={face}
            isStaged={isStaged}
            onOpenPart={props.onOpenPart}
          />
          {isBack && props.predicted && (
            <p className="orvek-sd-predicted" data-testid="swipe-deck-predicted">
              {props.predicted}
            </p>
          )}
          {isStaged && item.reason && <p className="orvek-sd-photo-line">{item.reason}</p>}
          {props.markHint && !isBack && !face && (
            <button
              type="button"
              className="orvek-sd-mark-words"
              onClick={() => props.onOpenPart?.(marksOf(state, item)[0]?.start ?? 0)}
            >
              {props.markHint}
            </button>
          )}
        </div>
        {members.length > 0 && !(isStaged && membersHavePictures) && (
          <div className="orvek-sd-members">
            {members.map((member) => (
              <MemberButton key={member.id} member={member} isOff={off.includes(member.id)} onToggle={toggleMember}>
                {hasMedia(member.media) && <MediaElement media={member.media} size="small" />}
              </MemberButton>
            ))}
          </div>
        )}
        {props.body && (
          // biome-ignore lint/a11y/noStaticElementInteractions: it only hears that the keyboard has left.
          <div
            className="orvek-sd-body"
            onBlur={({ currentTarget, relatedTarget }) => {
              // Focus is also lost when the person switches to another window. The document has no
              // focus then, so that does not count as leaving the body.
              if (document.hasFocus() && !currentTarget.contains(relatedTarget)) props.onBodyLeft?.()
            }}
          >
            {props.body}
          </div>
        )}
        {predict && props.askPredict && (
          <p className="orvek-sd-predict-ask" data-testid="swipe-deck-predict-ask">
            {degreeAnswer(predict).label}
          </p>
        )}
        {predict && !isBack && (
          <DegreeRow
            degree={predict}
            keys={keys}
            current={detail?.predicted}
            currentBand={detail?.predictedBand}
            onPick={props.onPredict}
          />
        )}
        {degree && (
          <DegreeRow
            degree={degree}
            keys={keys}
            current={detail?.degree}
            currentBand={detail?.band}
            ends={props.scaleEnds}
            onPick={props.onDegree}
          />
        )}
        {side && (
          <div className="orvek-sd-turnrow">
            <button
              type="button"
              className="orvek-sd-turn"
              data-testid="swipe-deck-turn"
              aria-keyshortcuts={keys ? 'Space' : undefined}
              onClick={props.onTurn}
            >
              <RotateCcwGlyph aria-hidden />
              {props.turnLabel}
            </button>
          </div>
        )}
        {notice && <div className="orvek-sd-notice-slot">{notice}</div>}
        {props.showChoices ? (
          <div className="orvek-sd-choices">
            {toolsRow}
            <ChoicesRow
              keyMap={item.answers}
              more={item.more}
              labels={labels}
              keys={keys}
              identity={props.choiceIdentity}
              reveal={reveal}
              drawChoice={props.drawChoice}
              onChoose={props.onChoose}
            />
          </div>
        ) : (
          <MoreAnswers item={item} keys={keys} tools={toolsRow} onChoose={(answer) => props.onChoose(answer, null)} />
        )}
        <AttemptResult reveal={reveal} labels={labels} onPrevious={props.onPrevious} />
        {!isStaged && (
          <CardFields
            item={item}
            fields={(isBack ? item.back?.fields : item.fields) ?? []}
            labels={labels}
            showsSuggestion={!clean}
          />
        )}
      </div>
    </div>
  )
}
