/*
 * Chooses a placeholder by the kind of body, so that the card changes little in shape when its
 * content arrives. Tables and lists reuse their own modules, while the other kinds are drawn from
 * skeletons here.
 */
import { InvitationRowLoading } from '@quendal/design-system/empty-state'
import { Skeleton } from '@quendal/design-system/loaders/skeleton'
import type { SummaryCardBody } from './body'
import { SummaryListLoading } from './list-body'
import { SummaryTableBody } from './table-body'
import { THUMBNAILS_CLASS } from './thumbnails-body'

const placeholder = { 'data-summary-card-placeholder': '' }

/** Placeholders in the shape of the body that will come. */
export function LoadingBody({ body, rows }: { body: SummaryCardBody; rows: number }) {
  // `placeholderRows` gives 0 for a card with a headline and no row count of its own, so such a
  // card waits in the shape of its invitation.
  if (rows === 0) return <InvitationRowLoading />
  switch (body.kind) {
    case 'table':
      return <SummaryTableBody body={body} limit={0} loadingRows={rows} />
    case 'list':
      return <SummaryListLoading body={body} rows={rows} />
    case 'trend':
      // At a root size of 16 pixels, `h-32` is 128 pixels, the same as `CHART` in the height
      // estimate.
      return <Skeleton {...placeholder} className="h-32 w-full" />
    case 'text':
      return (
        <div data-summary-card-text-loading="" className="grid gap-2">
          <Skeleton {...placeholder} shape="caption" />
          <Skeleton {...placeholder} shape="caption" width="xl" />
        </div>
      )
    // Here `rows` counts tiles, not lines of tiles.
    case 'thumbnails':
      return (
        <div data-summary-card-thumbnails-loading="" className={THUMBNAILS_CLASS}>
          {Array.from({ length: rows }, (_, tile) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: placeholders are all alike.
            <Skeleton key={tile} {...placeholder} radius="md" className="aspect-square h-auto w-full" />
          ))}
        </div>
      )
  }
}
