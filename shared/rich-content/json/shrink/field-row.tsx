/*
 * Draws one row of a list of JSON fields, with its size, type and path, the buttons that set or
 * remove a rule, and an editor while it is open. The rules in force come in as props, and changes
 * to them leave through `actions`, keyed by the field's path text. The row's own state holds only
 * working values, the numbers and texts that a press would turn into a rule. A rule that changes
 * elsewhere flows back into them during the next draw. The row is memoized, so `actions` and
 * `field` should keep their identity between draws.
 */
import { cn } from '@quendal/design-system/cn'
import {
  ChevronDownGlyph,
  ChevronRightGlyph,
  ListGlyph,
  PackageXGlyph,
  ScissorsGlyph,
  Trash2Glyph,
} from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { wholeStart } from '@quendal/kit/whole-characters'
import { KindScopeCheckbox } from '@quendal/rich-content/contexts/kind-scope'
import { memo, type ReactNode, useState } from 'react'
import { JsonIconButton } from '../viewer/bars'
import { FIND_MARK_COLOR, findPattern, JSON_TOKEN_COLORS } from '../viewer/colours'
import { JSON_MONO_CLASS } from '../viewer/mono'
import { FieldEditor, type Working } from './field-editors'
import type { FieldEntry } from './fields'
import { DEFAULT_ARRAY_KEEP, DEFAULT_TRUNCATION, type SliceRule, type TruncationRule } from './rules'

/**
 * `undefined` in place of a rule or note removes it. The paths handed over are the full ones, even
 * where the row shows a shortened one.
 */
export interface FieldActions {
  truncate(path: string, rule: TruncationRule | undefined): void
  slice(path: string, rule: SliceRule | undefined): void
  /**
   * An empty note is still a stub: the row's own button sends `''`, and only `undefined` restores
   * the value.
   */
  stub(path: string, note: string | undefined): void
  /** Opens or closes the editor, and shows the field in the result. */
  press(field: FieldEntry): void
  check(path: string, isChecked: boolean): void
}

interface FieldRowProps {
  field: FieldEntry
  /** Of the largest field. */
  largest: number
  /** The rules in force, set by hand or not. */
  truncation: TruncationRule | undefined
  slice: SliceRule | undefined
  stub: string | undefined
  search: string
  isOpen: boolean
  hasCheckbox: boolean
  isChecked: boolean
  actions: FieldActions
}

const TYPE_CHIPS = {
  string: 'bg-primary/10 text-primary-ink',
  array: 'bg-secondary text-secondary-foreground',
  object: 'bg-muted text-muted-foreground',
} as const

/**
 * In UTF-16 units. A longer path is cut for the text, the tooltip and the labels, which keeps a
 * deeply nested key from filling the page.
 */
const LONGEST_PATH = 1000

/** By what they say: the automatic ones are made anew whenever any setting changes. */
const isSameRule = (one: object | undefined, other: object | undefined) => JSON.stringify(one) === JSON.stringify(other)

/** The field's values that are about to become rules. A new rule or note takes their place. */
function useWorking({ truncation, slice, stub }: Pick<FieldRowProps, 'truncation' | 'slice' | 'stub'>) {
  // The props last seen are kept beside the working values, so that a later draw can tell which of
  // them changed.
  const [state, setState] = useState({
    truncation,
    slice,
    stub,
    working: {
      rule: truncation ?? DEFAULT_TRUNCATION,
      note: stub ?? '',
      keepN: slice?.keepN ?? DEFAULT_ARRAY_KEEP,
    } satisfies Working as Working,
  })
  const hasNewTruncation = !isSameRule(state.truncation, truncation)
  const hasNewSlice = !isSameRule(state.slice, slice)
  // Setting state while drawing makes React draw this component again at once, before its
  // children. The condition must turn false after that, which it does because the new props are
  // stored too; without it the draws would never end.
  if (hasNewTruncation || hasNewSlice || state.stub !== stub) {
    const { working } = state
    // Removing a truncation or slice keeps its numbers on offer: after a slice with `keepN` 3 is
    // removed, `slice` is undefined, `working.keepN` stays 3 and the button reads "Keep first 3
    // items". A removed stub does empty the note.
    setState({
      truncation,
      slice,
      stub,
      working: {
        rule: truncation && hasNewTruncation ? truncation : working.rule,
        keepN: slice && hasNewSlice ? slice.keepN : working.keepN,
        note: state.stub === stub ? working.note : (stub ?? ''),
      },
    })
  }
  // Merges into the state as it is by then, so that several changes before one draw add up. No
  // rule changes until an action is called.
  const work = (change: Partial<Working>) =>
    setState((before) => ({ ...before, working: { ...before.working, ...change } }))
  return [state.working, work] as const
}

export const FieldRow = memo(function FieldRow(props: FieldRowProps) {
  const { field, largest, truncation, slice, stub, search, isOpen, hasCheckbox, isChecked, actions } = props
  const { pathStr: path, type, charCount, size } = field
  // The editor below gets a copy with `keepN` held between 1 and the number of items: 5 becomes 3
  // for an array of three, and 1 for an empty one. The state itself keeps the 5.
  const [working, work] = useWorking(props)
  // Compared with `undefined` because an empty note is falsy. Where several rules apply, the
  // background and the badge show the stub first, then the slice, then the truncation.
  const isStubbed = stub !== undefined
  const shownPath = path.length > LONGEST_PATH ? `${wholeStart(path, LONGEST_PATH)}…` : path
  return (
    <div
      data-json-shrink-field={shownPath}
      className={cn(
        'group border-border border-b',
        isStubbed
          ? 'bg-destructive/5'
          : slice
            ? 'bg-info/5'
            : truncation
              ? 'bg-warning/5'
              : isChecked && 'bg-primary/5',
      )}
    >
      <div className="flex min-h-7 items-center gap-1.5 px-1.5">
        {hasCheckbox && (
          <KindScopeCheckbox
            aria-label={`Select ${shownPath}`}
            checked={isChecked}
            onCheckedChange={(checked) => actions.check(path, checked === true)}
          />
        )}
        <button
          type="button"
          aria-expanded={isOpen}
          title={shownPath}
          onClick={() => actions.press(field)}
          className="flex min-w-0 flex-1 items-center gap-1.5 self-stretch text-start"
        >
          {isOpen ? (
            <ChevronDownGlyph className="size-3 shrink-0" />
          ) : (
            <ChevronRightGlyph className="size-3 shrink-0" />
          )}
          <SizeBar share={charCount / largest} />
          <span className="min-w-14 shrink-0 text-end text-footnote tabular-nums">{formatCount(charCount)}</span>
          <span className={cn('rounded px-1 text-footnote', TYPE_CHIPS[type])}>{type}</span>
          <span className={cn('truncate', JSON_MONO_CLASS)} style={{ color: JSON_TOKEN_COLORS.key }}>
            {markMatch(shownPath, search.trim())}
          </span>
        </button>
        <span className="flex shrink-0 items-center gap-1 text-footnote text-muted-foreground [.group:focus-within_&]:hidden group-hover:hidden">
          {isStubbed ? (
            <>
              <PackageXGlyph className="size-3" /> removed
            </>
          ) : slice ? (
            <>
              <ListGlyph className="size-3" /> sliced
            </>
          ) : (
            truncation && (
              <>
                <ScissorsGlyph className="size-3" /> truncated
              </>
            )
          )}
        </span>
        {/* Drawn, though unseen, so that the keyboard reaches them. */}
        <span className="flex w-0 shrink-0 overflow-hidden [.group:focus-within_&]:w-auto group-hover:w-auto">
          {type === 'string' &&
            (truncation ? (
              <JsonIconButton
                Icon={Trash2Glyph}
                title="Remove truncation"
                onClick={() => actions.truncate(path, undefined)}
              />
            ) : (
              <JsonIconButton
                Icon={ScissorsGlyph}
                title={`Truncate: ${working.rule.leadChars} lead · ${working.rule.tailChars} tail`}
                onClick={() => actions.truncate(path, working.rule)}
              />
            ))}
          {type === 'array' &&
            !isStubbed &&
            (slice ? (
              <JsonIconButton Icon={Trash2Glyph} title="Remove slice" onClick={() => actions.slice(path, undefined)} />
            ) : (
              <JsonIconButton
                Icon={ListGlyph}
                title={`Keep first ${working.keepN} items`}
                onClick={() => actions.slice(path, { keepN: working.keepN })}
              />
            ))}
          {type !== 'string' &&
            (isStubbed ? (
              <JsonIconButton
                Icon={Trash2Glyph}
                title="Restore (remove stub)"
                onClick={() => actions.stub(path, undefined)}
              />
            ) : (
              <JsonIconButton
                Icon={PackageXGlyph}
                title="Replace with brevity stub"
                onClick={() => actions.stub(path, '')}
              />
            ))}
        </span>
      </div>
      {isOpen && (
        <div className="flex flex-col gap-1.5 px-6 pt-1 pb-2 text-footnote">
          <FieldEditor
            field={field}
            working={{ ...working, keepN: Math.min(working.keepN, Math.max(1, size)) }}
            onWork={work}
            isTruncated={truncation !== undefined}
            isSliced={slice !== undefined}
            isStubbed={isStubbed}
            onTruncate={(rule) => actions.truncate(path, rule)}
            onSlice={(keepN) => actions.slice(path, keepN === undefined ? undefined : { keepN })}
            onStub={(note) => actions.stub(path, note)}
          />
        </div>
      )}
    </div>
  )
})

/**
 * Shares of the largest field, and both limits are exclusive. With a largest of 2000 characters,
 * 1500 is exactly 0.75 and still gets the warning colour, while 900 gives 0.45, the same colour
 * and a bar 45% wide.
 */
const LARGE = 0.75
const MEDIUM = 0.4

const SizeBar = ({ share }: { share: number }) => (
  <span aria-hidden className="h-1 w-12 shrink-0 overflow-hidden rounded-full bg-muted">
    <span
      className={cn('block h-full', share > LARGE ? 'bg-destructive' : share > MEDIUM ? 'bg-warning' : 'bg-primary')}
      style={{ width: `${Math.min(1, share) * 100}%` }}
    />
  </span>
)

/** The text with the first place marked that was searched for. */
function markMatch(text: string, search: string): ReactNode {
  // Without a pattern or without a match the text comes back whole and unmarked.
  const match = findPattern(search)?.exec(text)
  if (!match) return text
  // Measured on what matched, not on the search text, so that the pattern is free to match text of
  // another length. For a match "name" at index 5 of "user.name" the end is 9, and the three parts
  // are "user.", the marked "name" and an empty rest.
  const end = match.index + match[0].length
  return (
    <>
      {text.slice(0, match.index)}
      <mark style={{ backgroundColor: FIND_MARK_COLOR, color: 'inherit' }}>{match[0]}</mark>
      {text.slice(end)}
    </>
  )
}
