// One proposal as a row, with all that opens below it.
import { flag } from '@quendal/design-system/attributes'
import { HostPart } from '@quendal/design-system/deck-card/host-part'
import type { DeckItem } from '@quendal/design-system/deck-rules/records'
import type { ProposalRowsProps } from './props'
import { RefusedLine, RowRefusal } from './refused-line'
import { RowAnswers, RowOptions } from './row-answers'
import { RowWords } from './row-words'
import { recordOf } from './use-row-answers'
import type { Rows } from './use-rows'

/**
 * A name longer than this marks its value span with data-long: 56 characters do not, 57 do.
 */
const LONG_VALUE = 56

/**
 * Empty strings fall through as well as missing ones, so with text '' and kicker 'Title' the row
 * is named 'Title'. ProposalRow draws the kicker span only when there is a text too, so a kicker
 * that serves as the name is not shown twice.
 */
const nameOf = ({ text, kicker, id }: DeckItem) => text || kicker || id

interface ProposalRowProps {
  row: DeckItem
  rows: Rows
  /** The props of the whole list. */
  props: ProposalRowsProps
  /** The list says above the rows what they all ask. */
  hasSharedQuestion: boolean
}

/**
 * Keeps no state of its own: what is open, typed or refused is held in rows and the controller,
 * and the row finds its part by comparing ids. Options and words are held for one row at a time in
 * the whole list, so opening them here closes them elsewhere.
 */
export function ProposalRow({ row, rows, props, hasSharedQuestion }: ProposalRowProps) {
  const { controller, view, renderProposalInfo } = props
  const { answers, canExpand } = rows
  const { options, words, refused } = answers
  // Without a proposal the row still shows its texts and a given answer, but no proposal
  // information, no status, no words box and no buttons to answer with.
  const proposal = props.proposalOf(row.id)
  // A put-off answer counts here too, so such a row carries data-answered although it is still
  // open.
  const answerId = answers.answerOf(row)
  const isOpen = rows.isExpanded(row)
  const status = answerId !== undefined && proposal ? props.statusOf?.(proposal) : undefined
  // The receipt belongs to the whole view, so it is shown at the row touched last and not repeated
  // at the other answered rows. A status text is preferred to it.
  const receipt = answerId !== undefined && answers.touched === row.id ? view.receipt : undefined
  // Kept by the controller for an answer that was passed on; answers.refused, drawn further down,
  // holds what answerNeeds said before anything was passed on.
  const refusal = controller.refusalOf(row.id)
  // RowDetail takes the same id, and aria-controls names it just while the detail is open, since
  // the element is not there otherwise.
  const detailId = `orvek-sd-row-detail-${row.id}`
  // aria-describedby may point at a hidden element, so the line is read as the button's
  // description and not as part of its name.
  const subId = `orvek-sd-row-sub-${row.id}`
  const isActive = row.id === rows.active?.id
  return (
    <li
      className="orvek-sd-row"
      data-row={row.id}
      aria-label={nameOf(row)}
      aria-current={isActive || undefined}
      data-focused={flag(isActive)}
      data-answered={flag(answerId !== undefined)}
      data-tone={answerId === undefined ? undefined : (recordOf(row, answerId)?.tone ?? 'neutral')}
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
          onClick={() => rows.toggle(row)}
        >
          {row.kicker && row.text && !hasSharedQuestion && (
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
          <RowAnswers row={row} proposal={proposal} rows={rows} props={props} />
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
            // Comes before the retry, so that a receipt is shown at this row and not at the one
            // answered last.
            answers.touch(row.id)
            void controller.retryRefusal(refusal)
          }}
          onDismiss={() => controller.dismissRefusal(refusal)}
        />
      )}
      {refused?.id === row.id && <RefusedLine text={refused.text} state="guidance" />}
      {isOpen && <RowDetail id={detailId} row={row} rows={rows} isHosts={props.renderRowDetail !== undefined} />}
      {options?.id === row.id && (
        <RowOptions
          answer={options.answer}
          onPick={(option) => answers.give(row, options.answer, { option }) && answers.closeOptions()}
        />
      )}
      {words?.id === row.id && proposal && (
        <RowWords
          proposal={proposal}
          answer={words.answer}
          value={answers.typedAt(row.id)}
          error={answers.wordsError}
          renderWordsField={props.renderWordsField}
          onChange={(text) => answers.type(row.id, text)}
          onExtra={(fields) => answers.addExtra(row.id, fields)}
          onError={answers.setWordsError}
          onSend={() => answers.sendWords(row)}
          onCancel={answers.closeWords}
        />
      )}
    </li>
  )
}

/** The row's texts that were cut off, in full, and what else the host or the card says. */
function RowDetail({ id, row, rows, isHosts }: { id: string; row: DeckItem; rows: Rows; isHosts: boolean }) {
  const cut = rows.overflowOf(row.id)
  return (
    <div id={id} className="orvek-sd-row-detail">
      {(cut.title || cut.value || cut.line) && (
        <div className="orvek-sd-row-whole" data-testid="proposal-row-whole">
          {cut.title && <p>{row.kicker}</p>}
          {cut.value && <p className="orvek-sd-row-whole-value">{nameOf(row)}</p>}
          {cut.line && <p className="orvek-sd-row-whole-line">{row.line}</p>}
        </div>
      )}
      {isHosts ? (
        <HostPart what="row detail" draw={() => rows.detailOf(row)} />
      ) : (
        row.reason && <p className="orvek-sd-row-reason">{row.reason}</p>
      )}
    </div>
  )
}
