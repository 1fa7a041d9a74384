import type { NodeFace } from '../edit-marks/with-edit-marks'
import { InfoHandles } from './info-handles'

/** A note that can be read. */
export const NoteFace: NodeFace = ({ data }) => (
  <div
    className="flex h-full min-h-15 min-w-30 flex-col whitespace-pre-wrap break-words rounded-md border bg-card p-2.5 shadow-md"
    data-info-face="note"
    dir="auto"
  >
    {data.text || 'Empty note'}
    <InfoHandles />
  </div>
)
