import type { AppletReport } from '@quendal/applets/contract'
import { readSessionPerson } from '@quendal/auth/custody/session-person'
import { fakeChannels } from '@quendal/data/live/testing/fake-channels'
import { dbOnPlatform } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS } from '@quendal/local-platform/demo'
import type { Platform } from '@quendal/local-platform/start'
import { createMandateRunsClient } from '../../jobs/mandate-runs-client'
import { createRecordChangeFeed } from '../data/change-feed'
import type { AppletHostOptions } from '../options'
import { createAppletHostRoot } from '../root'

/** Saves an applet of Northwind's, as its author would, and answers its id. */
export async function savedApplet({ control }: Platform, columns: Readonly<Record<string, unknown>> = {}) {
  const [row] = await control.sql<{ id: string }>(
    `insert into app.definition (name, organization_id, files, entry, sources, status, published_to_web)
    select 'Test', coalesce(organization_id, $2), '{"app.tsx": ""}', 'app.tsx', sources, 'published', coalesce(published_to_web, false)
    from jsonb_populate_record(null::app.definition, $1) returning id`,
    [JSON.stringify({ sources: [], ...columns }), DEMO_ORGANIZATIONS.northwind.id],
  )
  if (!row) throw new Error('The applet was not saved.')
  return row.id
}

/** The host of a page on which this person has opened the applet; without a person, a visitor. */
export async function hostOnPlatform(
  platform: Platform,
  person: { readonly email: string } | null,
  appletId: string,
  options: Partial<AppletHostOptions> = {},
) {
  const token = person && (await platform.control.session(person)).access_token
  const { client } = dbOnPlatform(platform, () => token ?? '')
  // A page knows its person before it opens anything.
  await readSessionPerson(client)
  const channels = fakeChannels()
  const reports: AppletReport[] = []
  const host = createAppletHostRoot({
    appletId,
    client,
    agents: createMandateRunsClient({ transport: { fetch: async () => Response.json({}) } }),
    nav: { go() {}, current: () => ({ path: [], params: {} }) },
    reportError: (report) => void reports.push(report),
    records: { realtime: createRecordChangeFeed({ manager: channels, quietRereadMs: null }) },
    ...options,
  })
  return { host, channels, reports, client }
}
