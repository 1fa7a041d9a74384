/*
 * Draws the rows that show what a change will touch: a plain titled row, a list of sample items,
 * and a question with its answer control. The host's callbacks and flags travel by context, so
 * items and questions read them through useHost and must be rendered under a HostContext provider.
 * Answers are not kept here: a question gets its current answer as a prop and reports a press
 * through onAnswer, and the new state shows once the parent passes it back.
 */
import { isGiven } from '@quendal/design-system/children'
import { Button } from '@quendal/design-system/control-button'
import { DecisionControl } from '@quendal/design-system/decision-control'
import { ArrowUpRightGlyph } from '@quendal/icons/glyphs'
import { createContext, type ReactNode, use } from 'react'
import { type ChangeChoice, type ChangeItem, type ChangeQuestion, SKIPPED } from './preview'
import { itemTitle, type TypeNoun } from './words'

export interface ChangeRowsHost {
  /**
   * While true, the built-in item buttons and the decision controls are disabled; what renderItem
   * draws has to look after itself.
   */
  readonly busy?: boolean
  /**
   * A null value withdraws the answer that was given.
   */
  onAnswer(questionId: string, value: string | null): void
  /** "peek" is a quick look, "tab" a new tab. */
  onOpenItem(item: ChangeItem, how: 'peek' | 'tab'): unknown
  /** Draws an item itself; without an answer it is drawn as always. */
  renderItem?(item: ChangeItem, title: string): ReactNode
  /**
   * The picture stands before the item whether renderItem or the built-in buttons draw the rest.
   */
  renderPicture?(item: ChangeItem): ReactNode
  readonly typeNoun?: TypeNoun
}

/**
 * The null default lets useHost tell a missing provider from a real host.
 */
export const HostContext = createContext<ChangeRowsHost | null>(null)

export function useHost(): ChangeRowsHost {
  const host = use(HostContext)
  if (!host) throw new Error('A row of changes must stand inside ReviewChanges.')
  return host
}

interface ChangeRowProps {
  title?: ReactNode
  /** At the right of the title. */
  value?: ReactNode
  children?: ReactNode
}

/**
 * The title's span is drawn even when only a value is given, since it is what keeps the value at
 * the right edge.
 */
export function ChangeRow({ title, value, children }: ChangeRowProps) {
  return (
    <div data-change-row="" className="flex min-w-0 flex-col gap-1 px-3.5 py-2.5">
      {(isGiven(title) || isGiven(value)) && (
        <div className="flex min-w-0 items-baseline justify-between gap-3">
          <span dir="auto" className="wrap-anywhere min-w-0">
            {title}
          </span>
          {isGiven(value) && <span className="shrink-0 text-muted-foreground tabular-nums">{value}</span>}
        </div>
      )}
      {children}
    </div>
  )
}

/**
 * Ids may repeat between kinds, so the kind is part of the key: id "7" in table "public.notes"
 * gives "public.notes:7". A type wins over a table.
 */
const keyOf = ({ type, table, id }: ChangeItem) => `${type ?? table ?? ''}:${id}`

/** Some of the items, and how many there are beside them. */
export function ItemList({ items = [], total = 0 }: { items?: readonly ChangeItem[]; total?: number | null }) {
  // Without sample items nothing is drawn, not even the remaining count.
  if (items.length === 0) return null
  // The default of total covers undefined only, so null is turned to 0 here. A total of 7 beside 5
  // items leaves "+2 more"; zero or less leaves no line.
  const more = (total ?? 0) - items.length
  return (
    <ul className="flex min-w-0 flex-col gap-1">
      {items.map((item) => (
        <li key={keyOf(item)} className="min-w-0">
          <Item item={item} among={items} />
        </li>
      ))}
      {more > 0 && <li className="text-footnote text-muted-foreground">+{more} more</li>}
    </ul>
  )
}

function Item({ item, among }: { item: ChangeItem; among: readonly ChangeItem[] }) {
  const { busy, onOpenItem, renderItem, renderPicture, typeNoun } = useHost()
  // Titles are compared within the drawn sample only, so a namesake outside it adds no kind to the
  // title.
  const title = itemTitle(item, among, typeNoun)
  const own = renderItem?.(item, title)
  const picture = renderPicture?.(item)
  return (
    <div data-change-item={item.id} className="flex min-w-0 items-center gap-2">
      {isGiven(picture) && (
        <span
          data-change-item-picture=""
          className="grid size-10 shrink-0 place-items-center overflow-hidden rounded-lg border"
        >
          {picture}
        </span>
      )}
      {isGiven(own) ? (
        own
      ) : (
        <>
          <Button
            variant="link"
            placement="inline"
            wrap
            data-clickable=""
            className="min-w-0"
            disabled={busy}
            onClick={() => onOpenItem(item, 'peek')}
          >
            {title}
          </Button>
          <Button
            variant="quiet"
            size="xs"
            data-clickable=""
            aria-label={`Open ${title} in a new tab`}
            icon={<ArrowUpRightGlyph />}
            disabled={busy}
            onClick={() => onOpenItem(item, 'tab')}
          />
        </>
      )}
    </div>
  )
}

/** The question as one that is mostly answered yes or no. */
function readQuestion({ options, way_out = [] }: ChangeQuestion) {
  // Position decides, not value: the first option is yes, the second no. With options [a] and ways
  // out [b, skip, c], b becomes no, c lands in others, and skip is returned apart.
  const [yes, second, ...others] = options
  const ways = way_out.filter(({ value }) => value !== SKIPPED)
  const no = second ?? ways[0]
  return {
    yes,
    no,
    others: [...others, ...ways].filter((choice) => choice !== no),
    skip: way_out.find(({ value }) => value === SKIPPED),
  }
}

export function QuestionRow({ question, answer }: { question: ChangeQuestion; answer: string | null | undefined }) {
  const { busy, onAnswer } = useHost()
  const { yes, no, others, skip } = readQuestion(question)
  const { id, kind, prompt, items, suggested } = question
  // Turns a stored value into the word the control understands. Empty values give null, and a
  // value that is neither yes nor no gives "other", even if it matches no choice.
  const stateOf = (value: string | null | undefined) =>
    !value ? null : value === yes?.value ? 'yes' : value === no?.value ? 'no' : 'other'
  const chosen = [yes, no, ...others].find((choice): choice is ChangeChoice => choice?.value === answer)

  // Pressing the chosen side again withdraws it: with answer "keep", a press on the choice "keep"
  // sends null. A side that has no choice behind it sends nothing.
  function choose(choice: ChangeChoice | undefined): void {
    if (choice) onAnswer(id, choice.value === answer ? null : choice.value)
  }
  return (
    <div data-change-question={id} data-kind={kind} className="flex min-w-0 flex-col gap-2 px-3.5 py-2.5">
      <span dir="auto" className="wrap-anywhere">
        {prompt}
      </span>
      <ItemList items={items?.sample} total={items?.count} />
      <DecisionControl
        aria-label={prompt}
        value={stateOf(answer)}
        suggested={stateOf(suggested)}
        labels={{ yes: yes?.label ?? 'Yes', no: no?.label ?? 'No' }}
        wayOut={others}
        wayOutValue={others.find(({ value }) => value === answer)?.value}
        skipped={answer === SKIPPED}
        skipLabel={skip?.label}
        disabled={busy}
        onChange={(pressed) => choose(pressed === 'yes' ? yes : no)}
        onWayOut={(value) => onAnswer(id, value)}
        onClear={() => onAnswer(id, null)}
        onSkip={() => onAnswer(id, skip ? SKIPPED : null)}
      />
      {chosen?.consequence && <p className="wrap-anywhere text-footnote text-muted-foreground">{chosen.consequence}</p>}
    </div>
  )
}
