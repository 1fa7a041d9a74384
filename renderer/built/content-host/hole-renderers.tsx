import { lazyModule } from '@quendal/data/lazy'
import { mapData } from '@quendal/data/results'
import type { RenderBlockRenderers } from '@quendal/rich-content/kinds/sandbox/render-blocks/renderers'
import { KindValue } from './kind-value'
import type { ContentPage } from './page'

const records = lazyModule(() => import('@quendal/records'))

/** What framed pages can ask for. The page's own renderers win. */
export function holeRenderers({ client, userId, organizationId, renderers }: ContentPage): RenderBlockRenderers {
  return {
    renderKind: (kind, value) => <KindValue kind={kind} value={value} />,
    async readRecordAsKind(record_id) {
      const { actorStamp, createRecordsClient } = await records.load()
      const config = { dataSource: client, organizationId: organizationId(), actor: actorStamp(userId) }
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
