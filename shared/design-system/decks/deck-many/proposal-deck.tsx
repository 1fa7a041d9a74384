// Answers a selection of proposals with one press, key or drag, after a question.
import { flag } from '@quendal/design-system/attributes'
import type { DeckController, DeckView } from '@quendal/design-system/deck-answers/deck-controller'
import { CornerButton } from '@quendal/design-system/deck-card/buttons'
import { AnswerGlyph } from '@quendal/design-system/deck-card/glyphs'
import { HostPart } from '@quendal/design-system/deck-card/host-part'
import { buzz, useReadClicks } from '@quendal/design-system/deck-hand'
import { stepOfOps } from '@quendal/design-system/deck-rules/operations'
import type { CardChoice, DeckItem, Proposal } from '@quendal/design-system/deck-rules/records'
import { DECK_TEXTS } from '@quendal/design-system/deck-rules/texts'
import { ErrorBox } from '@quendal/design-system/errors'
import { useEscapeLayer } from '@quendal/design-system/layers'
import { prefersReducedMotion } from '@quendal/design-system/reduced-motion'
import { startPointerDrag } from '@quendal/design-system/window-drag'
import { CheckGlyph, Undo2Glyph } from '@quendal/icons/glyphs'
import {
  type CSSProperties,
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  useEffect,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { cardsOfUndo, RefusalPanel } from '../swipe-deck/refusal-panel'
import { useCompletion } from './use-completion'
import { type ListKey, useListKeys } from './use-list-keys'

const ASK_PX = 96
const DRAG_START_PX = 10
const LEAVE_MS = 360

type SideName = 'left' | 'right'

export interface Side {
  readonly answer: CardChoice
  readonly destructive: boolean
}

interface BatchConfirmSheetProps {
  side: SideName
  tone: string
  destructive: boolean
  answer: CardChoice
  count: number
  sentence: string
  onConfirm(): void
  onCancel(): void
}

function BatchConfirmSheet(props: BatchConfirmSheetProps) {
  const { side, tone, destructive, answer, count, sentence, onConfirm, onCancel } = props
  const id = useId()
  const hasRead = useReadClicks()
  const cancel = useRef<HTMLButtonElement>(null)
  const confirm = useRef<HTMLButtonElement>(null)
  useLayoutEffect(() => {
    const first = destructive ? cancel : confirm
    first.current?.focus({ preventScroll: true })
  }, [destructive])
  useEscapeLayer(true, (event) => {
    event.preventDefault()
    onCancel()
  })

  function press(event: KeyboardEvent) {
    if (event.key === 'Escape') return
    event.stopPropagation()
    // The key that asked is still down, and has read nothing.
    if (event.repeat) event.preventDefault()
    if (event.key !== 'Tab') return
    event.preventDefault()
    const next = document.activeElement === confirm.current ? cancel : confirm
    next.current?.focus()
  }

  return (
    <div
      className="orvek-sd-many-sheet"
      role="alertdialog"
      aria-modal
      aria-labelledby={`${id}-title`}
      aria-describedby={`${id}-text`}
      data-from={side}
      data-tone={tone}
      data-variant={destructive ? 'destructive' : undefined}
      onKeyDown={press}
    >
      <div className="orvek-sd-many-sheet-body">
        <AnswerGlyph answer={answer} dir={side} meaning />
        <b id={`${id}-title`}>
          {answer.label} {count}
        </b>
        <p id={`${id}-text`}>{sentence}</p>
        <div className="orvek-sd-words-actions">
          <button ref={cancel} type="button" className="orvek-sd-many-sheet-cancel" onClick={onCancel}>
            Cancel
          </button>
          <button
            ref={confirm}
            type="button"
            className="orvek-sd-many-sheet-confirm"
            onClick={(event) => hasRead(event) && onConfirm()}
          >
            {answer.label}
          </button>
        </div>
      </div>
    </div>
  )
}

interface ProposalDeckProps {
  controller: DeckController
  view: DeckView
  proposalOf(id: string): Proposal | undefined
  sides: { readonly left?: Side; readonly right?: Side }
  startAll: boolean
  consequence(ids: readonly string[], answer: CardChoice): string
  renderProposalInfo?(proposal: Proposal): ReactNode
  stale?: ReactNode
  empty?: { readonly title?: string; readonly line?: string; readonly action?: ReactNode }
  keyScope: 'page' | 'focus'
  onComplete?(): void
}

const toneOf = ({ answer, destructive }: Side) => (destructive ? 'destructive' : (answer.tone ?? 'success'))

const nameOf = ({ text, kicker, id }: DeckItem) => text || kicker || id

export function ProposalDeck(props: ProposalDeckProps) {
  const { controller, view, sides, startAll, empty, keyScope, stale } = props
  const [selection, setSelection] = useState({ all: startAll, ids: new Set<string>() as ReadonlySet<string> })
  const [sheet, setSheet] = useState<{ ids: readonly string[]; side: SideName } | null>(null)
  const [leaving, setLeaving] = useState<{ ids: ReadonlySet<string>; side: SideName } | null>(null)
  const root = useRef<HTMLDivElement>(null)
  const [hot, setHot] = useState<SideName | null>(null)

  useEffect(() => {
    if (!leaving) return
    const timer = setTimeout(() => setLeaving(null), LEAVE_MS)
    return () => clearTimeout(timer)
  }, [leaving])

  const items = view.items.filter(({ readOnly }) => !readOnly)
  const open = items.filter(({ id }) => view.state.answers[id] === undefined && !view.setAside.has(id))
  useCompletion(view, view.status === 'ready' && items.length > 0 && open.length === 0, props.onComplete)
  const isSelected = (id: string) => selection.all !== selection.ids.has(id)
  const selected = open.filter(({ id }) => isSelected(id))
  const isAll = open.length > 0 && selected.length === open.length
  const shown = items.filter((item) => open.includes(item) || leaving?.ids.has(item.id))
  const [first] = shown
  const question =
    shown.length > 1 && first?.kicker && shown.every(({ text, kicker }) => text && kicker === first.kicker)
      ? first.kicker
      : undefined

  const selectAll = () => setSelection({ all: !isAll, ids: new Set() })
  function toggle(id: string) {
    const ids = new Set(selection.ids)
    if (!ids.delete(id)) ids.add(id)
    setSelection({ ...selection, ids })
  }

  function ask(side: SideName) {
    if (!sides[side] || selected.length === 0) return
    buzz(8)
    setSheet({ ids: selected.map(({ id }) => id), side })
  }

  function closeSheet() {
    setSheet(null)
    root.current?.focus({ preventScroll: true })
  }

  function confirm() {
    const side = sheet && sides[sheet.side]
    if (!side) return
    const ids = new Set(sheet.ids)
    const ops = sheet.ids.map((itemId) => ({ kind: 'answer', itemId, answer: side.answer.id }) as const)
    const step = stepOfOps(view.state, ops, () => undefined, sheet.side)
    void controller.commit({ ...step, ...(side.answer.final && { final: true }) })
    if (!prefersReducedMotion()) setLeaving({ ids, side: sheet.side })
    if (!selection.all) setSelection({ all: false, ids: new Set([...selection.ids].filter((id) => !ids.has(id))) })
    closeSheet()
  }

  useEscapeLayer(!sheet && selected.length > 0 && keyScope === 'page', () =>
    setSelection({ all: false, ids: new Set() }),
  )

  function press({ key, isCommand, act }: ListKey) {
    const gives = (name: SideName) => {
      const { shortcut, shortcuts = [] } = sides[name]?.answer ?? {}
      return [shortcut, ...shortcuts].some((own) => own?.toLowerCase() === key)
    }
    if (isCommand) {
      if (key === 'a') act(selectAll)
      else if (key === 'z' && view.canUndo) act(controller.undo)
    } else if (key === 'ArrowRight' || gives('right')) act(() => ask('right'))
    else if (key === 'ArrowLeft' || gives('left')) act(() => ask('left'))
    else if (key === 'a') act(selectAll)
    else if (key === 'Escape' && selected.length > 0) act(() => setSelection({ all: false, ids: new Set() }))
    else if ((key === 'z' || key === 'Backspace') && view.canUndo) act(controller.undo)
  }
  useListKeys({ root, scope: keyScope, off: sheet !== null, press })

  function startDrag(event: PointerEvent) {
    if (event.button !== 0 || selected.length === 0) return
    let live: boolean | undefined
    const place = (dx: number) => {
      root.current?.style.setProperty('--sd-many-dx', `${dx}px`)
      root.current?.style.setProperty('--sd-many-tilt', `${dx / 40}deg`)
      const towards = dx > 0 ? 'right' : dx < 0 ? 'left' : null
      const side = towards && sides[towards] ? towards : null
      root.current?.style.setProperty('--sd-many-wash', String(side ? Math.min(Math.abs(dx) / (ASK_PX * 1.6), 0.9) : 0))
      setHot(side)
    }
    const drag = startPointerDrag(event, {
      threshold: DRAG_START_PX,
      onMove({ dx, dy }) {
        live ??= Math.abs(dx) >= Math.abs(dy)
        if (live) place(dx)
        else drag.cancel()
      },
      onEnd({ dx }, { cancelled }) {
        place(0)
        if (live && !cancelled && Math.abs(dx) >= ASK_PX) ask(dx > 0 ? 'right' : 'left')
      },
    })
  }

  if (view.status === 'loading') return <div className="orvek-sd-list-line" aria-busy="true" />
  if (view.status === 'error') {
    return <ErrorBox error={view.readError} operation="Read the list" origin="design-system/ProposalDeck" />
  }

  const refusal = [...view.refusals.values()].find(({ dismissed }) => !dismissed)
  const hotSide = sheet?.side ?? hot
  const hotRecord = hotSide && sides[hotSide]
  return (
    <div
      ref={root}
      className="orvek-sd orvek-sd-many-stage"
      data-layout="fill"
      tabIndex={-1}
      style={{ '--sd-many-dx': '0px', '--sd-many-tilt': '0deg' } as CSSProperties}
    >
      <div
        className="orvek-sd-many-wash"
        aria-hidden
        data-tone={hotRecord ? toneOf(hotRecord) : undefined}
        data-asked={flag(sheet)}
      />
      <div className="orvek-sd-frame" inert={sheet !== null}>
        <div className="orvek-sd-many-tally" aria-live="polite" data-testid="proposal-many-tally">
          <b>{selected.length}</b> of {open.length} selected
        </div>
        <CornerButton
          corner="tr"
          label={isAll ? 'Select none' : 'Select all'}
          shortcut="Ctrl+A"
          pressed={isAll}
          disabled={open.length === 0}
          onClick={selectAll}
        >
          <CheckGlyph aria-hidden />
        </CornerButton>
        {(['left', 'right'] as const).map((name) => {
          const side = sides[name]
          if (!side) return null
          const label = `${side.answer.label} ${isAll ? 'all ' : ''}${selected.length}`
          return (
            <button
              key={name}
              type="button"
              className="orvek-sd-edge orvek-sd-many-edge"
              data-dir={name}
              data-tone={toneOf(side)}
              data-hot={flag(hotSide === name)}
              aria-label={label}
              title={label}
              aria-keyshortcuts={name === 'left' ? 'ArrowLeft' : 'ArrowRight'}
              disabled={selected.length === 0}
              onClick={() => ask(name)}
            >
              <AnswerGlyph answer={side.answer} dir={name} meaning />
              <span className="orvek-sd-many-edge-count">{selected.length}</span>
              <span className="orvek-sd-many-edge-word">{side.answer.label}</span>
            </button>
          )
        })}
        <div className="orvek-sd-stage orvek-sd-many-body-stage">
          {question && <p className="orvek-sd-many-question">{question}</p>}
          {stale}
          {refusal && (
            <RefusalPanel
              refusal={refusal}
              cards={cardsOfUndo(refusal, view)}
              labels={DECK_TEXTS}
              onRetry={() => {
                for (const each of view.refusals.values()) void controller.retryRefusal(each)
              }}
              onDismiss={() => {
                for (const each of view.refusals.values()) controller.dismissRefusal(each)
              }}
            />
          )}
          {shown.length === 0 ? (
            <div className="orvek-sd-many-empty">
              <b>{empty?.title ?? 'Nothing left to review.'}</b>
              {empty?.line && <p>{empty.line}</p>}
              {empty?.action}
            </div>
          ) : (
            // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout.
            <div
              role="group"
              aria-label="Proposals"
              className="orvek-sd-many-grid"
              data-dragging={flag(hot)}
              onPointerDown={startDrag}
            >
              {shown.map((item) => {
                const isLeaving = !open.includes(item)
                const isOn = !isLeaving && isSelected(item.id)
                const proposal = props.proposalOf(item.id)
                const { renderProposalInfo } = props
                return (
                  // biome-ignore lint/a11y/useSemanticElements: a tile holds more than a checkbox may.
                  <button
                    key={item.id}
                    type="button"
                    role="checkbox"
                    className="orvek-sd-many-tile"
                    aria-checked={isOn}
                    aria-label={nameOf(item)}
                    aria-hidden={isLeaving || undefined}
                    disabled={isLeaving}
                    tabIndex={isLeaving ? -1 : undefined}
                    data-leaving={isLeaving ? leaving?.side : undefined}
                    onClick={() => toggle(item.id)}
                  >
                    <span className="orvek-sd-many-check">{isOn && <CheckGlyph aria-hidden />}</span>
                    {item.kicker && item.text && !question && (
                      <span className="orvek-sd-many-kicker">{item.kicker}</span>
                    )}
                    <span className="orvek-sd-many-value">{nameOf(item)}</span>
                    {renderProposalInfo && proposal && (
                      <span className="orvek-sd-many-info">
                        <HostPart what="proposal information" draw={() => renderProposalInfo(proposal)} />
                      </span>
                    )}
                  </button>
                )
              })}
            </div>
          )}
        </div>
        <CornerButton corner="bl" label="Undo" shortcut="Z" disabled={!view.canUndo} onClick={controller.undo}>
          <Undo2Glyph aria-hidden />
        </CornerButton>
      </div>
      {sheet && hotRecord && (
        <BatchConfirmSheet
          side={sheet.side}
          tone={toneOf(hotRecord)}
          destructive={hotRecord.destructive}
          answer={hotRecord.answer}
          count={sheet.ids.length}
          sentence={props.consequence(sheet.ids, hotRecord.answer)}
          onConfirm={confirm}
          onCancel={closeSheet}
        />
      )}
    </div>
  )
}
