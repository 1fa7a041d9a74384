// What stands above and below the cards.
import { flag } from '@quendal/design-system/attributes'
import { Button } from '@quendal/design-system/control-button'
import { CopiedCheck, useCopyFlash } from '@quendal/design-system/copy-flash'
import { CornerButton } from '@quendal/design-system/deck-card/buttons'
import { deckSummary, deckTranscript } from '@quendal/design-system/deck-rules/summary'
import { fillIn } from '@quendal/design-system/deck-rules/texts'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import {
  ChevronLeftGlyph,
  ChevronRightGlyph,
  CircleQuestionMarkGlyph,
  EllipsisGlyph,
  Undo2Glyph,
  XGlyph,
} from '@quendal/icons/glyphs'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { type ReactNode, useState } from 'react'
import type { DeckRun } from './run/use-deck-run'
import { type DeckKey, ROW, StudyMenu, studyKeys } from './study-menu'

export function TopBar({ run, onHelp }: { run: DeckRun; onHelp(): void }) {
  const { props, labels, view, walk, rules, state } = run
  const [menuOpen, setMenuOpen] = useState(false)
  const { copied, copies, flash } = useCopyFlash()
  const position = run.index
  const close = (does: () => void) => () => {
    setMenuOpen(false)
    does()
  }
  const keys: DeckKey[] = props.study
    ? studyKeys(run.grades?.bands?.length ?? 2)
    : [
        { keys: '← →', does: run.item?.answers.left || run.item?.answers.right ? labels.answer : labels.browse },
        ...(props.browse ? [{ keys: 'K J', does: 'Move' }] : []),
        { keys: 'Z', does: labels.undo },
      ]
  async function copy() {
    const text = deckTranscript(deckSummary(view.items, view.state, rules), rules)
    const done = await copyTextToClipboard(text)
    run.say(done ? labels.copied : labels.copyFailed)
    if (done) flash()
    else run.hint(labels.copyFailed)
  }
  return (
    <div className="orvek-sd-top">
      {props.onExit && (
        <CornerButton
          corner="tl"
          label={labels.exit}
          shortcut={props.layout === 'fullscreen' ? 'Escape' : undefined}
          onClick={() => props.onExit?.()}
        >
          <XGlyph aria-hidden />
        </CornerButton>
      )}
      {state.looksThrough && (
        <Button size="sm" onClick={() => run.patch({ looksThrough: false, endOfSet: false })}>
          {state.endOfSet ? `${labels.endOfSet} · ${labels.backToCards}` : labels.backToCards}
        </Button>
      )}
      <span className="orvek-sd-corner-slot" />
      <CornerButton corner="help" label={labels.help} shortcut="?" onClick={onHelp}>
        <CircleQuestionMarkGlyph aria-hidden />
      </CornerButton>
      <Popover open={menuOpen} onOpenChange={setMenuOpen}>
        <PopoverTrigger asChild>
          <CornerButton corner="menu" label={labels.menu}>
            {copied ? <CopiedCheck copies={copies} /> : <EllipsisGlyph aria-hidden />}
          </CornerButton>
        </PopoverTrigger>
        <PopoverContent align="end" sizing="fit" padding="sm" data-deck-menu="" aria-label={labels.menu}>
          {props.menu}
          <StudyMenu
            labels={labels}
            onBrowse={props.browse && ((by) => void run.step(by))}
            canBack={position > 0}
            canForward={position + 1 < walk.steps.length}
            onCards={props.browse?.jump ? close(() => run.patch({ box: { kind: 'jump' } })) : undefined}
            onAnswered={close(() => run.patch({ reviews: true }))}
            onCopy={close(() => void copy())}
            onHelp={close(onHelp)}
            keyList={keys}
          />
          {props.browse && (
            <Button {...ROW} onClick={close(() => run.patch({ looksThrough: true }))}>
              {labels.browse}
            </Button>
          )}
        </PopoverContent>
      </Popover>
    </div>
  )
}

interface BottomBarProps {
  run: DeckRun
  seconds: number | undefined
  children?: ReactNode
}

export function BottomBar({ run, seconds, children }: BottomBarProps) {
  const { props, labels, view, item, entry, walk, state } = run
  const cards = walk.steps.filter(({ kind }) => kind === 'card')
  const at = cards.findIndex(({ id }) => id === entry?.id) + 1
  const { countValue = at > 0 ? { at, of: Math.max(view.total ?? 0, cards.length) } : undefined } = props
  const foot = item && props.footnote?.(item)
  const { tally } = props
  return (
    <div className="orvek-sd-bottom">
      {props.undo !== false && (
        <CornerButton corner="bl" label={labels.undo} shortcut="Z" disabled={!view.canUndo} onClick={run.undo}>
          <Undo2Glyph aria-hidden />
        </CornerButton>
      )}
      <div className="orvek-sd-footnote">
        {foot ??
          (props.counter !== false && countValue && (
            <span className="orvek-sd-counter">
              {fillIn(labels.position, { n: countValue.at, total: countValue.of })}
            </span>
          ))}
        {tally && (
          <span className="orvek-sd-tally">
            {[
              `${tally.right} ${labels.tallyRight}`,
              tally.partly !== undefined && `${tally.partly} ${labels.tallyPartly}`,
              `${tally.wrong} ${labels.tallyWrong}`,
            ]
              .filter(Boolean)
              .join(' · ')}
          </span>
        )}
        {seconds !== undefined && (
          <span className="orvek-sd-seconds" role="timer" data-low={flag(seconds <= 5)}>
            {fillIn(labels.secondsLeft, { n: seconds })}
          </span>
        )}
        {view.unsaved > 0 && (
          <span className="orvek-sd-unsaved" role="status" data-testid="swipe-deck-unsaved">
            {fillIn(labels.notSaved, { n: view.unsaved })}
          </span>
        )}
        {state.last && view.unsaved === 0 && (
          <span className="orvek-sd-last" title={state.last.text}>
            {labels.lastAnswer}: {view.receipt ?? state.last.label}
          </span>
        )}
      </div>
      {props.browse && view.items.length > 1 && (
        <div className="orvek-sd-browse">
          <CornerButton
            corner="br"
            label={labels.browseBack}
            shortcut="K"
            disabled={run.index <= 0}
            onClick={() => void run.step(-1)}
          >
            <ChevronLeftGlyph aria-hidden />
          </CornerButton>
          <CornerButton
            corner="br"
            label={labels.browseForward}
            shortcut="J"
            disabled={run.index + 2 >= walk.steps.length && !walk.steps.slice(0, -1).every(walk.isDone)}
            onClick={() => void run.step(1)}
          >
            <ChevronRightGlyph aria-hidden />
          </CornerButton>
        </div>
      )}
      {children}
    </div>
  )
}
