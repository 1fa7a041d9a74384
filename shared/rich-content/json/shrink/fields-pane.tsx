/*
 * Shows the fields of a JSON value as a searchable, sortable list, with a footer for the selection
 * or for the rules in force. The fields come from `tool.source`, are sorted, then filtered, and
 * the outcome feeds a virtualizer that decides which rows exist. The view belongs to the caller
 * and changes through `onView`, while rules and selection belong to `tool`; only the set of open
 * rows is kept here. Open rows are known by field id, rules and selection by path text. Rows call
 * back through one lasting `actions` object that looks up the latest `tool` when it is used.
 */
import { BasicInput } from '@quendal/design-system/fields'
import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { ListGlyph, RotateCcwGlyph, ScissorsGlyph, SearchGlyph, XGlyph, ZapGlyph } from '@quendal/icons/glyphs'
import { formatCount } from '@quendal/kit/format'
import { KindScopeCheckbox } from '@quendal/rich-content/contexts/kind-scope'
import { defaultRangeExtractor, useVirtualizer } from '@tanstack/react-virtual'
import { useCallback, useMemo, useRef, useState } from 'react'
import { JsonIconButton, JsonSubbar, SubbarButton, SubbarDivider } from '../viewer/bars'
import { JSON_MONO_CLASS } from '../viewer/mono'
import { pluralCount } from '../viewer/plural-count'
import { ControlBar, SettingStepper, ToolButton, WithWords } from './controls'
import { type FieldActions, FieldRow } from './field-row'
import type { FieldEntry } from './fields'
import { type FieldSort, type FieldsView, findInFields, sortedBy, sortFields } from './fields-in-view'
import { DEFAULT_TRUNCATION } from './rules'
import type { Shrinker } from './use-shrinker'
import { useWork } from './use-work'

interface FieldsPaneProps {
  tool: Shrinker
  view: FieldsView
  /**
   * Gets the whole next view, not just the part that changed.
   */
  onView(view: FieldsView): void
  /** Shows the field in the result. */
  onJump(path: readonly string[]): void
}

/**
 * Only a first estimate for a closed row. Each drawn row is then measured, since an open one is
 * taller.
 */
const ROW_PX = 29
const ROWS_OUT_OF_VIEW = 6
const TYPES = ['all', 'string', 'array', 'object'] as const
const SORTS: readonly FieldSort[] = ['size', 'type', 'path']
/**
 * One shared array, because a fresh `[]` at each draw would count as new fields and undo the memos
 * that depend on it.
 */
const NO_FIELDS: readonly never[] = []

/**
 * Answers a copy, as React tells a changed set by its identity. Removing a member that is not
 * there does no harm.
 */
const toggled = (set: ReadonlySet<string>, member: string, isIn: boolean): ReadonlySet<string> => {
  const next = new Set(set)
  if (isIn) next.add(member)
  else next.delete(member)
  return next
}

/**
 * Exactly this many are still handled in one go; slicing begins with one more.
 */
const FIELDS_AT_ONCE = 5000

/** Many fields are sorted and searched in slices, and the last ones found stand until then. */
function useFieldsInView(fields: readonly FieldEntry[], view: FieldsView) {
  const areMany = fields.length > FIELDS_AT_ONCE
  const { sort, direction, type, minSize, search } = view
  // Keeps its identity while only the type, the minimum size or the search changes, so that the
  // sort gets the same order as before.
  const order = useMemo(() => ({ fields, sort, direction }), [fields, sort, direction])
  const sorted = useWork(order, sortFields, areMany)
  const ordered = sorted.result
  // Undefined until there is a first sorted list, as there is nothing to search before that.
  const find = useMemo(() => ordered && { fields: ordered, type, minSize, search }, [ordered, type, minSize, search])
  const found = useWork(find, findInFields, areMany)
  // The two steps run one after the other, so either of them counts as finding. Until the first
  // result the list is empty.
  return { shown: found.result ?? NO_FIELDS, isFinding: sorted.isWorking || found.isWorking }
}

/** The strings and large containers of a value, where each can be cut. Only the rows in view are drawn. */
export function FieldsPane({ tool, view, onView, onJump }: FieldsPaneProps) {
  const { selection, rules, source } = tool
  const fields = source?.fields ?? NO_FIELDS
  const { shown, isFinding } = useFieldsInView(fields, view)
  // Holds ids, because two fields can share the same path text and would otherwise open together.
  const [open, setOpen] = useState<ReadonlySet<string>>(new Set())
  // The positions of the open rows in the list as shown. An open field that the filters hide has
  // no position but stays in `open`, so it is open again when it returns.
  const opened = useMemo(
    () => (open.size === 0 ? [] : shown.flatMap(({ id }, index) => (open.has(id) ? [index] : []))),
    [open, shown],
  )
  // A selection keeps the checkboxes in place even after the search is emptied by other means.
  const hasCheckboxes = view.search.trim() !== '' || selection.size > 0
  // The first of the unfiltered fields, which come with the largest first, so the bars keep their
  // scale during a search. The 1 avoids a division by zero when there are no fields or the largest
  // is an empty string.
  const largest = fields[0]?.charCount || 1

  const latest = useLatestRef({ tool, onJump, open })
  // Made once and kept for the life of the pane, so that it never causes a memoized row to be
  // drawn again. For that reason the functions must read `latest.current` when called; values
  // taken from the draw would stay those of the first one.
  const [actions] = useState<FieldActions>(() => ({
    truncate: (path, rule) => latest.current.tool.truncate(path, rule),
    slice: (path, rule) => latest.current.tool.slice(path, rule),
    stub: (path, note) => latest.current.tool.stub(path, note),
    check: (path, isChecked) => latest.current.tool.select(toggled(latest.current.tool.selection, path, isChecked)),
    // The id opens or closes the row, while the path's keys tell the result where to go. Closing
    // jumps there as well.
    press({ id, path }) {
      setOpen(toggled(latest.current.open, id, !latest.current.open.has(id)))
      latest.current.onJump(path)
    },
  }))

  const box = useRef<HTMLDivElement>(null)
  // With another function at each draw, all rows would be measured anew.
  const getItemKey = useCallback((index: number) => shown[index]?.id ?? index, [shown])
  const virtualizer = useVirtualizer({
    count: shown.length,
    getScrollElement: () => box.current,
    estimateSize: () => ROW_PX,
    overscan: ROWS_OUT_OF_VIEW,
    getItemKey,
    // What is being written in an open row must outlive scrolling away.
    rangeExtractor(range) {
      const inView = defaultRangeExtractor(range)
      if (opened.length === 0) return inView
      // An open row may also be in view, so the set drops duplicates, and the sort restores the
      // list's order. With 10 to 12 in view and 3 and 11 open, this gives 3, 10, 11, 12. The
      // comparison is needed because the default sort orders numbers as text.
      return [...new Set([...inView, ...opened])].sort((one, other) => one - other)
    },
  })

  // A new search text drops the selection; a new type, minimum size or order leaves it alone.
  const search = (text: string) => {
    onView({ ...view, search: text })
    if (selection.size > 0) tool.select(new Set())
  }
  return (
    <div className="flex min-h-0 min-w-0 flex-1 flex-col text-footnote">
      <SearchBar
        view={view}
        found={isFinding ? 'searching…' : pluralCount(shown.length, 'match', 'matches')}
        onSearch={search}
      />
      <ControlBar>
        <span className="px-1">Fields</span>
        {TYPES.map((type) => (
          <SubbarButton key={type} active={view.type === type} onClick={() => onView({ ...view, type })}>
            {type}
          </SubbarButton>
        ))}
        <SubbarDivider />
        <WithWords>
          <span className="px-1">min</span>
          <SettingStepper
            aria-label="Minimum size"
            value={view.minSize}
            min={0}
            onChange={(minSize) => onView({ ...view, minSize })}
          />
        </WithWords>
      </ControlBar>
      <JsonSubbar>
        {hasCheckboxes && <HeaderCheckbox fields={shown} tool={tool} />}
        {SORTS.map((sort) => (
          <SubbarButton key={sort} active={view.sort === sort} onClick={() => onView(sortedBy(view, sort))}>
            {view.sort === sort ? `${sort} ${view.direction === 'desc' ? '↓' : '↑'}` : sort}
          </SubbarButton>
        ))}
      </JsonSubbar>
      <div ref={box} className="min-h-0 flex-1 overflow-auto bg-background">
        {shown.length === 0 && (
          <p className="px-3 py-2 text-muted-foreground">{isFinding ? 'Searching…' : emptyWords(tool, view)}</p>
        )}
        <div className="relative" style={{ height: virtualizer.getTotalSize() }}>
          {virtualizer.getVirtualItems().map(({ key, index, start }) => {
            const field = shown[index]
            if (!field) return null
            // Fields with the same path text share their rules and their checkbox, though each
            // opens on its own.
            const { pathStr } = field
            return (
              <div
                key={key}
                ref={virtualizer.measureElement}
                data-index={index}
                className="absolute inset-x-0 top-0"
                style={{ transform: `translateY(${start}px)` }}
              >
                <FieldRow
                  field={field}
                  largest={largest}
                  truncation={rules.truncations.get(pathStr)}
                  slice={rules.slices.get(pathStr)}
                  stub={rules.stubs.get(pathStr)}
                  search={view.search}
                  isOpen={open.has(field.id)}
                  hasCheckbox={hasCheckboxes}
                  isChecked={selection.has(pathStr)}
                  actions={actions}
                />
              </div>
            )
          })}
        </div>
      </div>
      {selection.size > 0 ? <BulkTruncateBar tool={tool} /> : <RulesInForce tool={tool} />}
    </div>
  )
}

/**
 * The order of the tests matters: a first reading that is still running must not be taken for
 * missing input. Once there is a source, being busy no longer changes the words.
 */
function emptyWords({ source, isBusy }: Shrinker, { search }: FieldsView): string {
  if (!source && isBusy) return 'Reading…'
  if (!source?.document.value) return 'Paste JSON on the left to analyze fields.'
  return search === '' ? 'No fields match filters.' : `No fields match "${search}".`
}

interface SearchBarProps {
  view: FieldsView
  /** How many, in words. */
  found: string
  onSearch(text: string): void
}

function SearchBar({ view: { search }, found, onSearch }: SearchBarProps) {
  const field = useRef<HTMLInputElement>(null)
  // Goes through the same `onSearch` as typing, so that clearing has the same effects on the
  // selection.
  const clear = () => {
    onSearch('')
    // The button that was pressed goes.
    field.current?.focus()
  }
  return (
    <div className="flex items-center gap-1.5 border-border border-b bg-card px-2 py-1">
      <SearchGlyph className="size-3 shrink-0 text-muted-foreground" />
      <BasicInput
        ref={field}
        className={`h-6 min-w-0 flex-1 border-0 px-1 shadow-none ${JSON_MONO_CLASS}`}
        spellCheck={false}
        placeholder="Search key name or path…"
        aria-label="Search key name or path"
        value={search}
        onChange={({ target }) => onSearch(target.value)}
      />
      {search !== '' && (
        <>
          <span className="whitespace-nowrap text-muted-foreground">{found}</span>
          <JsonIconButton Icon={XGlyph} title="Clear search" onClick={clear} />
        </>
      )}
    </div>
  )
}

/** For the strings in view. */
function HeaderCheckbox({ fields, tool: { selection, select } }: { fields: readonly FieldEntry[]; tool: Shrinker }) {
  // Only strings, as the selection is there for truncating. They come from the whole filtered
  // list, including rows that are scrolled out of sight.
  const strings = useMemo(() => fields.flatMap(({ type, pathStr }) => (type === 'string' ? [pathStr] : [])), [fields])
  const chosen = useMemo(() => strings.filter((path) => selection.has(path)).length, [strings, selection])
  // Without the first test an empty list would count as fully selected, since 0 equals 0.
  const hasAll = strings.length > 0 && chosen === strings.length
  const words = hasAll ? 'Deselect all' : 'Select all strings in view'
  return (
    <span title={words} className="flex px-1">
      <KindScopeCheckbox
        aria-label={words}
        checked={hasAll || (chosen > 0 && 'indeterminate')}
        onCheckedChange={() => {
          const inView = new Set(strings)
          // Paths selected outside this list are left as they are. With a and b listed and a and c
          // selected, the box is indeterminate; a press selects a, b and c, and the next one
          // leaves c. `select` is called apart from its object here, so it must not rely on
          // `this`.
          select(hasAll ? selection.difference(inView) : selection.union(inView))
        }}
      />
    </span>
  )
}

const FOOTER_CLASS =
  'flex min-h-7 shrink-0 flex-wrap items-center gap-2 border-border border-t bg-card px-2 py-1 text-muted-foreground'

function BulkTruncateBar({ tool }: { tool: Shrinker }) {
  // A draft of its own that touches no field until it is applied. It is lost when the selection
  // becomes empty, as the bar then goes, and the next selection starts from the default.
  const [rule, setRule] = useState(DEFAULT_TRUNCATION)
  const count = formatCount(tool.selection.size)
  return (
    <div className={FOOTER_CLASS}>
      <span>{`${count} selected`}</span>
      <SubbarDivider />
      <WithWords>
        <span>lead</span>
        <SettingStepper
          aria-label="Characters kept at the start of each"
          value={rule.leadChars}
          min={0}
          max={500}
          onChange={(leadChars) => setRule({ ...rule, leadChars })}
        />
      </WithWords>
      <WithWords>
        <span>tail</span>
        <SettingStepper
          aria-label="Characters kept at the end of each"
          value={rule.tailChars}
          min={0}
          max={500}
          onChange={(tailChars) => setRule({ ...rule, tailChars })}
        />
      </WithWords>
      <BasicInput
        className="h-6 w-40 text-callout"
        aria-label="Replacement text"
        value={rule.replacement}
        onChange={({ target }) => setRule({ ...rule, replacement: target.value })}
      />
      <ToolButton tone="primary" icon={<ScissorsGlyph />} onClick={() => tool.truncateSelection(rule)}>
        {`Apply to ${count}`}
      </ToolButton>
      <ToolButton icon={<XGlyph />} onClick={() => tool.select(new Set())}>
        deselect all
      </ToolButton>
    </div>
  )
}

function RulesInForce({ tool }: { tool: Shrinker }) {
  const { manual, automatic, settings } = tool
  const { truncations, slices, stubs } = manual
  // Rules set by hand only; the automatic ones are counted apart below.
  const isManual = truncations.size + slices.size + stubs.size > 0
  // An automatic setting that is on keeps the bar visible even when it has produced no rule, and
  // then just the button is shown.
  if (!isManual && !settings.autoTruncate && !settings.autoArrays) return null
  return (
    <div className={FOOTER_CLASS}>
      {automatic.truncations.size > 0 && (
        <span className="flex items-center gap-1">
          <ZapGlyph className="size-3" />
          {`${formatCount(automatic.truncations.size)} auto-str`}
        </span>
      )}
      {automatic.slices.size > 0 && (
        <span className="flex items-center gap-1">
          <ListGlyph className="size-3" />
          {`${formatCount(automatic.slices.size)} auto-arr`}
        </span>
      )}
      {truncations.size > 0 && <span>{`${formatCount(truncations.size)} manual`}</span>}
      {slices.size > 0 && <span>{`${formatCount(slices.size)} sliced`}</span>}
      {stubs.size > 0 && <span>{`${formatCount(stubs.size)} stubbed`}</span>}
      <span className="ms-auto">
        <ToolButton icon={<RotateCcwGlyph />} onClick={tool.resetManual}>
          Reset manual
        </ToolButton>
      </span>
    </div>
  )
}
