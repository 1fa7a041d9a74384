import type { HostClient } from '@quendal/data/connection/host-clients'
import { dbOverHost } from '@quendal/data/connection/host-clients'
import { readOne } from '@quendal/data/doors/facade'
import { definition } from '@quendal/data/tables/app.generated'
import { isUuid } from '@quendal/kit/format'

const COLUMNS = ['id'] as const

/**
 * The id of the applet that this text names by its slug or its id; null when the person has none such. What looks like an id is
 * never read as a slug: anybody could give their own applet the id of another one for a slug, and be opened in its place.
 */
export async function findAppletId(client: HostClient, named: string): Promise<string | null> {
  const column = isUuid(named) ? 'id' : 'slug'
  const found = await readOne(dbOverHost(client), definition, (rows) => rows.eq(column, named), { columns: COLUMNS })
  return found?.id ?? null
}
