import { GROUP_HANDLES } from '@quendal/diagrams/layouts/node-facts'
import type { NodeFace } from '../edit-marks/with-edit-marks'
import { InfoHandles } from './info-handles'

/** A frame with its title above it. */
export const FrameFace: NodeFace = ({ data }) => (
  <div className="relative h-full min-h-25 min-w-40 rounded-lg border-2 border-primary/60" data-info-face="frame">
    <span className="absolute bottom-full left-0 mb-1 max-w-full truncate" dir="auto">
      {data.title || data.label || 'Frame'}
    </span>
    <InfoHandles ids={GROUP_HANDLES} />
  </div>
)
