import type { StoreError } from '@quendal/data/types'
import { createRecordsClient } from '../client'
import type { RecordsClientConfig } from '../client/config'
import type { DoorArguments, RecordsDataSource, RecordsErrorReport, SourceOptions } from '../doors'

class Refusal {
  constructor(readonly error: StoreError) {}
}

export const refused = (code: string, more: Partial<StoreError> = {}) =>
  new Refusal({ code, message: 'refused', ...more })

type Respond = (args: DoorArguments, index: number) => unknown

/** By door: its data, a refusal, or a function that gives either. `index` counts that door's calls from 0. */
export type StoreScript = Readonly<Record<string, Respond | object | string | number | null>>

/** A data source whose store is the script. A door that the script lacks is absent. */
export function scriptedSource(script: StoreScript, { opensInOneCall = false } = {}) {
  const sent: { door: string; args: DoorArguments; options?: SourceOptions }[] = []
  const argsOf = (door: string) => sent.filter((call) => call.door === door).map(({ args }) => args)
  const dataSource: RecordsDataSource = {
    opensInOneCall,
    schema() {
      throw new Error('The scripted store has doors only.')
    },
    async rpc(door, args = {}, options) {
      const index = argsOf(door).length
      sent.push({ door, args, options })
      const scripted = door in script ? script[door] : refused('PGRST202')
      const answer: unknown = typeof scripted === 'function' ? await scripted(args, index) : scripted
      return answer instanceof Refusal ? { data: null, error: answer.error } : { data: answer }
    },
  }
  return { dataSource, sent, argsOf, doors: () => sent.map(({ door }) => door) }
}

/** A client of the organization "org" over such a source, which knows every door of the script. */
export function scriptedRecords(
  script: StoreScript,
  { opensInOneCall, ...config }: Partial<RecordsClientConfig> & { readonly opensInOneCall?: boolean } = {},
) {
  const source = scriptedSource({ table_kernel_id: 'tables', field_kernel_id: 'fields', ...script }, { opensInOneCall })
  const reports: RecordsErrorReport[] = []
  const records = createRecordsClient({
    dataSource: source.dataSource,
    organizationId: 'org',
    knownDoors: Object.keys(script),
    opLedger: { mint: () => 'op' },
    onError: (report) => reports.push(report),
    ...config,
  })
  return { ...source, records, reports }
}
