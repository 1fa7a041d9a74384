/*
 * Holds what the truncator knows and turns an input text into a shortened one. Text that the state
 * marks as unread is read in slices into a source, from which the automatic rules follow. Rules
 * set by hand are laid over them, and source and rules together go through `useWork` to become the
 * result, unless a hand edit takes its place. The changes offered to the panes are updater
 * functions on one `ShrinkState`, while the two automatic modes and the kept settings live beside
 * it. The identity of the memos decides what is worked out again.
 */
import { useEffect, useMemo, useRef, useState } from 'react'
import { READ_AT_ONCE_CHARS } from '../viewer/document'
import { runInSlices } from '../viewer/run-in-slices'
import type { ShrinkRules, SliceRule, TruncationRule } from './rules'
import { type TruncatorDefaults, useTruncatorSettings } from './shrink-settings'
import {
  automaticRules,
  changed,
  readInput,
  type ShrinkSettings,
  type ShrinkSource,
  type ShrinkState,
  savingOf,
  shrunkText,
  startWith,
  withInput,
  withoutRules,
  withReading,
  withRules,
} from './shrink-state'
import { useWork } from './use-work'

interface Making {
  readonly source: ShrinkSource
  readonly rules: ShrinkRules
}

/**
 * Stands outside the hook because `useWork` starts anew when its function changes; one made inside
 * would start the work at each draw.
 */
const make = ({ source, rules }: Making) => shrunkText(source, rules)

export type Shrinker = ReturnType<typeof useShrinker>

/** What the tool knows and does, whichever of its layouts shows it. */
export function useShrinker(initialValue: string, defaults: TruncatorDefaults) {
  const [state, setState] = useState(() => startWith(initialValue))
  const [taken, setTaken] = useState(initialValue)
  // Adopts a new `initialValue` during the draw, so React draws again before the old text reaches
  // the page. An empty one is only noted and leaves the present input alone.
  if (taken !== initialValue) {
    setTaken(initialValue)
    if (initialValue !== '') setState(withInput(state, initialValue))
  }
  const { input, isUnread = false } = state
  useEffect(() => {
    if (!isUnread) return undefined
    // The cleanup stops the reading when the input changes. The comparison inside keeps a reading
    // of an older text from being laid over a newer one.
    return runInSlices(readInput(input), (reading) =>
      setState((before) => (before.input === input ? withReading(before, reading) : before)),
    )
  }, [input, isUnread])
  const [modes, setModes] = useState({ autoTruncate: false, autoArrays: false })
  const kept = useTruncatorSettings(defaults)
  const { autoTruncate, autoArrays } = modes
  const { autoThreshold, leadChars, tailChars, arrayKeepN, maxDepth } = kept.values
  const settings = useMemo<ShrinkSettings>(
    () => ({ autoTruncate, autoThreshold, leadChars, tailChars, autoArrays, arrayKeepN, maxDepth }),
    [autoTruncate, autoThreshold, leadChars, tailChars, autoArrays, arrayKeepN, maxDepth],
  )

  const { source, parseError, truncations, slices, stubs, handEdit } = state
  const shown = parseError === undefined ? source : undefined
  // `maxDepth` is left out here and joins at `next`, so that changing the depth doesn't work out
  // the automatic rules again.
  const automatic = useMemo(
    () =>
      automaticRules(shown, {
        autoTruncate,
        autoThreshold,
        leadChars,
        tailChars,
        autoArrays,
        arrayKeepN,
        maxDepth: undefined,
      }),
    [shown, autoTruncate, autoThreshold, leadChars, tailChars, autoArrays, arrayKeepN],
  )
  // Later entries of a map replace earlier ones with the same key, so for a path that has both,
  // the rule set by hand wins.
  const rules = useMemo(
    () => ({
      truncations: new Map([...automatic.truncations, ...truncations]),
      slices: new Map([...automatic.slices, ...slices]),
      stubs,
    }),
    [automatic, truncations, slices, stubs],
  )
  const next = useMemo(() => shown && { source: shown, rules: { ...rules, maxDepth } }, [shown, rules, maxDepth])
  // While the input is broken, the result stays as it was.
  const making = useRef(next)
  if (parseError === undefined) making.current = next
  const isLong = (making.current?.source.document.text.length ?? 0) > READ_AT_ONCE_CHARS
  const { result: shrunk = '', isWorking } = useWork<Making, string>(making.current, make, isLong)
  // An emptied result is a hand edit too: `??` keeps an empty text and doesn't fall back to the
  // made one.
  const result = handEdit ?? shrunk

  const change = (next: (state: ShrinkState) => ShrinkState) => setState(next)
  const setRules = (next: (state: ShrinkState) => Partial<ShrinkState>) =>
    change((before) => withRules(before, next(before)))
  return {
    input,
    /** Whether the input is still being read, or the result made. */
    isBusy: isUnread || (handEdit === undefined && isWorking),
    setInput: (input: string) => change((before) => withInput(before, input)),
    parseError,
    /** Nothing while the text is no JSON. */
    source: shown,
    result,
    isHandEdited: handEdit !== undefined,
    editResult: (text: string) => change((before) => ({ ...before, handEdit: text })),
    /** In percent. */
    saving: shown ? savingOf(shown.length, result.length) : 0,

    settings,
    automatic,
    /** The automatic rules with those set by hand over them. */
    rules,
    manual: { truncations, slices, stubs },
    set(values: Partial<ShrinkSettings>): void {
      setRules(() => ({}))
      if (values.autoTruncate !== undefined || values.autoArrays !== undefined) {
        setModes((before) => ({
          autoTruncate: values.autoTruncate ?? before.autoTruncate,
          autoArrays: values.autoArrays ?? before.autoArrays,
        }))
      }
      if (values.autoThreshold !== undefined) kept.set.autoThreshold(values.autoThreshold)
      if (values.leadChars !== undefined) kept.set.leadChars(values.leadChars)
      if (values.tailChars !== undefined) kept.set.tailChars(values.tailChars)
      if (values.arrayKeepN !== undefined) kept.set.arrayKeepN(values.arrayKeepN)
      // Asks for the key, not the value: `{ maxDepth: undefined }` sets undefined, while `{
      // leadChars: 5 }` leaves the depth as it was.
      if ('maxDepth' in values) kept.set.maxDepth(values.maxDepth)
    },

    selection: state.selection,
    select: (selection: ReadonlySet<string>) => change((before) => ({ ...before, selection })),
    truncate: (path: string, rule: TruncationRule | undefined) =>
      setRules((before) => ({ truncations: changed(before.truncations, [path], rule) })),
    slice: (path: string, rule: SliceRule | undefined) =>
      setRules((before) => ({ slices: changed(before.slices, [path], rule) })),
    stub: (path: string, note: string | undefined) =>
      setRules((before) => ({ stubs: changed(before.stubs, [path], note) })),
    // The rule and the emptied selection go into one update, read from the same `before`, so the
    // rule is applied to the selection as it was just before it is emptied.
    truncateSelection: (rule: TruncationRule) =>
      setRules((before) => ({
        truncations: changed(before.truncations, before.selection, rule),
        selection: new Set(),
      })),
    resetManual: () => change(withoutRules),
  }
}
