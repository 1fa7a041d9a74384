import { cn } from '@quendal/design-system/cn'
import type { ReactNode, Ref } from 'react'

export interface AdaptiveComposerRowProps {
  /** The text stands above its buttons. */
  stacked: boolean
  /** Only the text; its buttons are drawn elsewhere. */
  flat?: boolean
  rowRef?: Ref<HTMLDivElement>
  textCellRef?: Ref<HTMLDivElement>
  lead?: ReactNode
  text: ReactNode
  trail?: ReactNode
}

/** A message and its buttons, side by side or stacked. The text keeps its place in the tree, and so its element. */
export function AdaptiveComposerRow(props: AdaptiveComposerRowProps) {
  const { stacked, flat = false, rowRef, textCellRef, lead, text, trail } = props
  const place = (pill: string, below: string) => (stacked ? below : pill)
  return (
    <div
      ref={rowRef}
      data-adaptive-sizing={flat ? undefined : place('pill', 'stacked')}
      className={
        flat
          ? 'contents'
          : cn('grid min-w-0 flex-1 grid-cols-[auto_minmax(0,1fr)_auto] items-center', stacked && 'gap-x-1.5')
      }
    >
      {!flat && (
        <div data-adaptive-part="lead" className={place('', 'col-start-1 row-start-2')}>
          {lead}
        </div>
      )}
      <div
        ref={textCellRef}
        data-adaptive-part={flat ? undefined : 'text'}
        className={flat ? 'contents' : cn('min-w-0', place('', 'col-span-3 row-start-1'))}
      >
        {text}
      </div>
      {!flat && (
        <div data-adaptive-part="trail" className={place('', 'col-start-3 row-start-2')}>
          {trail}
        </div>
      )}
    </div>
  )
}
