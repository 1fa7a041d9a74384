// The few things that an applet may ask besides its data, jobs and surface.
import { type AppletChannel, type AppletRecord, appletRefusal } from '@quendal/applets/contract'
import { call } from '@quendal/data'
import { recordOf, textOr } from '@quendal/data/stored-values'
import { zone_state } from '@quendal/data/tables/appointment.generated'
import { backendDataSource } from '@quendal/records/doors/data-source'
import { checkTableOpens } from '@quendal/records/places'
import { refusing } from '../jobs'
import type { AppletHostRoot } from '../page-hosts'
import { kindComponent, kindDefinition } from './kinds'

type Lookups = Pick<AppletChannel, 'kinds' | 'pages' | 'tableOpens' | 'businessZone' | 'onBusinessZoneChanged'>

export function hostLookups(
  { db, options }: AppletHostRoot,
  appletId: string,
  record: () => Promise<AppletRecord>,
): Lookups {
  const { businessZoneSaves } = options

  function onBusinessZoneChanged(listener: () => void): () => void {
    let stop = () => {}
    let isStopped = false
    record().then(
      ({ organizationId }) => {
        if (!isStopped) stop = businessZoneSaves?.((saved) => saved === organizationId && listener()) ?? stop
      },
      // Whoever needs the record is told why it cannot be read.
      () => {},
    )
    return () => {
      isStopped = true
      stop()
    }
  }

  return {
    kinds: {
      definition: refusing((kind) => kindDefinition(db, appletId, kind)),
      component: refusing((kind, platform) => kindComponent(db, appletId, kind, platform)),
    },
    pages: {
      definition: async (pageId) =>
        appletRefusal(
          'not_supported',
          `Table-built pages cannot be opened from an Applet yet (page ${pageId}); there is no page store to read.`,
        ),
    },
    tableOpens: refusing(async (tableId) => {
      const { organizationId, sources } = await record()
      const declared = sources.filter((source) => 'table_id' in source).find(({ table_id }) => table_id === tableId)
      // Elsewhere only what the applet declares, or its page could tell by any table's id for whom the person works.
      const home = declared?.organization_id ?? organizationId
      const place = await checkTableOpens({ config: { dataSource: backendDataSource(options.client) } }, tableId, home)
      return place.ok ? { ok: true, data: place.opens } : appletRefusal('unreachable', place.why, { retryable: true })
    }),
    businessZone: refusing(async () => {
      const { organizationId } = await record()
      const { zone } = recordOf(await call(db, zone_state, { p_organization_id: organizationId }))
      return { ok: true, data: { zone: textOr(zone, '').trim() || null } }
    }),
    ...(businessZoneSaves && { onBusinessZoneChanged }),
  }
}
