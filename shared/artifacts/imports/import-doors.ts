import type { OrvekTransport } from '@quendal/backend/transport'
import { type Db, dbWithOrganization } from '@quendal/data'
import type { BackendClient } from '@quendal/data/rest/client'
import type { TaskHost } from '@quendal/data/tasks'
import type { AppFunctions } from '@quendal/rich-content/blocks/app-bindings/app-record'
import { serverActionRunner } from './server-actions'

interface ImportingPage {
  readonly client: BackendClient
  /** Leads to the agents' service, which has the actions. */
  readonly transport: OrvekTransport
  readonly userId: string
  organizationId(): string | null
}

/** What a page registers in its `app`, so that tasks and transcripts of answers can go into the organization. */
export function importDoors(
  loadPage: () => ImportingPage | Promise<ImportingPage>,
): Pick<AppFunctions, 'tasksHost' | 'TranscriptImport'> {
  async function loadHost(): Promise<TaskHost> {
    const { client, transport, userId, organizationId } = await loadPage()
    const db: Db = dbWithOrganization(client, organizationId)
    return { db, person: () => userId, changes: () => serverActionRunner(transport) }
  }
  return { tasksHost: () => loadHost, TranscriptImport: () => loadHost }
}
