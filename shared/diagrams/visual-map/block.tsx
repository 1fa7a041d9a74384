import type { BlockViewProps } from '@quendal/rich-content/renderer/view-props'
import { VisualMap as MapView } from '.'

/** A map in an answer. */
export const VisualMap = ({ value, isStreaming }: BlockViewProps['VisualMap']) => (
  <MapView value={value} streaming={isStreaming} />
)

export default VisualMap
