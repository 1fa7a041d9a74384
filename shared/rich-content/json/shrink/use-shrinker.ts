import { useMemo, useState } from 'react'
import type { SliceRule, TruncationRule } from './rules'
import { type TruncatorDefaults, useTruncatorSettings } from './shrink-settings'
import {
  automaticRules,
  changed,
  type ShrinkSettings,
  type ShrinkState,
  savingOf,
  shrunkText,
  startWith,
  withInput,
  withoutRules,
  withRules,
} from './shrink-state'

export type Shrinker = ReturnType<typeof useShrinker>

/** What the tool knows and does, whichever of its layouts shows it. */
export function useShrinker(initialValue: string, defaults: TruncatorDefaults) {
  const [state, setState] = useState(() => startWith(initialValue))
  const [taken, setTaken] = useState(initialValue)
  if (taken !== initialValue) {
    setTaken(initialValue)
    if (initialValue !== '') setState(withInput(state, initialValue))
  }
  const [modes, setModes] = useState({ autoTruncate: false, autoArrays: false })
  const kept = useTruncatorSettings(defaults)
  const { autoTruncate, autoArrays } = modes
  const { autoThreshold, leadChars, tailChars, arrayKeepN, maxDepth } = kept.values
  const settings = useMemo<ShrinkSettings>(
    () => ({ autoTruncate, autoThreshold, leadChars, tailChars, autoArrays, arrayKeepN, maxDepth }),
    [autoTruncate, autoThreshold, leadChars, tailChars, autoArrays, arrayKeepN, maxDepth],
  )

  const { source, parseError, truncations, slices, stubs, handEdit } = state
  const automatic = useMemo(
    () =>
      automaticRules(source, {
        autoTruncate,
        autoThreshold,
        leadChars,
        tailChars,
        autoArrays,
        arrayKeepN,
        maxDepth: undefined,
      }),
    [source, autoTruncate, autoThreshold, leadChars, tailChars, autoArrays, arrayKeepN],
  )
  const rules = useMemo(
    () => ({
      truncations: new Map([...automatic.truncations, ...truncations]),
      slices: new Map([...automatic.slices, ...slices]),
      stubs,
    }),
    [automatic, truncations, slices, stubs],
  )
  const shrunk = useMemo(() => (source ? shrunkText(source, { ...rules, maxDepth }) : ''), [source, rules, maxDepth])
  const result = handEdit ?? shrunk
  const shown = parseError === undefined ? source : undefined

  const change = (next: (state: ShrinkState) => ShrinkState) => setState(next)
  const setRules = (next: (state: ShrinkState) => Partial<ShrinkState>) =>
    change((before) => withRules(before, next(before)))
  return {
    input: state.input,
    setInput: (input: string) => change((before) => withInput(before, input)),
    parseError,
    /** Nothing while the text is no JSON. */
    source: shown,
    result,
    isHandEdited: handEdit !== undefined,
    editResult: (text: string) => change((before) => ({ ...before, handEdit: text })),
    /** In percent. */
    saving: shown ? savingOf(shown.size, result.length) : 0,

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
    truncateSelection: (rule: TruncationRule) =>
      setRules((before) => ({
        truncations: changed(before.truncations, before.selection, rule),
        selection: new Set(),
      })),
    resetManual: () => change(withoutRules),
  }
}
