// Answers about a table's shape, which many reads need and which seldom change. They are kept for the page,
// apart for each data source, until anything is written or a table is announced as changed.
import { globalSlot } from '@quendal/kit/global-slot'
import { stableJson } from '@quendal/kit/stable-json'
import { onRecordsReset, onTableChanged } from '../signals'
import type { DoorArguments, RecordsDataSource } from './data-source'

type Kept = Map<string, { readonly data: unknown }>

/** The same for the same door and arguments, whoever wrote them down. */
export const callKeyOf = (door: string, args: DoorArguments) => `${door}|${stableJson(args)}`

const state = () =>
  globalSlot('quendal.records.kept-answers', () => {
    const made = { bySource: new WeakMap<RecordsDataSource, Kept>() }
    const drop = () => {
      made.bySource = new WeakMap()
    }
    onRecordsReset(drop)
    onTableChanged(drop)
    return made
  })

/** A drop lets go of the whole map. So take it before asking: an answer from before a drop then lands nowhere. */
export function keptAnswersOf(source: RecordsDataSource): Kept {
  const { bySource } = state()
  const kept = bySource.get(source) ?? new Map()
  bySource.set(source, kept)
  return kept
}
