/*
 * Shows spinners, shimmering text, skeletons in their shapes and tones, and rows that offer more.
 * Everything is fixed except the first `ShowMoreRow`, whose count is kept in state and grows with
 * each press.
 */
import { OrvekMiniLoader, ShimmerText, ShowMoreRow, Skeleton, SuspenseLoader } from '@quendal/design-system/loaders'
import { useState } from 'react'
import { Example } from '../../example'

export const title = 'Loaders'

export default function Loaders() {
  // Starts at one step of 1200 and goes 2400, 3600, 4800. `Math.min` holds it at the total, so a
  // further press gives 4800 again and not 6000. The second row is apart from this: it is busy,
  // has no `total`, and its handler does nothing.
  const [shown, setShown] = useState(1200)
  return (
    <>
      <Example title="Waiting" className="gap-6">
        <OrvekMiniLoader />
        {['xs', 'sm', 'md', 'lg'].map((size) => (
          <SuspenseLoader key={size} size={size} centered={false} />
        ))}
        <SuspenseLoader centered={false} message="Loading orders" />
        <ShimmerText text="Reading the contract" />
      </Example>
      <Example title="Skeleton shapes" className="max-w-md">
        <Skeleton shape="circle" />
        <Skeleton shape="tile" />
        <Skeleton shape="glyph" />
        <Skeleton shape="control" width="2xl" />
        <Skeleton shape="chip" width="md" />
        <Skeleton shape="title" width="2/3" />
        <Skeleton shape="line" motion="shimmer" />
        <Skeleton shape="caption" width="1/2" motion="shimmer" />
        <Skeleton shape="row" tone="muted" />
      </Example>
      <Example title="Skeleton tones">
        {['violet', 'sky', 'amber', 'emerald'].map((tone) => (
          <Skeleton key={tone} shape="block" width="3xl" tone={tone} tint="medium" />
        ))}
      </Example>
      <Example title="Show more" className="gap-6">
        <ShowMoreRow shown={shown} total={4800} onShowMore={() => setShown(Math.min(4800, shown + 1200))} />
        <ShowMoreRow shown={50} busy compact onShowMore={() => {}} />
      </Example>
    </>
  )
}
