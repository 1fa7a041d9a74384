import { lazyModule } from '@quendal/data/lazy'
import { mapData } from '@quendal/data/results'
import type { RenderBlockRenderers } from '@quendal/rich-content/html/sandbox/render-blocks/renderers'
import { KindValue } from './kind-value'
import type { ContentPage } from './page'

const records = lazyModule(() => import('@quendal/records'))

/** Draws what framed pages ask for in their holes. Where the page has a renderer of its own, that one is used. */
export function holeRenderers({ client, userId, organizationId, home, renderers }: ContentPage): RenderBlockRenderers {
  return {
    renderKind: (kind, value) => <KindValue kind={kind} value={value} />,
    async readRecordAsKind(record_id) {
      const { actorStamp, createRecordsClient } = await records.load()
      const place = (await home?.())?.organizationId ?? organizationId()
      const config = { dataSource: client, organizationId: place, actor: actorStamp(userId) }
      const read = await createRecordsClient(config).recordAsKind({ record_id })
      return mapData(read, ({ withheld, missing_labels, missing = missing_labels, ...record }) => ({
        ...record,
        withheld: withheld.map(({ field_key }) => field_key),
        ...(missing && { missing: missing_labels ?? missing }),
      }))
    },
    ...renderers,
  }
}
