import type { Word } from '@quendal/design-system/attributes'
import { FitBox } from './fit-box'
import { SegmentedGroup, type SegmentsProps } from './segments'

export interface SegmentedControlProps extends SegmentsProps {
  hero?: boolean
  size?: Word<'sm' | 'md' | 'lg'>
  /** "dot" shows a status as its colour alone, with its words in the title. */
  statusDisplay?: 'dot'
}

/** A choice between a few words or icons that all stand there. */
export function SegmentedControl({ overflow = 'scroll', hero, size, statusDisplay, ...props }: SegmentedControlProps) {
  const look = { role: 'group', hero, size, asDots: statusDisplay === 'dot' } as const
  if (overflow !== 'menu') return <SegmentedGroup {...props} {...look} overflow={overflow} />
  return <FitBox {...props} kind="segmented" drawRow={(row) => <SegmentedGroup {...row} {...look} />} />
}
