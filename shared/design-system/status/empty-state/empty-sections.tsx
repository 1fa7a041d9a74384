import { RowGroup } from '@quendal/design-system/settings'
import { globalSlot } from '@quendal/kit/global-slot'
import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, useContext, useLayoutEffect, useMemo, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { EmptyState, type EmptyStateProps } from './empty-state'

interface Gathering {
  /** Where the rows are drawn; absent until the group is. */
  readonly place: HTMLElement | null
  /** Counts one more empty section, until the answer is called. */
  readonly join: () => () => void
}

const GatheringContext = sharedContext<Gathering | null>('@quendal/design-system/empty-sections', null)

/** For the element that holds a row: the marker that stands where its section does. */
const markers = () => globalSlot('quendal.design-system.empty-section-markers', () => new WeakMap<Element, Element>())

function byMarkers(one: Element, other: Element): number {
  const [first, second] = [markers().get(one), markers().get(other)]
  if (!first || !second) return 0
  return first.compareDocumentPosition(second) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1
}

function putInPageOrder(place: Element): void {
  const sorted = [...place.children].sort(byMarkers)
  if (sorted.some((holder, index) => holder !== place.children[index])) place.append(...sorted)
}

/** Draws its children, and below them one group with a row for each `EmptySection` among them. */
export function EmptySections({
  title,
  className,
  children,
}: {
  title?: ReactNode
  className?: string
  children?: ReactNode
}) {
  const [place, setPlace] = useState<HTMLElement | null>(null)
  const [count, setCount] = useState(0)
  const gathering = useMemo(() => {
    function join(): () => void {
      setCount((now) => now + 1)
      return () => setCount((now) => now - 1)
    }
    return { place, join }
  }, [place])
  return (
    <>
      <GatheringContext value={gathering}>{children}</GatheringContext>
      <RowGroup title={title} data-empty-sections="" hidden={count === 0} className={className}>
        <div ref={setPlace} className="contents" />
      </RowGroup>
    </>
  )
}

/** Drawn in the place of a section that has nothing to show. */
export function EmptySection(props: Pick<EmptyStateProps, 'title' | 'action' | 'icon' | 'value'>) {
  const gathering = useContext(GatheringContext)
  const row = <EmptyState row {...props} />
  return gathering ? <GatheredRow {...gathering}>{row}</GatheredRow> : <RowGroup>{row}</RowGroup>
}

function GatheredRow({ place, join, children }: Gathering & { children: ReactNode }) {
  const marker = useRef<HTMLSpanElement>(null)
  const [holder] = useState(() => Object.assign(document.createElement('div'), { className: 'contents' }))
  useLayoutEffect(() => {
    if (!place || !marker.current) return
    markers().set(holder, marker.current)
    place.append(holder)
    putInPageOrder(place)
    const leave = join()
    return () => {
      holder.remove()
      leave()
    }
  }, [place, join, holder])
  return (
    <>
      <span ref={marker} hidden data-empty-section-marker="" />
      {createPortal(children, holder)}
    </>
  )
}
