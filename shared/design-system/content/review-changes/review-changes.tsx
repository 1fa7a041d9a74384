/*
 * Lays out what a pending change will do, collects answers to its open questions and offers the
 * buttons to commit or cancel. The body shows either the full account or, when the host asks for a
 * follow-up, just the chosen questions; the buttons stay below the scrolling part in both cases.
 * Answers belong to the host: rows and buttons report through its callbacks, and the new answers
 * come back as props, from which the state of the commit button is worked out at each render. Host
 * callbacks reach the rows through a context.
 */
import { alertVariants } from '@quendal/design-system/alert'
import { Badge } from '@quendal/design-system/badge'
import { isGiven } from '@quendal/design-system/children'
import { cn } from '@quendal/design-system/cn'
import { Button } from '@quendal/design-system/control-button'
import { RowGroup } from '@quendal/design-system/settings'
import { useHidesSomething } from '@quendal/design-system/use-hides-something'
import { ownValue } from '@quendal/kit/own-value'
import { type ReactNode, useRef } from 'react'
import {
  acceptSuggestions,
  type ChangeAnswers,
  type ChangeGroup,
  type ChangePreview,
  type ChangeQuestion,
  type ChangeWarning,
  canCommitChanges,
} from './preview'
import { ChangeRow, type ChangeRowsHost, HostContext, ItemList, QuestionRow, useHost } from './rows'
import { accessLines, countPhrase, groupCount, groupLabel, mergeGroups, OTHER_VERB_WORDS, VERB_WORDS } from './words'

export interface ReviewChangesProps extends ChangeRowsHost {
  preview: ChangePreview
  answers: ChangeAnswers
  onCommit: () => unknown
  onCancel: () => unknown
  /** Controls of the host, at the left of the buttons. */
  actions?: ReactNode
  /**
   * Replaces the wording that the verb would give the commit button.
   */
  commitLabel?: string
  /**
   * Null and undefined both fall back on the introduction that belongs to the verb.
   */
  intro?: ReactNode
  notice?: ReactNode
  /** Asks some of the questions again. */
  focus?: { readonly questionIds: readonly string[]; readonly line?: string; onBack(): unknown }
  className?: string
}

/**
 * Both severities are drawn as alerts, but only "refuse" also blocks the commit, through
 * canCommitChanges.
 */
const isAlarm = ({ severity }: ChangeWarning) => severity === 'alarm' || severity === 'refuse'
/**
 * These kinds are listed under "Stays where it is" and not among the notes, whether or not they
 * carry a message.
 */
const isStaying = ({ kind }: ChangeWarning) => kind === 'kept_in_use' || kind === 'access_loss'

/** Shows all that a change will do before it is made, and asks what has to be known first. */
export function ReviewChanges(props: ReviewChangesProps) {
  const { preview, answers, focus, notice, busy, onAnswer, onOpenItem, renderItem, renderPicture, typeNoun } = props
  // Filtering the preview's own questions keeps their order and drops ids that it does not know.
  // Without a focus the list is empty.
  const asked = (preview.questions ?? []).filter(({ id }) => focus?.questionIds.includes(id))
  // A focus that matches no question falls back to the full view, so the person is not left with
  // an empty step.
  const isFollowUp = focus !== undefined && asked.length > 0
  const body = useRef<HTMLDivElement>(null)
  const hidesSomething = useHidesSomething(body, 1)
  return (
    <HostContext value={{ busy, onAnswer, onOpenItem, renderItem, renderPicture, typeNoun }}>
      <div
        data-review-changes=""
        data-verb={preview.verb}
        data-review-changes-step={isFollowUp ? 'follow-up' : undefined}
        className={cn('flex min-h-0 min-w-0 flex-col gap-3', props.className)}
      >
        <div
          ref={body}
          data-review-changes-body=""
          // WebKit gives the keyboard no other way to scroll it.
          {...(hidesSomething && { role: 'region', 'aria-label': 'Changes', tabIndex: 0 })}
          className="focus-ring flex min-h-0 flex-1 flex-col gap-4 overflow-y-auto overscroll-contain rounded-lg"
        >
          {isFollowUp ? (
            <>
              <Notice>{notice}</Notice>
              <Questions
                title={focus.line ?? (asked.length === 1 ? '1 more question' : `${asked.length} more questions`)}
                questions={asked}
                answers={answers}
              />
            </>
          ) : (
            <AllChanges {...props} />
          )}
        </div>
        <Buttons {...props} isFollowUp={isFollowUp} />
      </div>
    </HostContext>
  )
}

function Notice({ children }: { children: ReactNode }) {
  // Checked before drawing, so that an absent notice leaves no empty coloured box.
  if (!isGiven(children)) return null
  return (
    <div role="status" data-review-changes-notice="" className={alertVariants({ variant: 'info' })}>
      {children}
    </div>
  )
}

interface QuestionsProps {
  title: string
  questions: readonly ChangeQuestion[]
  answers: ChangeAnswers
}

function Questions({ title, questions, answers }: QuestionsProps) {
  // Without this, a preview with no questions would show a heading above nothing.
  if (questions.length === 0) return null
  return (
    <RowGroup title={title}>
      {questions.map((question) => (
        <QuestionRow key={question.id} question={question} answer={answers[question.id]} />
      ))}
    </RowGroup>
  )
}

/**
 * Two warnings may share kind and wording, so the index keeps their keys apart.
 */
const warningKey = ({ kind, message, noun }: ChangeWarning, index: number) => `${kind}:${message ?? noun}:${index}`

function AllChanges({ preview, answers, intro, notice }: ReviewChangesProps) {
  const { verb, roots, target_organization: target, groups = [], warnings = [], questions = [] } = preview
  // The verb is plain text from the preview, so one without an entry here gets the general
  // wording.
  const words = ownValue(VERB_WORDS, verb) ?? OTHER_VERB_WORDS
  const introduction = intro ?? words.intro
  // The first warning of each of these two kinds becomes a badge at the foot. The notes leave out
  // exactly these two objects, not their kinds.
  const decided = warnings.find(({ kind }) => kind === 'decided_automatically')
  const unchecked = warnings.find(({ kind }) => kind === 'unchecked_embeds')
  const alarms = warnings.filter(isAlarm)
  const staying = warnings.filter(isStaying)
  // Notes are the remainder. A warning that has no message and fits none of the other places is
  // not shown.
  const notes = warnings.filter(
    (warning) =>
      warning.message && !isAlarm(warning) && !isStaying(warning) && warning !== decided && warning !== unchecked,
  )
  // Groups that stay are listed beside the staying warnings; any other action, known or not,
  // counts as a change.
  const stayingGroups = groups.filter(({ action }) => action === 'stay')
  const changing = groups.filter(({ action }) => action !== 'stay')
  const access = accessLines(preview.access)

  // The chosen items are drawn in every case, while the other sections disappear when they have
  // nothing to say. Alarms and notes come before the items, and the questions follow once all
  // effects have been listed.
  return (
    <>
      {isGiven(introduction) && (
        <p data-review-changes-intro="" className="wrap-anywhere text-muted-foreground">
          {introduction}
        </p>
      )}
      <Notice>{notice}</Notice>
      {alarms.map((warning, index) => (
        <div
          key={warningKey(warning, index)}
          role="alert"
          data-change-warning={warning.kind}
          data-severity={warning.severity}
          className={cn(alertVariants({ variant: 'destructive' }), 'flex flex-col gap-1')}
        >
          {warning.message}
          <ItemList items={[...(warning.items ?? []), ...(warning.users ?? [])]} total={warning.count} />
        </div>
      ))}
      {notes.map((warning, index) => (
        <div key={warningKey(warning, index)} className={alertVariants()}>
          <span data-change-note={warning.kind}>{warning.message}</span>
        </div>
      ))}
      <RowGroup title={verb === 'move' && target?.name ? `Moving to ${target.name}` : undefined}>
        <ChangeRow>
          <ItemList items={roots} />
        </ChangeRow>
      </RowGroup>
      {changing.length > 0 && (
        <RowGroup title={words.changes}>
          <ChangingGroups verb={verb} groups={verb === 'move' ? mergeGroups(changing) : changing} />
        </RowGroup>
      )}
      {access.length > 0 && (
        <RowGroup title="Who opens it">
          {access.map((line, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two organizations may have one name, or none.
            <ChangeRow key={index} title={line} />
          ))}
        </RowGroup>
      )}
      {staying.length + stayingGroups.length > 0 && (
        <RowGroup title="Stays where it is">
          {staying.map((warning, index) => (
            <ChangeRow
              key={warningKey(warning, index)}
              title={warning.message || warning.noun || 'Used elsewhere'}
              value={warning.count}
            >
              <ItemList items={warning.items} total={warning.count} />
            </ChangeRow>
          ))}
          {stayingGroups.map((group, index) => (
            <ChangeRow key={groupKey(group, index)} title={group.noun} value={groupCount(group)}>
              <ItemList items={group.sample} total={group.count} />
            </ChangeRow>
          ))}
        </RowGroup>
      )}
      <Questions title="Decide" questions={questions} answers={answers} />
      {(decided || (unchecked && verb !== 'move')) && (
        <div className="flex flex-wrap gap-1.5">
          {decided && <Badge variant="neutral">{`${decided.count ?? ''} decided automatically`.trim()}</Badge>}
          {unchecked && verb !== 'move' && (
            <Badge variant="neutral" clamp="row">
              Links to other records inside the text were not followed
            </Badge>
          )}
        </div>
      )}
    </>
  )
}

/**
 * One noun can occur in several groups, for example under different actions, so the index is
 * needed here as well.
 */
const groupKey = ({ noun, rule_id }: ChangeGroup, index: number) => `${noun}:${rule_id}:${index}`

function ChangingGroups({ verb, groups }: { verb: string; groups: readonly ChangeGroup[] }) {
  const { typeNoun } = useHost()
  return groups.map((group, index) => {
    const key = groupKey(group, index)
    const items = <ItemList items={group.sample} total={group.count} />
    // For other verbs the count is the row's value and the sample lies open. A deletion puts the
    // count into the title phrase and folds the sample away, with no fold at all when the sample
    // is empty.
    if (verb !== 'delete') {
      return (
        <ChangeRow key={key} title={groupLabel(group, groups, typeNoun)} value={groupCount(group)}>
          {items}
        </ChangeRow>
      )
    }
    return (
      <ChangeRow key={key} title={countPhrase(group, groups, typeNoun)}>
        {group.sample && group.sample.length > 0 && (
          <details data-change-group-items="">
            <summary className="focus-ring w-fit cursor-pointer rounded-sm text-footnote text-muted-foreground hover:text-foreground">
              Show which
            </summary>
            <div className="pt-1">{items}</div>
          </details>
        )}
      </ChangeRow>
    )
  })
}

function Buttons(props: ReviewChangesProps & { isFollowUp: boolean }) {
  const { preview, answers, actions, busy, focus, isFollowUp, onAnswer, onCancel, onCommit } = props
  // Fills in open questions only, so a choice that the person has made is not overwritten by a
  // suggestion.
  const accepted = acceptSuggestions(preview, answers)
  // Comparing with the present answers leaves just what accepting would add. With b answered "y"
  // and "k" suggested for keep, accepted holds both, and only keep with "k" remains. An empty list
  // hides the button.
  const suggested = Object.entries(accepted).filter(([id, value]) => value !== answers[id])
  // The host's label comes first, then the verb's own word, then the general one.
  const label = props.commitLabel ?? (ownValue(VERB_WORDS, preview.verb) ?? OTHER_VERB_WORDS).commit
  // The commit button looks at the whole preview even in a follow-up, so an unanswered question
  // outside the focus, or a refusal, still keeps it disabled. While busy, the buttons drawn here
  // are disabled, Cancel included; the host's own actions are left to the host.
  return (
    <div data-review-changes-actions="" className="flex shrink-0 flex-wrap items-center justify-end gap-2">
      {isFollowUp && (
        <Button variant="quiet" className="me-auto" disabled={busy} onClick={() => focus?.onBack()}>
          Back
        </Button>
      )}
      {isGiven(actions) && (
        <span data-review-changes-host-actions="" className={cn(!isFollowUp && 'me-auto')}>
          {actions}
        </span>
      )}
      {!isFollowUp && suggested.length > 0 && (
        <Button
          variant="quiet"
          disabled={busy}
          onClick={() => {
            // Each suggestion is reported by a call of its own, with no render in between. The
            // host has to merge every one into its latest answers, or only the last would survive.
            for (const [id, value] of suggested) onAnswer(id, value ?? null)
          }}
        >
          Accept suggestions
        </Button>
      )}
      <Button disabled={busy} onClick={() => onCancel()}>
        Cancel
      </Button>
      <Button variant="primary" disabled={busy || !canCommitChanges(preview, answers)} onClick={() => onCommit()}>
        {label}
      </Button>
    </div>
  )
}
