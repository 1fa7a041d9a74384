import type { HostClient } from '@quendal/data/connection/host-clients'
import { dbOverHost } from '@quendal/data/connection/host-clients'
import { readOne } from '@quendal/data/doors/facade'
import { definition } from '@quendal/data/tables/app.generated'
import { isUuid } from '@quendal/kit/format'

const COLUMNS = ['id'] as const

/** The id of the applet that this text names by its slug or its id; null when the person has none such. */
export async function findAppletId(client: HostClient, named: string): Promise<string | null> {
  const db = dbOverHost(client)
  const bySlug = await readOne(db, definition, (rows) => rows.eq('slug', named), { columns: COLUMNS })
  if (bySlug) return bySlug.id
  if (!isUuid(named)) return null
  return (await readOne(db, definition, (rows) => rows.eq('id', named), { columns: COLUMNS }))?.id ?? null
}
