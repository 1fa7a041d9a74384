import { personDb } from '@quendal/data/testing/on-platform'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { sharedPlatform } from '@quendal/local-platform/testing/shared-platform'
import { expect, test } from 'vitest'
import { incidentsOf } from './incidents'

const platform = await sharedPlatform()
const { ada } = DEMO_PEOPLE

test('a block that can’t be shown is reported once, and nothing of what it says', async () => {
  const { client } = await personDb(platform, ada)
  const incidents = incidentsOf({ client, organizationId: () => DEMO_ORGANIZATIONS.northwind.id })
  const secret = 'Ada earns 4,200'
  const place = { messageId: 'message-1', host: 'built page', build: '7' }
  const block = { reason: 'render_throw', message: secret, excerpt: secret, ...place } as const
  incidents.fileBlockIncident({ ...block, blockType: 'chart', kind: null })
  incidents.fileBlockIncident({ ...block, blockType: 'code', kind: `payroll of ${secret}` })
  const component = { errorType: 'generic_floor_render', message: secret, data: { secret }, stack: secret }
  incidents.reportKindComponentIncident({ ...component, kind: 'payroll' })
  incidents.reportKindComponentIncident({ ...component, kind: 'payroll' })
  const rows = () =>
    platform.control.sql(
      `select error_text, context ->> 'messageId' as message, user_id, strpos(system_errors::text, $1) as secret_at
      from ops.system_errors where kind = 'content_not_shown' order by error_text`,
      [secret],
    )
  const row = { message: 'message-1', user_id: ada.id, secret_at: 0 }
  await expect.poll(rows).toEqual([
    { ...row, error_text: 'chart could not be shown: render_throw' },
    { ...row, error_text: 'payroll could not be shown: generic_floor_render', message: null },
    { ...row, error_text: 'unnamed could not be shown: render_throw' },
  ])
})
