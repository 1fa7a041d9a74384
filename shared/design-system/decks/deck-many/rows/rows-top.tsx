// Above the rows: how many are answered, and what the person can do with the list.
import { DECK_TEXTS, fillIn } from '@quendal/design-system/deck-rules/texts'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { DeckKeyList } from '@quendal/design-system/swipe-deck/study-menu'
import { EllipsisGlyph, Maximize2Glyph, Undo2Glyph, XGlyph } from '@quendal/icons/glyphs'
import { useState } from 'react'
import type { ProposalRowsProps } from './props'
import { ROW_KEYS } from './use-row-keys'
import type { Rows } from './use-rows'

/**
 * Once all is done the bar, the menu and the focus button go, and the counter stays for screen
 * readers alone. The exit and undo buttons do not depend on that, so the last answer can still be
 * undone when the view allows it.
 */
export function RowsTop({ rows: list, props }: { rows: Rows; props: ProposalRowsProps }) {
  // The exit and focus buttons are drawn when the host gives onExit and focus. exitLabel falls
  // back to 'Exit' only when it is undefined; as the exit button shows a glyph alone, the label
  // serves as its name and its tooltip.
  const { view, onExit, exitLabel = 'Exit', focus } = props
  // With 3 of 12 rows answered the bar is 25% wide, and a list without rows gets 0% instead of a
  // division by zero. In batches the counter says how many are left, otherwise '3 of 12'; the
  // place of the batch is a tooltip, left out when there is just one.
  const { rows, open, answeredCount, isBatched, isAllDone, batch } = list
  // The popover is controlled, so it opens and closes through this state, which its onOpenChange
  // sets. The state is lost when ProposalRows draws its loading or error line instead, so the menu
  // is closed afterwards.
  const [isMenuOpen, setMenuOpen] = useState(false)
  return (
    <div className="orvek-sd-rows-top">
      {onExit && (
        <button
          type="button"
          className="orvek-sd-rows-undo orvek-sd-rows-exit"
          aria-label={exitLabel}
          title={exitLabel}
          data-testid="proposal-rows-exit"
          onClick={onExit}
        >
          <XGlyph aria-hidden />
        </button>
      )}
      {!isAllDone && (
        <div
          className="orvek-sd-rows-bar"
          role="progressbar"
          aria-label="Answered"
          aria-valuemin={0}
          aria-valuemax={rows.length}
          aria-valuenow={answeredCount}
        >
          <span style={{ width: `${rows.length > 0 ? (answeredCount / rows.length) * 100 : 0}%` }} />
        </div>
      )}
      <span
        className={isAllDone || props.count === false ? 'orvek-sd-rows-counter orvek-sd-sr' : 'orvek-sd-rows-counter'}
        data-quiet=""
        data-testid="proposal-rows-counter"
        title={batch.of > 1 ? `Batch ${batch.at} of ${batch.of}` : undefined}
      >
        <b>{isBatched ? `${open.length} left` : `${answeredCount} of ${rows.length}`}</b>
        {view.unsaved > 0 && (
          <span className="orvek-sd-unsaved" role="status" data-testid="swipe-deck-unsaved">
            {' · '}
            {fillIn(DECK_TEXTS.notSaved, { n: view.unsaved })}
          </span>
        )}
      </span>
      {!isAllDone && (
        <Popover open={isMenuOpen} onOpenChange={setMenuOpen}>
          <PopoverTrigger asChild>
            <button
              type="button"
              className="orvek-sd-rows-undo orvek-sd-rows-menu"
              aria-label="Menu"
              title="Menu"
              data-testid="proposal-rows-menu"
            >
              <EllipsisGlyph aria-hidden />
            </button>
          </PopoverTrigger>
          <PopoverContent align="end" sizing="fit" padding="sm" data-deck-menu="" aria-label="Menu">
            {props.menu}
            <DeckKeyList entries={ROW_KEYS} />
          </PopoverContent>
        </Popover>
      )}
      {focus && !isAllDone && (
        <button
          type="button"
          className="orvek-sd-rows-undo orvek-sd-rows-focus"
          aria-label={focus.label}
          title={focus.label}
          data-testid="proposal-rows-focus"
          onClick={() => focus.run()}
        >
          <Maximize2Glyph aria-hidden />
          <span>{focus.label}</span>
        </button>
      )}
      {view.canUndo && (
        <button
          type="button"
          className="orvek-sd-rows-undo"
          aria-label="Undo"
          title="Undo"
          aria-keyshortcuts="Z Control+Z Meta+Z"
          onClick={list.answers.undo}
        >
          <Undo2Glyph aria-hidden />
          <span>Undo</span>
        </button>
      )}
    </div>
  )
}
