// Which proposals are shown as rows, which one the keys are on, and which one is open.

import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import { useEscapeLayer } from '@quendal/design-system/layers'
import { useEffect, useLayoutEffect, useRef, useState } from 'react'
import { useCompletion } from '../use-completion'
import type { ProposalRowsProps } from './props'
import { activeRow, batchPlace } from './row-places'
import { useRowAnswers } from './use-row-answers'
import { useRowOverflow } from './use-row-overflow'

/**
 * Holds the state behind the rows: the current batch, the cursor and the one expanded row. `view`
 * stays the source of what is answered, and the rest is derived from it on each render.
 * `useRowKeys` and the drawn rows act through the object returned here.
 */
export function useRows(props: ProposalRowsProps) {
  const { view, proposalOf, renderRowDetail, goTo } = props
  const root = useRef<HTMLDivElement>(null)
  const [batch, setBatch] = useState<readonly string[]>()
  const [cursor, setCursor] = useState<string>()
  const [expanded, setExpanded] = useState<string>()
  const focusBack = () => root.current?.focus({ preventScroll: true })
  const answers = useRowAnswers(props, {
    onTurnTo: setCursor,
    onGiven(id) {
      setCursor(id)
      setExpanded((open) => (open === id ? undefined : open))
    },
    onClosed: focusBack,
  })
  const { answerOf, words, options } = answers

  const rows = view.items.filter(({ readOnly }) => !readOnly)
  const open = rows.filter(({ id }) => view.state.answers[id] === undefined)
  const isReady = view.status === 'ready'
  const size = Math.floor(props.batchSize ?? 0)
  const isBatched = size > 0
  // The batch is fixed once filled. With size 3 and open rows a, b, c and d it holds a, b and c,
  // and answering a does not pull in d. Storing it during render ends after one extra pass,
  // because a filled batch is then returned unchanged.
  const filled =
    isBatched && isReady && !batch?.length && open.length > 0 ? open.slice(0, size).map(({ id }) => id) : batch
  if (filled !== batch) setBatch(filled)
  const byId = new Map(rows.map((row) => [row.id, row]))
  // Ids whose row has gone from the view drop out here.
  const shown = isBatched ? (filled ?? []).flatMap((id) => byId.get(id) ?? []) : rows
  const isBatchDone = isBatched && shown.length > 0 && shown.every((row) => answerOf(row) !== undefined)
  const isAllDone = rows.length > 0 && open.length === 0
  useCompletion(view, isAllDone, props.onComplete)

  const active = activeRow(shown, {
    at: cursor,
    writesAt: words?.id,
    isOpen: (row) => answerOf(row) === undefined,
  })
  const activeId = active?.id
  useLayoutEffect(() => {
    if (activeId === undefined) return
    root.current?.querySelector(`[data-row="${CSS.escape(activeId)}"]`)?.scrollIntoView({ block: 'nearest' })
  }, [activeId])

  const handled = useRef<object>(undefined)
  useEffect(() => {
    // A request that comes before the view is ready waits, since it is marked as handled only
    // below. The object itself is compared, so a new object with the same id is followed again.
    if (!goTo || handled.current === goTo || !isReady) return
    handled.current = goTo
    // The wanted row goes in front without pushing another out, so a batch of 3 can grow to 4.
    if (isBatched) setBatch((ids = []) => (ids.includes(goTo.id) ? ids : [goTo.id, ...ids]))
    setCursor(goTo.id)
    setExpanded(goTo.id)
  }, [goTo, isReady, isBatched])

  const overflowOf = useRowOverflow(root, shown)
  const detailOf = (row: DeckItem) => {
    const proposal = proposalOf(row.id)
    return renderRowDetail && proposal ? renderRowDetail(proposal) : row.reason
  }
  const canExpand = (row: DeckItem) => {
    const cut = overflowOf(row.id)
    return cut.title || cut.value || cut.line || Boolean(detailOf(row))
  }

  // Each Escape closes one thing: the options first, then the words field, then the expanded row.
  useEscapeLayer(options !== null || words !== null || expanded !== undefined, (event) => {
    event.preventDefault()
    if (options) answers.closeOptions()
    else if (words) answers.closeWords()
    else setExpanded(undefined)
  })

  const answeredCount = rows.length - open.length
  // Answered rows of the batch on show are taken off the total. With 7 answered, 2 of them in this
  // batch, `batchPlace` gets 5.
  const answeredShown = shown.filter(({ id }) => view.state.answers[id] !== undefined).length
  return {
    root,
    answers,
    rows,
    open,
    shown,
    active,
    answeredCount,
    isBatched,
    isBatchDone,
    isAllDone,
    batch: batchPlace(size, rows.length, answeredCount - answeredShown),
    nextBatchSize: Math.min(size, open.length),
    overflowOf,
    detailOf,
    canExpand,
    // A row with nothing more to show counts as closed, even while its id is still in `expanded`.
    isExpanded: (row: DeckItem) => expanded === row.id && canExpand(row),
    toggle(row: DeckItem): void {
      setCursor(row.id)
      if (expanded === row.id) setExpanded(undefined)
      else if (canExpand(row)) setExpanded(row.id)
    },
    move(by: 1 | -1): void {
      // The index is held within the list, so moving up from the first row stays there.
      if (active) setCursor(shown[Math.max(0, Math.min(shown.length - 1, shown.indexOf(active) + by))]?.id)
    },
    nextBatch(): void {
      const ids = open.slice(0, size).map(({ id }) => id)
      setBatch(ids)
      setCursor(ids[0])
      setExpanded(undefined)
      answers.startBatch()
      focusBack()
    },
  }
}

export type Rows = ReturnType<typeof useRows>
