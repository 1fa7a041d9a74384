// What an import panel remembers: how far it is, what the person has decided, and what the import has come to.
import type { RecordsError } from '@quendal/records'
import type { ImportCounts, ImportOutcome } from '@quendal/records/client/writes/imports'
import { useState } from 'react'
import type { ImportEnd, ImportFacts, StoppedImport } from '../import-runs'
import type { NewKind } from './column-kinds'
import type { ImportJob, JobPhase } from './import-job'
import type { CellRefusal } from './judge-column'
import type { ValueChoices } from './kept-choices'
import type { Mapping, Plan } from './plan'

export type ImportPhase = 'waiting' | 'reading' | 'planning' | 'ready' | JobPhase | 'done'

/** What the person decides. Whatever is missing is still the panel's own suggestion. */
export interface Choices extends ValueChoices {
  readonly mapping: Mapping
  readonly leftOut: ReadonlySet<string>
  readonly titleFromLink?: string | undefined
  readonly combine?: 'combine' | 'each'
  readonly unmapped?: ImportJob['unmapped']
  readonly kinds: ReadonlyMap<string, NewKind>
  readonly leavesOutFlagged: boolean
}

export const NO_CHOICES: Choices = {
  mapping: {},
  leftOut: new Set(),
  onDuplicate: 'skip',
  kinds: new Map(),
  dates: new Map(),
  links: new Map(),
  leavesOutFlagged: true,
}

export interface Results {
  readonly outcomes: readonly (ImportOutcome & { readonly line: number })[]
  readonly counts?: ImportCounts
  readonly notKept: boolean
  readonly end?: ImportEnd | undefined
  readonly setAside: readonly CellRefusal[]
  readonly columnsAdded: readonly Readonly<Record<string, unknown>>[]
}

export const NO_RESULTS: Results = { outcomes: [], notKept: false, setAside: [], columnsAdded: [] }

export interface ImportState {
  readonly phase: ImportPhase
  readonly error?: RecordsError | undefined
  readonly plan?: Plan
  readonly facts?: ImportFacts
  /** The import that goes on, or whose refused rows are sent again. */
  readonly stopped?: StoppedImport | undefined
  /** After an import, its refused rows. */
  readonly refused?: StoppedImport | undefined
  /** The store has not answered for a while. */
  readonly isSilent?: boolean
  readonly choices: Choices
  readonly results: Results
  /** The field whose choices are being added. */
  readonly adding?: string | undefined
}

const startAt = (phase: ImportPhase): ImportState => ({ phase, choices: NO_CHOICES, results: NO_RESULTS })

export function useImportState() {
  const [state, setState] = useState(() => startAt('waiting'))
  return {
    state,
    readAnew: () => setState(startAt('reading')),
    update: (patch: Partial<ImportState>) => setState((now) => ({ ...now, ...patch })),
    choose: (patch: Partial<Choices>) => setState((now) => ({ ...now, choices: { ...now.choices, ...patch } })),
    report: (patch: Partial<Results> | ((now: Results) => Partial<Results>)) =>
      setState((now) => ({
        ...now,
        results: { ...now.results, ...(typeof patch === 'function' ? patch(now.results) : patch) },
      })),
  }
}

export type KeptImportState = ReturnType<typeof useImportState>
