// Answers a selection of proposals with one press, key or drag, after a question.
import { flag } from '@quendal/design-system/attributes'
import { CornerButton } from '@quendal/design-system/deck-card/buttons'
import { AnswerGlyph } from '@quendal/design-system/deck-card/glyphs'
import { HostPart } from '@quendal/design-system/deck-card/host-part'
import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import { DECK_TEXTS } from '@quendal/design-system/deck-rules/texts'
import { ErrorBox } from '@quendal/design-system/errors'
import { CheckGlyph, Undo2Glyph } from '@quendal/icons/glyphs'
import type { CSSProperties } from 'react'
import { cardsElsewhere, RefusalPanel } from '../../swipe-deck/refusal-panel'
import { isOpen } from '../item-facts'
import { BatchConfirmSheet } from './batch-confirm-sheet'
import { type ProposalDeckProps, type SideName, toneOf } from './props'
import { nameOf } from './selection'
import { useTileKeys } from './use-tile-keys'
import { type Tiles, useTiles } from './use-tiles'

/**
 * Draws the tally, the side buttons, the grid of tiles and, while a question is open, the sheet
 * over them. A press on a side button, a key and a drag all end in the same `ask` of `useTiles`,
 * and no answer is committed before `confirm`. Undo goes straight to the controller.
 */
export function ProposalDeck(props: ProposalDeckProps) {
  const { controller, view, sides } = props
  // Both hooks stand before the early returns, since React needs the same hooks in the same order
  // on each render. The keys come second because they act on what `useTiles` returns.
  const tiles = useTiles(props)
  useTileKeys(props, tiles)

  // Neither the loading line nor the error box carries `tiles.root`, so that ref is empty until
  // the stage itself is drawn.
  if (view.status === 'loading') return <div className="orvek-sd-list-line" aria-busy="true" />
  if (view.status === 'error') {
    return <ErrorBox error={view.readError} operation="Read the list" origin="design-system/ProposalDeck" />
  }

  const { open, selected, isAll, asked } = tiles
  // An open question keeps its side lit after the drag has ended and `tiles.hot` is back to null.
  // Asking by key or button lights the side in the same way.
  const hotName = asked?.side ?? tiles.hot
  // This is undefined for a side without an answer; the wash then has no tone, and no sheet is
  // drawn.
  const hotSide = hotName && sides[hotName]
  // The frame is inert while a question is open, so the sheet has to stay outside it to be usable.
  // The root's `tabIndex` of -1 lets `closeQuestion` focus it from code. A drag writes the style
  // properties straight to the element; React leaves them alone on later renders because the
  // values given here do not change. The sheet's count and sentence come from `asked.items`, so
  // they keep to what was asked even if the view changes meanwhile.
  return (
    <div
      ref={tiles.root}
      className="orvek-sd orvek-sd-many-stage"
      data-layout="fill"
      tabIndex={-1}
      style={{ '--sd-many-dx': '0px', '--sd-many-tilt': '0deg' } as CSSProperties}
    >
      <div
        className="orvek-sd-many-wash"
        aria-hidden
        data-tone={hotSide ? toneOf(hotSide) : undefined}
        data-asked={flag(asked)}
      />
      <div className="orvek-sd-frame" inert={asked !== null}>
        <div className="orvek-sd-many-tally" aria-live="polite" data-testid="proposal-many-tally">
          <b>{selected.length}</b> of {open.length} selected
        </div>
        <CornerButton
          corner="tr"
          label={isAll ? 'Select none' : 'Select all'}
          shortcut="Ctrl+A"
          pressed={isAll}
          disabled={open.length === 0}
          onClick={tiles.selectAll}
        >
          <CheckGlyph aria-hidden />
        </CornerButton>
        <SideButton name="left" props={props} tiles={tiles} isHot={hotName === 'left'} />
        <SideButton name="right" props={props} tiles={tiles} isHot={hotName === 'right'} />
        <div className="orvek-sd-stage orvek-sd-many-body-stage">
          {tiles.question && <p className="orvek-sd-many-question">{tiles.question}</p>}
          {props.stale}
          <Refusal props={props} />
          <Grid props={props} tiles={tiles} />
        </div>
        <CornerButton corner="bl" label="Undo" shortcut="Z" disabled={!view.canUndo} onClick={controller.undo}>
          <Undo2Glyph aria-hidden />
        </CornerButton>
      </div>
      {asked && hotSide && (
        <BatchConfirmSheet
          side={asked.side}
          tone={toneOf(hotSide)}
          destructive={hotSide.destructive}
          answer={hotSide.answer}
          count={asked.items.length}
          sentence={props.consequence(
            asked.items.map(({ id }) => id),
            hotSide.answer,
          )}
          onConfirm={tiles.confirm}
          onCancel={tiles.closeQuestion}
        />
      )}
    </div>
  )
}

interface PartProps {
  props: ProposalDeckProps
  tiles: Tiles
}

/**
 * Offers one side's answer for the whole selection. A click only opens the question, as the arrow
 * key named in `aria-keyshortcuts` does.
 */
function SideButton({ name, props, tiles, isHot }: PartProps & { name: SideName; isHot: boolean }) {
  const side = props.sides[name]
  if (!side) return null
  const { answer } = side
  const count = tiles.selected.length
  // For an answer labelled "Keep", 3 selected tiles give "Keep 3", or "Keep all 3" when no open
  // one is left out.
  const label = `${answer.label} ${tiles.isAll ? 'all ' : ''}${count}`
  return (
    <button
      type="button"
      className="orvek-sd-edge orvek-sd-many-edge"
      data-dir={name}
      data-tone={toneOf(side)}
      data-hot={flag(isHot)}
      aria-label={label}
      title={label}
      aria-keyshortcuts={name === 'left' ? 'ArrowLeft' : 'ArrowRight'}
      disabled={count === 0}
      onClick={() => tiles.ask(name)}
    >
      <AnswerGlyph answer={answer} dir={name} meaning />
      <span className="orvek-sd-many-edge-count">{count}</span>
      <span className="orvek-sd-many-edge-word">{answer.label}</span>
    </button>
  )
}

/** Tells of the first answer that was refused; its buttons are for all of them. */
function Refusal({ props: { controller, view } }: { props: ProposalDeckProps }) {
  // Dismissed refusals stay in this list; they are only passed over when choosing which one to
  // show. The panel goes away once all are dismissed.
  const refusals = [...view.refusals.values()]
  const refusal = refusals.find(({ dismissed }) => !dismissed)
  if (!refusal) return null
  return (
    <RefusalPanel
      refusal={refusal}
      cards={cardsElsewhere(refusal, controller)}
      labels={DECK_TEXTS}
      onRetry={() => {
        // The loop walks the array copied for this render, so it is not disturbed if a retry
        // changes the map. Retries are started without waiting for one another, and dismissed
        // refusals are retried too.
        for (const each of refusals) void controller.retryRefusal(each)
      }}
      onDismiss={() => {
        for (const each of refusals) controller.dismissRefusal(each)
      }}
    />
  )
}

function Grid({ props, tiles }: PartProps) {
  const { empty } = props
  // `shown` still holds tiles on their way out, so the empty text waits until the last one has
  // left.
  if (tiles.shown.length === 0) {
    return (
      <div className="orvek-sd-many-empty">
        <b>{empty?.title ?? 'Nothing left to review.'}</b>
        {empty?.line && <p>{empty.line}</p>}
        {empty?.action}
      </div>
    )
  }
  // The pointer handler sits on the group, so a drag can begin on a tile or in a gap between
  // tiles. It moves the tiles together, as the offsets are set on the root and not on a single
  // tile.
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout.
    <div
      role="group"
      aria-label="Proposals"
      className="orvek-sd-many-grid"
      data-dragging={flag(tiles.hot)}
      onPointerDown={tiles.startDrag}
    >
      {tiles.shown.map((item) => (
        <Tile key={item.id} item={item} props={props} tiles={tiles} />
      ))}
    </div>
  )
}

/**
 * Draws one proposal as a checkbox. The kicker is left out in two cases: where the shared question
 * already stands above the grid, and where the item has no text, since `nameOf` then shows the
 * kicker as the name.
 */
function Tile({ item, props, tiles }: PartProps & { item: DeckItem }) {
  const { renderProposalInfo } = props
  const proposal = props.proposalOf(item.id)
  // The grid gets only open tiles and leaving ones, so a tile that is not open must be leaving. It
  // can no longer be pressed or tabbed to, and is hidden from assistive technology while it moves
  // out.
  const isLeaving = !isOpen(props.view, item)
  // This is false for an answered item even when all are selected, so a leaving tile loses its
  // check mark.
  const isSelected = tiles.isSelected(item)
  return (
    // biome-ignore lint/a11y/useSemanticElements: a tile holds more than a checkbox may.
    <button
      type="button"
      role="checkbox"
      className="orvek-sd-many-tile"
      aria-checked={isSelected}
      aria-label={nameOf(item)}
      aria-hidden={isLeaving || undefined}
      disabled={isLeaving}
      tabIndex={isLeaving ? -1 : undefined}
      data-leaving={isLeaving ? tiles.leavesTo : undefined}
      onClick={() => tiles.toggle(item.id)}
    >
      <span className="orvek-sd-many-check">{isSelected && <CheckGlyph aria-hidden />}</span>
      {item.kicker && item.text && !tiles.question && <span className="orvek-sd-many-kicker">{item.kicker}</span>}
      <span className="orvek-sd-many-value">{nameOf(item)}</span>
      {renderProposalInfo && proposal && (
        <span className="orvek-sd-many-info">
          <HostPart what="proposal information" draw={() => renderProposalInfo(proposal)} />
        </span>
      )}
    </button>
  )
}
