import { createDb, type Db } from '@quendal/data/connection/db'
import type { BackendClient } from '@quendal/data/rest/client'
import { awaitHostLoader } from '@quendal/rich-content/loader'
import { readHostCapability } from '@quendal/rich-content/store'

export class KindDataSourceMissingError extends Error {
  override readonly name = 'KindDataSourceMissingError'

  constructor() {
    super(
      'No kind data client: this host did not pass `kindDataClient` to registerKindHost, so database-defined kinds cannot load.',
    )
  }
}

function clientGetter() {
  const getter = readHostCapability('kindDataClient')
  return typeof getter === 'function' ? getter : undefined
}

export const hasKindDataClient = (): boolean => clientGetter() !== undefined

/** The host's connection to the kind tables. It waits for a host that is still loading. */
export async function getKindDataClient(): Promise<BackendClient> {
  if (!hasKindDataClient()) await awaitHostLoader()
  const client = await clientGetter()?.()
  if (!client) throw new KindDataSourceMissingError()
  return client
}

const connections = new WeakMap<BackendClient, Db>()

/** Without an organization: kinds are read by what the person may see, whichever organization is active. */
export async function kindDataDb(): Promise<Db> {
  const client = await getKindDataClient()
  const db = connections.get(client) ?? createDb({ client, organization: () => undefined })
  connections.set(client, db)
  return db
}

/** Whether the columns that no visitor may read are asked for. */
export function isMemberReader(): boolean {
  const viewer = readHostCapability('kindViewer')
  return !viewer || Boolean(viewer.actorId()) || readHostCapability('sessionReady')?.hasSession() === true
}
