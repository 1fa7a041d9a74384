// The part of the data tour that reads kinds of values.
import { createKindSchemaCache, type EmittedSchema } from '@quendal/content-ir/schema'
import { getKindInputContractBySlug, searchKindSummaries } from '@quendal/content-ir/tables'
import type { BackendClient } from '@quendal/data/rest/client'
import { DEMO_KINDS } from '@quendal/local-platform/demo'
import { registerKindHost } from '@quendal/rich-content/host'

interface KindReader {
  readonly name: string
  /** Null for a visitor. */
  readonly id: string | null
  readonly client: BackendClient
}

const contracts = createKindSchemaCache({
  async kindSchema(kind) {
    const contract = await getKindInputContractBySlug(kind)
    if (!contract) return { unavailable: 'kind_not_registered' }
    return { schema: contract.emittedJsonSchema as EmittedSchema, version: String(contract.version) }
  },
})

/** Each reader counts and searches the kinds, and the first checks a good and a bad contact. */
export async function tourKinds(readers: readonly KindReader[], requests: () => number): Promise<void> {
  const before = requests()
  console.log('')
  for (const { name, id, client } of readers) {
    const takeBack = registerKindHost({ kindDataClient: () => client, kindViewer: { actorId: () => id } })
    const { total } = await searchKindSummaries({ count: true, limit: 1 })
    const { rows } = await searchKindSummaries({ query: 'ber' })
    console.log(`${name} sees ${total} kinds; "ber" finds ${rows.map(({ label }) => label).join(', ') || 'none'}.`)
    if (id === readers[0]?.id) await checkContacts()
    takeBack()
  }
  console.log(`That took ${requests() - before} requests.`)
}

async function checkContacts(): Promise<void> {
  const good = DEMO_KINDS.find(({ kind }) => kind === 'contact')?.sample
  for (const [what, value] of [
    ['The sample contact', good],
    ['A contact without a name', { ...good, name: 7 }],
  ] as const) {
    const { ok, errors } = await contracts.validate(value, 'contact')
    console.log(`  ${what} ${ok ? 'is valid' : `is refused: ${errors.join(' ')}`}`)
  }
}
