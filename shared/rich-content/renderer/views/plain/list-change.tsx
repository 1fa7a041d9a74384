import { StructuredValueView } from '@quendal/rich-content/blocks/app-bindings/values'
import { readableJson } from '@quendal/rich-content/json-text/readable-json'
import type { BlockViewProps } from '../../view-props'
import { PlainFrame } from './plain-frame'

/** What an agent proposes to change in a list, field by field. */
export const ListChangeProposalBlock = ({ serverData }: BlockViewProps['ListChangeProposalBlock']) => (
  <PlainFrame title="Proposed changes" source={readableJson(serverData)}>
    <StructuredValueView value={serverData} />
  </PlainFrame>
)
