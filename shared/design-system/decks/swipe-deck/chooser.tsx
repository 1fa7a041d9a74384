// The list from which one of many answers, or of an answer's options, is picked.
import { flag } from '@quendal/design-system/attributes'
import { hasFinePointer } from '@quendal/design-system/deck-hand'
import type { Direction } from '@quendal/design-system/deck-rules/directions'
import type { AnswerOption, CardChoice } from '@quendal/design-system/deck-rules/records'
import { XGlyph } from '@quendal/icons/glyphs'
import { withOneI } from '@quendal/kit/any-case'
import { foldAccents } from '@quendal/kit/fold-accents'
import { isImeKey } from '@quendal/kit/keys'
import { isPointerStill } from '@quendal/kit/presses/still-pointer'
import { Fragment, type KeyboardEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import { DeckBox } from './deck-box'

/**
 * Stands for an answer as a whole when option is null, otherwise for one option of it.
 */
export interface ChooserRow {
  readonly answer: CardChoice
  readonly option: AnswerOption | null
  readonly dir: Direction | null
}

/**
 * From this many rows on there is a field to filter by; below it, typing a letter jumps to a row.
 */
const FILTER_FROM = 7

/**
 * An answer with three options gives three rows and no row of its own; an empty list of options
 * gives none.
 */
export const chooserRows = (answer: CardChoice, dir: Direction | null): ChooserRow[] =>
  answer.options ? answer.options.map((option) => ({ answer, option, dir })) : [{ answer, option: null, dir }]

const labelOf = ({ answer, option }: ChooserRow) => option?.label ?? answer.label

function matches(row: ChooserRow, filter: string): boolean {
  // An option is also found by the name of its answer, so typing that name keeps all its options.
  const text = row.option ? `${labelOf(row)} ${row.answer.label}` : labelOf(row)
  // Both sides are folded alike. A blank filter is contained in every text and so keeps all rows.
  return foldAccents(text).includes(foldAccents(filter.trim()))
}

interface DeckChooserProps {
  title: string
  rows: readonly ChooserRow[]
  /**
   * An index into rows, read at the first render only.
   */
  start?: number
  filterLabel: string
  closeLabel: string
  onPick(row: ChooserRow): void
  onClose(): void
}

export function DeckChooser({ title, rows, start = 0, filterLabel, closeLabel, onPick, onClose }: DeckChooserProps) {
  const id = useId()
  const [filter, setFilter] = useState('')
  // The wish may point past the rows that are left; active is what holds after clamping.
  const [wished, setWished] = useState(start)
  const list = useRef<HTMLDivElement>(null)
  // Counts all rows and not the shown ones, or the field would vanish while its text narrows the
  // list.
  const hasFilter = rows.length >= FILTER_FROM
  const shown = rows.filter((row) => matches(row, filter))
  // With 3 rows shown and a wish of 5, this is 2. With none shown it is -1, so no row is found and
  // Enter picks nothing.
  const active = Math.min(Math.max(0, wished), shown.length - 1)
  // Headings are needed only where the rows come from more than one answer.
  const hasHeadings = new Set(rows.map(({ answer }) => answer.id)).size > 1
  const activeId = shown.length > 0 ? `${id}-${active}` : undefined

  // biome-ignore lint/correctness/useExhaustiveDependencies: another active row comes into view.
  useLayoutEffect(() => {
    // Runs on a change of the filter too, since the active index can stay 0 while another row
    // takes that place.
    list.current?.querySelector('[aria-selected="true"]')?.scrollIntoView({ block: 'nearest' })
  }, [active, filter])

  // Handles the keys for the whole box, whether the field or the list has the focus.
  function press(event: KeyboardEvent) {
    if (isImeKey(event)) return
    const { key } = event
    const count = shown.length
    const moves: Record<string, number> = { ArrowDown: active + 1, ArrowUp: active - 1, Home: 0, End: count - 1 }
    const next = moves[key]
    const row = shown[active]
    // Wraps around: with 5 rows, down from 4 gives 5 and so 0, and up from 0 gives -1 and so 4.
    // The count is tested first, as a remainder by 0 is no index.
    if (next !== undefined && count > 0) setWished((next + count) % count)
    else if (key === 'Enter' && !event.repeat && row && !isOnButton(event)) onPick(row)
    else if (!hasFilter && key.length === 1 && !event.altKey && !event.ctrlKey && !event.metaKey) {
      // Starts after the active row and ends with it: of 4 rows with 1 active, the order is 2, 3,
      // 0, 1. Pressing a letter again therefore goes on to the next match.
      const order = [...shown.keys()].map((at) => (active + 1 + at) % count)
      const found = order.find((at) => {
        const label = shown[at] && labelOf(shown[at])
        return label && withOneI(label).startsWith(withOneI(key))
      })
      if (found !== undefined) setWished(found)
    } else return
    // Reached only by keys that were handled; the others keep their default, so text still gets
    // into the field.
    event.preventDefault()
  }

  const listProps = {
    'aria-activedescendant': activeId,
    'aria-controls': `${id}-list`,
  }
  return (
    <DeckBox
      label={title}
      testId="swipe-deck-chooser"
      onClose={onClose}
      closesBeside
      onKeyDown={press}
      focusFirst={(panel) =>
        panel.querySelector<HTMLElement>(
          hasFilter && hasFinePointer() ? '.orvek-sd-chooser-filter' : '.orvek-sd-chooser-list',
        )
      }
    >
      <div className="orvek-sd-chooser-head">
        <span className="orvek-sd-chooser-title">{title}</span>
        <button type="button" className="orvek-sd-chooser-close" aria-label={closeLabel} onClick={onClose}>
          <XGlyph aria-hidden />
        </button>
      </div>
      {hasFilter && (
        <input
          className="orvek-sd-chooser-filter"
          role="combobox"
          aria-expanded
          aria-label={filterLabel}
          placeholder={filterLabel}
          value={filter}
          onChange={({ target }) => {
            setFilter(target.value)
            // A new filter starts at its first match; an old wish would land somewhere in the
            // middle.
            setWished(0)
          }}
          {...listProps}
        />
      )}
      <div
        ref={list}
        id={`${id}-list`}
        className="orvek-sd-chooser-list"
        role="listbox"
        aria-label={title}
        tabIndex={hasFilter ? -1 : 0}
        aria-activedescendant={hasFilter ? undefined : activeId}
      >
        {shown.map((row, at) => {
          const { answer, option } = row
          const before = shown[at - 1]
          // Compares with the row shown before and not with the full list, so a group keeps its
          // heading when the filter removes its first option. Rows without an option get none.
          const isNewGroup = hasHeadings && option && !(before?.option && before.answer.label === answer.label)
          // Rows take their ids from their place in the shown list, which is how activeId names
          // the active one to assistive technology.
          return (
            <Fragment key={`${answer.id}:${option?.id ?? ''}`}>
              {isNewGroup && (
                <div className="orvek-sd-chooser-group" role="presentation">
                  {answer.label}
                </div>
              )}
              {/* biome-ignore lint/a11y/useFocusableInteractive lint/a11y/useKeyWithClickEvents: the list has the keys. */}
              <div
                id={`${id}-${at}`}
                className="orvek-sd-chooser-row"
                role="option"
                aria-selected={at === active}
                data-index={at}
                data-tone={answer.tone}
                data-option={flag(option)}
                onPointerMove={() => at !== active && !isPointerStill() && setWished(at)}
                onClick={() => onPick(row)}
              >
                <span className="orvek-sd-chooser-dot" />
                <span className="orvek-sd-chooser-label">{labelOf(row)}</span>
                {!option && answer.shortcut && (
                  <kbd className="orvek-sd-chooser-key">{answer.shortcut.toUpperCase()}</kbd>
                )}
              </div>
            </Fragment>
          )
        })}
      </div>
    </DeckBox>
  )
}

/** Enter on the close button closes. */
const isOnButton = ({ target }: KeyboardEvent) => target instanceof Element && target.closest('button') !== null
