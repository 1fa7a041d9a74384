// The body of every answer deck: the cards one by one, many at once, or as rows. It holds the answers for all three.
import { flag, type Word } from '@quendal/design-system/attributes'
import type { DeckView } from '@quendal/design-system/deck-answers/deck-controller'
import type { ProposalSource } from '@quendal/design-system/deck-answers/source'
import { useDeck } from '@quendal/design-system/deck-answers/use-deck'
import { CornerButton } from '@quendal/design-system/deck-card/buttons'
import { findAnswer } from '@quendal/design-system/deck-rules/answers'
import type { CardChoice, Proposal } from '@quendal/design-system/deck-rules/records'
import { useEscapeLayer } from '@quendal/design-system/layers'
import { type ReadState, ReadStatusNotice } from '@quendal/design-system/read-state'
import type { SwipeDeckProps } from '@quendal/design-system/swipe-deck/props'
import { SwipeDeck } from '@quendal/design-system/swipe-deck/swipe-deck'
import { XGlyph } from '@quendal/icons/glyphs'
import { lazyWithRecovery } from '@quendal/kit/lazy'
import { type ReactNode, Suspense, useEffect, useMemo, useRef, useState } from 'react'
import { isOpen } from './item-facts'
import { MANY_MODES, type ManyMode, type ManySettings } from './settings'

// They load on demand, since a quiz needs neither.
const ProposalDeck = lazyWithRecovery(async () => ({ default: (await import('./tiles/proposal-deck')).ProposalDeck }))
const ProposalRows = lazyWithRecovery(async () => ({ default: (await import('./rows/proposal-rows')).ProposalRows }))

interface DeckModesProps extends Omit<SwipeDeckProps, 'controller' | 'view'> {
  source: ProposalSource
  many?: ManySettings
  renderProposalInfo?(proposal: Proposal): ReactNode
  read?: ReadState
  pickGroups?: readonly string[]
  exitLabel?: string
}

const isMode = (mode: Word<ManyMode> | undefined): mode is ManyMode => (MANY_MODES as readonly unknown[]).includes(mode)

/** The card that the person is at: the first one without an answer, from where they have gone. */
function currentId({ items, state, browseAt }: DeckView): string | null {
  const at = browseAt === null ? 0 : items.findIndex(({ id }) => browseAt === `card:${id}`)
  const isOpen = ({ id }: { id: string }) => state.answers[id] === undefined
  return (items.slice(Math.max(0, at)).find(isOpen) ?? items.find(isOpen))?.id ?? null
}

/** Drawn before the body, so that the body's own layers get Escape first. */
function LeaveByEscape({ onExit }: { onExit(): void }) {
  useEscapeLayer(true, (event) => {
    event.preventDefault()
    onExit()
  })
  return null
}

export function ProposalDeckModes(props: DeckModesProps) {
  const { source, many, renderProposalInfo, read, pickGroups, exitLabel, ...deck } = props
  const { controller, view } = useDeck(source)
  const [picked, setPicked] = useState<ManyMode>()

  const [proposals] = useState(() => new Map<string, Proposal>())
  useMemo(() => {
    for (const proposal of source.proposals) proposals.set(proposal.id, proposal)
  }, [source.proposals, proposals])
  const proposalOf = (id: string) => proposals.get(id)

  const isReady = view.status === 'ready'
  const current = isReady ? currentId(view) : undefined
  const latest = useRef({ source, proposals })
  useEffect(() => {
    latest.current = { source, proposals }
  })
  useEffect(() => {
    if (current === undefined) return
    const { source, proposals } = latest.current
    source.onCurrent?.(current === null ? null : (proposals.get(current) ?? null))
  }, [current])

  const stale = read && <ReadStatusNotice read={read} className="orvek-sd-stale" />
  const oneByOne = (
    <SwipeDeck
      choicesOnCard={false}
      {...deck}
      controller={controller}
      view={view}
      notice={stale ?? deck.notice}
      undo={!source.final && source.takeBack !== undefined}
      editParts={source.mark !== undefined && deck.editParts !== false}
      allowNewCategories={source.category !== undefined && deck.allowNewCategories !== false}
      pickOne={source.pick ? (pickGroups ?? true) : false}
      categoryRows={source.categoryRows}
      renderCardInfo={
        renderProposalInfo &&
        ((item) => {
          const proposal = proposalOf(item.id)
          return proposal && renderProposalInfo(proposal)
        })
      }
    />
  )
  if (!many) return oneByOne

  const { rules } = view
  const modes = (many.modes ?? MANY_MODES.filter((mode) => mode !== 'rows' || many.mode === 'rows')).filter(isMode)
  const mode = picked ?? (isMode(many.mode) ? many.mode : 'one_by_one')
  const accept = many.accept === undefined ? rules.key.right : findAnswer(rules.key, many.accept, rules.more)
  const reject = many.reject === undefined ? rules.key.left : findAnswer(rules.key, many.reject, rules.more)
  const labelOf = (answer: CardChoice | null | undefined, id: string | undefined) => answer?.label ?? id ?? ''
  const labels: Readonly<Record<ManyMode, string>> = {
    one_by_one: 'One by one',
    batch: 'Batch',
    accept_all: `${labelOf(accept, many.accept)} all`,
    reject_all: `${labelOf(reject, many.reject)} all`,
    rows: 'Rows',
  }
  const open = view.items.filter((item) => isOpen(view, item))
  const position = open.findIndex(({ id }) => id === current) + 1
  const { keyScope, onExit } = deck
  const isBatch = mode !== 'one_by_one' && mode !== 'rows'
  const consequence = (ids: readonly string[], answer: CardChoice) => {
    const given = ids.map(proposalOf).filter((proposal) => proposal !== undefined)
    return many.consequence?.(given, answer.id) ?? `${answer.label} ${ids.length}.`
  }

  return (
    <div className="orvek-sd-many" data-mode={mode}>
      {onExit && deck.layout === 'fullscreen' && mode !== 'one_by_one' && <LeaveByEscape onExit={onExit} />}
      {!(modes.length === 1 && modes[0] === 'rows') && (
        <div className="orvek-sd-many-head">
          {onExit && isBatch && (
            <CornerButton corner="tl" label={deck.labels.exit} onClick={() => onExit()}>
              <XGlyph aria-hidden />
            </CornerButton>
          )}
          {modes.length > 1 && (
            // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout.
            <div role="group" aria-label="Review mode" className="orvek-sd-many-modes">
              {modes.map((each) => (
                <button
                  key={each}
                  type="button"
                  className="orvek-sd-many-mode"
                  aria-pressed={each === mode}
                  onClick={() => {
                    setPicked(each)
                    many.onModeChange?.(each)
                  }}
                >
                  {labels[each]}
                </button>
              ))}
            </div>
          )}
          {mode !== 'rows' && (
            <span className="orvek-sd-many-count" data-testid="proposal-deck-count">
              {mode === 'one_by_one' && deck.browse && position > 0
                ? `${position} of ${open.length}`
                : `${open.length} to review`}
            </span>
          )}
        </div>
      )}
      <div className="orvek-sd-many-body" data-cards={flag(mode === 'one_by_one')}>
        <Suspense fallback={<div className="orvek-sd-list-line" aria-busy="true" />}>
          {mode === 'one_by_one' ? (
            oneByOne
          ) : mode === 'rows' ? (
            <ProposalRows
              controller={controller}
              view={view}
              proposalOf={proposalOf}
              answersOf={(proposal) => proposal.answers ?? source.answers}
              statusOf={source.statusOf}
              batchSize={many.batchSize}
              buttons={many.buttons}
              count={many.count}
              renderRowDetail={many.renderRowDetail}
              renderWordsField={many.renderWordsField}
              renderProposalInfo={renderProposalInfo}
              answerNeeds={deck.answerNeeds}
              stale={stale}
              empty={deck.empty}
              goTo={deck.goTo ?? undefined}
              endActions={deck.endActions}
              keyScope={keyScope}
              onExit={onExit}
              exitLabel={exitLabel}
              focus={many.focus}
              menu={many.menu}
              onComplete={deck.onComplete}
            />
          ) : (
            <ProposalDeck
              key={mode}
              controller={controller}
              view={view}
              proposalOf={proposalOf}
              sides={{
                left: reject && mode !== 'accept_all' ? { answer: reject, destructive: true } : undefined,
                right: accept && mode !== 'reject_all' ? { answer: accept, destructive: false } : undefined,
              }}
              startAll={mode !== 'batch'}
              consequence={consequence}
              renderProposalInfo={renderProposalInfo}
              stale={stale}
              empty={deck.empty}
              keyScope={keyScope}
              onComplete={deck.onComplete}
            />
          )}
        </Suspense>
      </div>
    </div>
  )
}
