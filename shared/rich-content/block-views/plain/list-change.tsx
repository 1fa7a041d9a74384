import { StructuredValueView } from '../../app-bindings/values'
import type { BlockViewProps } from '../../block-renderer/view-props'
import { readableJson } from '../../json-text'
import { PlainFrame } from './plain-frame'

/** What an agent proposes to change in a list, field by field. */
export const ListChangeProposalBlock = ({ serverData }: BlockViewProps['ListChangeProposalBlock']) => (
  <PlainFrame title="Proposed changes" source={readableJson(serverData)}>
    <StructuredValueView value={serverData} />
  </PlainFrame>
)
