import { Skeleton } from '@quendal/design-system/loaders'

/** Keeps the room of a page that is on its way. */
export const RenderingWebpagePlaceholder = () => (
  <div
    role="status"
    aria-busy="true"
    aria-label="Rendering webpage"
    data-html-rendering=""
    className="overflow-hidden rounded-lg border border-border"
  >
    <span className="sr-only">Rendering webpage</span>
    <div className="border-border border-b px-3 py-2">
      <Skeleton shape="line" width="md" />
    </div>
    <div className="p-3">
      <Skeleton shape="block" />
    </div>
  </div>
)
