import { lazyModule } from '@quendal/data/lazy'
import { getOrMake } from '@quendal/data/remember'
import { mapData } from '@quendal/data/results'
import type { RenderBlockRenderers } from '@quendal/rich-content/html/sandbox/render-blocks/renderers'
import { KindValue } from './kind-value'
import type { ContentPage } from './page'

const records = lazyModule(() => import('@quendal/records'))

type ReadRecordAsKind = NonNullable<RenderBlockRenderers['readRecordAsKind']>

/** Draws what framed pages ask for in their holes. Where the page has a renderer of its own, that one is used. */
export function holeRenderers({ client, userId, organizationId, renderers }: ContentPage): RenderBlockRenderers {
  const readerIn = (place: string | null): ReadRecordAsKind =>
    async function readRecordAsKind(record_id) {
      const { actorStamp, createRecordsClient } = await records.load()
      const config = { dataSource: client, organizationId: place, actor: actorStamp(userId) }
      const read = await createRecordsClient(config).recordAsKind({ record_id })
      return mapData(read, ({ withheld, missing_labels, missing = missing_labels, ...record }) => ({
        ...record,
        withheld: withheld.map(({ field_key }) => field_key),
        ...(missing && { missing: missing_labels ?? missing }),
      }))
    }
  const readers = new Map<string | null, ReadRecordAsKind>()
  return {
    renderKind: (kind, value) => <KindValue kind={kind} value={value} />,
    // What it has read is remembered by the reader. After a switch, a page could else tell by a record of the former
    // organization that the person works there.
    get readRecordAsKind() {
      const place = organizationId()
      return getOrMake(readers, place, () => readerIn(place))
    },
    recordsOrganization: organizationId,
    ...renderers,
  }
}
