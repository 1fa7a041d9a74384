import { importDoors } from '@quendal/artifacts/imports/import-doors'
import { createOrvekTransport } from '@quendal/backend/transport'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { webAddressOf } from '@quendal/records/entity-refs'
import { adasSession } from '../../demo-client'
import { isPlatformRunning } from '../../records-store'

/** Tasks and transcripts go to Ada's organization on the local platform; to that of a running `./start`, if it is switched on. */
export async function adasPage() {
  const path = isPlatformRunning() ? '/running-platform' : '/database'
  const { client, token } = await adasSession(path)
  const transport = createOrvekTransport({
    baseUrl: `${location.origin}${path}-actions`,
    credentials: { kind: 'scoped', token },
  })
  return { client, transport, userId: DEMO_PEOPLE.ada.id, organizationId: () => DEMO_ORGANIZATIONS.northwind.id }
}

export const IMPORTS_HOST = { ...importDoors(adasPage), webHref: webAddressOf }
