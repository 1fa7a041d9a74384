// Answers many proposals as a list, each row on its own.
import { flag, type Word } from '@quendal/design-system/attributes'
import type { DeckController, DeckView, Refusal } from '@quendal/design-system/deck-answers/deck-controller'
import type { ProposalSource } from '@quendal/design-system/deck-answers/source'
import type { ButtonLabelMode } from '@quendal/design-system/deck-card/buttons'
import { AnswerGlyph } from '@quendal/design-system/deck-card/glyphs'
import { HostPart } from '@quendal/design-system/deck-card/host-part'
import { buzz, isSecondClick } from '@quendal/design-system/deck-hand'
import { edgeOfAnswer, findAnswer } from '@quendal/design-system/deck-rules/answers'
import { stepOfOps } from '@quendal/design-system/deck-rules/operations'
import type { AnswerDetail, CardChoice, Choice, DeckItem, Proposal } from '@quendal/design-system/deck-rules/records'
import { DECK_TEXTS, fillIn } from '@quendal/design-system/deck-rules/texts'
import { isEditableElement } from '@quendal/design-system/editable'
import { ErrorActions } from '@quendal/design-system/errors'
import { useEscapeLayer, useLayersOpenedAbove } from '@quendal/design-system/layers'
import { Popover, PopoverContent, PopoverTrigger } from '@quendal/design-system/popover'
import { DeckKeyList } from '@quendal/design-system/swipe-deck/study-menu'
import { EllipsisGlyph, Maximize2Glyph, Undo2Glyph, XGlyph } from '@quendal/icons/glyphs'
import { isImeKey } from '@quendal/kit/keys'
import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { isSameOverflow, layOutAnswers, measureOverflow, type RowOverflow } from './row-measures'
import { RowWords } from './row-words'
import type { WordsFieldRecord } from './settings'
import { useCompletion } from './use-completion'

/**
 * Names longer than this many characters get `data-long`; one of exactly 56 does not.
 */
const LONG_VALUE = 56

/**
 * Key help for the menu, for display only. `pressKey` does the work, so a change to the keys there
 * has to be repeated here by hand.
 */
const ROW_KEYS = [
  { keys: 'J / K', does: 'Move' },
  { keys: 'Enter', does: 'Detail' },
  { keys: 'Esc', does: 'Close' },
  { keys: 'Z', does: 'Undo' },
]

/**
 * `controller` and `view` hold the answers themselves. The callbacks let the host choose, check
 * and draw them.
 */
export interface ProposalRowsProps {
  controller: DeckController
  view: DeckView
  /**
   * A row whose proposal is undefined still shows, but without answer buttons, answer shortcuts or
   * the words field.
   */
  proposalOf(id: string): Proposal | undefined
  /**
   * Gives the order and choice of the buttons. Just the ids are read; each is looked up again in
   * the row's own answers, and an id not found there draws nothing.
   */
  answersOf(proposal: Proposal): readonly Choice[]
  /**
   * Rounded down. Absent, 0, negative or a fraction below 1 turns batches off, and all rows show
   * at once.
   */
  batchSize?: number
  /**
   * Asked for answered rows alone; its text takes the place of the receipt.
   */
  statusOf?: ProposalSource['statusOf']
  /**
   * Takes the place of the row's `reason`. It is also called just to learn whether there is a
   * detail to open, so it can run more than once per render and must stay cheap and free of side
   * effects.
   */
  renderRowDetail?(proposal: Proposal): ReactNode
  renderWordsField?(field: WordsFieldRecord): ReactNode
  buttons?: Word<ButtonLabelMode>
  count?: boolean
  renderProposalInfo?(proposal: Proposal): ReactNode
  /**
   * A non-empty text stops the answer and is shown under the row; null, undefined or an empty text
   * lets it through.
   */
  answerNeeds?(item: DeckItem, answerId: string, detail: AnswerDetail | null): string | null | undefined
  stale?: ReactNode
  empty?: { readonly title?: string; readonly line?: string; readonly action?: ReactNode }
  /**
   * Compared by identity, not by id: pass a new object to jump to the same row again, and keep the
   * same object between renders to avoid a second jump.
   */
  goTo?: { readonly id: string }
  endActions?: ReactNode
  /**
   * `page` listens on the window, `focus` on the stage element alone.
   */
  keyScope: 'page' | 'focus'
  onExit?(): void
  exitLabel?: string
  focus?: { readonly label: string; run(): void }
  menu?: ReactNode
  onComplete?(): void
}

/**
 * The row being worked on and the answer that opened its words field or its options. The answer is
 * not given until `give` accepts it.
 */
interface Editing {
  readonly id: string
  readonly answer: CardChoice
}

/**
 * Passes `more` along with the main answers; lookups here go through this helper so none forgets
 * it.
 */
const recordOf = (item: DeckItem, id: string | null | undefined) => findAnswer(item.answers, id, item.more)

/**
 * Uses `||`, so empty strings fall through as well: with text '' and kicker 'Rename' the name is
 * 'Rename', and with both empty it is the id.
 */
const nameOf = ({ text, kicker, id }: DeckItem) => text || kicker || id

/**
 * Stands in for a row not measured yet, which counts as having nothing cut off.
 */
const NO_FLAGS: RowOverflow = { title: false, value: false, line: false }

/**
 * A click or key reaches `press`, which gives the answer at once or opens words or options first;
 * all three ways end in `give`, which commits through the controller. Answers are read back from
 * `view`, while the state here covers the cursor, open fields, drafts and the current batch.
 */
export function ProposalRows(props: ProposalRowsProps) {
  const { controller, view, proposalOf, answersOf, keyScope, empty, renderRowDetail, renderProposalInfo } = props
  const root = useRef<HTMLDivElement>(null)
  // Ids of the current batch. Answered rows stay in it, so the list does not shift under the
  // pointer and an answer can still be taken back.
  const [batch, setBatch] = useState<readonly string[]>()
  // The row last asked for. It may be answered or no longer shown, so drawing and keys use
  // `active`, which is worked out from it.
  const [cursor, setCursor] = useState<string>()
  const [expanded, setExpanded] = useState<string>()
  const [words, setWords] = useState<Editing | null>(null)
  const [options, setOptions] = useState<Editing | null>(null)
  // Drafts by row id. Cancelling keeps a draft, so reopening the field brings it back; sending it
  // drops it.
  const [typed, setTyped] = useState<Readonly<Record<string, string>>>({})
  // Further detail fields from the words field, by row id, merged into the detail when the words
  // are sent.
  const [extras, setExtras] = useState<Readonly<Record<string, AnswerDetail>>>({})
  const [wordsError, setWordsError] = useState<string>()
  // The latest objection from `answerNeeds`, for one row at a time. Refusals from saving are
  // separate and come from `controller.refusalOf`.
  const [refused, setRefused] = useState<{ id: string; text: string } | null>(null)
  // Requeued answers by row id. They make a row look answered in this batch even where
  // `view.state` holds no answer for it.
  const [remembered, setRemembered] = useState<Readonly<Record<string, string>>>({})
  // The row last answered, taken back, undone or retried; the receipt is shown there and nowhere
  // else.
  const [touched, setTouched] = useState<string>()
  const [flags, setFlags] = useState<ReadonlyMap<string, RowOverflow>>(new Map())
  const [menuOpen, setMenuOpen] = useState(false)
  const isCovered = useLayersOpenedAbove(true) > 0

  // Read-only items drop out here, before any counting, so progress and completion ignore them.
  const rows = view.items.filter(({ readOnly }) => !readOnly)
  const byId = new Map(rows.map((row) => [row.id, row]))
  const isReady = view.status === 'ready'
  const size = Math.floor(props.batchSize ?? 0)
  const isBatched = size > 0
  // Looks at `view.state` and not at `remembered`: a requeued row without a stored answer still
  // counts as open and can come round in a later batch.
  const open = rows.filter(({ id }) => view.state.answers[id] === undefined)
  const answerOf = ({ id }: DeckItem) => view.state.answers[id] ?? remembered[id]
  // Picks a batch once the view is ready and none is set. With size 3 and five open rows, it takes
  // the first three ids. Otherwise it returns `batch` itself, which the comparison below relies
  // on.
  const filled =
    isBatched && isReady && !batch?.length && open.length > 0 ? open.slice(0, size).map(({ id }) => id) : batch
  // Setting state while rendering makes React render again at once, before an empty list is
  // painted. The comparison ends the loop: on the next pass the batch has ids, so `filled` is the
  // same array.
  if (filled !== batch) setBatch(filled)
  // An id whose row has gone or become read-only is dropped from the list without a gap.
  const shown = isBatched ? (filled ?? []).flatMap((id) => byId.get(id) ?? []) : rows
  // Uses `answerOf`, so requeued rows count as dealt with here, though they may still be in
  // `open`. A batch with no rows is not done.
  const isDone = isBatched && shown.length > 0 && shown.every((row) => answerOf(row) !== undefined)
  const allDone = rows.length > 0 && open.length === 0

  const at = shown.findIndex(({ id }) => id === cursor)
  const isOpenRow = (row: DeckItem | undefined) => row !== undefined && answerOf(row) === undefined
  const atRow = shown[at]
  // An open row under the cursor stays active, as does one whose words field is open. From an
  // answered row it moves to the next open one below, then to the nearest above, and stays put if
  // none is left. With rows A, B, C and B just answered, that is C, or A if C is answered too.
  const active =
    at < 0
      ? (shown.find(isOpenRow) ?? shown[0])
      : isOpenRow(atRow) || words?.id === atRow?.id
        ? atRow
        : (shown.slice(at + 1).find(isOpenRow) ?? shown.slice(0, at).findLast(isOpenRow) ?? atRow)

  // Closing a field removes the focused element; focus goes to the stage so that keys still arrive
  // when `keyScope` is `focus`. Scrolling is left to the effect that follows the active row.
  const focusBack = () => root.current?.focus({ preventScroll: true })
  const closeWords = () => {
    setWords(null)
    setWordsError(undefined)
    focusBack()
  }
  const closeOptions = () => {
    setOptions(null)
    focusBack()
  }

  useCompletion(view, allDone, props.onComplete)

  const activeId = active?.id
  // Runs when the active id changes, not on every render, so it does not fight the person's own
  // scrolling. `nearest` leaves a row that is fully in view where it is.
  useLayoutEffect(() => {
    if (activeId === undefined) return
    root.current?.querySelector(`[data-row="${CSS.escape(activeId)}"]`)?.scrollIntoView({ block: 'nearest' })
  }, [activeId])

  const { goTo } = props
  // The last `goTo` object acted on. Without it, a later change of readiness or batching would
  // jump again.
  const handled = useRef<object>(undefined)
  useEffect(() => {
    // A request that comes before the rows are ready is not marked as handled, so it is carried
    // out when `isReady` turns true.
    if (!goTo || handled.current === goTo || !isReady) return
    handled.current = goTo
    // A row outside the batch is put in front, so the batch can hold one more than `size`.
    if (isBatched) setBatch((ids = []) => (ids.includes(goTo.id) ? ids : [goTo.id, ...ids]))
    setCursor(goTo.id)
    setExpanded(goTo.id)
  }, [goTo, isReady, isBatched])

  // `shown` can be a new array on each render; the joined ids change only when the rows or their
  // order do. The separator keeps 'a', 'bc' apart from 'ab', 'c'.
  const shownKey = shown.map(({ id }) => id).join('\0')
  // biome-ignore lint/correctness/useExhaustiveDependencies: other rows are measured anew.
  useLayoutEffect(() => {
    const element = root.current
    if (!element) return
    // Below any real width, so the first measurement always lays out the answers.
    let lastWidth = -1
    const measure = () => {
      // Done before the overflow is read, since the layout of the answers may change the room left
      // for the text. Changes in height alone skip it.
      if (element.clientWidth !== lastWidth) layOutAnswers(element)
      lastWidth = element.clientWidth
      // Marks a stage between 1 and 39 pixels high. Height 0 is left out, as an element that is
      // not displayed also reports 0.
      if (element.clientHeight > 0 && element.clientHeight < 40) element.setAttribute('data-sd-flow', '')
      const found = new Map(
        [...element.querySelectorAll('[data-row]')].map((row) => [
          row.getAttribute('data-row') ?? '',
          measureOverflow(row),
        ]),
      )
      // Handing back the old map makes React skip the update; a new one on each resize would
      // render all rows again for nothing.
      setFlags((before) => ([...found].every(([id, cut]) => isSameOverflow(before.get(id), cut)) ? before : found))
    }
    // Measured once straight away, so the first flags are known before the browser paints.
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [shownKey])

  // The one way an answer is committed. Returns false if the row has a final answer or
  // `answerNeeds` objects; true means the answer was sent off, not that it was saved. Callers keep
  // their field open on false.
  function give(row: DeckItem, answer: CardChoice, detail?: AnswerDetail): boolean {
    const { id } = row
    if (recordOf(row, answerOf(row))?.final) return false
    const problem = props.answerNeeds?.(row, answer.id, detail ?? null)
    // Also clears an earlier objection, on whichever row it stood.
    setRefused(problem ? { id, text: problem } : null)
    if (problem) return false
    const step = stepOfOps(view.state, [{ kind: 'answer', itemId: id, answer: answer.id, detail }], () => row)
    setTouched(id)
    setCursor(id)
    // Answering closes the row's own detail; another row's stays open.
    if (expanded === id) setExpanded(undefined)
    // The old entry goes in any case, so a plain answer after a requeued one leaves nothing behind
    // that could mask it.
    const { [id]: _, ...others } = remembered
    setRemembered(answer.requeue ? { ...others, [id]: answer.id } : others)
    buzz(8)
    // A requeued answer is sent as transient too, even if its record does not say so. Flags that
    // do not apply are left out rather than sent as false.
    const outcome = controller.commit({
      ...step,
      ...(answer.requeue && { requeue: true }),
      ...((answer.requeue || answer.transient) && { transient: true }),
      ...(answer.final && { final: true }),
    })
    // Saving ends later. If the controller then holds a refusal for the row, the remembered answer
    // is dropped, so the row does not go on looking answered.
    void outcome.then(() => {
      if (controller.refusalOf(id)) forgetLater(id)
    })
    return true
  }

  // Works on the state at the time of the update, since it also runs after a save has ended. An id
  // that is not there does no harm.
  const forgetLater = (id: string) => setRemembered(({ [id]: _, ...others }) => others)

  // Chooses between words, options and answering at once. Repeating an answer the row already has
  // does nothing, unless it takes words or options, which open again for a change.
  function press(row: DeckItem, answerId: string) {
    const answer = recordOf(row, answerId)
    // `give` checks for a final answer too, but here it keeps a field from opening that could not
    // be sent.
    if (!answer || recordOf(row, answerOf(row))?.final) return
    setCursor(row.id)
    if (answer.words) {
      // After a refused save, the words sit in the refused operation; they are used if the state
      // has none.
      const kept = controller.refusalOf(row.id)?.op
      const before = view.state.details[row.id]?.words ?? (kept?.kind === 'answer' ? kept.detail?.words : undefined)
      // The first non-empty text wins: the draft, then the saved or refused words, then the
      // answer's `wordsStart`. A draft of 'later' beats saved words 'no', while an emptied draft
      // brings 'no' back.
      setTyped((all) => ({ ...all, [row.id]: all[row.id] || before || answer.wordsStart || '' }))
      setWordsError(undefined)
      // Each branch closes the other field, so words and options are not open together.
      setOptions(null)
      setWords({ id: row.id, answer })
    } else if (answer.options) {
      setWords(null)
      setOptions({ id: row.id, answer })
    } else if (answerOf(row) !== answer.id) give(row, answer)
  }

  // Sends the draft with the extra fields. If `give` refuses, the field and its draft stay for
  // another try.
  function sendWords() {
    const row = words && byId.get(words.id)
    if (!row || !words) return
    // Trimmed first, so spaces alone count as no words and fail a required field.
    const text = (typed[row.id] ?? '').trim()
    if (words.answer.words === 'required' && !text) {
      setWordsError(DECK_TEXTS.needsWords)
      return
    }
    // Trimmed words win over an extra field of the same name. Empty words add no key, and a detail
    // without keys is sent as undefined.
    const detail = { ...extras[row.id], ...(text && { words: text }) }
    if (give(row, words.answer, Object.keys(detail).length > 0 ? detail : undefined)) {
      setTyped(({ [row.id]: _, ...others }) => others)
      closeWords()
    }
  }

  // Commits a null answer for the row. Final answers, and rows the controller will not take back,
  // are left alone.
  function takeBack(row: DeckItem) {
    if (recordOf(row, answerOf(row))?.final || !controller.canTakeBack(row.id)) return
    void controller.commit(stepOfOps(view.state, [{ kind: 'answer', itemId: row.id, answer: null }], () => row))
    setTouched(row.id)
    setCursor(row.id)
    forgetLater(row.id)
  }

  // Undoes the controller's last step, whichever row it was on, and moves the cursor there. A step
  // without an answer operation is undone without moving anything.
  function undo() {
    const op = controller.undo()?.ops.find(({ kind }) => kind === 'answer')
    if (op?.kind !== 'answer') return
    setTouched(op.itemId)
    setCursor(op.itemId)
    forgetLater(op.itemId)
  }

  // Takes the next open rows in list order; requeued rows that are still open can be among them.
  function nextBatch() {
    const ids = open.slice(0, size).map(({ id }) => id)
    setBatch(ids)
    // Without this, a requeued row in the new batch would appear as already answered.
    setRemembered({})
    setCursor(ids[0])
    setExpanded(undefined)
    setWords(null)
    setRefused(null)
    focusBack()
  }

  const detailOf = (row: DeckItem) => {
    const proposal = proposalOf(row.id)
    return renderRowDetail && proposal ? renderRowDetail(proposal) : row.reason
  }
  // A row can open if some of its text is cut off or it has a detail. This depends on the measured
  // width, so it can change on resize.
  const canExpand = (row: DeckItem) => {
    const cut = flags.get(row.id) ?? NO_FLAGS
    return cut.title || cut.value || cut.line || Boolean(detailOf(row))
  }
  // Closing needs no check; opening does, so a row with nothing more to show just becomes active.
  const toggle = (row: DeckItem) => {
    setCursor(row.id)
    if (expanded === row.id) setExpanded(undefined)
    else if (canExpand(row)) setExpanded(row.id)
  }

  // Takes Escape only while something is open. One press closes one thing: options first, then
  // words, then the detail.
  useEscapeLayer(options !== null || words !== null || expanded !== undefined, (event) => {
    event.preventDefault()
    if (options) closeOptions()
    else if (words) closeWords()
    else setExpanded(undefined)
  })

  // Order matters: events that belong to others are turned away first, then an answer's own
  // shortcuts are tried, then arrows, moving, Enter and undo.
  function pressKey(event: globalThis.KeyboardEvent) {
    const element = event.target instanceof Element ? event.target : null
    // The body does not count as elsewhere, because focus falls back to it when a focused button
    // disappears.
    const isElsewhere = element && element !== document.body && !root.current?.contains(element)
    // Stays quiet while a layer is open above, or while an input method is composing text.
    if (isCovered || event.defaultPrevented || event.altKey || isImeKey(event)) return
    if (isElsewhere || isEditableElement(element)) return
    // Letters are lowered, so Shift or Caps Lock makes no difference; named keys such as 'Enter'
    // keep their form.
    const key = event.key.length === 1 ? event.key.toLowerCase() : event.key
    // A held key still has its default stopped, but acts once. Otherwise holding an answer key
    // would answer row after row, as the active row moves on.
    const act = (does: () => void) => {
      event.preventDefault()
      if (!event.repeat) does()
    }
    // With Ctrl or Cmd just undo is taken; all other combinations stay with the browser.
    if (event.ctrlKey || event.metaKey) {
      if (key === 'z' && view.canUndo) act(undo)
      return
    }
    const proposal = active && proposalOf(active.id)
    // Matches against the answers the host offers for this row, so a shortcut means nothing where
    // its answer is not offered.
    const given = proposal
      ? answersOf(proposal)
          .flatMap(({ id }) => recordOf(active, id) ?? [])
          .find(({ shortcut, shortcuts = [] }) => [shortcut, ...shortcuts].some((own) => own?.toLowerCase() === key))
      : undefined
    const sideways = key === 'ArrowRight' ? active?.answers.right : key === 'ArrowLeft' ? active?.answers.left : null
    const by = key === 'j' || key === 'ArrowDown' ? 1 : key === 'k' || key === 'ArrowUp' ? -1 : 0
    // Answer shortcuts come before the fixed keys: an answer with shortcut 'k' takes K away from
    // moving up on that row.
    if (active && given && key.length === 1) act(() => press(active, given.id))
    else if (active && sideways) act(() => press(active, sideways.id))
    else if (by !== 0 && active) {
      // Does not go through `act`, so that holding the key keeps moving.
      event.preventDefault()
      // Held within the list: a step down from the last of five rows stays at index 4, with no
      // wrapping round.
      setCursor(shown[Math.max(0, Math.min(shown.length - 1, shown.indexOf(active) + by))]?.id)
    } else if (key === 'Enter' && !(element !== root.current && element?.closest('button, a'))) {
      // Enter on a focused button or link is left to that element, which would otherwise act
      // twice. After a finished batch it starts the next one; otherwise it opens or closes the
      // active row.
      act(() => (isDone && open.length > 0 ? nextBatch() : active && toggle(active)))
    } else if ((key === 'z' || key === 'Backspace') && view.canUndo) act(undo)
  }
  // The listener is attached once per scope but must see current rows and state, so it calls
  // through this ref, renewed after each render.
  const latestKey = useRef(pressKey)
  useLayoutEffect(() => {
    latestKey.current = pressKey
  })
  useEffect(() => {
    const scope = keyScope === 'page' ? window : root.current
    const listen = (event: Event) => latestKey.current(event as globalThis.KeyboardEvent)
    scope?.addEventListener('keydown', listen)
    return () => scope?.removeEventListener('keydown', listen)
  }, [keyScope])

  // These returns have to stay below every hook, as React needs the same hooks in the same order
  // on each render.
  if (view.status === 'loading') return <div className="orvek-sd-list-line" aria-busy="true" />
  if (view.status === 'error') {
    const message = String(view.readError instanceof Error ? view.readError.message : (view.readError ?? ''))
    return (
      <div className="orvek-sd-rows-refused" role="alert">
        {message}
        <ErrorActions message={message} operation="Read the rows" origin="design-system/ProposalRows" />
      </div>
    )
  }

  const answeredCount = rows.length - open.length
  const answeredShown = shown.filter(({ id }) => view.state.answers[id] !== undefined).length
  const batches = isBatched ? Math.max(1, Math.ceil(rows.length / size)) : 1
  // Answers from outside the current batch tell how many batches are behind. With 10 rows, size 4,
  // and 6 answered of which 2 are shown, 4 / 4 + 1 gives batch 2 of 3. The bounds keep it between
  // 1 and the number of batches.
  const currentBatch = isBatched
    ? Math.min(batches, Math.floor(Math.max(0, answeredCount - answeredShown) / size) + 1)
    : 1
  // `none` means icons without words; `auto` and no value both give words. Any other value is used
  // as it is.
  const style = props.buttons === 'none' ? 'icons' : props.buttons === 'auto' ? 'words' : (props.buttons ?? 'words')
  const [first] = shown
  // When all shown rows share a kicker it stands once above the list and the rows leave theirs
  // out. A single row keeps its own.
  const question =
    shown.length > 1 && first?.kicker && shown.every(({ kicker }) => kicker === first.kicker) ? first.kicker : undefined

  const drawRow = (row: DeckItem) => {
    const proposal = proposalOf(row.id)
    const answerId = answerOf(row)
    const answer = recordOf(row, answerId)
    // Checked again on each render: a row that was opened for cut-off text closes by itself once
    // the text fits.
    const isOpen = expanded === row.id && canExpand(row)
    const cut = flags.get(row.id) ?? NO_FLAGS
    const status = answerId !== undefined && proposal ? props.statusOf?.(proposal) : undefined
    const receipt = answerId !== undefined && touched === row.id ? view.receipt : undefined
    const refusal = controller.refusalOf(row.id)
    const detailId = `orvek-sd-row-detail-${row.id}`
    const subId = `orvek-sd-row-sub-${row.id}`
    const isActive = row.id === activeId
    return (
      <li
        key={row.id}
        className="orvek-sd-row"
        data-row={row.id}
        aria-label={nameOf(row)}
        aria-current={isActive || undefined}
        data-focused={flag(isActive)}
        data-answered={flag(answerId !== undefined)}
        data-tone={answerId === undefined ? undefined : (answer?.tone ?? 'neutral')}
      >
        <div className="orvek-sd-row-line">
          {renderProposalInfo && proposal && (
            <span className="orvek-sd-row-info">
              <HostPart what="proposal information" draw={() => renderProposalInfo(proposal)} />
            </span>
          )}
          <button
            type="button"
            className="orvek-sd-row-text"
            aria-expanded={canExpand(row) ? isOpen : undefined}
            aria-controls={isOpen ? detailId : undefined}
            aria-describedby={row.line ? subId : undefined}
            onClick={() => toggle(row)}
          >
            {row.kicker && row.text && !question && (
              <span className="orvek-sd-row-kicker" title={row.kicker}>
                {row.kicker}
              </span>
            )}
            <span className="orvek-sd-row-value" title={nameOf(row)} data-long={flag(nameOf(row).length > LONG_VALUE)}>
              {nameOf(row)}
            </span>
            {row.line && (
              <span id={subId} className="orvek-sd-row-sub" aria-hidden data-testid="proposal-row-sub" title={row.line}>
                {row.line}
              </span>
            )}
          </button>
          <div className="orvek-sd-row-answers">
            {answerId !== undefined ? (
              <>
                <span className="orvek-sd-row-mark" data-tone={answer?.tone}>
                  {answer?.label ?? answerId}
                </span>
                {!answer?.final && controller.canTakeBack(row.id) && (
                  <button
                    type="button"
                    className="orvek-sd-row-takeback"
                    aria-label={`Undo ${answer?.label ?? answerId}`}
                    title="Undo"
                    // It may stand where the answer was pressed.
                    onClick={(event) => !isSecondClick(event) && takeBack(row)}
                  >
                    <Undo2Glyph aria-hidden />
                  </button>
                )}
              </>
            ) : (
              proposal &&
              answersOf(proposal).map(({ id }) => {
                const choice = recordOf(row, id)
                // Hidden answers get no button, nor do ids the row does not know.
                if (!choice || choice.hidden) return null
                // An answer on the right or left edge also gets its arrow key announced, the same
                // pair `pressKey` acts on.
                const edge = edgeOfAnswer(row.answers, id)
                const arrow = edge === 'right' ? 'ArrowRight' : edge === 'left' ? 'ArrowLeft' : undefined
                const title = choice.title ?? choice.label
                return (
                  <button
                    key={id}
                    type="button"
                    className="orvek-sd-row-answer"
                    data-tone={choice.tone}
                    data-buttons={style}
                    aria-keyshortcuts={[choice.shortcut, arrow].filter(Boolean).join(' ') || undefined}
                    aria-pressed={words?.id === row.id && words.answer.id === id ? true : undefined}
                    aria-label={style === 'icons' ? choice.label : undefined}
                    title={choice.shortcut ? `${title} (${choice.shortcut.toUpperCase()})` : title}
                    onClick={(event) => !isSecondClick(event) && press(row, id)}
                  >
                    {style !== 'words' && <AnswerGlyph answer={choice} dir={edge} meaning />}
                    {style !== 'icons' && choice.label}
                  </button>
                )
              })
            )}
          </div>
        </div>
        {(status || receipt) && (
          <p className="orvek-sd-row-status" aria-live="polite" data-tone={status?.tone}>
            {status?.text ?? receipt}
          </p>
        )}
        {refusal && !refusal.dismissed && (
          <RowRefusal
            refusal={refusal}
            onRetry={() => {
              // Moves the receipt to this row, so the outcome of the retry is reported here.
              setTouched(row.id)
              void controller.retryRefusal(refusal)
            }}
            onDismiss={() => controller.dismissRefusal(refusal)}
          />
        )}
        {refused?.id === row.id && <RefusedLine text={refused.text} state="guidance" />}
        {isOpen && (
          <div id={detailId} className="orvek-sd-row-detail">
            {(cut.title || cut.value || cut.line) && (
              <div className="orvek-sd-row-whole" data-testid="proposal-row-whole">
                {cut.title && <p>{row.kicker}</p>}
                {cut.value && <p className="orvek-sd-row-whole-value">{nameOf(row)}</p>}
                {cut.line && <p className="orvek-sd-row-whole-line">{row.line}</p>}
              </div>
            )}
            {renderRowDetail ? (
              <HostPart what="row detail" draw={() => detailOf(row)} />
            ) : (
              row.reason && <p className="orvek-sd-row-reason">{row.reason}</p>
            )}
          </div>
        )}
        {options?.id === row.id && (
          // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring its own frame and layout.
          <div
            role="group"
            className="orvek-sd-row-options"
            aria-label={options.answer.label}
            data-tone={options.answer.tone}
            data-testid="swipe-deck-row-options"
          >
            {options.answer.options?.map((option, at) => (
              <button
                key={option.id}
                type="button"
                className="orvek-sd-row-answer orvek-sd-hit"
                // biome-ignore lint/a11y/noAutofocus: the person has just asked for these.
                autoFocus={at === 0}
                onClick={(event) => {
                  // The options close only once the answer went through; after an objection they
                  // stay open for another choice.
                  if (!isSecondClick(event) && give(row, options.answer, { option: option.id })) closeOptions()
                }}
              >
                {option.label}
              </button>
            ))}
          </div>
        )}
        {words?.id === row.id && proposal && (
          <RowWords
            proposal={proposal}
            answer={words.answer}
            value={typed[row.id] ?? ''}
            error={wordsError}
            renderWordsField={props.renderWordsField}
            onChange={(text) => {
              // The error goes with the first change to the text, and comes back on sending if it
              // still applies.
              setTyped((all) => ({ ...all, [row.id]: text }))
              setWordsError(undefined)
            }}
            onExtra={(fields) => setExtras((all) => ({ ...all, [row.id]: { ...all[row.id], ...fields } }))}
            onError={setWordsError}
            onSend={sendWords}
            onCancel={closeWords}
          />
        )}
      </li>
    )
  }

  const { onExit, exitLabel = 'Exit', focus } = props
  // Batches count down what is open in the whole list, not in the batch: 10 rows with 3 answered
  // read '7 left', or '3 of 10' without batches.
  const counter = isBatched ? `${open.length} left` : `${answeredCount} of ${rows.length}`
  return (
    <div ref={root} className="orvek-sd orvek-sd-rows-stage" data-layout="fill" tabIndex={-1}>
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
        {!allDone && (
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
          className={allDone || props.count === false ? 'orvek-sd-rows-counter orvek-sd-sr' : 'orvek-sd-rows-counter'}
          data-quiet=""
          data-testid="proposal-rows-counter"
          title={batches > 1 ? `Batch ${currentBatch} of ${batches}` : undefined}
        >
          <b>{counter}</b>
          {view.unsaved > 0 && (
            <span className="orvek-sd-unsaved" role="status" data-testid="swipe-deck-unsaved">
              {' · '}
              {fillIn(DECK_TEXTS.notSaved, { n: view.unsaved })}
            </span>
          )}
        </span>
        {!allDone && (
          <Popover open={menuOpen} onOpenChange={setMenuOpen}>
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
        {focus && !allDone && (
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
            onClick={undo}
          >
            <Undo2Glyph aria-hidden />
            <span>Undo</span>
          </button>
        )}
      </div>
      {props.stale}
      {question && <p className="orvek-sd-many-question">{question}</p>}
      {shown.length === 0 ? (
        <div className="orvek-sd-many-empty">
          <b title={empty?.line}>
            {empty?.title ?? 'All done'}
            {empty?.line && <span className="orvek-sd-sr">. {empty.line}</span>}
          </b>
          {empty?.action}
          {props.endActions}
        </div>
      ) : (
        <ul className="orvek-sd-rows" aria-label="Proposals">
          {shown.map(drawRow)}
        </ul>
      )}
      {isDone && (
        <div className="orvek-sd-rows-between" data-testid="proposal-rows-between">
          <b>
            Batch {currentBatch} done · {open.length} left
          </b>
          {open.length > 0 ? (
            <button type="button" className="orvek-sd-rows-next" aria-keyshortcuts="Enter" onClick={nextBatch}>
              Next {Math.min(size, open.length)} <kbd aria-hidden>Enter</kbd>
            </button>
          ) : (
            <span>{empty?.title ?? 'All reviewed.'}</span>
          )}
          {props.endActions}
        </div>
      )}
    </div>
  )
}

/**
 * One line for both kinds of refusal. For guidance the underlying error is held back, as the text
 * asks the person for something and reports no failure.
 */
function RefusedLine({ text, state, error }: { text: string; state?: 'guidance'; error?: unknown }) {
  return (
    <p className="orvek-sd-rows-refused" role="alert">
      {text}
      <ErrorActions
        message={text}
        operation="Save an answer"
        origin="design-system/ProposalRows"
        state={state}
        error={state ? undefined : error}
      />
    </p>
  )
}

/**
 * A refusal the controller holds for a row. Guidance offers no retry, just dismissal; other
 * refusals offer both and pass their cause on to the error actions.
 */
function RowRefusal({ refusal, onRetry, onDismiss }: { refusal: Refusal; onRetry(): void; onDismiss(): void }) {
  const { sentence, guidance, cause } = refusal
  return (
    <div>
      <RefusedLine text={sentence} state={guidance ? 'guidance' : undefined} error={cause} />
      <div className="orvek-sd-rows-refused-actions">
        {!guidance && (
          <button type="button" className="orvek-sd-rows-undo" data-testid="proposal-rows-retry" onClick={onRetry}>
            {DECK_TEXTS.tryAgain}
          </button>
        )}
        <button type="button" className="orvek-sd-rows-undo" onClick={onDismiss}>
          {DECK_TEXTS.dismiss}
        </button>
      </div>
    </div>
  )
}
